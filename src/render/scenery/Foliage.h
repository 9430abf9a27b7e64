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
        std::vector<Engine::AssetRef<Engine::Sprite>> sprites; // the pictures to choose from for each plant
        int count = 1;
        glm::vec2 from{0, 0};  // where the first plant stands: x and z
        glm::vec2 to{0, 0};    // where the last plant stands
        glm::vec2 width{1, 1}; // the least and the greatest width of a plant
        float jitter = 0.3f;   // how far a plant may be from its regular position in the row
        bool mirrored = false; // adds a second row at -x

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
    float pitch = 54; // degrees by which the camera looks down, towards +z

    template <class F> static void Fields(F& f)
    {
        Renderer::Fields(f);
        f("rows", &Foliage::rows);
        f("pitch", &Foliage::pitch);
    }

private:
    void OnCreate() override;
};
