# The standard library takes longer to read than most of our sources: read once, for all of them. GoogleTest
# likewise. Include what you use all the same.
function(veltrane_precompiled name)
    file(WRITE ${PROJECT_BINARY_DIR}/${name}.cpp "")
    add_library(${name} OBJECT ${PROJECT_BINARY_DIR}/${name}.cpp)
    target_precompile_headers(${name} PRIVATE ${ARGN})
endfunction()
set(standardHeaders <algorithm> <any> <array> <atomic> <chrono> <cmath> <condition_variable> <coroutine> <deque>
    <filesystem> <functional> <memory> <mutex> <optional> <random> <span> <stdexcept> <string> <string_view>
    <thread> <unordered_map> <unordered_set> <utility> <variant> <vector>)
veltrane_precompiled(standard_header ${standardHeaders})

# veltrane_module(name USES modules PRIVATE_USES libraries [FOLDERS folders])
#
# One folder, one library. A module sees only what it names under USES, so an arrow against the
# direction game -> sdk -> platform does not link. Libraries under PRIVATE_USES stay inside.
function(veltrane_module name)
    cmake_parse_arguments(MODULE "" "" "USES;PRIVATE_USES;FOLDERS" ${ARGN})
    set(patterns *.cpp *.h)
    foreach(folder ${MODULE_FOLDERS})
        list(APPEND patterns ${folder}/*.cpp ${folder}/*.h)
    endforeach()
    file(GLOB sources CONFIGURE_DEPENDS ${patterns})
    add_library(${name} STATIC ${sources})
    set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
    target_compile_features(${name} PUBLIC cxx_std_20)
    target_link_libraries(${name} PUBLIC ${MODULE_USES} PRIVATE ${MODULE_PRIVATE_USES})
    target_precompile_headers(${name} REUSE_FROM standard_header)

    # For tests/layers.py
    set(folders "")
    foreach(folder . ${MODULE_FOLDERS})
        file(REAL_PATH ${folder} folder BASE_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR})
        file(RELATIVE_PATH folder ${PROJECT_SOURCE_DIR} ${folder})
        list(APPEND folders ${folder})
    endforeach()
    file(APPEND ${PROJECT_BINARY_DIR}/modules.txt "${name}|${folders}|${MODULE_USES}|${MODULE_PRIVATE_USES}\n")
endfunction()
file(WRITE ${PROJECT_BINARY_DIR}/modules.txt "")
