#pragma once
// The base of particles, trails and flares: flat pieces of sprites, built in the world's space for each camera. Light
// and smoke share one shader, so all that use the same atlas and the default material are drawn in one call.

#include "graphics/cameras/Renderer.h"
#include "graphics/images/Sprite.h"

namespace Engine {

class QuadRenderer : public Renderer
{
public:
    float glow = 0; // 0 covers what is behind, 1 only adds light

    QuadRenderer() { castsShadows = receivesShadows = false; }

    template <class F> static void Fields(F& f)
    {
        f("materials", &QuadRenderer::materials);
        f("sortingOrder", &QuadRenderer::sortingOrder);
        f("glow", &QuadRenderer::glow);
    }

protected:
    // Gives the mesh room for `count` quads. Each has four vertices, from its bottom left corner clockwise.
    Vertex* ResizeQuads(size_t count);

    // Without a sprite, quads are white all over.
    static Rect UvOf(const Sprite* sprite) { return sprite ? sprite->Uv() : Rect{0, 0, 1, 1}; }
    Pixel Surface() const { return ToPixel(glm::vec4(0, glow, 0, 1)); }

    void AddQuads(DrawList& list, size_t first, size_t count, const Sprite* sprite, const glm::vec3& center);

private:
    Mesh mesh;
};

} // namespace Engine
