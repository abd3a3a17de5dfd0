# Warnings, protections, sanitizers, the compiler cache and the linker.

# One way of addressing for all, so that executables and the library share the precompiled headers.
add_compile_options(-fPIC -Wall -Wextra $<$<COMPILE_LANGUAGE:CXX>:-Winvalid-pch>)
# GCC 12 reports these, when it optimises, inside the standard library's strings and Boost's functions.
if(CMAKE_BUILD_TYPE STREQUAL "Release")
    add_compile_options(-Wno-array-bounds -Wno-restrict -Wno-stringop-overflow -Wno-stringop-overread
                        -Wno-maybe-uninitialized)
    # What Debian protects its own libraries with. Some compilers define the macro themselves.
    add_compile_options(-fstack-protector-strong -U_FORTIFY_SOURCE -D_FORTIFY_SOURCE=2)
    add_link_options(-Wl,-z,relro,-z,now)
endif()
add_compile_definitions(BOOST_BIND_GLOBAL_PLACEHOLDERS BOOST_ALLOW_DEPRECATED_HEADERS)

if(SANITIZE)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
    add_link_options(-fsanitize=address,undefined)
endif()

# The cache shares results between checkouts: paths are hashed relative to the checkout.
find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER
        ${CMAKE_COMMAND} -E env CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
        CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()

find_program(LLD ld.lld)
if(LLD)
    add_link_options(-fuse-ld=lld)
endif()
