#pragma once
// Makes, shares and ends the effects of all UIFXControllers. Screens use only the controllers. The manager is made from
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

    // Makes the texture if there is none yet, and has the camera draw into it.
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
    static constexpr int RENDER_CAMERA_OFFSET = 100; // vertical distance between groups, in world units

    static UIFXManager* Instance(); // null as long as its template can't be loaded

    void PlayEC(UIFXController& controller);
    void StopEC(UIFXController& controller);
    bool IsECLooping(const UIFXController& controller) const;
    bool IsECFinished(const UIFXController& controller) const; // true also if the controller plays no effect at all
    void HideEC(const UIFXController& controller) const;       // makes the effect invisible; it still plays to its end

    int GetAvailableYPosition() const; // the lowest height at which no group plays

    template <class F> static void Fields(F& f) { f("fxGroupContainer", &UIFXManager::fxGroupContainer); }

private:
    // An effect that plays. All controllers that show the same group share its FXConfig.
    struct FXConfig
    {
        Engine::Handle<FX> effect;
        Engine::Handle<UIFXGroup> group; // the stage of the effect; none if it is drawn directly
        std::string key;                 // identifies the group: the effect's id and the resolution
        int yPosition = 0;
    };

    std::shared_ptr<FXConfig> JoinGroup(UIFXController& controller);
    std::shared_ptr<FXConfig> MakeGroup(const std::string& effectId, std::string key);
    static void SetUpRenderTexture(UIFXController& controller);
    FX* EffectOf(const UIFXController& controller) const;

    Engine::Handle<Engine::SceneObject> fxGroupContainer;
    std::map<const UIFXController*, std::shared_ptr<FXConfig>> playing; // a controller's OnDestroy removes its entry
};

// These start and end a single effect of a screen, without a UIFXController.
FX* StartUIEffect(std::string_view id, Engine::SceneObject& target, bool useFXCache); // null if it can't be loaded
void EndUIEffect(FX* effect);      // stops emitting; existing particles stay until their time is over
bool HasUIEffectEnded(FX* effect); // true also for null

} // namespace Krel::UI
