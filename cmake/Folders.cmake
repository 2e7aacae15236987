# Compiler settings, and the functions that define the targets of each folder.

find_package(Threads REQUIRED)
find_package(PkgConfig REQUIRED)
find_package(fmt REQUIRED)
find_package(pugixml REQUIRED)
find_package(GTest REQUIRED)
include(cmake/Schemas.cmake)

find_program(CCACHE ccache)
if(CCACHE)
  # Relative paths, so that other checkouts can use the same cache entries.
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
      CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# Reports unknown folders together with the CMakeLists.txt that names them. Libraries without a target are named as "-lz".
set(CMAKE_LINK_LIBRARIES_ONLY_TARGETS ON)

# Never add -ffast-math: LocalZOrder packs its bits into subnormal floats, which it would round to 0.
add_compile_options(-Wall -Wextra -Werror -Wno-missing-field-initializers -Werror=return-type -fno-math-errno -ffp-contract=off)
if(CMAKE_CXX_COMPILER_ID MATCHES Clang)  # version 16 or later, as builds for phones need it
  set(IS_CLANG ON)
  add_compile_options(-Wno-overloaded-virtual -Wno-unused-lambda-capture)
else()
  if(CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
    message(FATAL_ERROR "g++ ${CMAKE_CXX_COMPILER_VERSION} can't build the game: it destroys some objects within a co_await twice. "
                        "Use clang: CXX=clang++-16")
  endif()
  add_compile_options(-Wno-subobject-linkage)  # g++ takes the sources that join_sources() includes for headers
endif()
set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O2 -g1")
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g")
if(CCACHE)
  add_compile_options(-ffile-prefix-map=${PROJECT_SOURCE_DIR}=.)
  if(NOT IS_CLANG)
    add_compile_options(-fpch-preprocess)
  endif()
endif()
if(SANITIZE)
  set(CMAKE_CXX_FLAGS_DEBUG "-O1 -g1")
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
  if(NOT IS_CLANG)  # with sanitizers, g++ reports uninitialized values everywhere
    add_compile_options(-Wno-maybe-uninitialized)
  endif()
  add_link_options(-fsanitize=address,undefined)
endif()

# There are four kinds of code. For each, the headers that nearly all of its files need are precompiled. Those of this
# project are rarely changed, and most of these files then have to be compiled again anyway.
set(ENGINE_HEADERS <algorithm> <any> <array> <chrono> <cmath> <coroutine> <cstdint> <filesystem> <functional> <list>
    <map> <memory> <optional> <stdexcept> <string> <string_view> <unordered_map> <utility> <variant> <vector>)
set(GAME_HEADERS ${ENGINE_HEADERS} <engine/base/Log.h> <engine/motion/Skeleton.h> <engine/scene/ComponentRegistry.h> <engine/scene/World.h>
    <engine/ui/GraphicGroup.h> <game/core/records/SharedData.h>)
set(SCREEN_HEADERS ${GAME_HEADERS} <game/framework/BaseView.h> <game/framework/SceneCalls.h> <game/protocol/records/AreaData.h>
    <game/protocol/records/AvatarData.h> <game/protocol/records/PlayerStatusData.h> <game/ui/toolkit/Pictures.h>
    <game/ui/toolkit/Styles.h> <game/ui/toolkit/YRScroll.h> <game/ui/toolkit/YRSkel.h> <game/ui/toolkit/YRThickButton.h>)
set(SANDBOX_HEADERS ${ENGINE_HEADERS} <game/protocol/ServerRequestCommand.h> <game/protocol/records/AreaData.h>)
set(GAME_USES game_core)
set(SCREEN_USES game_ui_windows)
set(SANDBOX_USES game_protocol)

# Screens and the sandbox server have no hot paths, so they are optimised for size. In tests the game isn't optimised and has
# fewer checks of pointers, which the engine's code has: either would more than double the time for compiling a screen.
set(SCREEN_OPTIONS $<$<NOT:$<CONFIG:Debug>>:-Os>)
if(SANITIZE)
  set(GAME_OPTIONS -O0 -fno-sanitize=null,alignment,object-size)
  set(SCREEN_OPTIONS ${GAME_OPTIONS})
  set(TEST_OPTIONS -O0)  # applies to the engine's tests, too, while its own code is optimised
endif()
set(SANDBOX_OPTIONS ${SCREEN_OPTIONS})

file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/Common.cpp CONTENT "")
function(read_common name kind)
  add_library(${name} OBJECT EXCLUDE_FROM_ALL ${PROJECT_BINARY_DIR}/Common.cpp)
  target_compile_options(${name} PRIVATE ${${kind}_OPTIONS})
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR})
  target_link_libraries(${name} PRIVATE ${${kind}_USES})
  target_precompile_headers(${name} PRIVATE ${${kind}_HEADERS})
  if(IS_CLANG)  # Packages change the dates of headers, but rarely their contents, which tools/setup.sh checks.
    target_compile_options(${name} PRIVATE "SHELL:-Xclang -fno-pch-timestamp")
  endif()
  if(name MATCHES "_test$")
    target_compile_options(${name} PRIVATE ${TEST_OPTIONS})
    target_link_libraries(${name} PRIVATE GTest::gmock GTest::gtest)
    target_precompile_headers(${name} PRIVATE <gmock/gmock.h>)
  endif()
  # A precompiled header contains the checkout's path, so others can't use it. But they can use what was compiled with it,
  # since ccache compares checksums.
  set_target_properties(${name} PROPERTIES CXX_COMPILER_LAUNCHER ${PROJECT_SOURCE_DIR}/tools/pch-checksum)
