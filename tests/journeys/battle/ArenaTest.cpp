// The picture of a battle must show the state of the simulation, whatever happens to the clock, and must never change
// that state.

#include "../player/Rehearsal.h"
#include "app/MatchEntry.h"
#include "arena/BattleStage.h"
#include "arena/actors/ActorEffects.h"
#include "arena/actors/ActorRegistry.h"
#include "arena/actors/UnitTemplates.h"
#include "arena/animation/AnimatorHelpers.h"
#include "arena/animation/KrelAnimator.h"
#include "arena/healthbars/HealthBarController.h"
#include "arena/healthbars/HealthBars.h"
#include "arena/indicators/PlacementGhosts.h"
#include "arena/indicators/SpawnIndicatorController.h"
#include "arena/indicators/UnitRangeIndicatorController.h"
#include "arena/levels/LevelInfoList.h"
#include "battle/Coordinates.h"
#include "battle/game/MatchService.h"
#include "camera/SuperCamManager.h"
#include "canvas/CanvasGroup.h"
#include "data/gamedata/Gamedata.h"
#include "data/simulation/MatchSetUp.h"
#include "engine/scene/World.h"
#include "extras/battle/BattleDebug.h"
#include "foundation/FindObject.h"
#include "foundation/Neighbour.h"
#include "fx/FXManager.h"
#include "fx/projectiles/FXProjectile.h"
#include "graphics/Graphics.h"
#include "graphics/cameras/Camera.h"
#include "graphics/cameras/MeshRenderer.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/IGameMode.h"
#include "render/Layers.h"
#include "simulation/agents/AIAgent.h"
#include "simulation/match/AIWorld.h"
#include "support/Folders.h"
#include "ui/framework/windows/WindowsManager.h"

#include <gtest/gtest.h>

namespace Krel::ArenaJourneys {

using namespace Tzor::Simulation;
using Journeys::Rehearsal;
using Journeys::TestPlayer;
namespace Tables = Tzor::Client::Gamedata;

// Searches the scene anew at each call. The pointers are good until their objects are destroyed,
// so the tests ask again after they have let time pass.
template <class T> std::vector<T*> AllInScene()
{
    std::vector<T*> all;
    for (const Engine::SceneObject* root : Engine::World::Instance().Roots())
        std::ranges::copy(root->GetAllBelow<T>(), std::back_inserter(all));
    return all;
}

// Returns the first match in the order of the scene, or nullptr. Where a team has several units of
// the kind, it isn't specified which of them is meant.
KrelActor* ActorOf(std::string_view unitId, int team)
{
    for (KrelActor* actor : AllInScene<KrelActor>())
        if (actor->Data().dataID == unitId && actor->Team() == team)
            return actor;
    return nullptr;
}

// Compares in both directions. Each agent that should be seen needs an actor with the right unit,
// place and health, and no actor or health bar may be left without its agent. The match is only
// read, so this can be called at any moment outside of a catch-up.
void ExpectTruePicture(AISystem& match)
{
    std::set<const Krel::UI::HealthBarBaseController*> bars;
    for (const AgentView& agent : match.Agents()) {
        // An agent that has just been created has not run a step of its program yet, and its actor
        // may follow a little later. Once it has an actor, it is checked like the others.
        const bool isAboutToAppear = agent.ProgramIndex() < AIAgent::ACT && agent.PC() == 0 &&
                                     !ActorRegistry::Instance().GetActor(agent.AgentIndex());
        if (agent.ProgramIndex() == AIAgent::DEATH || agent.Hidden() || isAboutToAppear)
            continue;
        SCOPED_TRACE(agent.DataID());
        const KrelActor* actor = ActorRegistry::Instance().GetActor(agent.AgentIndex());
        // An ASSERT leaves this function but not the test that called it.
        ASSERT_TRUE(actor);
        EXPECT_EQ(actor->Data().dataID, agent.DataID());
        // Whoever was pushed off a bridge stands on the bank a tick later, up to half the river's width away.
        const IntVector2 place = agent.GetPosition();
        const bool isOnBank = place.y == AIWorld::SIM_RIVER_Y_BOTTOM || place.y == AIWorld::SIM_RIVER_Y_TOP;
        // Drops the actor's height before measuring, because the simulation is flat: a flying unit
        // is compared by the spot below it.
        EXPECT_LT(glm::distance(actor->Object().Position() * glm::vec3(1, 0, 1), PositionToWorld(place)),
                  isOnBank ? 2.4f : 0.9f); // allows for a step aside, and for two ticks of being pushed
        for (const auto* renderer : actor->Object().GetAllBelow<Engine::Renderer>())
            EXPECT_EQ(renderer->Object().layer, Layers::Character);
        // Spells have an actor but no health bar, so the remaining checks don't apply to them.
        if (agent.Data().GetMoveType() == GameplayCommon::MovementTypes::SPELL)
            continue;
        // The sleeping effect must run exactly as long as the king's tower is in state 0. An
        // effect that lingers after waking fails just like one that never started.
        const bool sleeps = agent.Objective() == AISystem::KING_TOWER_OBJECTIVE && agent.AIState() == 0;
        EXPECT_EQ(FXManager::Instance().IsActive("ec_tower_sleep_default", actor->Object()), sleeps);
        ASSERT_TRUE(actor->HealthBarController());
        EXPECT_EQ(actor->HealthBarController()->CurrentHP(), agent.Health());
        bars.insert(actor->HealthBarController());
    }
    // Counts the bars of the whole scene against those of the agents. With six towers and two
    // units there must be 8; a ninth belongs to somebody who has gone.
    EXPECT_EQ(AllInScene<Krel::UI::HealthBarBaseController>().size(), bars.size());
    for (const KrelActor* actor : AllInScene<KrelActor>())
        EXPECT_TRUE(actor->Agent()) << actor->Data().dataID << " has outlived its agent";
}

// Fills both lanes with walkers, flyers and swarms, so that the checks meet many kinds of actors.
// Places are seen from the team that plays, turned by half a circle: -4 is in front of the river
// for both, and team 1's x of -5.5 lies at 5.5 in the world.
void StartBrawl(Rehearsal& battle)
{
    for (const auto& [team, card, x] : std::vector<std::tuple<int, const char*, float>>{{0, "card_mossback", -5.5f},
                                                                                        {1, "card_bristleboar", -5.5f},
                                                                                        {0, "card_acorn_slingers", -4},
                                                                                        {1, "card_frostcap", 4},
                                                                                        {0, "card_thornguard", 5.5f},
                                                                                        {1, "card_dusk_moths", 2},
                                                                                        {0, "card_puddlekin", 3},
                                                                                        {1, "card_emberants", -3}})
        battle.Play(team, card, {x, -4});
}

// Brings the game into the menu before each test. The player belongs to the fixture and so
// outlives the Rehearsal, which is a local variable of the test.
class Arena : public testing::Test
{
protected:
    void SetUp() override { player.StartInMenu(); }

