include(GoogleTest)

# Standard and library headers that most files need. They are precompiled once for each kind of code and optimisation
# level.
set(common_headers
  <algorithm> <any> <array> <bitset> <chrono> <cmath> <coroutine> <cstdint> <deque> <filesystem> <functional> <future>
  <map> <memory> <mutex> <optional> <ranges> <set> <span> <string> <string_view> <unordered_map> <unordered_set> <utility>
  <variant> <vector> <boost/json/value.hpp> <fmt/format.h> <glm/glm.hpp> <glm/gtc/quaternion.hpp>)
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/precompiled.cpp CONTENT "")

function(use_precompiled target kind level)
  set(precompiled precompiled-${kind}${level})
  if(NOT TARGET ${precompiled})
    add_library(${precompiled} OBJECT ${CMAKE_BINARY_DIR}/precompiled.cpp)
    target_link_libraries(${precompiled} PRIVATE Boost::json fmt::fmt)
    target_compile_options(${precompiled} PRIVATE ${level})
    target_precompile_headers(${precompiled} PRIVATE ${common_headers})
    if(kind STREQUAL tests)
      target_link_libraries(${precompiled} PRIVATE GTest::gtest GTest::gmock)
      target_precompile_headers(${precompiled} PRIVATE <gtest/gtest.h> <gmock/gmock.h>)
    endif()
  endif()
  target_compile_options(${target} PRIVATE ${level})
  target_precompile_headers(${target} REUSE_FROM ${precompiled})
endfunction()

# batch_sources(RESULT ROOT files...)
#
# Joins the files of each folder below ROOT into units of at most twelve, which takes less than half the time to compile.
# Folders with fewer than six files join the next one above them. File-local names must therefore be unique among all
# that is compiled together. Unlike those of CMake's own batching, the units reach their files through a link beside
# them, so that ccache finds them again wherever the checkout and the build's folder are. Files listed in UNBATCHED are
# compiled on their own, and so are all files if BATCHES is off.
function(batch_sources result root)
  if(NOT BATCHES)
    set(${result} ${ARGN} PARENT_SCOPE)
    return()
  endif()
  set(units)
  set(rooms)
  foreach(source IN LISTS ARGN)
    file(RELATIVE_PATH path ${CMAKE_SOURCE_DIR} ${source})
    if(path IN_LIST UNBATCHED)
      list(APPEND units ${source})
      continue()
    endif()
    cmake_path(GET path PARENT_PATH room)
    list(APPEND rooms ${room})
    list(APPEND files_of_${room} ${path})
  endforeach()
  list(REMOVE_DUPLICATES rooms)

  list(SORT rooms ORDER DESCENDING) # subfolders before the folders that hold them
  foreach(room IN LISTS rooms)
    list(LENGTH files_of_${room} count)
    if(count LESS 6 AND NOT room STREQUAL root)
      cmake_path(GET room PARENT_PATH above)
      while(NOT above IN_LIST rooms AND NOT above STREQUAL root)
        cmake_path(GET above PARENT_PATH above)
      endwhile()
      list(APPEND files_of_${above} ${files_of_${room}})
      list(REMOVE_ITEM rooms ${room})
      if(NOT above IN_LIST rooms)
        list(APPEND rooms ${above})
      endif()
    endif()
  endforeach()
  list(REVERSE rooms)

  set(folder ${CMAKE_BINARY_DIR}/batches)
  file(MAKE_DIRECTORY ${folder})
  string(REGEX REPLACE "/.*" "" top ${root})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${top} ${folder}/${top} SYMBOLIC)
  foreach(room IN LISTS rooms)
    string(REPLACE / - name ${room})
    list(LENGTH files_of_${room} count)
    math(EXPR last "${count} - 1")
    math(EXPR parts "(${count} + 11) / 12")
    math(EXPR size "(${last} + ${parts}) / ${parts}") # parts of about the same size
    foreach(first RANGE 0 ${last} ${size})
      list(SUBLIST files_of_${room} ${first} ${size} batch)
      set(text "")
      foreach(path IN LISTS batch)
        string(APPEND text "#include \"${path}\"\n")
      endforeach()
      file(CONFIGURE OUTPUT ${folder}/${name}-${first}.cpp CONTENT "${text}")
      list(APPEND units ${folder}/${name}-${first}.cpp)
    endforeach()
  endforeach()
  set(${result} ${units} PARENT_SCOPE)
