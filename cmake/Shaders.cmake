# Adds the text of the files in content/shaders to the graphics module. Including this file adds the build step, which
# then runs the same file as a script.

if(NOT CMAKE_SCRIPT_MODE_FILE)
  set(folder ${CMAKE_SOURCE_DIR}/content/shaders)
  set(output ${CMAKE_BINARY_DIR}/ShaderFiles.cpp)
  file(GLOB_RECURSE shaders CONFIGURE_DEPENDS ${folder}/*.shader ${folder}/*.glsl)
  add_custom_command(OUTPUT ${output} DEPENDS ${shaders} ${CMAKE_CURRENT_LIST_FILE} VERBATIM
                     COMMAND ${CMAKE_COMMAND} -Dfolder=${folder} -Doutput=${output} -P ${CMAKE_CURRENT_LIST_FILE})
  target_sources(graphics-code PRIVATE ${output})
  return()
endif()

file(GLOB_RECURSE shaders RELATIVE ${folder} ${folder}/*.shader ${folder}/*.glsl)
set(code "#include \"graphics/driver/ShaderFiles.h\"\n\nstatic constexpr Engine::ShaderFile files[] = {\n")
foreach(path IN LISTS shaders)
  file(READ ${folder}/${path} text)
  string(APPEND code "{\"${path}\", R\"shader(${text})shader\"},\n")
endforeach()
string(APPEND code "};\n\nstd::span<const Engine::ShaderFile> Engine::ShaderFiles() { return files; }\n")
file(WRITE ${output} "${code}")
