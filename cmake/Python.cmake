# The interpreter through which mgmt/RIS/ reaches the management library. find_package(Python3) may find another
# one than Boost.Python was built for.
find_package(PkgConfig REQUIRED)
pkg_check_modules(EMBEDDED_PYTHON REQUIRED IMPORTED_TARGET python3-embed)
string(REPLACE "." "" python_version ${EMBEDDED_PYTHON_VERSION})
find_package(Boost 1.74 CONFIG REQUIRED COMPONENTS python${python_version})

add_library(embedded_python INTERFACE)
target_link_libraries(embedded_python INTERFACE Boost::python${python_version} PkgConfig::EMBEDDED_PYTHON)
