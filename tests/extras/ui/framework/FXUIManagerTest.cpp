/*
 * Sends interface events to effect controllers and flies effects from an origin to a destination.
 * A button passes its eventId on, and listeners with the same ID start the particles of their
 * controller. Flights go through the shared FXUIManager, which picks the destination by type.
 */
#include "extras/ui/framework/FXUIManager.h"

#include "../../../ui/framework/effects/ScreenEffects.h"

using testing::ElementsAre;

using OlderScreenEffects = ScreenEffects;

TEST_F(OlderScreenEffects, AButtonReachesTheListenersOfItsId)
{
    auto& button = Make<UI::FXUIController>(screen);
    button.eventId = "buy";
    const auto listening = [this](const char* id) {
        auto& controller = Make<UI::FXUIController>(screen);
        auto& sparks = controller.Object().Add<Engine::ParticleSystem>();
        // Stopped first, so that playing particles later can come from nothing but the event.
        sparks.Stop();
        controller.particles = {&sparks};
        auto listener = std::make_unique<UI::FXUIButtonListener>();
        // The ID is set before the object takes ownership, so it is in place by the time the
        // listener is attached.
        listener->id = id;
        controller.Object().Add(std::move(listener));
        return &controller;
    };
    const auto *own = listening("buy"), *other = listening("sell");
    button.Object().SendMessage("OnFXEvent", UI::FXEventType::BUTTON_UP);
    EXPECT_TRUE(own->IsPlayingFX());
    EXPECT_FALSE(other->IsPlayingFX());

    button.PlayEC();
    // The cast picks the PlayEC of the base class that takes an index. Both calls are misuse, and
    // they must report an error and go on.
    static_cast<AnimationEventFXTrigger&>(button).PlayEC(2);
    EXPECT_THAT(std::exchange(errors, {}), ElementsAre("EC string not set!", "Invalid index: 2"));
}

TEST_F(OlderScreenEffects, AFlightGoesFromItsOriginToItsDestinationAndBursts)
{
    auto& destination = Make<UI::FXUIDestinationController>(screen, LOOPING);
    destination.fxType = UI::FXFlyingType::ENERGY;
    destination.animCurveTool = &destination.Object().Add<Tzor::Trevane::AnimCurveTool>();
    destination.fxOnFinish = &Make<UI::FXUIController>(screen, BURST);
    // Registered before the flight starts, so the burst at its end can't be missed.
    destination.fxOnFinish.Get()->RegisterCallback({&destination, Note("burst")});
    auto& origin = world.Create("Origin", &screen).Add<UI::FXUIOriginController>();
    origin.Object().SetPosition({100, 0, 0});

    auto& manager = UI::FXUIManager::Instance();
    manager.PlayFlyingFX(UI::FXFlyingType::ESSENCE, origin);
    // No destination takes ESSENCE, so the request is dropped without starting anything.
    EXPECT_FALSE(manager.IsFlyingFXPlaying());
    manager.PlayFlyingFX(UI::FXFlyingType::ENERGY, origin);
    Step(25);
    // It is the destination's own object that travels. It begins at the origin, x = 100, and is
    // halfway to its place at 0 by now.
    EXPECT_NEAR(destination.Object().Position().x, 50, 5);
    EXPECT_TRUE(manager.IsFlyingFXPlaying());
    Step(200);
    EXPECT_FALSE(manager.IsFlyingFXPlaying() || destination.IsECPlaying());
    EXPECT_THAT(calls, ElementsAre("burst"));
}