endfunction()
foreach(kind ENGINE GAME SCREEN SANDBOX)
  read_common(common_${kind} ${kind})
  read_common(common_${kind}_test ${kind})
endforeach()

# configure_target(target [PATH]): sets the options and the precompiled header for code in this folder.
function(configure_target target)
  set(kind ENGINE)
  if("${ARGN}" MATCHES "^sandbox")
    set(kind SANDBOX)
  elseif("${ARGN}" MATCHES "^game/(features|gallery|client)")
    set(kind SCREEN)
  elseif("${ARGN}" MATCHES "^game" AND NOT "${ARGN}" MATCHES "^game/foundation")
    set(kind GAME)
  endif()
  set(headers common_${kind})
  if(target MATCHES "_test$")
    string(APPEND headers _test)
    set(test_options ${TEST_OPTIONS})
  endif()
  target_include_directories(${target} PUBLIC ${PROJECT_SOURCE_DIR})
  target_compile_options(${target} PRIVATE ${${kind}_OPTIONS} ${test_options})
  # Written in the same way in each checkout, so that they share ccache's entries.
  set(read ${PROJECT_BINARY_DIR}/CMakeFiles/${headers}.dir/cmake_pch.hxx)
  if(IS_CLANG)
    string(APPEND read .pch)
    target_compile_options(${target} PRIVATE "SHELL:-include-pch ${read}")
  else()
    target_compile_options(${target} PRIVATE "SHELL:-include ${read}")
    string(APPEND read .gch)
  endif()
  get_target_property(sources ${target} SOURCES)
  set_property(SOURCE ${sources} APPEND PROPERTY OBJECT_DEPENDS ${read})
endfunction()

# join_sources(LIST PATH): joins small files in a list, since headers and templates take several times longer to compile than
# a screen's own code. Joined files share their anonymous namespaces. Files with COMPILE_OPTIONS of their own stay separate.
# Screens are changed most often, so fewer of them are joined, to compile less after each change.
function(join_sources list path)
  set(joined)
  set(most 20000)
  if(path MATCHES "^game/features" AND "${list}" STREQUAL "sources")
    set(most 14000)
  endif()
  set(size 0)
  foreach(source ${${list}})
    get_source_file_property(options ${source} COMPILE_OPTIONS)
    if(options)
      list(APPEND joined ${source})
      continue()
    endif()
    file(SIZE ${source} bytes)
    math(EXPR size "${size} + ${bytes}")
    if(size EQUAL bytes OR size GREATER most)
      set(size ${bytes})
      list(LENGTH joined place)
      set(file ${CMAKE_CURRENT_BINARY_DIR}/${list}${place}.cpp)
      list(APPEND joined ${file})
    endif()
    file(RELATIVE_PATH name ${PROJECT_SOURCE_DIR} ${source})
    string(APPEND ${file} "#include \"${name}\"\n")
  endforeach()
  foreach(file ${joined})
    if(DEFINED ${file})
      file(CONFIGURE OUTPUT ${file} CONTENT "${${file}}" @ONLY)
    endif()
  endforeach()
  set(${list} ${joined} PARENT_SCOPE)
endfunction()

# Counts heap allocations in tests and measures.
add_library(heap OBJECT ${PROJECT_SOURCE_DIR}/tools/heap/Heap.cpp)
configure_target(heap)

