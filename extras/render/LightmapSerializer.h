#pragma once
// When it starts, tells the MeshRenderer of the same object which part of which lightmap to use.

#include "engine/scene/Codecs.h"

class LightmapSerializer : public Engine::Component
{
public:
    int lightmapIndex = 0;
    glm::vec4 lightmapOffset{0}; // scale in x and y, offset in z and w

    void Refresh();

    template <class F> static void Fields(F& f)
    {
        f("lightmapIndex", &LightmapSerializer::lightmapIndex);
        f("lightmapOffset", &LightmapSerializer::lightmapOffset);
    }

private:
    void OnStart() override { Refresh(); }
};

// Marks a level that has lightmaps.
class LightmapInitializer : public Engine::Component
{
};
