# The key of the encoded data files: 67 printable ASCII characters without a space. It must be the one that the
# suite's files were encoded with.
set_default(DATA_FILE_KEY "HApbZWDzJi88ccYV4BExCer22owoD533M5Jz3OtAEE7ksnoiwJg2yrpf6Y9Uo8XZDet")

string(LENGTH "${DATA_FILE_KEY}" key_length)
if(NOT key_length EQUAL 67 OR NOT "${DATA_FILE_KEY}" MATCHES "^[!-~]+$")
    message(FATAL_ERROR "DATA_FILE_KEY must be 67 characters from ! to ~")
endif()

string(REGEX REPLACE "([\\\\\"])" "\\\\\\1" escaped_key "${DATA_FILE_KEY}")
file(CONFIGURE OUTPUT ${GENERATED_DIRECTORY}/xml/DataFileKey.h @ONLY CONTENT
     "#pragma once\n\nconstexpr char DATA_FILE_KEY[] = \"@escaped_key@\";\n")
