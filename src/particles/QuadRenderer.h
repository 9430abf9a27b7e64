#pragma once
// The base of the renderers of particles, trails and flares. They draw quads, whose corners are computed in world space
// for each camera. Quads with the default material and the same texture are drawn in one call, whatever their glow.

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

    // Without a sprite, quads have no texture and show only their colour.
    static Rect UvOf(const Sprite* sprite) { return sprite ? sprite->Uv() : Rect{0, 0, 1, 1}; }
    Pixel Surface() const { return ToPixel(glm::vec4(0, glow, 0, 1)); }

    void AddQuads(DrawList& list, size_t first, size_t count, const Sprite* sprite, const glm::vec3& center);

private:
    Mesh mesh;
};

} // namespace Engine
