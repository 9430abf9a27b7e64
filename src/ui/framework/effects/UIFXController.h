#pragma once
// Plays one effect of "fx_bundle/EC" on a screen, in one of two ways.
//
// Directly, it is drawn by the UI camera, over all windows: its renderers need the layer Layers::UI and a sorting order
// from 1 to `fxSortOrder`, and its tracks measure in canvas units with `inheritWorldScale`. A looping effect is
// stopped while its window is covered or the screen fades, and then starts again. An effect that doesn't
// loop is hidden when a popup covers its window, and finishes unseen.
//
// Through a render texture, it plays far away in front of a camera of its own, which sees 256 canvas units across. The
// texture is drawn like any other image: objects above it cover it, and masks clip it. All controllers that show the
// same effect at the same resolution share one texture.

#include "canvas/Image.h"
#include "fx/effects/IFXOccluder.h"
#include "ui/framework/effects/Occluders.h"

namespace Krel::UI {

class UIFXController : public Engine::Component, public IFXOccluder
{
public:
    std::string ecString; // the effect's id; if empty, nothing plays and no callback is called
    bool playOnEnable = false;
    bool isRenderTexture = false;

    Engine::Handle<Engine::SceneObject> ecParent; // where a direct effect plays; if none, on this object
    Occluders::Objects occludingObjects;
    int fxSortOrder = 4;

    glm::vec2 textureResolution{256};
    Engine::Color textureColor;
    Engine::Handle<Engine::RawImage> rawImage; // shows the render texture; made when the effect first plays

    // Starts the effect, or restarts it if it is playing. On an inactive object, or if the effect can't be loaded, it
    // counts as finished at once.
    void PlayEC();
    void StopEC();

    // The callback is called once, when the effect next finishes or is stopped.
    void RegisterCallback(const Engine::Listener<>& callback) { completeActions.Add(callback); }
    void UnregisterCallback(const Engine::Listener<>& callback) { completeActions.Remove(callback); }

    void SetOccludingState(bool lifted) override;

    static bool ECExists(std::string_view id);

    template <class F> static void Fields(F& f)
    {
        f("effect", &UIFXController::ecString);
        f("playOnEnable", &UIFXController::playOnEnable);
        f("isRenderTexture", &UIFXController::isRenderTexture);
        f("ecParent", &UIFXController::ecParent);
        f("occludingObjects", &UIFXController::occludingObjects);
        f("fxSortOrder", &UIFXController::fxSortOrder);
        f("textureResolution", &UIFXController::textureResolution);
        f("textureColor", &UIFXController::textureColor);
        f("rawImage", &UIFXController::rawImage);
        f.Method("PlayEC", &UIFXController::PlayEC);
        f.Method("StopEC", &UIFXController::StopEC);
    }

private:
    void OnEnable() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDisable() override;
    void OnDestroy() override;
    void Refresh();
    void HideUnderPopup();

    Engine::Listeners<> completeActions;
    Occluders occluders;
    bool isWatching = false; // the effect was started, and its end hasn't been reported yet
    bool isNew = false;      // the effect was started in this frame
    bool stopped = false;    // a looping effect was stopped, and starts again once its window is uncovered
};

} // namespace Krel::UI
