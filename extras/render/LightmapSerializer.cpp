/*
 * Copies the stored lightmap index and offset to the MeshRenderer on the same object; without a
 * renderer, Refresh does nothing.
 */
#include "extras/render/LightmapSerializer.h"

#include "engine/scene/ComponentClass.h"
#include "graphics/cameras/MeshRenderer.h"

static const Engine::ComponentClasses<LightmapSerializer, LightmapInitializer> lightmapClasses;

void LightmapSerializer::Refresh()
{
    if (auto* renderer = Object().Get<Engine::MeshRenderer>()) {
        renderer->lightmapIndex = lightmapIndex;
        renderer->lightmapScaleOffset = lightmapOffset;
    }
}