# prepare_test(NAME TARGET...): stores the targets that a test needs as its labels, from which ./test knows what to build.
# Tests that show or play something also need the assets and the content host's files, and get their path.
function(prepare_test name)
  set(environment ASAN_SYMBOLIZER_PATH=/usr/bin/llvm-symbolizer-16)
  if(name MATCHES "^engine/(render|ui|motion|media)|^game/(ui|area|avatar|features|gallery|client)")
    list(APPEND ARGN assets host)
    list(APPEND environment TOBUVESK_ASSETS=${PROJECT_BINARY_DIR}/assets)
  endif()
  set_tests_properties(${name} PROPERTIES TIMEOUT 600 LABELS "${ARGN}" ENVIRONMENT "${environment}"
                       ENVIRONMENT_MODIFICATION DISPLAY=unset:)  # so that they run in the same way with and without a display
endfunction()

# add_folder(DEPENDS engine/base ... LIBRARIES fmt::fmt ...)
#
# Defines a library of the folder's sources and a test program of its *Test.cpp files. Its *Bench.cpp files become part of
# the program `bench`, and each FlatBuffers schema *.fbs becomes a header, see add_schemas(). DEPENDS lists the folders whose
# headers this one may include, without those on which they depend in turn.
function(add_folder)
  cmake_parse_arguments(FOLDER "" "" "DEPENDS;LIBRARIES;TEST_DEPENDS" ${ARGN})
  file(RELATIVE_PATH path ${PROJECT_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  string(REPLACE "/" "_" name ${path})
  string(REPLACE "/" "_" depends "${FOLDER_DEPENDS}")
  string(REPLACE "/" "_" test_depends "${FOLDER_TEST_DEPENDS}")

  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
  set(tests ${sources})
  set(benches ${sources})
  list(FILTER tests INCLUDE REGEX "Test\\.cpp$")
  list(FILTER benches INCLUDE REGEX "Bench\\.cpp$")
  list(FILTER sources EXCLUDE REGEX "(Test|Bench|Main)\\.cpp$")
  file(GLOB_RECURSE schemas CONFIGURE_DEPENDS *.fbs)
  set(test_schemas ${schemas})
  list(FILTER schemas EXCLUDE REGEX "Test\\.fbs$")
  list(FILTER test_schemas INCLUDE REGEX "Test\\.fbs$")

  set(alone ${sources} ${tests})
  join_sources(sources ${path})
  join_sources(tests ${path})

  set(code ${name}_code)
  if(sources AND path MATCHES "^(game|sandbox)")
    # Linked as a whole: sources register components and messages by static objects, which the linker would leave out.
    add_library(${name} INTERFACE)
    target_link_libraries(${name} INTERFACE $<LINK_LIBRARY:WHOLE_ARCHIVE,${code}>)
  else()
    set(code ${name})
  endif()
  if(sources)
    add_library(${code} STATIC ${sources})
    configure_target(${code} ${path})
    add_schemas(${code} ${schemas})
    target_link_libraries(${code} PUBLIC ${depends} ${FOLDER_LIBRARIES} Threads::Threads)
  else()
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name} INTERFACE ${depends} ${FOLDER_LIBRARIES} Threads::Threads)
  endif()

  if(tests AND BUILD_TESTING)
    add_executable(${name}_test ${tests})
    configure_target(${name}_test ${path})
    add_schemas(${name}_test ${test_schemas})
    target_link_libraries(${name}_test PRIVATE ${name} ${test_depends} heap GTest::gmock GTest::gtest_main)
    # A single process for all tests of the folder: starting hundreds would take most of the time.
    add_test(NAME ${path} COMMAND ${name}_test --gtest_brief=1 WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
    prepare_test(${path} ${name}_test)
  endif()

  if(alone)  # Never built: tells editors with clangd how each of the joined files is compiled.
    add_library(${name}_alone OBJECT EXCLUDE_FROM_ALL ${alone})
    configure_target(${name}_alone ${path})
    target_link_libraries(${name}_alone PRIVATE ${name} ${test_depends} GTest::gmock)
  endif()

  string(REPLACE ";" " " line "${path} ${FOLDER_DEPENDS}")
  set_property(GLOBAL APPEND PROPERTY FOLDER_DEPENDENCIES "${line}")
  set_property(GLOBAL APPEND PROPERTY BENCH_SOURCES ${benches})
  set_property(GLOBAL APPEND PROPERTY BENCH_LIBRARIES ${name} ${test_depends})
endfunction()
