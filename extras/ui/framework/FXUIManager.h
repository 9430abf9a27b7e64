#pragma once
// For screens of the older framework: passes a button's events to effects elsewhere on the screen, and lets effects fly
// from an origin to all destinations of a type. In this game, GlobalTopBarController lets rewards fly instead.

#include "animation/AnimCurveTool.h"
#include "extras/ui/framework/FXUIController.h"
#include "model/Consumables.h"

#include <span>

namespace UI {

enum class FXFlyingType
{
    NONE,
    ESSENCE,
    EMERALDS,
    ENERGY,
    PLAYER_XP,
    GENERIC,
};
JSON_ENUM(FXFlyingType, NONE, ESSENCE, EMERALDS, ENERGY, PLAYER_XP, GENERIC)

// The start of a flight, with its curve and duration.
class FXUIOriginController : public Engine::Component
{
public:
    bool uiCanvas = true; // false for an object that the battle's camera sees
    Engine::Curve animCurve = Engine::Curve::EaseInOut(0, 0, 1, 1);
    float duration = 1;

    template <class F> static void Fields(F& f)
    {
        f("uiCanvas", &FXUIOriginController::uiCanvas);
        f("animCurve", &FXUIOriginController::animCurve);
        f("duration", &FXUIOriginController::duration);
    }
};

// The end of a flight. This component's effect plays on `ecParent`, which flies from the origin to its usual place.
class FXUIDestinationController : public FXUIController
{
public:
    FXFlyingType fxType = FXFlyingType::NONE;
    Engine::Handle<FXUIController> fxOnStart; // fxOnStart and fxOnFinish may be null
    Engine::Handle<FXUIController> fxOnFinish;
    Engine::Handle<Tzor::Trevane::AnimCurveTool> animCurveTool;

    bool IsPlaying() const { return isFlying; }
    void PlayFlyFX(const FXUIOriginController& origin);

    template <class F> static void Fields(F& f)
    {
        FXUIController::Fields(f);
        f("fxType", &FXUIDestinationController::fxType);
        f("fxOnStart", &FXUIDestinationController::fxOnStart);
        f("fxOnFinish", &FXUIDestinationController::fxOnFinish);
        f("animCurveTool", &FXUIDestinationController::animCurveTool);
    }

private:
    void OnEnable() override;
    void OnDisable() override;
    void Arrive();

    bool isFlying = false;
};

// Each world has one manager.
class FXUIManager
{
public:
    static FXUIManager& Instance();

    void RegisterListener(FXUIListener& listener);
    void UnregisterListener(FXUIListener& listener);
    void BroadcastToListeners(std::string_view eventId, FXEventType type) const;

    void RegisterFlyingFX(FXUIDestinationController& destination);
    void UnregisterFlyingFX(FXUIDestinationController& destination); // also stops its effect
    void PlayFlyingFX(FXFlyingType type, const FXUIOriginController& origin) const;
    bool IsFlyingFXPlaying() const;

private:
    struct ListenerConfig
    {
        std::string id;
        Engine::Handle<FXUIListener> listener;
    };

    std::vector<ListenerConfig> listenerConfigs;
    std::vector<Engine::Handle<FXUIDestinationController>> destinations;
};

struct FXUIHelper
{
    // Only logs the rewards, since none of them has a flying effect.
    static void PlayTopBarFlyFX(std::span<const Tzor::Client::Consumables::Types> rewards);
};

} // namespace UI
