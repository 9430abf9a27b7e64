/*
 * Checks to whom an event goes and what happens when listeners come and go. An event can have
 * plain listeners and listeners with a payload, and the two kinds are called by different
 * broadcasts. The manager is shared by all tests, so those that register listeners use event names
 * of their own.
 */
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/GameEventsConstants.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace Tzor::Trevane {

namespace {

struct Hearer : Engine::Tracked
{
    explicit Hearer(std::vector<std::string>& heard, std::string name) : heard(heard), name(std::move(name)) {}

    void OnPlain() { heard.push_back(name); }
    // Writes "-" for anything but an int, and so also for the empty payload of a plain broadcast.
    void OnPayload(const std::any& payload)
    {
        const int* number = std::any_cast<int>(&payload);
        heard.push_back(name + (number ? std::to_string(*number) : "-"));
    }
    // Replaces itself by OnPlain while the event is being broadcast, which changes the list in the
    // middle of the round.
    void OnPlainOnce()
    {
        OnPlain();
        GameEventsManager::Instance().UnregisterListener("once", {this, &Hearer::OnPlainOnce});
        GameEventsManager::Instance().RegisterListener("once", {this, &Hearer::OnPlain});
    }

    std::vector<std::string>& heard;
    std::string name;
};

using Heard = std::vector<std::string>;

} // namespace

TEST(GameEventsManager, APlainBroadcastReachesPayloadListenersUntilAPlainListenerWasEverThere)
{
    auto& events = GameEventsManager::Instance();
    Heard heard;
    Hearer payload(heard, "payload");
    events.RegisterListener("fallback", {&payload, &Hearer::OnPayload});
    events.BroadcastMessage("fallback");
    events.BroadcastMessage("fallback", 7);
    // Nobody has registered a plain listener yet, so the plain broadcast falls back to the payload
    // listener.
    EXPECT_EQ(heard, (Heard{"payload-", "payload7"}));

    heard.clear();
    {
        Hearer plain(heard, "plain");
        events.RegisterListener("fallback", {&plain, &Hearer::OnPlain});
        // Registering the same listener again has no effect: "plain" is heard once below.
        events.RegisterListener("fallback", {&plain, &Hearer::OnPlain});
        events.BroadcastMessage("fallback");
        events.BroadcastMessage("fallback", 8);
    }
    events.BroadcastMessage("fallback"); // the listener is gone, but its list is still there
    // No "payload-" at the end: the empty plain list still counts, so the last broadcast doesn't
    // fall back.
    EXPECT_EQ(heard, (Heard{"plain", "payload8"}));
}

TEST(GameEventsManager, ListenersMayChangeTheListWhileItIsCalled)
{
    auto& events = GameEventsManager::Instance();
    Heard heard;
    Hearer first(heard, "first");
    Hearer second(heard, "second");
    events.RegisterListener("once", {&first, &Hearer::OnPlainOnce});
    events.RegisterListener("once", {&second, &Hearer::OnPlain});
    events.BroadcastMessage("once");
    events.BroadcastMessage("once");
    // The first round calls "first" and "second" but not the listener added meanwhile. That one
    // stands at the end of the list, so the second round has "second" before "first".
    EXPECT_EQ(heard, (Heard{"first", "second", "second", "first"}));
}

TEST(GameEventsManager, ConstantsAreListedByName)
{
    const auto names = GameEventsConstants::GetAllConstants();
    // Changes with every constant that is added or removed, as the index below may too.
    ASSERT_EQ(names.size(), 46u);
    // The list holds the names of the constants, not their values, which differ here.
    EXPECT_EQ(names[5], "PRISM_SHOP_PREFIX");
    EXPECT_STREQ(GameEventsConstants::PRISM_SHOP_PREFIX, "PRISM_SHOP_");
}

} // namespace Tzor::Trevane
