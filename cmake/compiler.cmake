# How everything is compiled. Build types: Release to play and to measure, Checked to test, Debug to compile fast.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1 -DNDEBUG")
set(CMAKE_CXX_FLAGS_CHECKED
    "-O1 -g1 -fno-omit-frame-pointer -fsanitize=address,undefined -fno-sanitize-recover=all")
# What the address sanitizer finds as well would double the time of compiling.
string(APPEND CMAKE_CXX_FLAGS_CHECKED " -fno-sanitize=null,alignment,vptr,object-size")
if(CMAKE_CXX_COMPILER_ID MATCHES Clang)
    string(APPEND CMAKE_CXX_FLAGS_CHECKED " -fno-sanitize=function")  # fails on coroutines; GCC has none
    string(APPEND CMAKE_CXX_FLAGS_CHECKED " -D__SANITIZE_ADDRESS__")  # as GCC says it
endif()
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g")

# Client and server must reach the same numbers on every machine: no fused multiply-add.
add_compile_options(-ffp-contract=off)

# Failures name files from the project's root on, wherever it lies and whether or not ccache has shortened paths.
add_compile_options(-ffile-prefix-map=../../= -ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)

add_compile_options(
    -Wall -Wextra -Wpedantic -Werror
    -Wno-missing-field-initializers  # fields that are not named keep their defaults
    -Wnon-virtual-dtor -Woverloaded-virtual -Wsuggest-override -Wextra-semi -Wcast-qual -Wundef)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    add_compile_options(-Wduplicated-cond -Wlogical-op)
    if(CMAKE_BUILD_TYPE STREQUAL Release)
        # Mistaken about texts whose code comes out of the precompiled headers.
        add_compile_options(-Wno-array-bounds -Wno-restrict -Wno-stringop-overflow -Wno-stringop-overread)
    endif()
endif()

# Half the time of a small file goes into the standard headers.
set(STANDARD_HEADERS
    algorithm array bit bitset cassert charconv cmath cstdint cstring functional limits memory optional span string
    string_view tuple type_traits unordered_map utility variant vector)
list(TRANSFORM STANDARD_HEADERS REPLACE "(.+)" "<\\1>")
add_compile_definitions(_REENTRANT)  # as SDL wants it: they serve only where all definitions are the same

# Nearly every file of these rooms includes these headers, which take longer than most files themselves.
foreach(room game protocol staging players net)
    set(headers_of_${room} "\"game/state.h\"")
endforeach()
foreach(room server life session)
    set(headers_of_${room} "\"server/realm.h\"")
endforeach()
foreach(room mapview screens)
    set(headers_of_${room} "\"game/state.h\"" "\"engine/controls.h\"")
endforeach()
set(headers_of_screens_dev "\"screens/dev/stage.h\"")
set(headers_of_screens_tests ${headers_of_screens_dev})

# Headers that several targets share are compiled for a target of their own: whoever takes those of another one waits
# until all of that is built.
function(precompile target)
    string(MD5 headers "${ARGN}")
    get_property(owner GLOBAL PROPERTY owner_of_${headers})
    if(NOT owner)
        set(owner headers_of_${target})
        set_property(GLOBAL PROPERTY owner_of_${headers} ${owner})
        file(CONFIGURE OUTPUT no_source.cpp CONTENT "")
        add_library(${owner} OBJECT ${CMAKE_BINARY_DIR}/no_source.cpp)
        foreach(property INCLUDE_DIRECTORIES LINK_LIBRARIES COMPILE_OPTIONS)
            set_property(TARGET ${owner} PROPERTY ${property} $<TARGET_PROPERTY:${target},${property}>)
        endforeach()
        target_precompile_headers(${owner} PRIVATE ${STANDARD_HEADERS} ${ARGN})
    endif()
    target_precompile_headers(${target} REUSE_FROM ${owner})
endfunction()

function(precompile_room_headers target room)
    if(NOT headers_of_${room})
        string(REGEX REPLACE "_.*" "" room ${room})  # those of the folder around it
    endif()
    precompile(${target} ${headers_of_${room}})
endfunction()

function(precompile_test_headers target room)
    if(headers_of_${room}_tests)
        set(headers_of_${room} ${headers_of_${room}_tests})
    endif()
    precompile(${target} <gtest/gtest.h> ${headers_of_${room}})
endfunction()

if(CMAKE_CXX_COMPILER_ID MATCHES Clang)
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp")  # another clone's precompiled headers serve, too
endif()

find_program(CCACHE ccache)
if(CCACHE AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/compile)
endif()

find_program(FAST_LINKER NAMES ld.mold ld.lld ld.gold)
if(FAST_LINKER)
    cmake_path(GET FAST_LINKER EXTENSION LAST_ONLY linker)
    string(SUBSTRING ${linker} 1 -1 linker)
    add_link_options(-fuse-ld=${linker})
endif()
