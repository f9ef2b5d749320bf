# Makes a library, test programs and a measuring program of each room in src/rooms.txt, from whatever sources it
# has in src/, tests/ and benches/. New files are found by themselves.

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(GTest)
find_package(benchmark QUIET)

pkg_check_modules(SDL QUIET sdl2)
option(CLIENT "Build the client, which needs SDL" ${SDL_FOUND})

set(CMAKE_ARCHIVE_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/lib)

# What the scripts build.
add_custom_target(programs)
add_custom_target(tests)         # every test
add_custom_target(test_looks)    # what GCC has to say about them, where Clang compiles them
add_custom_target(big_tests)     # *big*_test.cpp: too slow for the checked build, run in the released one
add_custom_target(same_numbers)  # *same_numbers*_test.cpp: run in the builds of all compilers
add_custom_target(benches)

# Those that no room below has taken: its folder can lie within that of the rooms above it.
function(find_sources result folder)
    file(GLOB_RECURSE found CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} ${folder}/*.cpp)
    get_property(taken GLOBAL PROPERTY taken_sources)
    list(REMOVE_ITEM found ${taken})
    set_property(GLOBAL APPEND PROPERTY taken_sources ${found})
    set(${result} ${found} PARENT_SCOPE)
endfunction()

# Links a target with the rooms and libraries of its row.
function(link_row target scope rooms libraries)
    list(TRANSFORM rooms REPLACE "/" "_")
    list(TRANSFORM rooms PREPEND room_)
    target_link_libraries(${target} ${scope} ${rooms})
    foreach(library IN LISTS libraries)
        if(NOT TARGET PkgConfig::${library})
            pkg_check_modules(${library} REQUIRED QUIET IMPORTED_TARGET GLOBAL ${library})
        endif()
        target_link_libraries(${target} ${scope} PkgConfig::${library})
    endforeach()
endfunction()

function(add_room name folder rooms libraries)
    find_sources(sources src/${folder})
    if(sources)
        join_sources(sources ${name} "${sources}")
        add_library(room_${name} STATIC ${sources})
        set_target_properties(room_${name} PROPERTIES OUTPUT_NAME ${name})
        precompile_room_headers(room_${name} ${name})
        set(scope PUBLIC)
    else()
        add_library(room_${name} INTERFACE)
        set(scope INTERFACE)
    endif()
    target_include_directories(room_${name} ${scope} ${CMAKE_SOURCE_DIR}/src)
    link_row(room_${name} ${scope} "${rooms}" "${libraries}")
endfunction()

add_library(keep_libraries OBJECT tests/keep_libraries.cpp)

# Tests run in the root folder, where they find data/ and assets/ as the programs do. What takes longest begins first,
# so that no core waits for it at the end, and several processes share the tests of the screens.
function(add_room_test group program room sources)
    if(sources AND GTest_FOUND)
        join_sources(sources ${program} "${sources}")
        add_executable(${program} ${sources})
        if(CMAKE_BUILD_TYPE STREQUAL Checked)
            target_compile_options(${program} PRIVATE -O0)  # most runs once: compiling it better takes longer
        endif()
        precompile_test_headers(${program} ${room})
        target_include_directories(${program} PRIVATE ${CMAKE_SOURCE_DIR})
        target_link_libraries(${program} PRIVATE room_${room} keep_libraries GTest::gtest_main)
        target_link_options(${program} PRIVATE -Wl,--export-dynamic-symbol=dlclose)
        set(parts 1)
        if(room STREQUAL screens)
            set(parts 24)
        endif()
        set(cost 1)
        if(room MATCHES "^(screens|kingdom|paint|nav|mapview)$")
            set(cost 2)
        endif()
        if(room MATCHES "^(session|together)$")
            set(cost 3)  # one process each
        endif()
        math(EXPR last "${parts} - 1")
        foreach(part RANGE ${last})
            add_test(NAME ${program}.${part} COMMAND ${program} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
            set_tests_properties(${program}.${part} PROPERTIES COST ${cost} ENVIRONMENT
                "GTEST_TOTAL_SHARDS=${parts};GTEST_SHARD_INDEX=${part};\
LSAN_OPTIONS=suppressions=tests/leaks.txt:print_suppressions=0")
        endforeach()
        add_dependencies(${group} ${program})
        if(group STREQUAL tests AND CMAKE_CXX_COMPILER_ID STREQUAL GNU)
            add_look(look_at_${program} ${program} "${sources}")
        endif()
    endif()
endfunction()

# GCC has warnings that Clang lacks.
function(add_look target program sources)
    add_library(${target} OBJECT EXCLUDE_FROM_ALL ${sources})
    foreach(property INCLUDE_DIRECTORIES LINK_LIBRARIES PRECOMPILE_HEADERS_REUSE_FROM)
        get_target_property(value ${program} ${property})
        set_property(TARGET ${target} PROPERTY ${property} ${value})
    endforeach()
    set_property(TARGET ${target} PROPERTY CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/look)
    add_dependencies(test_looks ${target})
endfunction()

function(add_room_tests room folder)
    find_sources(sources tests/${folder})
    set(same_numbers ${sources})
    set(big ${sources})
    list(FILTER same_numbers INCLUDE REGEX "same_numbers[^/]*$")
    list(FILTER big INCLUDE REGEX "big[^/]*$")
    list(REMOVE_ITEM sources ${same_numbers} ${big})
    add_room_test(tests test_${room} ${room} "${sources}")
    add_room_test(big_tests big_test_${room} ${room} "${big}")
    add_room_test(same_numbers same_numbers_${room} ${room} "${same_numbers}")
endfunction()

if(benchmark_FOUND)
    add_library(bench_main OBJECT benches/main.cpp)
    target_link_libraries(bench_main PUBLIC benchmark::benchmark)
endif()

function(add_room_benches room folder)
    find_sources(sources benches/${folder})
    if(sources AND benchmark_FOUND)
        add_executable(bench_${room} ${sources})
        precompile_room_headers(bench_${room} ${room})
        target_include_directories(bench_${room} PRIVATE ${CMAKE_SOURCE_DIR})
        target_link_libraries(bench_${room} PRIVATE room_${room} bench_main)
        add_dependencies(benches bench_${room})
    endif()
endfunction()

function(add_program source rooms libraries)
    cmake_path(GET source STEM name)
    add_executable(${name} ${source})
    precompile(${name})
    target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR})
    link_row(${name} PRIVATE "${rooms}" "${libraries}")
    add_dependencies(programs ${name})
endfunction()

enable_testing()
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/rooms.txt)
file(STRINGS ${CMAKE_SOURCE_DIR}/src/rooms.txt rows REGEX "^[a-z]")
file(GLOB programs CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/apps/*.cpp ${CMAKE_SOURCE_DIR}/tools/*.cpp)

foreach(row IN LISTS rows)
    string(REGEX MATCH "^([a-z_/]+) *\\|([^|]*)\\|(.*)$" row "${row}")
    set(name ${CMAKE_MATCH_1})
    set(libraries ${CMAKE_MATCH_3})
    string(REGEX MATCHALL "[a-z_/]+" rooms "${CMAKE_MATCH_2}")
    string(REGEX MATCHALL "[^ ]+" libraries "${libraries}")

    # A row of programs holds for those that no row before it has taken.
    set(own_programs)
    if(name MATCHES "^(apps|tools)")
        set(own_programs ${programs})
        list(FILTER own_programs INCLUDE REGEX "/${name}(/[a-z_]+)?\\.cpp$")
        list(REMOVE_ITEM programs ${own_programs})
    endif()

    # Without the client there is no engine, and nothing that uses it.
    set(client_rooms ${rooms})
    list(FILTER client_rooms INCLUDE REGEX "^(${left_out})$")
    if(client_rooms OR (name STREQUAL "engine" AND NOT CLIENT))
        list(APPEND left_out_rows ${name})
        list(JOIN left_out_rows "|" left_out)
    elseif(name MATCHES "^(apps|tools)")
        foreach(program IN LISTS own_programs)
            add_program(${program} "${rooms}" "${libraries}")
        endforeach()
    else()
        string(REPLACE "/" "_" room ${name})
        add_room(${room} ${name} "${rooms}" "${libraries}")
        list(APPEND all_rooms room_${room})
        add_room_tests(${room} ${name})
        add_room_benches(${room} ${name})
    endif()
endforeach()
# All headers together in one file: no name may stand for two things, since programs are made of many rooms.
if(CLIENT)
    file(GLOB_RECURSE headers CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src src/*.h)
    list(TRANSFORM headers REPLACE "(.+)" "#include \"\\1\"\n")
    list(JOIN headers "" headers)
    # OpenSSL, too, calls something UI; it stands behind the only header that includes it.
    file(CONFIGURE OUTPUT all_headers.cpp
        CONTENT "#define UI OPENSSL_UI\n#include \"wire/stream.h\"\n#undef UI\n${headers}")
    add_library(all_headers OBJECT ${CMAKE_BINARY_DIR}/all_headers.cpp)
    target_compile_options(all_headers PRIVATE -O0 -g0 -fno-sanitize=all)
    target_link_libraries(all_headers PRIVATE ${all_rooms})
    add_dependencies(tests all_headers)
endif()

if(left_out)
    message(STATUS "Left out with the client: ${left_out}")
endif()
