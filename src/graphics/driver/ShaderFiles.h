#pragma once
// The files of content/shaders, which the build writes into the program (cmake/Shaders.cmake).

#include <span>
#include <string_view>

namespace Engine {

struct ShaderFile
{
    std::string_view path; // such as "include/common.glsl"
    std::string_view text;
};

std::span<const ShaderFile> ShaderFiles();

} // namespace Engine
