/*
 * Copies the stored lightmap index and offset to the mesh renderer on the same object; without a
 * renderer, Refresh does nothing.
 */
#include "render/tools/LightmapSerializer.h"

#include "engine/ComponentClass.h"
#include "graphics/MeshRenderer.h"

static const Engine::ComponentClasses<LightmapSerializer, LightmapInitializer> lightmapClasses;

void LightmapSerializer::Refresh()
{
    if (auto* renderer = Object().Get<Engine::MeshRenderer>()) {
        renderer->lightmapIndex = lightmapIndex;
        renderer->lightmapScaleOffset = lightmapOffset;
    }
}
