#pragma once
// Draws the picture of a camera: collects the renderers' draws, sorts the passes of all of them, and sends them to the
// driver. All cameras share one CameraPass, so that its lists keep their memory. For src/graphics only.

#include "graphics/Graphics.h"
#include "graphics/cameras/Camera.h"
#include "graphics/cameras/Renderer.h"

namespace Engine {

class Driver;

class CameraPass : public Tracked
{
public:
    DrawCounts counts;
    bool keepsNextFrame = false;

    static CameraPass& Instance();
    static void JoinWorld(); // from now on the world's frames draw the cameras

    Driver* ActiveDriver() const; // null without a context, and within a frame that is skipped

    void RenderAll();
    void Render(Camera& camera, const Shader* replacement);

private:
    // One pass of one draw.
    struct Step
    {
        const DrawList::Entry* entry;
        const Shader* shader;
        int pass;
        Keywords keywords;
        std::tuple<bool, int, int, float, int> order;
    };

    void OnFrame();
    void DrawWithEffects(Camera& camera, RenderTexture& target, int effectCount, const Shader* replacement);
    void DrawSmoothed(const Camera& camera, RenderTexture& target, const Shader* replacement);
    void DrawScene(const Camera& camera, RenderTexture& target, const Shader* replacement);
    void Collect(const Camera& camera);
    void Sort(const Shader* replacement);
    void Submit(std::span<const Step> run, const Rect& viewport);
    static bool CanJoin(const Step& a, const Step& b);

    DrawList list;
    std::vector<Step> steps;
    std::vector<Handle<Camera>> cameras;
    ShaderValues frameValues; // values that the engine itself gives to shaders
    Mesh joined;
    bool skipping = false;
};

} // namespace Engine
