#pragma once
// The player of effects of the older framework, for its windows and its button; this game's screens take
// Krel::UI::UIFXController. Its effect stops while that framework's window manager fades or, with `playOnEnable`, has
// covered its window.

#include "extras/ui/framework/FXEventType.h"
#include "ui/framework/effects/AnimationEventFXTrigger.h"

class FX;

namespace UI {

class FXUIController : public AnimationEventFXTrigger
{
public:
    std::string eventId; // under which listeners hear of its button
    std::string ecString;
    Engine::Handle<Engine::SceneObject> ecParent;
    bool playOnEnable = false;
    Krel::UI::Occluders::Objects occludingObjects;
    int fxSortOrder = 4;

    // Without an id or a parent it logs an error. For an effect that can't be loaded, nobody is called.
    void PlayEC();
    void StopEC();
    bool IsECPlaying() const;
    bool IsPlayingFX() const; // any of its particle systems

    void RegisterCallback(const Engine::Listener<>& callback) { completeActions.Add(callback); } // for every finish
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
    bool stopped = false; // since its window was covered
};

// Beside an FXUIController: plays its particle 0 at every event that is broadcast under this id.
class FXUIListener : public Engine::Component
{
public:
    std::string id; // as it is when the listener is created

    virtual void OnFXEvent(FXEventType type);

    template <class F> static void Fields(F& f) { f("listensTo", &FXUIListener::id); }

private:
    void OnCreate() override;
    void OnDestroy() override;
};

// The same, but only at a button's press and release.
class FXUIButtonListener : public FXUIListener
{
public:
    void OnFXEvent(FXEventType type) override;
};

} // namespace UI
