/*
 * Passes events to listeners by id, and flights to the destinations of a type. Destinations are
 * registered while enabled, so a disabled one gets no flights. In a flight, animCurveTool does the
 * moving, and its end calls Arrive, which swaps the flying effect for the closing one. The
 * manager's loops that call out run over copies of the lists, since the called code may register
 * or unregister entries.
 */
#include "extras/ui/framework/FXUIManager.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "extras/ui/framework/FrameworkWindowsManager.h"

namespace UI {

static const Engine::ComponentClasses<FXUIOriginController, FXUIDestinationController> flyingFXClasses;

void FXUIDestinationController::PlayFlyFX(const FXUIOriginController& origin)
{
    Tzor::Trevane::AnimCurveTool* mover = animCurveTool.Get();
    if (!mover || !ecParent)
        return Engine::LogError("{} has nothing to fly with", Object().Path());
    mover->StopAnimation(); // ends an earlier flight, which puts ecParent back in its place
    // Curve and duration come from the origin, so one destination can be reached by different
    // flights.
    mover->curve = origin.animCurve;
    mover->duration = origin.duration;
    if (fxOnStart)
        fxOnStart.Get()->PlayEC();

    // An origin seen by the battle's camera is converted for the UI camera, because the end of the
    // flight is a position in the UI.
    glm::vec3 start = origin.Object().WorldPosition();
    if (!origin.uiCanvas)
        start = Tzor::Trevane::UI::WindowsManager::Instance().SuperCamToUICam(start);
    PlayEC();
    isFlying = true;
    // The end is where ecParent rests now, which is why an earlier flight had to be stopped first.
    // The callback holds a handle because the component may be gone when the flight ends.
    mover->Animate(start, ecParent.Get()->WorldPosition(), [self = Engine::Handle(this)] {
        if (self)
            self.Get()->Arrive();
    });
}

void FXUIDestinationController::Arrive()
{
    isFlying = false;
    // If the effect has ended on the way, for example by a fade, the closing effect is left out.
    if (!IsECPlaying())
        return;
    StopEC();
    if (fxOnFinish)
        fxOnFinish.Get()->PlayEC();
}

void FXUIDestinationController::OnEnable()
{
    FXUIController::OnEnable();
    FXUIManager::Instance().RegisterFlyingFX(*this);
}

void FXUIDestinationController::OnDisable()
{
    FXUIManager::Instance().UnregisterFlyingFX(*this);
    // Cutting off the flight puts ecParent back in its place, from which the next flight takes its
    // end.
    if (std::exchange(isFlying, false) && animCurveTool)
        animCurveTool.Get()->StopAnimation();
}

FXUIManager& FXUIManager::Instance()
{
    return Engine::World::Instance().System<FXUIManager>();
}

void FXUIManager::RegisterListener(FXUIListener& listener)
{
    // A listener is entered once, with a copy of its id, so a later change of the id isn't
    // noticed.
    if (std::ranges::count(listenerConfigs, Engine::Handle(&listener), &ListenerConfig::listener) == 0)
        listenerConfigs.push_back({listener.id, &listener});
}

void FXUIManager::UnregisterListener(FXUIListener& listener)
{
    std::erase_if(listenerConfigs, [&](const auto& config) { return config.listener == Engine::Handle(&listener); });
}

void FXUIManager::BroadcastToListeners(std::string_view eventId, FXEventType type) const
{
    // The handle is checked at its turn, as an earlier listener may have destroyed this one.
    for (const ListenerConfig& config : std::vector(listenerConfigs))
        if (config.id == eventId && config.listener)
            config.listener.Get()->OnFXEvent(type);
}

void FXUIManager::RegisterFlyingFX(FXUIDestinationController& destination)
{
    if (std::ranges::count(destinations, Engine::Handle(&destination)) == 0)
        destinations.push_back(&destination);
}

void FXUIManager::UnregisterFlyingFX(FXUIDestinationController& destination)
{
    std::erase(destinations, Engine::Handle(&destination));
    // The destination's OnDisable doesn't call the base class, so this is what stops its effect,
    // whatever `playOnEnable` says.
    destination.StopEC();
}

void FXUIManager::PlayFlyingFX(FXFlyingType type, const FXUIOriginController& origin) const
{
    // NONE is compared like the other types, so it reaches the destinations whose type was left at
    // its default.
    for (const auto& destination : std::vector(destinations))
        if (destination && destination.Get()->fxType == type)
            destination.Get()->PlayFlyFX(origin);
}

bool FXUIManager::IsFlyingFXPlaying() const
{
    // Counts flights under way, not the closing effects that follow them.
    return std::ranges::any_of(destinations, [](const auto& one) { return one && one.Get()->IsPlaying(); });
}

void FXUIHelper::PlayTopBarFlyFX(std::span<const Tzor::Client::Consumables::Types> rewards)
{
    // Writing the type as JSON and reading it back as a string gives a text for the log.
    for (const auto type : rewards)
        Engine::LogInfo("Unhandled fly fx consumable type: {}", Json::Read<std::string>(Json::Write(type)));
}

} // namespace UI
