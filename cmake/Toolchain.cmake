# How everything is compiled. Single precision stays single precision: no fused operations.
add_compile_options(-Wall -Wextra)
# Warnings end the build only with g++ 12, which `.ci/run` has: each newer compiler finds more to warn of. They never
# end the build of another program that adds this tree: with -O3, g++ 12 warns of errors that aren't there.
if(PROJECT_IS_TOP_LEVEL AND CMAKE_CXX_COMPILER_ID STREQUAL GNU AND CMAKE_CXX_COMPILER_VERSION MATCHES "^12\\.")
    add_compile_options(-Werror)
endif()
add_compile_options(-ffp-contract=off -fno-fast-math)

# Lines and function names are enough for a stack trace. The preset "debug" also has variables, for a debugger.
set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O2 -g1 -DNDEBUG")  # not -O3, see above
set(CMAKE_CXX_FLAGS_DEBUG "-Og -g")
# A release is compiled like the tested builds, but linked without symbols: they are nine tenths of the program's size.
set(CMAKE_CXX_FLAGS_RELEASE "${CMAKE_CXX_FLAGS_RELWITHDEBINFO}")
set(CMAKE_EXE_LINKER_FLAGS_RELEASE -s)

# Paths are written as seen from the top of the tree, so that one cache serves every clone and build folder.
file(RELATIVE_PATH toTheTop ${PROJECT_BINARY_DIR} ${PROJECT_SOURCE_DIR})
add_compile_options(-ffile-prefix-map=${toTheTop}= -ffile-prefix-map=${PROJECT_SOURCE_DIR}/=
                    -ffile-prefix-map=${PROJECT_BINARY_DIR}=.)
find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER
        ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1
        CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

# Libraries name their object files instead of containing copies.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qc --thin <TARGET> <LINK_FLAGS> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> q --thin <TARGET> <LINK_FLAGS> <OBJECTS>")

set(VELTRANE_SANITIZE "" CACHE STRING "Sanitizers to build with, for example address,undefined or thread")
if(VELTRANE_SANITIZE)
    set(CMAKE_CXX_FLAGS_DEBUG "-g1")  # the sanitized tests fill less of a disk
    add_compile_options(-fsanitize=${VELTRANE_SANITIZE} -fno-omit-frame-pointer -fno-sanitize-recover=all)
    # Without -no-pie, relocations would take up a third of each program.
    add_link_options(-fsanitize=${VELTRANE_SANITIZE} -no-pie)
endif()
