#pragma once
// Makes, shares and ends the effects of all UIFXControllers; screens talk to those. It is made from
// "Krel/FX/UIFXManager" at its first use and lives for the whole run.

#include "engine/scene/Singleton.h"
#include "graphics/cameras/Camera.h"
#include "ui/framework/effects/UIFXController.h"

#include <map>

class FX;

namespace Krel::UI {

// The stage of one effect that is shown through a render texture.
class UIFXGroup : public Engine::Component
{
public:
    Engine::SceneObject& GetFXContainer() const { return fxContainer ? *fxContainer.Get() : Object(); }

    // Makes the texture once, and has the camera draw into it. Whoever shows it keeps it alive.
    void SetUpRenderTexture(glm::ivec2 size);
    void SetRawImageTexture(const UIFXController& controller);

    template <class F> static void Fields(F& f)
    {
        f("camera", &UIFXGroup::camera);
        f("fxContainer", &UIFXGroup::fxContainer);
    }

private:
    Engine::Handle<Engine::Camera> camera;
    Engine::Handle<Engine::SceneObject> fxContainer;
    std::shared_ptr<Engine::RenderTexture> renderTexture;
};

class UIFXManager : public Engine::Singleton<UIFXManager>
{
public:
    static constexpr int RENDER_CAMERA_OFFSET = 100; // between the heights of groups

    static UIFXManager* Instance(); // null while its template can't be loaded

    void PlayEC(UIFXController& controller);
    void StopEC(UIFXController& controller);
    bool IsECLooping(const UIFXController& controller) const;
    bool IsECFinished(const UIFXController& controller) const; // also if it doesn't play at all
    void HideEC(const UIFXController& controller) const;       // it still takes its time to finish

    int GetAvailableYPosition() const; // the lowest that no group has

    template <class F> static void Fields(F& f) { f("fxGroupContainer", &UIFXManager::fxGroupContainer); }

private:
    // Shared by all controllers of one group.
    struct FXConfig
    {
        Engine::Handle<FX> effect;
        Engine::Handle<UIFXGroup> group; // none for a direct effect
        std::string key;                 // of the group: the effect and the resolution
        int yPosition = 0;
    };

    std::shared_ptr<FXConfig> JoinGroup(UIFXController& controller);
    std::shared_ptr<FXConfig> MakeGroup(const std::string& effectId, std::string key);
    static void SetUpRenderTexture(UIFXController& controller);
    FX* EffectOf(const UIFXController& controller) const;

    Engine::Handle<Engine::SceneObject> fxGroupContainer;
    std::map<const UIFXController*, std::shared_ptr<FXConfig>> playing; // a controller leaves before it ends
};

// What both players of effects do with one.
FX* StartUIEffect(std::string_view id, Engine::SceneObject& target, bool useFXCache); // null if it can't be loaded
void EndUIEffect(FX* effect);      // its particles live out their time
bool HasUIEffectEnded(FX* effect); // also if it is null

} // namespace Krel::UI
