# Installs the package that tests/net/socketio/peer.js needs into the build
# folder, before the tests are built.
find_program(NPM npm REQUIRED)
set(package ${CMAKE_CURRENT_LIST_DIR}/package.json ${CMAKE_CURRENT_LIST_DIR}/package-lock.json)
set(folder ${CMAKE_BINARY_DIR}/socketio)
file(MAKE_DIRECTORY ${folder})

add_custom_command(
  OUTPUT ${folder}/installed
  COMMAND ${CMAKE_COMMAND} -E copy ${package} ${folder}
  COMMAND ${NPM} ci --ignore-scripts --no-audit --no-fund --loglevel=error
  COMMAND ${CMAKE_COMMAND} -E touch ${folder}/installed
  DEPENDS ${package}
  WORKING_DIRECTORY ${folder}
  COMMENT "Installing socket.io for the tests"
  VERBATIM)
add_custom_target(socketio DEPENDS ${folder}/installed)

add_dependencies(net-tests socketio)
add_dependencies(app-tests socketio)