    TestPlayer player;
};

TEST_F(Arena, FliesInIsFoughtToTheEndAndLeadsBackToTheMenu)
{
    KrelData record = Rehearsal::Record();
    record.forceClientSlot = false;
    record.battleMode = Tables::DataBattleMode::TESTING_1;
    player.AllowError("match"); // the server doesn't know this match
    Rehearsal battle(player, record);
    EXPECT_TRUE(SuperCamManager::Instance().PlayingIdle());
    // Three towers for each side and nothing else, since no card has been played yet. Other tests
    // use the same number to tell whether units are there.
    EXPECT_EQ(ActorRegistry::Instance().All().size(), 6u);
    EXPECT_TRUE(ActorRegistry::Instance().GetKingTowerActor(0)->AnimControl()->Anim()->IsInState("sleep"));
    StartBrawl(battle);
    player.Picture("arena-fight", 1.5);
    ExpectTruePicture(battle.Match());
    player.Picture("arena-fight-later", 4);

    player.WaitUntil([&] { return battle.Game().MatchEnded(); }, "the end");
    player.Picture("arena-end", 1);
    // The bars go as soon as the battle has ended, while the arena is still on screen.
    EXPECT_TRUE(AllInScene<Krel::UI::HealthBarBaseController>().empty());
    battle.Game().CleanUp(true);
    player.WaitUntil([&] { return player.IsInMenu(); }, "the menu");
    // The way back must clear the arena. An actor that stays would turn up in the next battle.
    EXPECT_TRUE(AllInScene<KrelActor>().empty());
}

TEST_F(Arena, ALevelThatCantBeLoadedLeadsBackToTheMenu)
{
    // Every level gets the same wrong path, so it doesn't matter which one the match chooses.
    for (auto& [id, level] : LevelInfoList::Instance().levels)
        level.assetPath = "lost_bundle/lost";
    player.AllowError("can't load the scene");
    // Asks the server for a match and starts it through IGameMode instead of a Rehearsal, because
    // the loading itself is what is tested.
    RequestMatch([](const auto&, const auto& match) {
        Tzor::Client::Neighbour<Tzor::Client::IGameMode>().StartBattle(BuildDataFromResponse(*match, false));
    });
    // The menu must have been left first. Otherwise the next wait would be content with the old
    // menu and end at once.
    player.WaitUntil([&] { return !player.IsInMenu(); }, "the loading screen");
    // Also ends when a battle exists, so that this failure is reported by the check below with its
    // reason and not as a time-out.
    player.WaitUntil([&] { return player.IsInMenu() || KrelGame::Existing(); }, "the menu");
    ASSERT_FALSE(KrelGame::Existing()) << "the battle has begun in the menu's scene";
    EXPECT_FALSE(MatchService().CurrentMatch());
    player.WaitFor("ID_BOOT_DAMAGED");
    player.Tap("ID_BUTTON_OKAY");
    // The hub must take input again after the message, not just be visible.
    player.Tap("Tab_loadout");
}

TEST_F(Arena, ActorsChangeNothingInTheMatch)
{
    Rehearsal battle(player);
    StartBrawl(battle);
    // Two spells join the brawl, one that transforms and one that slows, since these change actors
    // the most.
    battle.Play(0, "card_toads_kiss", {-5.5f, 0});
    battle.Play(1, "card_frost_bloom", {5.5f, 0});
    player.Wait(12);

    const int wins = Tzor::Client::ClientManager::Instance().UserStat()->totalWins;
    // Plays the match a second time without any actors. It needs the same record, slot and number
    // of wins, or the two would differ from the start.
    const auto unseen = Tables::CreateMatch(*Tables::CurrentGamedata(), "", Rehearsal::Record(), 0, wins);
    // The commands are copied, so that the match on screen keeps its own.
    unseen->LoadSerializedCommands(Json::Copy(battle.Match().GetSerializedCommands()));
    // Both must stand at the same tick, because the digest describes a single moment.
    while (unseen->TotalTicks() < battle.Match().TotalTicks())
        ASSERT_TRUE(Tables::RunTick(*unseen));
    // The text behind << is put together only if the digests differ. It then names the first value
    // that does.
    EXPECT_EQ(unseen->Digest(), battle.Match().Digest())
        << AISystem::FirstDifference(unseen->CreateSnapshot(), battle.Match().CreateSnapshot());
}

TEST_F(Arena, IsTrueAgainAfterACatchUpAndAfterARollback)
{
    Rehearsal battle(player);
    StartBrawl(battle);
    battle.Play(0, "card_frost_bloom", {0, 2});
    player.Wait(1);

    const int before = battle.Match().TotalTicks();
    // The clock jumps by 11 seconds, which are 330 ticks. That is too many for one frame, so the
    // game has to catch up over several.
    player.Clock().Advance(11);
    player.Step();
    ASSERT_TRUE(battle.Game().Clock().IsFastUpdating());
    player.WaitUntil([&] { return !battle.Game().Clock().IsFastUpdating(); }, "the catch-up");
    // If the jump came at tick 45, the match must now stand at 375 or later.
    EXPECT_GE(battle.Match().TotalTicks(), before + 11 * 30);
    // Makes sure that there are units besides the towers; without them the comparison would say
    // little.
    EXPECT_GT(ActorRegistry::Instance().All().size(), 6u);
    ExpectTruePicture(battle.Match());
    player.Picture("arena-caught-up", 0.1);

    // More cards after the catch-up give the rollback something to undo.
    StartBrawl(battle);
    // Units have the objective 0, so what remains after the erasing are the towers.
    const auto towers = [] {
        std::vector<KrelActor*> standing = AllInScene<KrelActor>();
        std::erase_if(standing, [](const KrelActor* actor) { return actor->Objective() == 0; });
        return standing;
    };
    for (const KrelActor* tower : towers())
        tower->HealthBarController()->OnHpUpdate(0, 1); // makes the bars flash; the rollback then reuses them
    ASSERT_TRUE(RestoreToDebugCommandList(battle.Game()));
    player.WaitUntil([&] { return !battle.Game().Clock().IsFastUpdating(); }, "the rollback");
    ExpectTruePicture(battle.Match());
    // Only a tower at full health is sure not to have been hit since. Its bar must not show the
    // flash that was set off before the rollback.
    for (const KrelActor* tower : towers())
        if (tower->Agent().Health() == tower->Data().health) {
            Engine::SceneObject& bar = tower->HealthBarController()->Object();
            Engine::SceneObject* flash = Tzor::Trevane::Utils::FindGameObject("Flash", &bar, true);
            EXPECT_EQ(Engine::CanvasGroup::Of(*flash).Alpha(), 0);
        }
    // Effects must be switched on again once the rollback is over, or the rest of the battle would
    // go without them.
    EXPECT_TRUE(FXManager::FXSystemEnabled());
    // The bar may not play its introduction again just because the match was restored.
    const auto* kingsBar = ActorRegistry::Instance().GetKingTowerActor(1)->HealthBarController();
    EXPECT_FALSE(kingsBar->Object().Get<Engine::ClipPlayer>()->IsPlaying("TowerKingIntro"));

    // A looping effect must belong to a status that still lasts.
    int seen = 0;
    // Looks once a second, because statuses come and go during the fight and a single look could
    // find none.
    for (int second = 0; second < 8; ++second) {
        player.Wait(1);
        ExpectTruePicture(battle.Match());
        for (const FX* effect : AllInScene<FX>())
            if (effect->loop && effect->Object().name.find("status_slow") != std::string::npos) {
                ASSERT_TRUE(effect->targetEntity);
                EXPECT_GT(effect->targetEntity.Get()->Get<KrelActor>()->Agent().SlowCount(), 0);
                ++seen;
            }
    }
    // Without a single slowed unit, the checks in the loop would never have run.
    EXPECT_GT(seen, 0);
}

TEST_F(Arena, ACatchUpLeavesNoOldTimerAndBringsTheMoodOfTheClock)
{
    Rehearsal battle(player);
    player.Wait(1);
    const int regular = battle.Game().BattleModeData()->regularTimer;
    // Moves the clock by what is left until the given second of the match. At tick 60, which is
    // second 2, a call with 100 advances by 98. The division by 30.0 keeps fractions of a second.
    const auto catchUpTo = [&](int second) {
        player.Clock().Advance(second - battle.Match().TotalTicks() / 30.0);
        // Reaching the tick isn't enough: effects are judged only after the catch-up has ended,
        // and half a second later.
        player.WaitUntil([&] { return battle.Match().TotalTicks() >= second * 30 && !ActorManager::IsCatchingUp(); },
                         "the catch-up");
        player.Wait(0.5);
    };
    // Compares the whole name, so that each effect is counted apart from its relatives.
    const auto running = [](std::string_view id) {
        return std::ranges::count_if(AllInScene<FX>(), [&](const FX* effect) { return effect->Object().name == id; });
    };

    // A timer of 10 seconds is on screen when the clock jumps far past its end. It must not be
    // there afterwards.
    SpawnIndicatorController::ShowAt(SpawnIndicatorController::SPELL_TIMER, {0, 0, 0}, 10, false);
    ASSERT_EQ(AllInScene<SpawnIndicatorController>().size(), 1u);
    // Eight seconds before the end of the regular time the countdown has already begun. It must
    // run although its start fell into the catch-up, and it must run once.
    catchUpTo(regular - 8);
    EXPECT_TRUE(AllInScene<SpawnIndicatorController>().empty());
    EXPECT_EQ(running("ec_regulation_countdown_default"), 1);

    // One second into overtime the countdown has to be gone and the overtime's effect has to have
    // taken its place.
    catchUpTo(regular + 1);
    EXPECT_EQ(running("ec_regulation_countdown_default"), 0);
    EXPECT_EQ(running("ec_overtime_default"), 1);
}

TEST_F(Arena, AUnitThatHidDuringACatchUpLooksHidden)
{
    Rehearsal battle(player);
    battle.Play(0, "card_fenlurker", {0, -14});
    // Just long enough for the unit to get its actor. It hides only later, while the game is
    // catching up and no effects are shown.
    player.Wait(0.2);
    player.Clock().Advance(11);
    player.Step();
    ASSERT_TRUE(battle.Game().Clock().IsFastUpdating());
    player.WaitUntil([&] { return !battle.Game().Clock().IsFastUpdating(); }, "the catch-up");
    player.Wait(0.2);
    const auto isStealth = [](const FX* effect) {
        return effect->loop && effect->Object().name.starts_with("ec_status_stealth");
    };
    // Exactly one: none would leave the unit looking visible, and two would mean that the effect
    // was started again.
    EXPECT_EQ(std::ranges::count_if(AllInScene<FX>(), isStealth), 1);
}

TEST_F(Arena, UnitsWalkEvenlyAtAnyFrameRate)
{
    Rehearsal battle(player);
    battle.Play(0, "card_thornguard", {-5.5f, -7});
    player.Wait(1.5);
    const Engine::SceneObject& walker = ActorOf("unit_thornguard", 0)->Object();
    // The simulation makes 30 ticks a second, and none of these rates divides evenly with it. The
    // picture must fill in the places between ticks, or some frames would show no movement.
    for (const double rate : {144.0, 50.0, 24.0}) {
        std::vector<float> steps;
        // Measures 0.6 seconds, which are 87 frames at a rate of 144 and 15 at 24.
        for (int frame = 0; frame < rate * 0.6; ++frame) {
            const glm::vec3 before = walker.Position();
            player.Clock().Advance(1 / rate);
            // Steps the world directly, since player.Step() would add a frame of its own length to
            // the clock.
            Engine::World::Instance().Step();
            steps.push_back(glm::distance(before, walker.Position()));
        }
        const auto [shortest, longest] = std::ranges::minmax(steps);
        // The shortest step must exceed 85% of the longest: if the longest is 0.1 tiles, none may
        // be 0.085 or less.
        EXPECT_GT(shortest, longest * 0.85f) << rate << " " << testing::PrintToString(steps);
    }
}

TEST_F(Arena, FightersOnOneSpotStandApartInThePictureAndStayCalm)
{
    Rehearsal battle(player);
    battle.Play(0, "card_mossback", {-5.5f, -9});
    // Played on the very spot of the first, so that the simulation has the two almost inside one
    // another.
    battle.Play(0, "card_thornguard", {-5.5f, -9});
    const KrelActor& mossback = *ActorOf("unit_mossback", 0);
    const KrelActor& thornguard = *ActorOf("unit_thornguard", 0);
    battle.Play(0, "card_dusk_moths", {5.5f, -9});
    player.Wait(1.5);
    const auto apart = [](const glm::vec3& one, const glm::vec3& other) { return std::abs(one.x - other.x); };
    // The picture moves them aside by at least 0.15 tiles more than the simulation does.
    // SimulatedPlace() gives the place without this step.
    EXPECT_GT(apart(mossback.Object().Position(), thornguard.Object().Position()),
              apart(mossback.SimulatedPlace(), thornguard.SimulatedPlace()) + 0.15f);
    std::vector<float> heights;
    for (const KrelActor* actor : AllInScene<KrelActor>())
        if (actor->Data().dataID == "unit_dusk_moth")
            heights.push_back(actor->Foot().y);
    // The moths fly at different heights, which keeps them apart without moving them sideways.
    const auto [lowest, highest] = std::ranges::minmax(heights);
    EXPECT_GT(highest, lowest + 0.3f) << "moths hide one another";

    constexpr float FASTEST_CHANGE = 1.2f; // of its velocity from one frame to the next, in tiles a second
    glm::vec3 place = mossback.Object().Position(), velocity(0);
    for (double seconds = 0; seconds < 3; seconds += TestPlayer::FRAME_SECONDS) {
        player.Step();
        const glm::vec3 way = mossback.Object().Position() - place;
        // Stores the new velocity and returns the former one, so that each frame is compared with
        // the one before it.
        const glm::vec3 before = std::exchange(velocity, way / static_cast<float>(TestPlayer::FRAME_SECONDS));
        place += way;
        EXPECT_LT(glm::distance(place, mossback.SimulatedPlace()), 0.4f) // it is two ticks behind
            << "a spell's ring would miss whom it seems to hit";
        // The first frame has no earlier velocity to compare with; the zero that it starts from
        // wasn't measured.
        if (seconds > 0) {
            EXPECT_LT(glm::distance(velocity, before), FASTEST_CHANGE) << "it jumps or trembles";
        }
    }
}

TEST_F(Arena, ATransformedUnitComesBackAsItself)
{
    Rehearsal battle(player);
    battle.Play(1, "card_mossback", {0, -6});
    player.Wait(1.2);
    // Keeps hold of the actor itself, because the test must tell the old actor from a new one that
    // merely looks the same.
    const Engine::Handle mossback = ActorOf("unit_mossback", 1);
    // The agent keeps its index while it is transformed, so the registry can be asked for whoever
    // stands for it at the moment.
    const int index = mossback.Get()->AgentIndex();
    battle.Play(0, "card_toads_kiss", {0, 6});
    player.Wait(1);
    EXPECT_EQ(ActorRegistry::Instance().GetActor(index)->Data().dataID, "unit_dazed_toad");
    ExpectTruePicture(battle.Match());
    // Lasts longer than the spell, so that the unit has its own shape again.
    player.Wait(4.5);
    // The same object must be back, not a copy, and the toad's actor must have gone.
    EXPECT_EQ(ActorRegistry::Instance().GetActor(index), mossback.Get());
    EXPECT_FALSE(ActorOf("unit_dazed_toad", 1));
    ExpectTruePicture(battle.Match());
}

TEST_F(Arena, OwnBarsShowOnlyOnceHurtAndShieldsComeFirst)
{
    Rehearsal battle(player);
    battle.Play(0, "card_shellwright", {0, -5});
    battle.Play(1, "card_thornguard", {0, -12});
    // The player's own units hide their bars at full health, while those of the opponent are shown
    // from the start.
    const auto& own = *ActorOf("unit_shellwright", 0)->HealthBarController();
    EXPECT_FALSE(own.IsShown());
    EXPECT_TRUE(ActorOf("unit_thornguard", 1)->HealthBarController()->IsShown());
    // Remembered before the hit, which must take from the shield and leave the health as it was.
    const int shield = own.CurrentShield(), health = own.CurrentHP();

    battle.Play(1, "card_hailburst", {0, 5});
    // The bar's appearance is the sign of the hit. The values are read right then, before further
    // damage could reach the health.
    player.WaitUntil([&] { return own.IsShown(); }, "the hit");
    EXPECT_LT(own.CurrentShield(), shield);
    EXPECT_EQ(own.CurrentHP(), health);
    EXPECT_TRUE(own.Object().Find("Container/Badge/ShieldGroup")->IsActive());
}

TEST_F(Arena, ASwarmWearsOneBadge)
{
    Rehearsal battle(player);
    battle.Play(1, "card_emberants", {-3, -6});
    battle.Play(0, "card_emberants", {-3, -8});
    player.Picture("arena-swarm", 2.5);
    // Goes through the units of both teams and remembers the one whose bar is shown. A second one
    // fails the test.
    const KrelActor* wearer = nullptr;
    for (const KrelActor* actor : AllInScene<KrelActor>())
        if (actor->Objective() == 0 && actor->HealthBarController()->IsShown()) {
            EXPECT_FALSE(wearer) << "a second badge";
            wearer = actor;
        }
    ASSERT_TRUE(wearer);
    // The badge is in the coordinates of the UI, so the feet have to be converted before the two
    // heights can be compared.
    const float badge = wearer->HealthBarController()->Object().WorldPosition().y;
    for (const KrelActor* actor : AllInScene<KrelActor>())
        if (actor->Objective() == 0) {
            const glm::vec3 foot = Krel::UI::WindowsManager::SuperCamToUICam(actor->Object().WorldPosition());
            EXPECT_GT(badge, foot.y) << "it would mark whoever fights the swarm";
        }
}

TEST_F(Arena, GhostsStandInFormationAndMarksLastWhileTheyAreAskedFor)
{
    using Tzor::Client::Model::UserCard;
    KrelData record = Rehearsal::Record();
    record.player.cards.clear(); // so few that the hand holds them all
    for (const char* id : {"card_emberants", "card_needlepost", "card_hailburst", "card_wild_sap"})
        record.player.cards.push_back(std::make_shared<UserCard>(UserCard{id, 1}));
    Rehearsal battle(player, record);
    PlacementGhosts& ghosts = PlacementGhosts::Instance();
    const LoadoutController& hand = battle.Game().Player().Hand();
    // One proxy for each unit of the card, which makes 12 for the swarm. The first and the last
    // must not share a place.
    const auto ants = ghosts.CreateProxyActorsFromCard(*hand.GetCardById("card_emberants"), 0);
    ASSERT_EQ(ants.size(), 12u);
    EXPECT_NE(ants.front()->Position(), ants.back()->Position());
    EXPECT_FALSE(ghosts.GetProxyIndicatorActive("card_emberants"));

    // Dragging the same card twice must leave one ring for its range. The second drag may not add
    // another.
    for (int drag = 0; drag < 2; ++drag)
        ghosts.CreateProxyActorsFromCard(*hand.GetCardById("card_needlepost"), 0).front()->SetPosition({3, 0, -6});
    ASSERT_EQ(AllInScene<UnitRangeIndicatorController>().size(), 1u);

    // Foes that fight only on the ground are marked while a card that walks is held before them.
    player.WaitFor("Slot3/Holder/Card/Body/Picture");
    // Lets the hand come to rest, so that the slots are where PlaceOf() finds them.
    player.Wait(0.5);
    battle.Play(1, "card_thornguard", {-5.5f, -3});
    const KrelActor& foe = *ActorOf("unit_thornguard", 1);
    const auto isMarked = [&] { return foe.Object().Get<KrelAgro>()->IsShown(); };
    const auto place = [](const glm::vec3& world) {
        return SuperCamManager::BattleCamera()->WorldToScreenPoint(world);
    };
    // Looks the card up in the tray, since its slot isn't known beforehand: a card at index 2
    // gives "Slot2".
    const auto slotOf = [&, tray = hand.Tray()](std::string_view id) {
        const auto found = std::ranges::find(tray, id, [](const auto* card) { return card->model->id; });
        return player.PlaceOf(fmt::format("Slot{}", found - tray.begin()));
    };
    const glm::vec2 slot = slotOf("card_emberants");
    player.Press(slot);
    // The foe was played at (-5.5, -3) from the other side, which is (5.5, 3) here, so the card is
    // now held in front of it in the same lane.
    player.MoveTo(place({5.5f, 0, -4}));
    player.WaitUntil(isMarked, "the mark", 2);
    // The finger rests during these long frames. The mark has to last without any movement that
    // would ask for it again.
    for (int frame = 0; frame < 5; ++frame) {
        player.Clock().Advance(0.1);
        player.Step();
        EXPECT_TRUE(isMarked());
    }
    player.Picture("arena-ghosts", 0.2);
    // The other lane, far back: the foe has no reason to go there, so the mark must go out.
    player.MoveTo(place({-5.5f, 0, -12}));
    player.Wait(0.1);
    EXPECT_FALSE(isMarked());
    // Returning to the slot before the release puts the card back. Released over the field, it
    // would be played.
    player.MoveTo(slot);
    player.Release();
    ghosts.CancelAllUnitPlacements();
    player.Wait(0.1);
    using enum KrelFXStateTracker::FXStateType;
    // No highlight and no ring may remain once the placement has been cancelled.
    EXPECT_EQ(foe.FXStateTracker()->State(), UNKNOWN);
    EXPECT_TRUE(AllInScene<UnitRangeIndicatorController>().empty());

    // A spell lights up the foes that it would hit, so one for friends lights up none.
    for (const auto& [spell, lights] : {std::pair("card_hailburst", HIGHLIGHT), {"card_wild_sap", UNKNOWN}}) {
        const glm::vec2 home = slotOf(spell);
        player.Press(home);
        player.MoveTo(place(foe.Object().Position()));
        player.Wait(0.1);
        EXPECT_EQ(foe.FXStateTracker()->State(), lights) << spell;
        // As above, the spell is taken back and not cast, so that the foe lives on for the second
        // round.
        player.MoveTo(home);
        player.Release();
        player.Wait(0.1);
    }
}

// Goes through the data instead of playing, so that a name without its asset is found even if no
// test uses the unit.
TEST_F(Arena, EveryUnitAndLevelHasAllThatItNames)
{
    Rehearsal battle(player);
    const auto gamedata = Tables::CurrentGamedata();
    for (const auto& unit : gamedata->units.items) {
        SCOPED_TRACE(unit.id);
        const auto original = LoadActor(GetPrefabFromCharacter(unit));
        ASSERT_TRUE(original);
        const KrelAnimator& rules = *original->Root().Get<KrelAnimator>();
        // The moves are named by text in the animator's rules, and a wrong name would show only
        // when the unit gets into that state.
        for (const auto& [state, set] : rules.animMoveSets)
            EXPECT_TRUE(FXManager::Instance().PreloadMove(set.move)) << set.move;
        for (const auto& [name, rule] : rules.eventResponders)
            if (!rule.effect.empty()) {
                EXPECT_TRUE(FXManager::Instance().DoesFXExist(rule.effect)) << rule.effect;
                // An effect that depends on the team needs a second version for the opponent,
                // whose name is derived from the first.
                EXPECT_TRUE(!rule.useTeamForEC || FXManager::Instance().DoesFXExist(OpponentsEffect(rule.effect)))
                    << rule.effect;
            }
    }
    const LevelInfoList& levels = LevelInfoList::Instance();
    for (const auto& league : gamedata->pvpLeaguesData.items)
        EXPECT_NE(levels.GetLevelAsset(league.levelId), "") << league.id;
    // Names of levels are compared without regard to case. An unknown one gives an empty path,
    // while the idle sequences fall back to a default.
    EXPECT_EQ(levels.GetLevelAsset("SC_LVL_FORD_MERGED"), levels.GetLevelAsset("sc_lvl_ford_merged"));
    EXPECT_EQ(levels.GetLevelAsset("unknown"), "");
    EXPECT_EQ(levels.GetLevelIdleSequence("unknown", Tzor::Client::Model::GameTypes::PVP), "s_battle_idle_pvp");
    EXPECT_EQ(levels.GetLevelReplayIdleSequence("sc_lvl_ford_merged", 3), "s_battle_idle_default");
}

TEST_F(Arena, AThrownSpellFliesFromItsKingTower)
{
    Rehearsal battle(player);
    for (const int team : {0, 1}) {
        battle.Play(team, "card_hailburst", {0, 8});
        // Taken 0.2 seconds after the cast, while the projectile is still near the tower from
        // which it was thrown.
        player.Picture(fmt::format("arena-throw-{}", team), 0.2);
        const auto flights = AllInScene<FXProjectile>();
        ASSERT_EQ(flights.size(), 1u);
        // Team 1's king stands at positive z and team 0's at negative z, so the sign tells who has
        // thrown.
        EXPECT_EQ(flights.front()->Object().WorldPosition().z > 0, team == 1);
        // The first projectile must have gone before the second is thrown, since exactly one is
        // expected in each round.
        player.Wait(4);
    }
}

TEST_F(Arena, TroopsActOutTheirAbilitiesAndGoOn)
{
    Rehearsal battle(player);
    for (const std::string name : {"broodtoad", "fenlurker", "bristleboar"}) {
        battle.Play(0, "card_" + name, {name == "broodtoad" ? -5.5f : 5.5f, name == "bristleboar" ? -3 : -12});
        // Looks for the actor each time, because it may not exist yet, or no longer, when the wait
        // asks.
        const auto actsOut = [&] {
            const KrelActor* actor = ActorOf("unit_" + name, 0);
            return actor && actor->AnimControl()->Anim()->IsInState("an_chr_ability0_special");
        };
        player.WaitUntil(actsOut, "the ability of the " + name, 15);
        // The ability must give way to other animations within a second; an animator that is stuck
        // in it fails here.
        player.WaitUntil([&] { return !actsOut(); }, "its end", 1);
    }
}

TEST_F(Arena, TowersWinceLeaveStumpsAndWakeTheKing)
{
    Rehearsal battle(player);
    // A fallen tower leaves its model in the scene without an actor above it. Counting such models
    // counts the fallen towers.
    const auto stumps = [] {
        return std::ranges::count_if(AllInScene<LeanFromCamera>(),
                                     [](const auto* model) { return !model->Object().template GetAbove<KrelActor>(); });
    };
    const auto winces = [](Engine::Animator* animator) { return animator->IsInState("wince"); };
    // Sends units down one lane until the player has the score or the battle ends. Without enough
    // mana it lets a frame pass, and the loop then looks at the battle's end again.
    const auto attackUntil = [&](int score) {
        int wave = 0;
        while (battle.Game().Player().Score() < score && !battle.Game().MatchEnded())
            if (battle.Game().Player().Mana() < 5) // Play would wait in vain if the battle ended meanwhile
                player.Step();
            else
                battle.Play(0, wave++ % 3 == 0 ? "card_mossback" : "card_loomspider", {-5.5f, -2.5f});
    };
    battle.Play(0, "card_hailburst", {-5.5f, 9.5f}); // a spell, since towers don't wince while they shoot at units
    player.WaitUntil([&] { return std::ranges::any_of(AllInScene<Engine::Animator>(), winces); }, "a wince", 8);
    attackUntil(1);
    player.Picture("arena-tower-falls", 0.3);
    player.Picture("arena-tower-fallen", 2.5);
    EXPECT_EQ(stumps(), 1);
    // The loss of a side tower wakes the king.
    EXPECT_FALSE(ActorRegistry::Instance().GetKingTowerActor(1)->AnimControl()->Anim()->IsInState("sleep"));

    attackUntil(3);
    player.AllowError("match"); // the server doesn't know this match
    player.WaitUntil([&] { return battle.Game().MatchEnded(); }, "the end");
    player.Picture("arena-king-falls", 0.3);
    player.Picture("arena-won", 1.2);
    // With the king's fall the battle is won, and all three towers of that side must be stumps.
    EXPECT_EQ(stumps(), 3);
}

TEST_F(Arena, ATowersBarHidesNobodyWhoAttacksItFromTheRiver)
{
    Rehearsal battle(player);
    battle.Play(1, "card_emberants", {5.5f, -2.5f});
    // The second card is paid for at once, so that both arrive together.
    battle.FillMana();
    battle.Play(1, "card_thornguard", {-5.5f, -2.5f});
    const KrelActor& attacker = *ActorOf("unit_thornguard", 1);
    // A tower of the player's own side that has lost health and shows its bar. The condition on
    // the objective leaves out units.
    const auto isHurt = [](const KrelActor* actor) {
        return actor->Team() == 0 && actor->Objective() > 0 && actor->HealthBarController()->IsShown() &&
               actor->HealthBarController()->CurrentHP() < actor->Data().health;
    };
    player.WaitUntil([&] { return std::ranges::any_of(AllInScene<KrelActor>(), isHurt); }, "a blow");
    player.Picture("arena-siege", 1.5);
    for (const KrelActor* actor : AllInScene<KrelActor>())
        if (isHurt(actor)) {
            const glm::vec3 bar = actor->HealthBarController()->Object().WorldPosition();
            const glm::vec3 foot = Krel::UI::WindowsManager::SuperCamToUICam(attacker.Object().WorldPosition());
            // The bar must lie lower on the screen than the attacker's feet, or it would cover
            // them.
            EXPECT_LT(bar.y, foot.y);
        }
}

TEST_F(Arena, ABuildingIsSeenThroughWhileSomebodyFightsBehindIt)
{
    Rehearsal battle(player);
    battle.Play(0, "card_wasp_nest", {-5.5f, -5});
    // Seen from the other side, 5.5 is the lane of the nest, so the ants have to come past it.
    battle.Play(1, "card_emberants", {5.5f, -2.5f});
    const auto* nest = ActorOf("unit_wasp_nest", 0)->Object().GetBelow<Engine::MeshRenderer>();
    // Materials up to LAST_OPAQUE are drawn solid. A building that is seen through has to move to
    // a later queue, which is what the test looks for.
    const auto isSolid = [&] { return nest->FirstMaterial()->Queue() <= Engine::RenderQueue::LAST_OPAQUE; };
    EXPECT_TRUE(isSolid());
    player.WaitUntil([&] { return !isSolid(); }, "an ant behind the nest", 8);
    player.Picture("arena-see-through", 0.7);
}

TEST_F(Arena, ABarLiesWhereItIsntTakenForANeighbours)
{
    Rehearsal battle(player);
    battle.Play(0, "card_thornguard", {3, -6});
    const KrelActor& guard = *ActorOf("unit_thornguard", 0);
    // Own bars are hidden at full health, so a pretended hit brings the bar out first. It then has
    // a moment to settle before its height is compared with the guard's feet.
    const auto isAtFoot = [&] {
        guard.HealthBarController()->OnHpUpdate(0, 1);
        player.Wait(0.4);
        return guard.HealthBarController()->Object().WorldPosition().y <
               Krel::UI::WindowsManager::SuperCamToUICam(guard.Object().WorldPosition()).y;
    };
    EXPECT_TRUE(isAtFoot());
    const glm::vec3 place = guard.Object().Position();
    // Two tiles closer to the viewer, the mossback stands where the guard's bar would hang below
    // its feet. The bar must then move up.
    battle.Play(0, "card_mossback", {place.x, place.z - 2});
    EXPECT_FALSE(isAtFoot());
    player.Picture("arena-bar-above", 0.1);
}

// build/screens/cards-N.png: a row for each card, in which it meets two of the opponent's cards.
class EveryCard : public Arena, public testing::WithParamInterface<int>
{
public:
    // Gives the number of tests and the share of each. Both the rows below and the range of the
    // instantiation are derived from it.
    static constexpr int SHEETS = 6;
};

TEST_P(EveryCard, IsPlayedOnScreen)
{
    using GameplayCommon::CardTypes;
    std::vector<const Tables::CardModel*> cards;
    // Held for the whole test, since the list above points into these tables.
    const auto gamedata = Tables::CurrentGamedata();
    for (const auto& card : gamedata->cards.items)
        if (card.cardType != CardTypes::TOWER && card.cardType != CardTypes::SPANWED)
            cards.push_back(&card);
    // Rounds up, so that no card is left over: 50 cards give 55 / 6 = 9 rows, and the last sheet
    // has 5 of them filled.
    const int rows = (static_cast<int>(cards.size()) + SHEETS - 1) / SHEETS;

    constexpr glm::ivec2 CELL{230, 250};
    constexpr int MOMENTS = 7;
    Engine::Picture sheet(CELL.x * MOMENTS, CELL.y * rows);
    // The second condition ends the last sheet early when the cards run out; its remaining rows
    // stay empty.
    for (int row = 0; row < rows && GetParam() * rows + row < std::ssize(cards); ++row) {
        const Tables::CardModel& card = *cards[GetParam() * rows + row];
        SCOPED_TRACE(card.id);
        const bool isCast = card.cardType == CardTypes::SPELL || card.cardType == CardTypes::SPECIAL;
        Rehearsal battle(player);
        battle.Play(1, "card_thornguard", {5.5f, -2.5f});
        battle.Play(1, "card_acorn_slingers", {5.5f, -4});
        // A spell may be meant for friends, so it gets one beside the foes.
        if (isCast)
            battle.Play(0, "card_shellwright", {-5.5f, -2.5f});
        player.Wait(2);
        battle.Play(0, card.id, {-4.5f, isCast ? -1.5f : -3.5f});
        for (int moment = 0; moment < MOMENTS; ++moment) {
            // Spells are over quickly, so their pauses grow from 0.1 to 0.52 seconds and cover
            // about 2.2 in all. Units are followed for about 4.7 seconds in even steps.
            player.Wait(isCast ? 0.1 + 0.07 * moment : moment == 0 ? 0.1 : 0.77);
            ExpectTruePicture(battle.Match());
            const Engine::Picture all = Engine::Graphics::TakePicture();
            const glm::ivec2 middle = SuperCamManager::BattleCamera()->WorldToScreenPoint({-4, 0, 0.5f});
            // Screen points count from the bottom and pictures from the top, hence the height
            // minus y. The left edge is kept at 0 or more: a middle at 100 would otherwise begin
            // at -15.
            sheet.Paste(
                all.Cut({std::max(middle.x - CELL.x / 2, 0), all.height - middle.y - CELL.y / 2, CELL.x, CELL.y}),
                moment * CELL.x, row * CELL.y);
        }
    }
    // The folder may not exist in a fresh build, and the picture can't be saved without it.
    std::filesystem::create_directories(BuildPath("screens"));
    EXPECT_TRUE(sheet.SavePng(BuildPath(fmt::format("screens/cards-{}.png", GetParam()))));
}

// The range leaves out its end, so the sheets are numbered from 0 to 5.
INSTANTIATE_TEST_SUITE_P(Arena, EveryCard, testing::Range(0, EveryCard::SHEETS));

} // namespace Krel::ArenaJourneys
