/*
 * Instantiates the model below the object, then sets shadows and the optional material on every
 * renderer of the copy; without a model nothing happens.
 */
#include "render/scenery/PlacedModel.h"

#include "engine/scene/ComponentClass.h"
#include "graphics/cameras/Renderer.h"

static const Engine::ComponentClasses<PlacedModel> placedModelClass;

void PlacedModel::OnCreate()
{
    if (!model)
        return;
    for (Engine::Renderer* renderer : model.Get()->Instantiate(&Object()).GetAllBelow<Engine::Renderer>()) {
        renderer->castsShadows = castsShadows;
        if (material)
            renderer->SetMaterial(material);
    }
}
