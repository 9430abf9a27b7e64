/*
 * Builds one program from a single source text, which is compiled twice: once with VERTEX defined
 * and once with FRAGMENT. After linking, it asks the driver for the active uniforms and records
 * where each is and which texture unit a sampler reads.
 */
#include "graphics/driver/Program.h"

#include "engine/Log.h"

#include <epoxy/gl.h>

namespace Engine {
namespace {

// Compiles one stage. Returns the compiler's message if that fails, else nothing.
std::string AttachStage(GLuint program, GLenum stage, const std::string& source)
{
    const GLuint shader = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    char complaint[1024] = "";
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (!compiled)
        glGetShaderInfoLog(shader, sizeof complaint, nullptr, complaint);
    glAttachShader(program, shader);
    // This only marks the shader for deletion. It lives on while it is attached to the program.
    glDeleteShader(shader);
    return complaint;
}

} // namespace

// The keywords must be set before this call, since they become #defines. GLSL wants #version ahead
// of them, so the head comes first and the code last.
void Program::Compile(const std::string& shaderName, const std::string& passName, const std::string& code)
{
    // Lower precision is slower on the software driver, and too coarse for world positions.
    std::string head = fmt::format("#version 300 es\nprecision highp float;\n#define {}\n", passName);
    for (const std::string& keyword : keywords.Names())
        head += fmt::format("#define {}\n", keyword);

    const GLuint name = object.Make();
    std::string complaint = AttachStage(name, GL_VERTEX_SHADER, head + "#define VERTEX\n" + code);
    complaint += AttachStage(name, GL_FRAGMENT_SHADER, head + "#define FRAGMENT\n" + code);
    // A stage that failed makes the link fail too, so the link status alone decides. If both
    // stages compiled, the linker's own message is logged.
    glLinkProgram(name);
    GLint linked = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &linked);
    failed = !linked;
    uniforms.clear();
    if (failed) {
        char linkComplaint[1024] = "";
        glGetProgramInfoLog(name, sizeof linkComplaint, nullptr, linkComplaint);
        LogError("the shader {} ({}) doesn't compile: {}", shaderName, passName,
                 complaint.empty() ? linkComplaint : complaint);
        return;
    }

    // glUniform1i below writes to the program in use.
    glUseProgram(name);
    GLint count = 0;
    int textureUnits = 0;
    glGetProgramiv(name, GL_ACTIVE_UNIFORMS, &count);
    for (int index = 0; index < count; ++index) {
        char uniformName[128];
        GLint size;
        GLenum type;
        glGetActiveUniform(name, index, sizeof uniformName, nullptr, &size, &type, uniformName);
        const int location = glGetUniformLocation(name, uniformName);
        uniforms.push_back({ShaderProperty(uniformName), location, type, textureUnits});
        // Only samplers use up a unit. For a sampler, a vector and another sampler the recorded
        // units are 0, 1 and 1, and the vector's number has no meaning.
        if (type == GL_SAMPLER_2D || type == GL_SAMPLER_CUBE)
            glUniform1i(location, textureUnits++);
    }
}

} // namespace Engine
