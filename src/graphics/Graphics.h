#pragma once
// Drawing that isn't bound to one camera. A Window or a HeadlessContext provides the graphics context. Without one,
// everything here still works but makes no pixels: the cameras run their hooks, cull, sort and count. Main thread only.

#include "graphics/images/RenderTexture.h"

#include <string>
#include <vector>

namespace Engine {

class Material;

struct DrawCounts
{
    int drawCalls = 0;
    int triangles = 0;
};

class Graphics
{
public:
    static bool HasContext();
    static std::string DeviceName(); // the name that the driver gives; empty without a context
    static bool SupportsHalfFloat();

    // The picture into which cameras without a target draw, and which the window shows. It has the size of the Screen.
    // Don't store the reference.
    static RenderTexture& ScreenTarget();

    // Draws all enabled cameras into their targets. The world does so in every frame.
    static void RenderCameras();

    // Draws the current scene, even while frames are skipped, and returns the screen's picture.
    static Picture TakePicture();

    // Stretches the source over the target, or over the target's `area` (x, y, width and height in pixels). With a
    // material, one pass of it draws the source as its "_MainTex".
    static void Blit(const Texture& source, RenderTexture& target);
    static void Blit(const Texture& source, RenderTexture& target, const Material& material, int pass = 0,
                     std::optional<glm::ivec4> area = {});
    static void Clear(RenderTexture& target, const Color& color);

    static void Finish(); // waits until the driver has drawn, for measurements

    // If true, the world's frames only count their draws. For tests that rarely need a picture.
    static inline bool skipsFrames = false;
    static void KeepNextFrame(); // draws the next frame even while frames are skipped, to capture it

    static DrawCounts Counts(); // draws and triangles in the last frame

    static inline std::vector<std::shared_ptr<Texture>> lightmaps; // of the scene; see Renderer
};

} // namespace Engine
