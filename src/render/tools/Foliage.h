#pragma once
// Rows of trees and bushes as pictures that lean back to face the battle's camera: two triangles for a plant whose
// model has thousands. All of them are one mesh, made once, so their sprites must lie on one page of an atlas.

#include "graphics/cameras/MeshRenderer.h"
#include "graphics/images/Sprite.h"

class Foliage : public Engine::MeshRenderer
{
public:
    struct Row
    {
        std::vector<Engine::AssetRef<Engine::Sprite>> sprites; // each plant takes one of them
        int count = 1;
        glm::vec2 from{0, 0};  // x and z of the feet of the first plant...
        glm::vec2 to{0, 0};    // ...and of the last
        glm::vec2 width{1, 1}; // least and most
        float jitter = 0.3f;   // how far a plant may stand off its place
        bool mirrored = false; // a second row stands at -x

        template <class F> static void Fields(F& f)
        {
            f("sprites", &Row::sprites);
            f("count", &Row::count);
            f("from", &Row::from);
            f("to", &Row::to);
            f("width", &Row::width);
            f("jitter", &Row::jitter);
            f("mirrored", &Row::mirrored);
        }
    };

    std::vector<Row> rows;
    float pitch = 54; // degrees at which the camera looks down, toward +z

    template <class F> static void Fields(F& f)
    {
        Renderer::Fields(f);
        f("rows", &Foliage::rows);
        f("pitch", &Foliage::pitch);
    }

private:
    void OnCreate() override;
};
