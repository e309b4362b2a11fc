# Only for this tree's own tests and benchmarks
find_package(GTest REQUIRED)
find_package(GIF REQUIRED)
find_package(benchmark REQUIRED)
pkg_check_modules(FRIBIDI REQUIRED IMPORTED_TARGET fribidi)

veltrane_precompiled(tests_header ${standardHeaders} <gmock/gmock.h> <gtest/gtest.h>)
target_link_libraries(tests_header PRIVATE GTest::gmock)
# Tests are compiled more often than they run.
set(tests_options $<$<CONFIG:RelWithDebInfo>:-O0>)
target_compile_options(tests_header PRIVATE ${tests_options})

enable_testing()

# veltrane_tests(name USES modules [THREADS])
#
# The tests of one folder, a program of their own, run by ctest from the top of the source tree. THREADS says
# that they use threads: `./check --threads` runs these with ThreadSanitizer.
add_custom_target(thread_tests)
function(veltrane_tests name)
    cmake_parse_arguments(TESTS "THREADS" "" "USES" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS *.cpp *.h)
    if(NOT sources)
        return()
    endif()
    add_executable(${name} ${sources})
    target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name} PRIVATE ${TESTS_USES} GTest::gmock_main)
    target_compile_options(${name} PRIVATE ${tests_options})
    target_precompile_headers(${name} REUSE_FROM tests_header)
    add_test(NAME ${name} COMMAND ${name} --gtest_brief=1 WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
    if(TESTS_THREADS)
        set_tests_properties(${name} PROPERTIES LABELS threads)
        add_dependencies(thread_tests ${name})
    endif()
endfunction()
