# One set of flags for everything: inline functions then mean the same wherever
# they are compiled, which the simulation relies on.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
file(MAKE_DIRECTORY ${CMAKE_RUNTIME_OUTPUT_DIRECTORY})
add_compile_options(-fPIC) # also for programs, which share the libraries' precompiled header

# The default build type is the one that players get. Its assertions stay on, since they cost little compared with a
# desync that nobody notices.
if(NOT CMAKE_BUILD_TYPE)
  set(CMAKE_BUILD_TYPE Optimised)
endif()
set(CMAKE_CXX_FLAGS_OPTIMISED "-g1" CACHE STRING "Flags of the build type that players get, but for its levels")

# This type has an optimisation level for each kind of code; CMake's own types have one for all. Tests spend their time
# in the code that they call, so their own code isn't optimised, which compiles faster.
if(CMAKE_BUILD_TYPE STREQUAL Optimised)
  set(HOT_LEVEL -O2)
  set(CODE_LEVEL -O2)
  set(TEST_LEVEL -O0)
  if(SANITIZE OR SANITIZE_THREADS)
    set(HOT_LEVEL -O1)
  endif()
  if(QUICK OR SANITIZE OR SANITIZE_THREADS)
    set(CODE_LEVEL -O0)
  endif()
endif()

# Archives only list their objects, which saves copying them.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcT <TARGET> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> qT <TARGET> <OBJECTS>")

# Signed integers wrap, and a product is rounded before anything is added to it:
# both players must compute the same match.
add_compile_options(-fwrapv -ffp-contract=off)
add_compile_options(-Wall -Wextra -Werror -Wsuggest-override -Wnon-virtual-dtor -Wno-missing-field-initializers)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  # Sources are compiled in batches, in which this compiler mistakes them for headers.
  add_compile_options(-Wno-subobject-linkage)
  # False alarms of this compiler's optimiser inside the standard library.
  add_compile_options(-Wno-restrict -Wno-maybe-uninitialized -Wno-stringop-overflow -Wno-stringop-overread
                      -Wno-array-bounds -Wno-dangling-pointer -Wno-free-nonheap-object)
  # GCC 13 and 14 take references that a function returns for references to its temporary arguments.
  add_compile_options(-Wno-dangling-reference)
endif()

if(SANITIZE)
  # The first finding ends the program, so that no test passes in spite of one.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
elseif(SANITIZE_THREADS)
  add_compile_options(-fsanitize=thread -fno-omit-frame-pointer -Wno-tsan) # -Wtsan warns of Asio's fences
  add_link_options(-fsanitize=thread)
endif()

include(CheckLinkerFlag)
check_linker_flag(CXX -fuse-ld=mold LINKS_WITH_MOLD) # on some shared folders, mold is there but can't write
if(LINKS_WITH_MOLD)
  add_link_options(-fuse-ld=mold)
  # Puts the libraries before a program's own objects. The linker keeps the first copy of an inline function, and the
  # copies in a test's objects aren't optimised. Other linkers need the libraries last.
  set(CMAKE_CXX_LINK_EXECUTABLE
      "<CMAKE_CXX_COMPILER> <FLAGS> <CMAKE_CXX_LINK_FLAGS> <LINK_FLAGS> -o <TARGET> <LINK_LIBRARIES> <OBJECTS>")
endif()

find_program(CCACHE ccache)
if(CCACHE)
  # Lets ccache also find objects that were compiled in other folders.
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_SLOPPINESS=pch_defines,time_macros
      CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_INODECACHE=1 ${CCACHE})
  # Otherwise ccache never finds an object that uses a precompiled header.
  add_compile_options($<$<CXX_COMPILER_ID:GNU>:-fpch-preprocess>
                      "$<$<CXX_COMPILER_ID:Clang>:SHELL:-Xclang -fno-pch-timestamp>")
endif()
