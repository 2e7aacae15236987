# How every folder of the house is built.

find_package(Threads REQUIRED)
find_package(PkgConfig REQUIRED)
find_package(fmt REQUIRED)
find_package(pugixml REQUIRED)
find_package(GTest REQUIRED)
include(cmake/Schemas.cmake)

find_program(CCACHE ccache)
if(CCACHE)
  # Paths count from here, so that another checkout finds what this one has built.
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
      CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# A folder that nobody knows is told with the CMakeLists.txt that names it. Libraries without a target are named as "-lz".
set(CMAKE_LINK_LIBRARIES_ONLY_TARGETS ON)

# Never add -ffast-math: LocalZOrder packs its bits into subnormal floats, which that rounds to 0.
add_compile_options(-Wall -Wextra -Werror -Wno-missing-field-initializers -Werror=return-type -fno-math-errno -ffp-contract=off)
if(CMAKE_CXX_COMPILER_ID MATCHES Clang)  # from version 16 on, as phones need it
  set(IS_CLANG ON)
  add_compile_options(-Wno-overloaded-virtual -Wno-unused-lambda-capture)
else()
  add_compile_options(-Wno-subobject-linkage)  # what is joined below looks like headers to it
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
  if(NOT IS_CLANG)  # the instrumented code makes g++ see uninitialized values everywhere
    add_compile_options(-Wno-maybe-uninitialized)
  endif()
  add_link_options(-fsanitize=address,undefined)
endif()

# There are four kinds of code. The headers that nearly every file of a kind needs are read once for all of them. Those of
# the house are such as change seldom, and then most of these files anyway.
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

# Screens and the server for one player have no hot paths. Tests of the game begin sooner if nothing is made faster there,
# and handles are looked after in the engine: both would more than double what a screen takes to build.
set(SCREEN_OPTIONS $<$<NOT:$<CONFIG:Debug>>:-Os>)
if(SANITIZE)
  set(GAME_OPTIONS -O0 -fno-sanitize=null,alignment,object-size)
  set(SCREEN_OPTIONS ${GAME_OPTIONS})
  set(TEST_OPTIONS -O0)  # also for the engine, whose own code is made faster
endif()
set(SANDBOX_OPTIONS ${SCREEN_OPTIONS})

file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/Common.cpp CONTENT "")
function(read_common name kind)
  add_library(${name} OBJECT EXCLUDE_FROM_ALL ${PROJECT_BINARY_DIR}/Common.cpp)
  target_compile_options(${name} PRIVATE ${${kind}_OPTIONS})
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR})
  target_link_libraries(${name} PRIVATE ${${kind}_USES})
  target_precompile_headers(${name} PRIVATE ${${kind}_HEADERS})
  if(IS_CLANG)  # Packages bring new dates, but mostly say what they said before. Where they don't, tools/setup.sh sees to it.
    target_compile_options(${name} PRIVATE "SHELL:-Xclang -fno-pch-timestamp")
  endif()
  if(name MATCHES "_test$")
    target_compile_options(${name} PRIVATE ${TEST_OPTIONS})
    target_link_libraries(${name} PRIVATE GTest::gmock GTest::gtest)
    target_precompile_headers(${name} PRIVATE <gmock/gmock.h>)
  endif()
  # What was read names this checkout, so that it serves no other. What is built with it does: ccache knows it by a sum.
  set_target_properties(${name} PROPERTIES CXX_COMPILER_LAUNCHER ${PROJECT_SOURCE_DIR}/tools/summed)
endfunction()
foreach(kind ENGINE GAME SCREEN SANDBOX)
  read_common(common_${kind} ${kind})
  read_common(common_${kind}_test ${kind})
endforeach()

# use_house(target [PATH]): builds it as what is in that folder.
function(use_house target)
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
  # In words that are the same in each checkout, so that ccache finds what another has built.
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

# What a screen includes and instantiates takes several times longer to build than what it says itself. So small files of a
# folder are built as one, where they share what they name in namespaces without a name. One with options of its own stays
# alone. Screens are what changes most: less is built again with each of their files.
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

# Counts what takes memory, in tests and measures.
add_library(heap OBJECT ${PROJECT_SOURCE_DIR}/tools/heap/Heap.cpp)
use_house(heap)

# prepare_test(NAME TARGET...): the targets that it needs are its labels, by which ./test knows what to build. Only who
# shows or plays something needs the assets, and the host beside them. It is told where they are.
function(prepare_test name)
  set(environment ASAN_SYMBOLIZER_PATH=/usr/bin/llvm-symbolizer-16)
  if(name MATCHES "^engine/(render|ui|motion|media)|^game/(ui|area|avatar|features|gallery|client)")
    list(APPEND ARGN assets host)
    list(APPEND environment TOBUVESK_ASSETS=${PROJECT_BINARY_DIR}/assets)
  endif()
  set_tests_properties(${name} PROPERTIES TIMEOUT 600 LABELS "${ARGN}" ENVIRONMENT "${environment}"
                       ENVIRONMENT_MODIFICATION DISPLAY=unset:)  # so that they run the same everywhere
endfunction()

# add_folder(DEPENDS engine/base ... LIBRARIES fmt::fmt ...)
#
# The folder's sources become one library, its *Test.cpp files one test program. What is in its *Bench.cpp files goes
# into the program `bench`. Each FlatBuffers schema *.fbs becomes a header, see add_schemas. DEPENDS names all folders
# whose headers it may include, besides those that they depend on.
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
    # Linked whole: what layouts and messages name is made known by the sources themselves, and nobody calls them.
    add_library(${name} INTERFACE)
    target_link_libraries(${name} INTERFACE $<LINK_LIBRARY:WHOLE_ARCHIVE,${code}>)
  else()
    set(code ${name})
  endif()
  if(sources)
    add_library(${code} STATIC ${sources})
    use_house(${code} ${path})
    add_schemas(${code} ${schemas})
    target_link_libraries(${code} PUBLIC ${depends} ${FOLDER_LIBRARIES} Threads::Threads)
  else()
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name} INTERFACE ${depends} ${FOLDER_LIBRARIES} Threads::Threads)
  endif()

  if(tests AND BUILD_TESTING)
    add_executable(${name}_test ${tests})
    use_house(${name}_test ${path})
    add_schemas(${name}_test ${test_schemas})
    target_link_libraries(${name}_test PRIVATE ${name} ${test_depends} heap GTest::gmock GTest::gtest_main)
    # One process for all of them: hundreds would spend most of their time on starting.
    add_test(NAME ${path} COMMAND ${name}_test --gtest_brief=1 WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
    prepare_test(${path} ${name}_test)
  endif()

  if(alone)  # Nothing builds these: they tell editors how each of the joined files is read.
    add_library(${name}_alone OBJECT EXCLUDE_FROM_ALL ${alone})
    use_house(${name}_alone ${path})
    target_link_libraries(${name}_alone PRIVATE ${name} ${test_depends} GTest::gmock)
  endif()

  string(REPLACE ";" " " arrows "${path} ${FOLDER_DEPENDS}")
  set_property(GLOBAL APPEND PROPERTY HOUSE_FOLDERS "${arrows}")
  set_property(GLOBAL APPEND PROPERTY HOUSE_BENCHES ${benches})
  set_property(GLOBAL APPEND PROPERTY HOUSE_BENCH_LIBRARIES ${name} ${test_depends})
endfunction()
