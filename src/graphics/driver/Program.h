#pragma once
// One pass of a shader with one set of keywords, as the driver has compiled it. For src/graphics only.

#include "graphics/driver/DriverObject.h"
#include "graphics/materials/ShaderValues.h"

#include <deque>

namespace Engine {

struct Program
{
    struct Uniform
    {
        ShaderProperty property;
        int location;
        unsigned type;
        int textureUnit;   // of a sampler
        glm::mat4 sent{0}; // what the driver has; a vector is its first column
    };

    int pass;
    Keywords keywords;
    DriverObject object{DriverObject::PROGRAM};
    bool failed = false;
    std::vector<Uniform> uniforms;

    // Logs the compiler's complaint and sets `failed` if the code is wrong.
    void Compile(const std::string& shaderName, const std::string& passName, const std::string& code);
};

struct ShaderVariants : std::deque<Program>
{
};

} // namespace Engine
