#pragma once
// Puts a copy of a model below its object when it is created. Scenes use it for their scenery.

#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "graphics/materials/Material.h"

class PlacedModel : public Engine::Component
{
public:
    Engine::AssetRef<Engine::Template> model;
    Engine::AssetRef<Engine::Material> material; // replaces the model's own materials; may be empty
    bool castsShadows = true;

    template <class F> static void Fields(F& f)
    {
        f("model", &PlacedModel::model);
        f("material", &PlacedModel::material);
        f("castsShadows", &PlacedModel::castsShadows);
    }

private:
    void OnCreate() override;
};
