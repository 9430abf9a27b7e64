/*
 * Runs an effect from PlayEC until it is stopped or ends by itself, which OnUpdate checks for.
 * Both ways lead to Finish, which resets the state and calls the listeners. Button events take
 * another path: they play particles here and go through FXUIManager to the FXUIListeners with the
 * same id, which play particle 0 of the controller on their own object.
 */
#include "extras/ui/framework/FXUIController.h"

#include "engine/scene/ComponentClass.h"
#include "extras/ui/framework/FXUIManager.h"
#include "extras/ui/framework/FrameworkWindowController.h"
#include "extras/ui/framework/FrameworkWindowsManager.h"
#include "fx/effects/FX.h"
#include "ui/framework/effects/UIFXManager.h"

namespace UI {

static const Engine::ComponentClasses<FXUIController, FXUIListener, FXUIButtonListener> fxUIControllerClasses;

void FXUIController::PlayEC()
{
    if (ecString.empty())
        return Engine::LogError("EC string not set!");
    if (!ecParent)
        return Engine::LogError("EC parent not set!");
    // Ends an effect that is still held, so its callbacks run before the new one starts.
    StopEC();
    effect = Krel::UI::StartUIEffect(ecString, *ecParent.Get(), true);
    if (!effect)
        return;
    if (Tzor::Trevane::UI::WindowsManager::Instance().GetScreenRatio() == Tzor::Trevane::UI::ScreenRatio::RATIO_4_3)
        effect.Get()->SetScale(4.f / 3);
    playing = true;
    occluders.Schedule(true);
}

void FXUIController::StopEC()
{
    // Makes repeated calls harmless: OnUpdate calls this in each frame of a fade, and the
    // callbacks must run only once.
    if (!effect)
        return;
    Krel::UI::EndUIEffect(effect.Get());
    Finish();
}

void FXUIController::Finish()
{
    // The state is reset before the callbacks, so that a callback can call PlayEC without Finish
    // wiping the new effect.
    effect = nullptr;
    playing = false;
    occluders.Schedule(false);
    completeActions.Call();
}

bool FXUIController::IsECPlaying() const
{
    return !Krel::UI::HasUIEffectEnded(effect.Get());
}

bool FXUIController::IsPlayingFX() const
{
    return std::ranges::any_of(particles, [](const auto& system) { return system && system.Get()->IsPlaying(); });
}

void FXUIController::OnFXEvent(FXEventType type)
{
    // PLAY isn't an event of a button, and returning here also keeps it from being broadcast.
    if (type == FXEventType::PLAY)
        return Engine::LogError("Unknown UI FX event type: PLAY");
    PlayParticle(type == FXEventType::BUTTON_DOWN ? 0 : 1);
    FXUIManager::Instance().BroadcastToListeners(eventId, type);
}

void FXUIController::PlayParticle(int index)
{
    AnimationEventFXTrigger::PlayParticle(index);
    occluders.Schedule(true);
}

void FXUIController::OnEnable()
{
    if (playOnEnable)
        PlayEC();
}

void FXUIController::OnUpdate()
{
    // The window is looked up only with `playOnEnable`, so an effect started by other code is
    // stopped by a fade but not by a covered window.
    const auto* window = playOnEnable ? Object().GetAbove<Tzor::Trevane::UI::WindowController>() : nullptr;
    if (Tzor::Trevane::UI::WindowsManager::Instance().Fading() || (window && !window->topMostWindow)) {
        // Without `playOnEnable` this stays false, and whoever started the effect must start it
        // again after the fade.
        stopped = playOnEnable;
        StopEC();
    } else if (std::exchange(stopped, false)) {
        // The exchange has cleared the flag, so the effect restarts once, in the first update
        // after the fade or cover is gone.
        PlayEC();
    }
    if (playing && !IsECPlaying()) {
        // A looping effect counts as ended while it shows no particles, and would begin again if it weren't stopped.
        Krel::UI::EndUIEffect(effect.Get());
        Finish();
    }
}

void FXUIController::OnLateUpdate()
{
    occluders.Apply(occludingObjects, fxSortOrder);
}

void FXUIController::OnDisable()
{
    // An effect without `playOnEnable` goes on when the component is disabled, and OnDestroy ends
    // it at the latest.
    if (playOnEnable)
        StopEC();
}

void FXUIController::OnDestroy()
{
    StopEC();
}

void FXUIListener::OnCreate()
{
    FXUIManager::Instance().RegisterListener(*this);
    if (!Object().Get<FXUIController>())
        Engine::LogError("FXUIController needs to be on the same object as the FXUIListener.");
}

void FXUIListener::OnDestroy()
{
    FXUIManager::Instance().UnregisterListener(*this);
}

void FXUIListener::OnFXEvent(FXEventType)
{
    // Looked up at each event; a missing controller was logged at creation and is passed over
    // here.
    if (auto* controller = Object().Get<FXUIController>())
        controller->PlayParticle(0);
}

void FXUIButtonListener::OnFXEvent(FXEventType type)
{
    if (type != FXEventType::PLAY)
        FXUIListener::OnFXEvent(type);
}

} // namespace UI
