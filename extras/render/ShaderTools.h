#pragma once
// Components for work on shaders, which are put into a scene by hand.

#include "engine/scene/Codecs.h"
#include "graphics/cameras/Renderer.h"

// The keys 1 to 5, or a touch with that many fingers, switch a shader feature on or off for all materials that don't
// have it themselves. 6 switches the default features on.
class ShaderSwitchingController : public Engine::Component
{
    void OnStart() override;
    void OnUpdate() override;

    int maxFingerCount = 0; // of the present touch
};

// Passes its object's position to a material in every frame.
class SendObjectPosToMaterial : public Engine::Component
{
public:
    Engine::AssetRef<Engine::Material> targetMaterial;
    std::string materialGlobalName = "_ObjectPos";

    template <class F> static void Fields(F& f)
    {
        f("targetMaterial", &SendObjectPosToMaterial::targetMaterial);
        f("materialGlobalName", &SendObjectPosToMaterial::materialGlobalName);
    }

private:
    void OnUpdate() override;
};

// Shows the normals of its object's mesh, one unit long, while the keyword "EDITOR" is on.
class DebugNormals : public Engine::Renderer
{
public:
    Engine::Color col{1, 0, 0, 1};

    template <class F> static void Fields(F& f) { f("col", &DebugNormals::col); }

private:
    void Collect(Engine::DrawList& list) override;

    Engine::Mesh lines;
};

// The space key switches between two pairs of components. The first press enables the even pair.
class ComponentToggle : public Engine::Component
{
public:
    Engine::Handle<Engine::Component> odd1, odd2, even1, even2;

    template <class F> static void Fields(F& f)
    {
        f("odd1", &ComponentToggle::odd1);
        f("odd2", &ComponentToggle::odd2);
        f("even1", &ComponentToggle::even1);
        f("even2", &ComponentToggle::even2);
    }

private:
    void OnUpdate() override;

    bool showsEven = false;
};
