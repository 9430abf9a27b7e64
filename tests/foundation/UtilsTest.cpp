/*
 * Checks the rules of the ServiceLocator, the search for objects by name, and the object behind a
 * LazySingleton. The locator is shared by the whole process, so the test expects no time provider
 * at its start and takes out what it registers.
 */
#include "engine/scene/Singleton.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/FindObject.h"
#include "foundation/ServiceLocator.h"

#include <gtest/gtest.h>

namespace Tzor::Trevane {

namespace {

// The time it gives doesn't matter here; the test compares only the addresses of providers.
struct FixedTime : Services::ITimeProvider
{
    double GetUTCTime() const override { return 1; }
};

struct Clouds : Engine::LazySingleton<Clouds>
{
};

} // namespace

TEST(ServiceLocator, TheFirstProviderStaysUntilItLeaves)
{
    using Services::ITimeProvider;
    using Services::ServiceLocator;
    FixedTime first;
    FixedTime second;
    EXPECT_EQ(ServiceLocator::Get<ITimeProvider>(), nullptr);
    ServiceLocator::Register<ITimeProvider>(first);
    // The place is taken, so this has no effect, and unregistering the second provider must not
    // remove the first.
    ServiceLocator::Register<ITimeProvider>(second);
    ServiceLocator::Unregister<ITimeProvider>(second);
    EXPECT_EQ(ServiceLocator::Get<ITimeProvider>(), &first);
    ServiceLocator::Unregister<ITimeProvider>(first);
    EXPECT_FALSE(ServiceLocator::IsRegistered<ITimeProvider>());

    // A provider can also be registered through a shared_ptr; Get still returns the same object.
    const auto owned = std::make_shared<FixedTime>();
    ServiceLocator::Register<ITimeProvider>(owned);
    EXPECT_EQ(ServiceLocator::Get<ITimeProvider>(), owned.get());
    ServiceLocator::Unregister<ITimeProvider>(*owned);
}

TEST(Utils, FindObjectsAndForgetThoseThatAreGone)
{
    const Engine::ManualClock clock;
    Engine::World world;
    auto& hud = world.Create("Hud");
    auto& hidden = world.Create("Hidden", &hud);
    auto& button = world.Create("Button", &hidden);
    // Button stays active itself but lies below an inactive parent. The plain search misses it,
    // and the search with both flags finds it.
    hidden.SetActive(false);

    EXPECT_EQ(Utils::FindGameObject("Hud"), &hud);
    // The search includes the object it starts from.
    EXPECT_EQ(Utils::FindGameObject("Hud", &hud), &hud);
    EXPECT_EQ(Utils::FindGameObject("Button", &hud), nullptr);
    EXPECT_EQ(Utils::FindGameObject("Button", &hud, true, true), &button);

    // After the step, the search that has just found the button must not return it again.
    button.Destroy();
    world.Step();
    EXPECT_EQ(Utils::FindGameObject("Button", &hud, true, true), nullptr);

    auto& clouds = Clouds::Instance();
    EXPECT_EQ(&clouds, &Clouds::Instance());
    // The name holds the full name of the type, so moving Clouds to another namespace changes this
    // text.
    EXPECT_EQ(clouds.Object().name, "Singleton Tzor::Trevane::(anonymous namespace)::Clouds");
}

} // namespace Tzor::Trevane
