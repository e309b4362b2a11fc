# How everything is compiled. Single precision stays single precision: no fused operations.
add_compile_options(-Wall -Wextra -Werror -ffp-contract=off -fno-fast-math)

find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD AND NOT VELTRANE_FUZZ)
    add_link_options(-fuse-ld=mold)
endif()

set(VELTRANE_SANITIZE "" CACHE STRING "Sanitizers to build with, for example address,undefined or thread")
if(VELTRANE_SANITIZE)
    add_compile_options(-fsanitize=${VELTRANE_SANITIZE} -fno-omit-frame-pointer -fno-sanitize-recover=all)
    add_link_options(-fsanitize=${VELTRANE_SANITIZE})
endif()