endfunction()

# add_tests(FOLDER USES targets...)
#
# Makes the program FOLDER-tests from the sources in tests/FOLDER, if there are any.
function(add_tests folder)
  cmake_parse_arguments(PARSE_ARGV 1 tests "" "" "USES")
  string(REPLACE / - name ${folder})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*.cpp)
  if(NOT sources)
    return()
  endif()
  batch_sources(units tests/${folder} ${sources})
  add_executable(${name}-tests ${units})
  target_link_libraries(${name}-tests PRIVATE ${tests_USES} support GTest::gtest GTest::gmock GTest::gtest_main)
  use_precompiled(${name}-tests tests "${TEST_LEVEL}")
  # By default, Mesa provides OpenGL ES 3.2, which would hide the use of anything that a 3.0 driver lacks. Its textures
  # are in this process's memory, which the system provides faster in huge pages.
  #
  # The tests are listed as soon as they are linked: two ctest at once would spoil lists of their own. CMake takes the
  # quotes off the prefix, whose space it would cut off otherwise.
  gtest_discover_tests(${name}-tests TEST_PREFIX "'${name}: '" DISCOVERY_TIMEOUT 60
                       PROPERTIES TIMEOUT 600 ENVIRONMENT MESA_GLES_VERSION_OVERRIDE=3.0
                       ENVIRONMENT_MODIFICATION GLIBC_TUNABLES=set:glibc.malloc.hugetlb=1)
endfunction()

# add_module(FOLDER [HOT] [ROOT path] [USES targets...] [LIBRARIES targets...] [PROGRAM name] [TESTS_USE targets...])
#
# Makes a library from src/FOLDER (or ROOT), its tests from tests/FOLDER, and the program from Main.cpp. For "ui/cards",
# users link the target ui-cards; the target ui-cards-code compiles the sources, which are found automatically. Headers
# are reached as "FOLDER/Header.h", through a folder with a link to this module alone.
#
# USES are passed on to whoever uses this module; LIBRARIES are for its own sources. HOT modules stay optimised in a
# QUICK build. A module is linked whole, since some of its components are named only in templates.
function(add_module folder)
  cmake_parse_arguments(PARSE_ARGV 1 module "HOT" "ROOT;PROGRAM" "USES;LIBRARIES;TESTS_USE")
  string(REPLACE / - name ${folder})
  set(path src/${folder})
  if(module_ROOT)
    set(path ${module_ROOT})
  endif()
  set(root ${CMAKE_SOURCE_DIR}/${path})
  set(level ${CODE_LEVEL})
  if(module_HOT)
    set(level ${HOT_LEVEL})
  endif()

  set(include ${CMAKE_BINARY_DIR}/include/${name})
  cmake_path(GET folder PARENT_PATH above)
  file(MAKE_DIRECTORY ${include}/${above})
  file(CREATE_LINK ${root} ${include}/${folder} SYMBOLIC)

  add_library(${name} INTERFACE)
  target_include_directories(${name} INTERFACE ${include})

  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${root}/*.cpp)
  set(main ${root}/Main.cpp)
  list(REMOVE_ITEM sources ${main})
  if(sources)
    batch_sources(units ${path} ${sources})
    add_library(${name}-code STATIC ${units})
    target_include_directories(${name}-code PRIVATE ${include})
    target_link_libraries(${name}-code PRIVATE ${module_USES} ${module_LIBRARIES})
    use_precompiled(${name}-code code "${level}")
    target_link_libraries(${name} INTERFACE "$<LINK_LIBRARY:WHOLE_ARCHIVE,${name}-code>")
  endif()
  target_link_libraries(${name} INTERFACE ${module_USES})

  if(module_PROGRAM AND EXISTS ${main})
    add_executable(${module_PROGRAM} ${main})
    target_link_libraries(${module_PROGRAM} PRIVATE ${name})
    use_precompiled(${module_PROGRAM} code "${level}")
  endif()

  if(NOT module_ROOT MATCHES ^tests/)
    add_tests(${folder} USES ${name} ${module_LIBRARIES} ${module_TESTS_USE})
  endif()
  if(TARGET ${name}-tests AND TARGET "${module_PROGRAM}")
    add_dependencies(${name}-tests ${module_PROGRAM}) # the tests run the program
  endif()
endfunction()
