# The target `bundles`, which packs content/ into the folder "assets" of the build, and what the packer needs for it.

find_program(NPM npm REQUIRED)
set(tools ${CMAKE_SOURCE_DIR}/tools/pack/package.json ${CMAKE_SOURCE_DIR}/tools/pack/package-lock.json
    ${CMAKE_SOURCE_DIR}/tools/pack/rasterise.js)
set(folder ${CMAKE_BINARY_DIR}/pack-tools)
file(MAKE_DIRECTORY ${folder})
add_custom_command(
  OUTPUT ${folder}/installed
  COMMAND ${CMAKE_COMMAND} -E copy ${tools} ${folder}
  COMMAND ${NPM} ci --ignore-scripts --no-audit --no-fund --prefer-offline --loglevel=error
  COMMAND ${CMAKE_COMMAND} -E touch ${folder}/installed
  DEPENDS ${tools}
  WORKING_DIRECTORY ${folder}
  COMMENT "Installing the rasteriser, the symbols and the fonts"
  VERBATIM)
add_custom_target(pack-tools DEPENDS ${folder}/installed)
add_dependencies(vortiglade-pack pack-tools)

# The version of a packer's step is the hash of its code, so that nobody can forget to raise it.
file(GLOB_RECURSE code CONFIGURE_DEPENDS src/baker/* src/synth/* src/pack/* src/graphics/images/AtlasPage.cpp)
add_custom_command(
  OUTPUT ${CMAKE_BINARY_DIR}/CodeHashes.cpp
  COMMAND ${CMAKE_COMMAND} -DROOT=${CMAKE_SOURCE_DIR}/src -DOUTPUT=${CMAKE_BINARY_DIR}/CodeHashes.cpp
          -P ${CMAKE_CURRENT_LIST_DIR}/HashCode.cmake -- ${code} ${tools}
  DEPENDS ${code} ${tools} ${CMAKE_CURRENT_LIST_DIR}/HashCode.cmake
  COMMENT "Hashing the packer's code"
  VERBATIM)
target_sources(pack-code PRIVATE ${CMAKE_BINARY_DIR}/CodeHashes.cpp)

# Runs the packer only if something has changed, so that a start with nothing to build doesn't wait. The packer itself
# finds out what has to be baked again. content.txt lists the files, and so changes when one is removed or moved, which
# Ninja wouldn't notice.
file(GLOB_RECURSE content CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/*)
file(GENERATE OUTPUT ${CMAKE_BINARY_DIR}/content.txt CONTENT "${content}")
add_custom_command(
  OUTPUT ${CMAKE_BINARY_DIR}/assets/packed
  COMMAND vortiglade-pack content
  COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/assets/packed
  DEPENDS vortiglade-pack ${content} ${CMAKE_BINARY_DIR}/content.txt
  WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
  COMMENT "Packing the content"
  VERBATIM)
add_custom_target(bundles ALL DEPENDS ${CMAKE_BINARY_DIR}/assets/packed)
