/*
 * Checks how news of a battle reaches its listeners, and that a listener or HUD that throws can't
 * change the battle. Events go through the one shared EventManager or through the battle's own
 * onAIEvent. Whole battles are compared by the digest of their last state. The last test covers
 * the conversions between world, grid and board positions.
 */
#include "BattleTest.h"
#include "battle/Coordinates.h"
#include "battle/events/EventManager.h"
#include "battle/game/IBattleHud.h"

namespace {

using Krel::BattleHudEvent;
using Krel::EventManager;
using Krel::KrelGameEvent;

struct BusListener : Engine::Tracked
{
    void OnGameEvent(const KrelGameEvent&) { ++heard; }
    int heard = 0;
};

using BattleEvents = BattleTest;

TEST_F(BattleEvents, ReachEachListenerOfTheirClassOnceWhateverAnotherThrows)
{
    EventManager& bus = EventManager::Instance();
    BusListener always, once;
    // This one is registered first, so its exception comes before the others have had their turn.
    bus.RegisterListener<KrelGameEvent>({&once, [](const KrelGameEvent&) { throw std::runtime_error("broken"); }});
    // Registering the same object and method twice must count as once: two posts are heard twice,
    // not four times.
    for (int i = 0; i < 2; ++i)
        bus.RegisterListener<KrelGameEvent>({&always, &BusListener::OnGameEvent});
    bus.RegisterOneTimeListener<KrelGameEvent>({&once, &BusListener::OnGameEvent});
    bus.Post(BattleHudEvent{BattleHudEvent::EventTypes::BATTLE_END, {}});
    for (int i = 0; i < 2; ++i)
        bus.Post(KrelGameEvent{KrelGameEvent::EventTypes::SCORE});
    // The third post comes after this, so it must not raise the count.
    bus.UnRegisterListener<KrelGameEvent>({&always, &BusListener::OnGameEvent});
    bus.Post(KrelGameEvent{KrelGameEvent::EventTypes::SCORE});
    EXPECT_EQ(always.heard, 2);
    EXPECT_EQ(once.heard, 1);
    EXPECT_FALSE(bus.IsRegistered<KrelGameEvent>({&once, &BusListener::OnGameEvent}));
}

TEST_F(BattleEvents, TellOfManaAndOfTheNextCard)
{
    Krel::KrelGame& battle = Start(Record(GameTypes::PVE));
    std::vector<Krel::ManaUpdateConfig> mana;
    std::vector<std::string> queued;
    EventManager::Instance().RegisterListener<BattleHudEvent>(
        {&battle, [&](const BattleHudEvent& event) {
             // The config holds one of several types, and get_if gives null for the others. Both
             // players' mana is announced, so the owner is checked too.
             if (const auto* update = std::get_if<Krel::ManaUpdateConfig>(&event.config);
                 update && update->owner == Krel::PlayerTags::PLAYER)
                 mana.push_back(*update);
             if (const auto* next = std::get_if<Krel::CardCooldownConfig>(&event.config))
                 queued.push_back(next->cardId);
         }});
    const Krel::LoadoutController& hand = battle.Player().Hand();
    // Taken before the play, because the tray changes with it.
    const auto *played = hand.GetCardFromTray(0), *next = hand.NextCard();
    battle.SendSpawnCardAction(*played, {3500, 12500}, {});
    PlayTo(battle, 330);

    EXPECT_EQ(hand.GetCardFromTray(0), next);
    EXPECT_EQ(hand.GetCardFromTray(4), nullptr);
    EXPECT_EQ(queued, std::vector{hand.NextCard()->model->id});
    ASSERT_FALSE(mana.empty());
    // The first update reports the play itself, with its cost taken from 10 mana.
    EXPECT_EQ(mana.front().currentMana, 10 - played->model->cost);
    EXPECT_EQ(mana.front().ticksPerMana, 30);
    EXPECT_EQ(mana.back().ticksPerMana, 15);
    Leave(battle);
}

struct BrokenHud : Krel::IBattleHud
{
    void Refresh() override { throw std::runtime_error("broken HUD"); }
};

// The exception may come from a listener of the battle, or from a class that the battle itself calls, such as the HUD.
TEST_F(BattleEvents, WhoeverThrowsLeavesTheMatchAsItIs)
{
    const auto startWithAPlay = [this]() -> Krel::KrelGame& {
        Krel::KrelGame& battle = Start();
        battle.ProcessPvpAction(Play("1", 60), {});
        return battle;
    };
    // This battle must finish before the broken HUD is registered, so that its digest can serve as
    // the measure for the second one.
    const uint64_t undisturbed = Finish(startWithAPlay());
    const Registered<Krel::IBattleHud, BrokenHud> hud;
    Krel::KrelGame& battle = startWithAPlay();
    battle.onAIEvent.Add({&battle, [](const Tzor::Simulation::AIEvent& event) {
                              if (event.eventType == Tzor::Simulation::AIEventTypes::SPAWN)
                                  throw std::runtime_error("broken");
                          }});
    EXPECT_EQ(Finish(battle), undisturbed);
}

TEST(Coordinates, CountCellsFromTheCornerOfTheBoard)
{
    using Tzor::Simulation::IntVector2;
    EXPECT_EQ(Krel::WorldToGrid({-2, 0, 5}), IntVector2(6, 21));
    EXPECT_EQ(Krel::WorldToGrid({-0.5f, 0, -0.5f}), IntVector2(8, 15));
    // The world's origin is the middle of the board, while positions count from its corner.
    EXPECT_EQ(Krel::PositionToWorld({9000, 16000}), glm::vec3(0));
    // The offset of .5 means the middle of the cell: (3 + .5) * 1000 = 3500.
    EXPECT_EQ(Krel::WorldToPosition(Krel::GridToWorld({3, 12}, 0.5f)), IntVector2(3500, 12500));
}

} // namespace
