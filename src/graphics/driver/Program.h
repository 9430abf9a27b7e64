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
        int textureUnit;   // only for a sampler
        glm::mat4 sent{0}; // the value sent last; a vector is in the first column
    };

    int pass;
    Keywords keywords;
    DriverObject object{DriverObject::PROGRAM};
    bool failed = false;
    std::vector<Uniform> uniforms;

    // If the code doesn't compile, logs the compiler's message and sets `failed`.
    void Compile(const std::string& shaderName, const std::string& passName, const std::string& code);
};

struct ShaderVariants : std::deque<Program>
{
};

} // namespace Engine
