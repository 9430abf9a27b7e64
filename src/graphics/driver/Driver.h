#pragma once
// The only class that calls OpenGL ES 3.0. It exists as long as there is a context. Only src/graphics uses it, and the
// window, which makes its own context. It sends textures, meshes and shaders when they are first needed, and only state
// that has changed.
//
// Areas are (x, y, width, height) in pixels from the bottom left.

#include "graphics/driver/Program.h"
#include "graphics/images/RenderTexture.h"
#include "graphics/materials/Shader.h"
#include "graphics/meshes/Mesh.h"

namespace Engine {

struct DriverCall
{
    const Mesh& mesh;
    SubMesh range;
    const Shader& shader;
    int pass;
    Keywords keywords;
    // The shader takes each value from the first entry that has it, else from ShaderGlobals. Any entry may be null.
    std::array<const ShaderValues*, 3> values;
    const Texture* mainTexture = nullptr;
    std::optional<glm::ivec4> scissor;
    bool mirrored = false;
};

class Driver
{
public:
    static constexpr const char* TOO_OLD = "the graphics driver is too old: the game needs OpenGL ES 3.0";

    static void Open();  // to be called once the context is current
    static void Close(); // to be called before the context ends
    static void Finish();
    static Driver* Current();
    static int ContextNumber(); // a new number for each context; 0 without one

    static void Evict(const Texture& texture) { texture.stored.Release(); } // frees its memory until it is next drawn

    std::string DeviceName() const;
    bool SupportsHalfFloat() const;

    void Bind(RenderTexture& target, std::optional<glm::ivec4> viewport = {});
    void Clear(std::optional<Color> color); // clears depth and stencil too, but only within the viewport
    void Draw(const DriverCall& call);
    void Resolve(RenderTexture& multisampled, RenderTexture& target, const glm::ivec4& area);
    Picture Read(RenderTexture& source);

    // Fills the window's own framebuffer: the source in the area, and the colour around it.
    void Present(RenderTexture& source, const glm::ivec4& area, const Color& surround);

private:
    struct PassState
    {
        Blend blend;
        Cull cull;
        bool testsDepth, writesDepth, writesColor, mirrored;
        int layer;

        bool operator==(const PassState&) const = default;
    };

    const Program* UseProgram(const DriverCall& call);
    void SendValue(Program::Uniform& uniform, const DriverCall& call);
    void SetState(const PassState& wanted);
    void SetScissor(const std::optional<glm::ivec4>& area);

    void BindMesh(const Mesh& mesh);
    void BindTexture(const Texture& texture, int unit);
    void SendRows(const Texture& texture, int first, int end);
    void SendCube(const Texture& texture);
    unsigned FramebufferOf(RenderTexture& target);

    std::optional<PassState> state;
    std::optional<glm::ivec4> scissor;
    glm::ivec4 viewport{0};
    bool viewportIsWhole = true;
    std::shared_ptr<Texture> blank = std::make_shared<Texture>(Picture(1, 1));
    std::vector<Pixel> rows; // a buffer for the texture rows that are being sent
};

} // namespace Engine
