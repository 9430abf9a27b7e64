include(GoogleTest)

# Standard and library headers that most files need, compiled once.
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/precompiled.cpp CONTENT "")
add_library(precompiled OBJECT ${CMAKE_BINARY_DIR}/precompiled.cpp)
target_link_libraries(precompiled PRIVATE Boost::json fmt::fmt)
target_precompile_headers(precompiled PRIVATE
  <algorithm> <array> <chrono> <cmath> <cstdint> <functional> <map> <memory> <optional> <set> <span> <string>
  <string_view> <unordered_map> <utility> <variant> <vector> <boost/json.hpp> <fmt/format.h>)

# add_module(NAME [ROOT FOLDER] [USES targets...] [PROGRAM name])
#
# Makes the library NAME from src/NAME (or ROOT), its tests from tests/NAME, and
# the program from Main.cpp. Sources are found by themselves. Headers are reached
# as "NAME/Header.h", through a folder with a link to this module alone.
function(add_module name)
  cmake_parse_arguments(PARSE_ARGV 1 module "" "ROOT;PROGRAM" "USES")
  set(root ${CMAKE_SOURCE_DIR}/src/${name})
  if(module_ROOT)
    set(root ${CMAKE_SOURCE_DIR}/${module_ROOT})
  endif()

  set(include ${CMAKE_BINARY_DIR}/include/${name})
  file(MAKE_DIRECTORY ${include})
  file(CREATE_LINK ${root} ${include}/${name} SYMBOLIC)

  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${root}/*.cpp)
  set(main ${root}/Main.cpp)
  list(REMOVE_ITEM sources ${main})
  if(sources)
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${include})
    target_link_libraries(${name} PUBLIC ${module_USES})
    target_precompile_headers(${name} REUSE_FROM precompiled)
  else()
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${include})
    target_link_libraries(${name} INTERFACE ${module_USES})
  endif()

  if(module_PROGRAM)
    add_executable(${module_PROGRAM} ${main})
    target_link_libraries(${module_PROGRAM} PRIVATE ${name})
    target_precompile_headers(${module_PROGRAM} REUSE_FROM precompiled)
  endif()

  file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${name}/*.cpp)
  if(tests)
    add_executable(${name}-tests ${tests})
    target_link_libraries(${name}-tests PRIVATE ${name} GTest::gtest GTest::gmock GTest::gtest_main)
    target_compile_definitions(${name}-tests PRIVATE SOURCE_FOLDER="${CMAKE_SOURCE_DIR}" PROGRAM_FOLDER="${CMAKE_RUNTIME_OUTPUT_DIRECTORY}")
    target_precompile_headers(${name}-tests REUSE_FROM precompiled)
    if(module_PROGRAM)
      add_dependencies(${name}-tests ${module_PROGRAM}) # they run it
    endif()
    gtest_discover_tests(${name}-tests TEST_PREFIX "${name}: " DISCOVERY_MODE PRE_TEST PROPERTIES TIMEOUT 300)
  endif()
endfunction()
