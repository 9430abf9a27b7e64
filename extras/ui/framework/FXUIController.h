#pragma once
// Plays an effect in a window or button of the older framework; this game's screens use Krel::UI::UIFXController. The
// effect stops while the older framework's window manager fades or, with `playOnEnable`, while the window is covered.

#include "extras/ui/framework/FXEventType.h"
#include "ui/framework/effects/AnimationEventFXTrigger.h"

class FX;

namespace UI {

class FXUIController : public AnimationEventFXTrigger
{
public:
    std::string eventId; // the id under which the button's events are broadcast
    std::string ecString;
    Engine::Handle<Engine::SceneObject> ecParent;
    bool playOnEnable = false;
    Krel::UI::Occluders::Objects occludingObjects;
    int fxSortOrder = 4;

    // Logs an error if `ecString` or `ecParent` isn't set. If the effect can't be loaded, no callback is called.
    void PlayEC();
    void StopEC();
    bool IsECPlaying() const;
    bool IsPlayingFX() const; // whether any of `particles` is playing

    // Called each time the effect finishes.
    void RegisterCallback(const Engine::Listener<>& callback) { completeActions.Add(callback); }
    void ToggleOccludingObjects(bool lifted) { occluders.Schedule(lifted); }

    void OnFXEvent(FXEventType type); // a press plays particle 0, a release particle 1
    void PlayParticle(int index) override;

    template <class F> static void Fields(F& f)
    {
        AnimationEventFXTrigger::Fields(f);
        f("eventId", &FXUIController::eventId);
        f("effect", &FXUIController::ecString);
        f("ecParent", &FXUIController::ecParent);
        f("playOnEnable", &FXUIController::playOnEnable);
        f("occludingObjects", &FXUIController::occludingObjects);
        f("fxSortOrder", &FXUIController::fxSortOrder);
        f.Method("OnFXEvent", &FXUIController::OnFXEvent);
    }

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void Finish();

    Engine::Handle<FX> effect;
    Engine::Listeners<> completeActions;
    Krel::UI::Occluders occluders;
    bool playing = false;
    bool stopped = false; // by a fade or a covered window; the effect starts again afterwards
};

// On the object of an FXUIController: plays the controller's particle 0 at every event that is broadcast under this id.
class FXUIListener : public Engine::Component
{
public:
    std::string id; // must be set before the listener is created

    virtual void OnFXEvent(FXEventType type);

    template <class F> static void Fields(F& f) { f("listensTo", &FXUIListener::id); }

private:
    void OnCreate() override;
    void OnDestroy() override;
};

// Like FXUIListener, but only for a button's press and release.
class FXUIButtonListener : public FXUIListener
{
public:
    void OnFXEvent(FXEventType type) override;
};

} // namespace UI
