#pragma once
// A program for the graphics driver, from a ".shader" file: GLSL ES 3.00 for both stages, with a few lines in a syntax
// of our own. content/shaders/README.md describes them and lists the shaders. The files are built into the program, so
// that shaders are available before any bundle. A shader lives for the whole run; each variant is compiled when it is
// first drawn.
//
// For flat things there are "Tzor/UI/Regular", "Tzor/UI/Desaturate", "Tzor/UI/NoBlend", "Tzor/UI/Additive",
// "Tzor/Particles/Alpha Blended" and "Tzor/Particles/Additive": each draws "_MainTex" times the vertices' colours.

#include "graphics/materials/ShaderValues.h"

#include <optional>

namespace Engine {

// Lower queues are drawn first. Queues above LAST_OPAQUE are sorted as transparent: see Renderer.
namespace RenderQueue {
constexpr int BACKGROUND = 1000;
constexpr int OPAQUE = 2000;
constexpr int LAST_OPAQUE = 2500;
constexpr int TRANSPARENT = 3000;
} // namespace RenderQueue

// Shaders output colours that are multiplied by their alpha.
enum class Blend
{
    OFF,
    ALPHA,
    ADD,
    MULTIPLY,
};

enum class Cull
{
    BACK,
    FRONT,
    OFF,
};

struct ShaderPass
{
    std::string name; // a macro of this name is defined while the pass is compiled
    Blend blend = Blend::OFF;
    Cull cull = Cull::BACK;
    bool testsDepth = true;
    bool writesDepth = true;
    bool writesColor = true;
    int layer = 0;            // above 0: draws each pixel only once, and only where all lower layers have drawn
    std::optional<int> queue; // replaces the material's queue
    Keywords needs;           // cameras draw this pass only if these keywords are on
};

struct ShaderVariants;

class Shader
{
public:
    // The highest level of detail, unless ShaderGlobals::maximumLod is lower. A level is the sum of the keywords that
    // it switches on: 200 for LOD_REGULAR, 400 for LOD_SHADOWS and 800 for LOD_OUTLINE.
    int maximumLod = ShaderGlobals::NO_LOD_LIMIT;

    // Throws std::runtime_error if a line that begins with "@" is wrong or missing.
    explicit Shader(std::string_view source);
    ~Shader();

    static Shader* Find(std::string_view name); // null if there is none
    static std::vector<Shader*> All();
    static Shader& Add(std::string_view source); // makes a shader; if the name is taken, returns the older one

    const std::string& Name() const { return name; }
    int Queue() const { return queue; }
    const ShaderValues& Defaults() const { return defaults; }
    const std::vector<ShaderPass>& Passes() const { return passes; }
    const Keywords& DefaultKeywords() const { return defaultKeywords; }

    // The keywords of the material, of the globals and of the level of detail, as far as this shader uses them.
    Keywords ActiveKeywords(const Keywords& ofMaterial) const;

private:
    friend class Driver;

    void ReadSource(std::string_view source, int depth);
    void ReadLine(std::string_view line, int depth);

    std::string name;
    int queue = RenderQueue::OPAQUE;
    ShaderValues defaults;
    std::vector<ShaderPass> passes;
    ShaderValues globalDefaults; // for globals that nobody has set
    Keywords known;
    Keywords defaultKeywords;
    std::string code;
    std::unique_ptr<ShaderVariants> variants;
};

} // namespace Engine
