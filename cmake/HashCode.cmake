# cmake -DROOT=folder -DOUTPUT=file -P HashCode.cmake -- FILES...
#
# Lists the files' hashes. The packer repeats the steps whose code has changed (src/pack/output/Digest.cpp).
set(text "#include <string_view>\n#include <vector>\nnamespace Pack {\n")
string(APPEND text "extern const std::vector<std::pair<std::string_view, std::string_view>> codeHashes = {\n")
math(EXPR last "${CMAKE_ARGC} - 1")
foreach(index RANGE 6 ${last})
  file(SHA256 ${CMAKE_ARGV${index}} hash)
  file(RELATIVE_PATH path ${ROOT} ${CMAKE_ARGV${index}})
  string(APPEND text "    {\"${path}\", \"${hash}\"},\n")
endforeach()
file(WRITE ${OUTPUT} "${text}};\n}\n")
