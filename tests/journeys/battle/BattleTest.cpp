// Battles on the screen: against the bot, and as replays.

#include "../player/Fighter.h"
#include "assets/AssetManager.h"
#include "battle/Coordinates.h"
#include "battle/records/KrelReplayManager.h"
#include "engine/device/Screen.h"
#include "extras/battle/BattleDebug.h"
#include "extras/ui/battle/HudTools.h"
#include "foundation/events/GameEventsManager.h"
#include "model/gamedata/Cards.h"
#include "model/match/MatchMessage.h"
#include "net/match/KrelPVPService.h"
#include "render/RenderGlobals.h"
#include "server/sample/Veteran.h"
#include "simulation/match/AIWorld.h"
#include "ui/battle/hud/BattleCallouts.h"
#include "ui/battle/placement/DropZoneController.h"
#include "ui/cards/stats/StatsTooltipController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/windows/WindowsManager.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <array>

namespace Journeys {

using Krel::KrelGame;
namespace BattleCallouts = Krel::UI::BattleCallouts;
using testing::HasSubstr;
using Tzor::Simulation::AIWorld;
using AbilityState = Krel::UI::BattleHudLoadoutAbilitySlot::AbilityState;

namespace {

// Searches the world by name on each call and gives null while no ghost is shown, which lets the
// tests use the result as a condition. Ask again after each step instead of keeping the pointer,
// since the ghost comes and goes.
Engine::SceneObject* PreviewOnTheField()
{
    return Engine::World::Instance().Find("UnitPlacementPreview");
}

void HearEmote(const std::string& id, bool isPlayer)
{
    // The message is broadcast inside the game, so a test decides the emote, its side and its
    // moment without waiting for the bot.
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
        Tzor::Client::KrelPVPService::EMOTE_MESSAGE,
        Tzor::Client::Model::EmoteInfo{.emoteId = id, .isPlayer = isPlayer});
}

} // namespace

TEST(Battle, OpensWithTitleCardsAndDealsTheHand)
{
    Fighter player({.startMana = 3});
    player.StartInMenu();
    player.Tap("Bottom/Battle");
    player.Tap("ConfirmButton");
    EXPECT_THAT(player.TextOf("LeagueNumber"), HasSubstr("League "));
    EXPECT_FALSE(player.Sees("TimerText"));
    player.Picture("battle-intro-league");
    EXPECT_EQ(player.TextOf("Player/Banner"), Tzor::Server::VETERAN_NAME);
    player.Picture("battle-intro-versus", 0.6);

    player.WaitForCards();
    // The callouts' prefabs must be in memory by the time the hand is dealt, before any of these
    // callouts is needed.
    for (const char* path : {BattleCallouts::TEXT, BattleCallouts::LAST_MINUTE, BattleCallouts::MATCH_OVER})
        EXPECT_TRUE(Tzor::AssetManager::Instance().GetLoadedAsset(fmt::format("ui_bundle/{}.prefab", path))) << path;
    // The text holds the player's score, the opponent's score and the time. The dot accepts 2:50
    // to 2:59, since a few seconds may have passed.
    EXPECT_THAT(player.TextOf("Clock"), testing::MatchesRegex("0 0 2:5."));
    EXPECT_FALSE(player.Sees("QuitButton")) << "this battle counts";
    EXPECT_EQ(Engine::Screen::targetFrameRate, 60);
    for (int i = 0; i < 4; ++i) {
        // This must be an assertion that ends the test, because the next line dereferences the
        // slot's card.
        ASSERT_EQ(player.Slot(i).Card(), player.Game().Player().Hand().GetCardFromTray(i));
        EXPECT_EQ(player.Slot(i).IsAffordable(), player.Slot(i).Card()->model->cost <= player.Game().Player().Mana());
    }
    EXPECT_EQ(player.FindAll("Full").size(), player.Game().Player().Mana());
    player.Picture("battle-hand", 0);

    player.Press(player.PlaceOfSlot(1));
    // The tooltip's threshold is bracketed: after 0.9 seconds of holding it is still closed, and
    // after the short delay of the picture it is open. The finger stays down throughout, and
    // lifting it must close the tooltip at once.
    player.Wait(0.9);
    EXPECT_FALSE(Krel::UI::StatsTooltipController::TooltipOpen());
    player.Picture("battle-hold");
    EXPECT_TRUE(Krel::UI::StatsTooltipController::TooltipOpen());
    player.Release();
    EXPECT_FALSE(Krel::UI::StatsTooltipController::TooltipOpen());
}

TEST(Battle, SaysSoWhenItsArenaIsDamaged)
{
    const Tzor::Trevane::TemporaryFolder folder;
    std::optional<Engine::AssetLibrary> damaged; // declared first, since the player's game uses it to the end
    Fighter player;
    player.StartInMenu();
    // The path is taken before the damaged library exists, and the menu has already been loaded
    // from the good one, so that the failure comes with the battle and not at the start.
    const std::filesystem::path good = Engine::AssetLibrary::Instance().Folder();
    std::filesystem::create_directory(folder.path / "Bundles");
    std::filesystem::create_symlink(good / "Resources", folder.path / "Resources");
    // The new folder consists of links to the good bundles, except that files starting with
    // sc_lvl_ are replaced by text that is no bundle. So the arena fails while whatever the error
    // message itself needs can still be loaded.
    for (const auto& bundle : std::filesystem::directory_iterator(good / "Bundles"))
        if (const std::string name = bundle.path().filename(); name.starts_with("sc_lvl_"))
            Tzor::Trevane::WriteFile(folder.path / "Bundles" / name, "damaged");
        else
            std::filesystem::create_symlink(bundle.path(), folder.path / "Bundles" / name);
    damaged.emplace(folder.path);
    // Errors that mention these bundles are expected from here on.
    player.AllowError("sc_lvl_");

    player.RequestBattle();
    player.WaitFor("ID_BOOT_DAMAGED");
    player.Picture("battle-damaged-arena", 2);
    // Confirming the message must lead back to a menu from which a battle can be started.
    player.Tap("ID_BUTTON_OKAY");
    player.WaitFor("Bottom/Battle");
}

TEST(Battle, PlaysADraggedCardWhereItsGhostStands)
{
    Fighter player;
    player.StartInBattle();
    const int slot = player.TroopSlot();
    const auto* card = player.Slot(slot).Card();
    const auto* next = player.Hud().Hand().NextCard()->Card();

    player.Press(player.PlaceOfSlot(slot));
    player.MoveTo(player.PlaceOfCell({6, 22})); // troops can't be put into the opponent's half
    ASSERT_TRUE(PreviewOnTheField());
    // The ghost keeps the finger's column, since the middle of cell 6 is 6.5 and 6.5 - 9 = -2.5.
    // Its row is held back to z = -1.5, short of the river at z = 0.
    EXPECT_EQ(PreviewOnTheField()->Position(), glm::vec3(-2.5, 0, -1.5));
    EXPECT_EQ(RenderGlobals::Instance().GridMix(), 1);
    player.MoveTo(player.PlaceOfCell({0, 8}));
    player.Picture("battle-drag-edge");
    const auto* name = player.Find("UnitName")->Get<Engine::RectTransform>();
    EXPECT_GE(Krel::UI::WindowsManager::WorldToUIScreen(name->WorldCorners()[0]).x, 0) << "the name is cut off";
    player.MoveTo(player.PlaceOfCell({6, 11}));
    player.Picture("battle-drag");
    player.Release();

    // The list is indexed below, so the test must stop here if nothing was played.
    ASSERT_EQ(player.Plays().size(), 1u);
    EXPECT_EQ(player.Plays()[0].cardId, card->model->id);
    // Plays are counted in thousandths of a cell and aim at its middle: cell 6 gives 6 * 1000 +
    // 500 = 6500, and row 11 gives 11500.
    EXPECT_EQ(player.Plays()[0].positionX, 6500);
    EXPECT_EQ(player.Plays()[0].positionY, 11500);
    EXPECT_EQ(RenderGlobals::Instance().GridMix(), 0);

    // Until the play runs, its card can't be played again, and its ghost stays even if another card is chosen.
    player.TapAt(player.PlaceOfCell(LEFT_LANE));
    player.TapAt(player.PlaceOfSlot(slot));
    player.TapAt(player.PlaceOfSlot((slot + 1) % 4));
    // The tap on the field came before the play had run, with the dropped card's slot still on
    // show. The count must stay at 1.
    EXPECT_EQ(player.Plays().size(), 1u);
    EXPECT_TRUE(PreviewOnTheField());
    EXPECT_EQ(player.TextOf("*ManaUsed"), fmt::format("-{}", card->model->cost));
    // Once the spent mana is announced the play has run, and the ghost has to make way for the
    // real troop.
    EXPECT_FALSE(PreviewOnTheField());
    EXPECT_TRUE(player.Slot((slot + 1) % 4).Selected());
    player.Picture("battle-played", 0.3);

    // The slot must receive the card that was shown as next before the play, which is why that
    // card was remembered at the start. The preview then follows the simulation's own hand.
    player.WaitUntil([&] { return player.Slot(slot).Card() == next; }, "the next card", 3);
    player.WaitUntil([&] { return player.Hud().Hand().NextCard()->Card() == player.Game().Player().Hand().NextCard(); },
                     "the one after it", 3);
}

TEST(Battle, PlaysATappedCardAndKeepsOneThatIsRefused)
{
    Fighter player({.startMana = 0});
    player.StartInBattle();
    const auto cost = [&](int slot) { return player.Slot(slot).Card()->model->cost; };
    constexpr std::array SLOTS = {0, 1, 2, 3};
    // The dearest card is chosen because the refusals below need time in which the mana is still
    // too low. For costs of 3, 5, 2 and 4 this gives slot 1.
    const int slot = *std::ranges::max_element(SLOTS, {}, cost);
    player.TapAt(player.PlaceOfCell(LEFT_LANE));
    player.WaitFor("ID_BATTLE_HUD_NOCARDSELECTED", 0.5);

    player.TapAt(player.PlaceOfSlot(slot));
    // Choosing a card makes its cost known to the hand, but no ghost appears until the field is
    // touched.
    EXPECT_EQ(player.Hud().Hand().CurrentManaCost(), cost(slot));
    EXPECT_FALSE(PreviewOnTheField());
    player.Press(player.PlaceOfCell(RIGHT_LANE));
    EXPECT_TRUE(PreviewOnTheField()) << "in the frame of the touch";
    // The label shows the mana at hand and the cost, for example 1/5.
    EXPECT_EQ(player.TextOf("ManaCost"), fmt::format("{}/{}", player.Game().Player().Mana(), cost(slot)));
    player.Picture("battle-short-of-mana", 0);
    player.Release();
    player.WaitFor("ID_BATTLE_HUD_NOTENOUGHENERGY", 0.5);
    player.Picture("battle-refused", 0.2);

    player.Drag(fmt::format("Slot{}", slot), {0, -20}); // let go over the hand
    // A refused card stays chosen, and so does one that is let go outside the field. The steps
    // below rely on this, as they touch the field without choosing the card again.
    EXPECT_TRUE(player.Slot(slot).Selected());
    EXPECT_TRUE(player.Plays().empty());
    player.TapAt({225, 36}); // the mana bar, below the cards
    EXPECT_TRUE(player.Slot(slot).Selected());
    EXPECT_TRUE(player.Plays().empty());

    // A card may be put down half a mana interval early, but no earlier.
    const int half = player.Game().Player().ManaThreshold() / 2;
    const auto ticksToGo = [&] {
        return player.Match().GetTicksUntilEnoughEnergy(player.Game().Player().slot, cost(slot), false);
    };
    // A tap takes two frames and the simulation runs 30 ticks a second. With frames of 1/60 second
    // this would be 2 / 60 * 30 = 1 tick.
    const long tap = std::lround(2 * TestPlayer::FRAME_SECONDS * 30); // how many ticks it takes
    // The tap itself uses up some ticks, and three more are kept in reserve. With half = 40 and
    // tap = 1 it begins at 44 ticks to go and ends at about 43, which is still too early.
    player.WaitUntil([&] { return ticksToGo() <= half + tap + 3; }, "nearly enough mana");
    player.TapAt(player.PlaceOfCell(RIGHT_LANE));
    EXPECT_TRUE(player.Plays().empty());
    player.WaitUntil([&] { return ticksToGo() <= half; }, "enough mana");
    player.DragBetween(player.PlaceOfCell(LEFT_LANE), player.PlaceOfCell({12, 10})); // played where the finger lifts
    ASSERT_EQ(player.Plays().size(), 1u);
    // Cell 12 gives 12 * 1000 + 500. This is the column where the finger was lifted and not the
    // left lane where it came down.
    EXPECT_EQ(player.Plays()[0].positionX, 12500);
    player.WaitFor("*ManaUsed", 4);
    // A value of -1 means that no card is chosen any more, so a further touch can't play one.
    EXPECT_EQ(player.Hud().Hand().CurrentManaCost(), -1);
}

TEST(Battle, PlaysACardThatOnlyTakesTaps)
{
    Fighter player({.startMana = 0});
    player.StartInBattle();
    const int slot = player.TroopSlot(); // the mana at the start is nearly enough for a cheap spell
    // The flag is set directly on the slot, so the test doesn't depend on finding a card that has
    // it.
    player.Slot(slot).tapToUse = true;
    // Dragging must have no effect at all on such a card: neither a play nor a ghost that stays
    // behind.
    player.DragCard(slot, LEFT_LANE);
    EXPECT_TRUE(player.Plays().empty());
    EXPECT_FALSE(PreviewOnTheField());

    player.TapAt(player.PlaceOfSlot(slot));
    EXPECT_TRUE(player.Slot(slot).Selected());
    EXPECT_EQ(RenderGlobals::Instance().GridMix(), 0);
    // The field counts as in bounds and the hand doesn't. This is what separates a touch that
    // places the card from one that chooses it.
    EXPECT_TRUE(Krel::UI::InBounds(player.PlaceOfCell(LEFT_LANE)));
    EXPECT_FALSE(Krel::UI::InBounds(player.PlaceOfSlot(slot)));
    player.Press(player.PlaceOfCell(LEFT_LANE));
    EXPECT_EQ(RenderGlobals::Instance().GridMix(), 1);
    // The zone is hidden while the finger is still down. The release is then refused, and that
    // refusal has to bring the grid back, because the card is still chosen.
    HideDropZone(player.Hud().Placement());
    EXPECT_EQ(RenderGlobals::Instance().GridMix(), 0);
    player.Release();
    EXPECT_EQ(RenderGlobals::Instance().GridMix(), 1) << "refused for want of mana, it can be placed again";
    player.WaitForMana(player.Slot(slot).Card()->model->cost);
    player.TapAt(player.PlaceOfCell(LEFT_LANE));
    EXPECT_EQ(player.Plays().size(), 1u);
}

TEST(Battle, PutsADraggedCardBackWhenTheHandIsReset)
{
    Fighter player;
    player.StartInBattle();
    player.Press(player.PlaceOfSlot(0));
    player.MoveTo(player.PlaceOfCell(LEFT_LANE));
    // The reset arrives while the card is under the finger. The move after it gives the game time
    // to handle the event before the release, which then has no card to play.
    player.Match().PostEvent({.eventType = Tzor::Simulation::AIEventTypes::RESET_LOADOUT});
    player.MoveTo(player.PlaceOfCell(RIGHT_LANE));
    player.Release();
    EXPECT_TRUE(player.Plays().empty());
    EXPECT_FALSE(PreviewOnTheField());
    EXPECT_TRUE(player.Sees("Slot0/Holder/Card"));

    // A card that has been dropped can't be played again, even if the hand is dealt again before the play runs.
    player.DragCard(0, LEFT_LANE);
    player.Match().PostEvent({.eventType = Tzor::Simulation::AIEventTypes::RESET_LOADOUT});
    // The second drag starts from the same slot after another reset. The count must stay at 1, and
    // the ghost must still be that of the first drop, whose play is pending.
    player.DragCard(0, RIGHT_LANE);
    EXPECT_EQ(player.Plays().size(), 1u);
    EXPECT_TRUE(PreviewOnTheField());
}

TEST(Battle, PlaysNoCardThatIsDroppedAfterTheEnd)
{
    constexpr char RING[] = "pf_ui_indicator_spell_base";
    // The battle lasts 15 + 2 = 17 seconds at most, well within the 30 seconds that the test waits
    // for its end.
    Fighter player({.seconds = 15, .overtime = 2});
    player.StartInBattle();
    // A spell is put into the slot because it shows a ring as well as a ghost, and both have to be
    // removed.
    player.Hud().Hand().DebugSetCardSlot(0, player.Game().Player().Hand().GetCardById("card_hailburst"));
    player.Wait(1); // until it is in its place
    player.Press(player.PlaceOfSlot(0));
    player.MoveTo(player.PlaceOfCell(LEFT_LANE));
    // Without these two assertions the last check would also pass if the ghost and the ring had
    // never appeared.
    ASSERT_TRUE(PreviewOnTheField());
    ASSERT_TRUE(Engine::World::Instance().Find(RING));
    const int mana = player.Match().GetAvailableEnergy(player.Game().Player().slot);
    player.WaitUntil([&] { return player.Game().MatchEnded(); }, "the end", 30);
    player.Release();
    EXPECT_TRUE(player.Plays().empty());
    // The late release must cost nothing, not even if the hand has let the card go.
    EXPECT_EQ(player.Match().GetAvailableEnergy(player.Game().Player().slot), mana);
    EXPECT_FALSE(PreviewOnTheField() || Engine::World::Instance().Find(RING));
}

TEST(Battle, UsesTheAbilityOnceWhenItHasCharged)
{
    Fighter player;
    player.StartInBattle();
    const auto& ability = *player.Hud().Hand().AbilityCard();
    player.Tap("Ability");
    player.WaitFor("ID_CALLOUT_ABILITY_ON_COOLDOWN", 0.5);
    // The label counts the seconds left, from 06s to 08s here, since a little time has passed in
    // the taps before.
    EXPECT_THAT(player.TextOf("Ability"), testing::MatchesRegex("0[6-8]s"));
    player.Picture("battle-ability-charging");

    player.WaitUntil([&] { return ability.Ready(); }, "the ability", 8);
    player.Picture("battle-ability-ready");
    player.Tap("Ability");
    // The second tap comes while the first use is still under way, and it must not send a second
    // play.
    player.Tap("Ability");
    player.WaitUntilGone("Ability/Body", 3);
    ASSERT_EQ(player.Plays().size(), 1u);
    EXPECT_EQ(player.Plays()[0].cardId, player.Game().Player().Hand().SpecialCard()->model->id);
    // Ten seconds are longer than the first charge took, so an ability that charged again would
    // show up as ready by now.
    player.Wait(10);
    EXPECT_EQ(ability.CurrentState(), AbilityState::USED);
}

// A player who rejoins a battle may have used the ability earlier. The HUD must learn that from the match's plays.
TEST(Battle, KnowsOfAnAbilityThatWasNotCastWithThisHand)
{
    Fighter player({.abilitySeconds = 1});
    player.StartInBattle();
    const auto& ability = *player.Hud().Hand().AbilityCard();
    // The opponent's ability comes first. It must leave the player's own one ready, and only then
    // can the second round show a change to used. In the reverse order both rounds would end with
    // used, and a mix-up of the teams would go unnoticed.
    for (const auto& [team, state] : {std::pair(1, AbilityState::READY), {0, AbilityState::USED}}) {
        const auto& side = team == 0 ? player.Game().Player() : player.Game().Opponent();
        ASSERT_TRUE(side.Hand().SpecialCard());
        // The ability is put straight into the match, so the hand has no tap of its own to learn
        // from.
        Krel::Debug_SpawnActor(player.Match(), {9000, 16000}, side.Hand().SpecialCard()->model->id, 1, team);
        // Five seconds exceed the one second of charging, so the ability is ready in the first
        // round unless the cast is taken for the player's.
        player.Clock().Advance(5);
        player.Wait(0.5);
        EXPECT_EQ(ability.CurrentState(), state) << team;
    }
}

TEST(Battle, ShowsALostTowerAndTheAbilitysBonusForIt)
{
    // A charge of 170 seconds is still running when the tower falls, so there is a wait that the
    // bonus can shorten.
    Fighter player({.abilitySeconds = 170});
    player.StartInBattle();
    auto& match = player.Match();
    const int rival = player.Game().Opponent().slot;
    // Troops are added until the opponent has scored. The assertion ends the test if the battle is
    // over before that, as the loop would otherwise go on forever.
    while (player.Game().Opponent().Score() == 0) {
        ASSERT_FALSE(player.Game().MatchEnded());
        // Another troop is spawned only while the rival has at least 5 energy, which is checked
        // again every 0.2 seconds.
        if (match.GetEnergy(rival) >= 5)
            Krel::Debug_SpawnActor(match, {3500, 14500}, "card_thornguard", 11, 1);
        player.Wait(0.2);
    }
    EXPECT_THAT(player.TextOf("Bonus"), testing::MatchesRegex("-[0-9]+s"));
    EXPECT_TRUE(player.Sees("*HudTowerDestroyed_Enemy"));
    player.Picture("battle-tower-lost", 0.6);
    EXPECT_EQ(player.TextOf("*Score_Enemy"), player.TextOf("Opponent/Nickname"));
    // The opponent's score is the second number, so 0 1 means that the player has lost a tower.
    EXPECT_THAT(player.TextOf("Clock"), testing::StartsWith("0 1 "));
    player.WaitUntilGone("*Score_Enemy", 3);
}

TEST(Battle, CatchesUpWithoutAnnouncingWhatIsPast)
{
    Fighter player({.seconds = 70, .startMana = 5});
    player.StartInBattle();
    const int slot = player.TroopSlot();
    player.DragCard(slot, LEFT_LANE);
    // The clock jumps by 20 seconds without any frames between, as if the app had been asleep. The
    // card dropped just before is played during the jump.
    player.Clock().Advance(20);
    // 20 * 30 = 600 ticks must have been simulated. The second condition is needed too, since the
    // game can pass that number while it is still catching up.
    player.WaitUntil([&] { return player.Match().TotalTicks() > 20 * 30 && !Krel::ActorManager::IsCatchingUp(); },
                     "the present", 3);
    player.Wait(0.5);
    // 70 - 20 leaves 50 seconds, and the moments spent on the drag and the waiting bring the clock
    // into the forties.
    EXPECT_THAT(player.TextOf("Clock"), HasSubstr("0:4"));
    // The marks at 60 seconds and for double energy fell within the jump, so their callouts would
    // be out of date. The same holds for the mana of the card.
    EXPECT_FALSE(player.Sees("*Time_60secs") || player.Sees("*Time_DoubleEnergy") || player.Sees("*ManaUsed"));
    EXPECT_FALSE(PreviewOnTheField());
    // The hand skipped its animations, so it is compared with the simulation: the played slot, the
    // next card and the mana.
    EXPECT_EQ(player.Slot(slot).Card(), player.Game().Player().Hand().GetCardFromTray(slot));
    EXPECT_EQ(player.Hud().Hand().NextCard()->Card(), player.Game().Player().Hand().NextCard());
    EXPECT_EQ(player.TextOf("ManaBar"), std::to_string(player.Game().Player().Mana()));
}

TEST(Battle, ShowsEmotesUpToTheLimitAndMutesTheOpponent)
{
    constexpr int LIMIT = 10;
    Fighter player;
    player.StartInBattle();
    player.Tap("Ability");
    player.WaitFor("ID_CALLOUT_ABILITY_ON_COOLDOWN", 0.5);
    player.Tap("EmoteButton");
    EXPECT_FALSE(player.Sees("ID_CALLOUT_ABILITY_ON_COOLDOWN")) << "it would lie over the panel";
    player.Picture("battle-emote-panel");
    player.DragBetween({130, 300}, {130, 600});
    player.WaitUntilGone("Sheet", 1); // a drag outside the panel closes it
    player.Tap("EmoteButton");
    // The place is kept because the panel closes after the first tap. The second tap at the same
    // point then has to reach the card below.
    const glm::vec2 hello = player.PlaceOf("id_text_hello");
    player.TapAt(hello);
    EXPECT_EQ(player.TextOf("PlayerEmote/TextBubble"), "Hello!");
    player.Wait(0.35);
    player.TapAt(hello);
    EXPECT_TRUE(player.Slot(0).Selected()) << "the card below the emote can be played soon";
    player.WaitFor("OpponentEmote/IconBubble", 3); // the bot's answer
    player.Tap("EmoteButton");
    player.Tap("id_text_well_played");
    player.Picture("battle-emotes");

    // Broadcasts an emote from the opponent and tells whether its bubble is seen shortly after. A
    // bubble that is still up from an earlier emote would also count, so wait until it has gone
    // before expecting false.
    const auto isHeard = [&] {
        HearEmote("id_text_thanks", false);
        player.Wait(0.2);
        return player.Sees("OpponentEmote/TextBubble");
    };
    player.Tap("EmoteButton");
    player.Tap("Mute");
    // The bot's bubble needs time to go before silence can be checked.
    player.Wait(3);
    EXPECT_FALSE(isHeard());
    player.Tap("EmoteButton");
    player.Tap("Unmute");
    // The bot's answer was the first emote, so nine more make 10. The one that was muted isn't
    // counted.
    for (int heard = 1; heard < LIMIT; ++heard)
        EXPECT_TRUE(isHeard()) << heard;
    player.WaitUntilGone("OpponentEmote/TextBubble", 3);
    EXPECT_FALSE(isHeard());

    // An unknown emote must neither disturb the game nor count. The player has sent 2 so far, the
    // loop adds 7 and the laugh is the tenth, so the button then reports the limit.
    HearEmote("id_unknown", true);
    for (int sent = 2; sent < LIMIT - 1; ++sent)
        HearEmote("id_cry", true);
    player.Tap("EmoteButton");
    player.Tap("IconsRow/id_laugh");
    player.Tap("EmoteButton");
    player.WaitFor("ID_EMOTE_LIMIT_PER_MATCH_MET", 1);
    player.WaitUntilGone("Sheet", 0.5); // it may still be closing after the last emote
}

TEST(Battle, CountsDownThroughOvertimeToADraw)
{
    // Starting at 65 seconds leaves 5 before the first mark.
    Fighter player({.seconds = 65, .overtime = 15});
    player.StartInBattle();
    const auto expect = [&](const char* callout, const char* text, const char* clock, double delay = 0.35) {
        const std::string name = fmt::format("*Time_{}", callout);
        // Name and text are both awaited, because the final countdown shows several texts under
        // one name. The limit of 35 seconds covers the longest gap, the 29 seconds from 0:59 to
        // 0:30.
        player.WaitUntil([&] { return player.Sees(name) && player.TextOf(name) == text; }, text, 35);
        EXPECT_THAT(player.TextOf("Clock"), HasSubstr(clock)) << text;
        player.Picture(fmt::format("battle-time-{}", callout), delay);
    };
    expect("60secs", "60 seconds left", "1:00");
    expect("DoubleEnergy", "x2.0 energy!", "0:59");
    expect("30secs", "30 seconds left", "0:30");
    expect("FinalCountdown", "The battle ends in", "0:11");
    expect("FinalCountdown", "3", "0:03");
    expect("SuddenDeath", "The next tower decides!", "0:00", 1.15); // once the countdown's 0 has gone
    expect("ExtraTime", "+15s", "The next tower decides");
    // Overtime has a countdown of its own, so the same callout must work a second time, with the
    // notice still beside the clock.
    expect("FinalCountdown", "10", "0:10 The next tower decides");

    player.WaitFor("*Time_MatchOver");
    // The countdown must have gone by now, or it would lie over the last message.
    EXPECT_FALSE(player.Sees("*Time_FinalCountdown"));
    EXPECT_EQ(player.TextOf("*Time_MatchOver"), "Battle over!");
    player.Picture("battle-over");
    EXPECT_EQ(player.Game().GameResult(), KrelGame::GameResults::DRAW);
    player.LeaveResult();
}

// When a tower falls, the shade moves to show where troops may now be put. It mustn't be hidden before it has moved.
TEST(Battle, ShadeDrawsBackBeforeItIsHidden)
{
    Fighter player;
    player.StartInBattle();
    auto* zone = UIPrefabsManager::Load<Krel::UI::DropZoneController>("Krel/1.0_Battle/Indicators/DropZone_v2");
    const auto& shade = *zone->Object().Find("Overlay");
    zone->IncreaseDropZone(true);
    zone->Toggle(false, true);
    player.Wait(1.4);
    zone->IncreaseDropZone(false);
    // The two waits bracket the moment of hiding: the shade is still active 2.4 seconds after the
    // zone is set back and gone after 2.4 + 0.7 = 3.1 seconds.
    player.Wait(2.4);
    EXPECT_TRUE(shade.IsActive());
    player.Wait(0.7);
    EXPECT_FALSE(shade.IsActive());
}

TEST(Battle, IsWonAndThenSeenAgainWithPauseAndSpeeds)
{
    Fighter player;
    player.StartInBattle();
    while (player.Game().Player().Score() == 0)
        player.Attack(LEFT_LANE);
    EXPECT_EQ(player.TextOf("*Score_Player"), Tzor::Server::VETERAN_NAME);
    player.Picture("battle-tower-falls", 0.7);
    EXPECT_EQ(player.TextOf("PlayerScore"), "1");
    player.Wait(3);
    player.WaitForMana(6);
    player.Press(player.PlaceOfSlot(player.TroopSlot()));
    player.MoveTo(player.PlaceOfCell({4, 20}));
    player.Picture("battle-wider-zone");
    player.Release();
    // Row 20 is beyond the river, where a troop would have been held back before. With the tower
    // gone it is accepted as it is: 20 * 1000 + 500.
    EXPECT_EQ(player.Plays().back().positionY, 20500);
    // The ability and the emote are used so that they are part of the recording. The replay is
    // checked for both further down.
    player.Tap("Ability");
    player.Tap("EmoteButton");
    player.Tap("id_text_thanks");
    while (!player.Game().MatchEnded())
        player.Attack({4, 20});

    EXPECT_EQ(player.Game().GameResult(), KrelGame::GameResults::PLAYER_WIN);
    EXPECT_EQ(player.TextOf("*Time_MatchOver"), "Battle over!");
    player.Picture("battle-won");
    // These values are copied now, because the replay will run as another match behind the same
    // calls. At the end they show whether it took the same course.
    const std::string matchId = player.Game().GameData().matchId;
    const int ticks = player.Match().TotalTicks(), score = player.Game().Player().Score();
    player.WaitFor(RESULT_SCREEN);
    player.Picture("battle-result", 4);
    EXPECT_EQ(player.FindAll("Player/Stars/Star*/Lit").size(), score);
    EXPECT_EQ(player.FindAll("Opponent/Stars/Star*/Lit").size(), 0);
    player.LeaveResult();

    Krel::KrelReplayManager::StartReplay({.matchId = matchId}, "", false);
    // A replay shows the opponent's hand as well. Once its last slot holds a card, both the screen
    // and the match are ready.
    player.WaitFor("OpponentHud/Hand/Cards/Slot3/Holder/Card");
    const auto isTooDear = [](const Engine::SceneObject* shade) {
        return shade->Get<Engine::Image>()->FillAmount() > 0;
    };
    player.WaitUntil([&] { return std::ranges::any_of(player.FindAll("Card/Body/Picture/Shade"), isTooDear); },
                     "a card that its side can't afford");
    player.Picture("replay-shade", 0);
    // Measures the speed by the ticks that the match advances while one second passes for the
    // player.
    const auto ticksInASecond = [&] {
        const int before = player.Match().TotalTicks();
        player.Wait(1);
        return player.Match().TotalTicks() - before;
    };
    // The label is read before the button is tapped, so the three rounds check 30, 60 and 90
    // ticks. The last tap goes back from 3x to 1x.
    for (const int speed : {1, 2, 3}) {
        EXPECT_EQ(player.TextOf("Speed"), fmt::format("{}x", speed));
        EXPECT_NEAR(ticksInASecond(), 30 * speed, 1);
        player.Tap("Speed");
    }
    player.Tap("Play");
    // The speed is changed while the replay is paused. That must not start it, but the new speed
    // of 2x must be kept for later.
    player.Tap("Speed");
    EXPECT_EQ(ticksInASecond(), 0);
    player.Picture("replay-paused");
    // The whole world is paused and resumed, as when the app goes to the background. The replay's
    // own pause has to outlast this.
    Engine::World::Instance().SetPaused(true);
    Engine::World::Instance().SetPaused(false);
    EXPECT_EQ(ticksInASecond(), 0) << "back from the background";

    // While the game asks whether to leave, the replay is paused. Afterwards it has its former speed.
    for (const int speed : {0, 2}) {
        // The first press opens the question and the second one closes it. In round one the replay
        // was paused before and stays so, with 0 ticks. Then Play resumes it at 2x, and round two
        // expects 60.
        player.PressBack();
        player.WaitFor("ID_QUITBATTLE_TITLE");
        EXPECT_EQ(ticksInASecond(), 0);
        player.PressBack();
        player.Wait(0.5);
        EXPECT_NEAR(ticksInASecond(), 30 * speed, 1);
        if (speed == 0)
            player.Tap("Play");
    }
    for (int view = 1; view <= 2; ++view) {
        player.Tap("Camera");
        player.Picture(fmt::format("replay-camera-{}", view), 1);
    }

    player.WaitFor("PlayerEmote/TextBubble", 120);
    player.WaitUntilGone("PlayerHud/Hand/Ability/Body");
    player.WaitFor("*Time_MatchOver", 120);
    player.Picture("replay-won");
    player.WaitFor(RESULT_SCREEN);
    // The same number of ticks and the same score mean that the replay reached the end by the same
    // course as the battle.
    EXPECT_EQ(player.Match().TotalTicks(), ticks);
    EXPECT_EQ(player.Game().Player().Score(), score);
    // The replay ran at 2x, and that speed must not carry over into the rest of the game.
    EXPECT_EQ(player.Clock().timeScale.Value(), 1);
    player.LeaveResult();
}

TEST(Battle, EndsAlsoIfEveryAnswerComesLate)
{
    Fighter player({.seconds = 40, .overtime = 1});
    player.StartInBattle();
    // With answers 9 seconds late, plays are still unconfirmed when this short battle ends.
    player.Server().SetHostility({.delayMs = 9000}); // each play is sent again before that
    while (!player.Game().MatchEnded())
        player.Attack(LEFT_LANE);
    // The loading view covers the wait for the late answers. It must give way to the result in the
    // end and not stay on top of it.
    player.WaitFor("ServerLoadingView");
    player.WaitFor("ContinueButton", 60);
    player.WaitUntilGone("ServerLoadingView");
}

TEST(Battle, TrainingCanBeLeft)
{
    Fighter player;
    player.StartInMenu();
    // This way into a battle starts from the deck, and unlike a ranked battle it offers a button
    // to quit.
    for (const char* tap : {"Tab_loadout", "Deck/Training", "OK"})
        player.Tap(tap);
    player.WaitForCards();
    player.Start(); // a training that was cut off goes on
    player.WaitForCards();
    player.DragCard(player.TroopSlot(), LEFT_LANE);
    player.Tap("QuitButton");
    player.Picture("battle-quit", 0.3);
    // The emote button is hidden while the question is open, and it must be usable again once the
    // back button has closed the question.
    EXPECT_FALSE(player.Sees("EmoteButton"));
    player.PressBack();
    player.WaitUntilGone("ID_QUITGAME_QUIT");
    player.WaitUntil([&] { return player.CanTap("EmoteButton"); }, "the emote button", 1);
    player.PressBack();
    player.Tap("ID_QUITGAME_QUIT");
    player.WaitUntil([&] { return player.IsInMenu(); }, "the menu");
    EXPECT_FALSE(player.Sees("ManaBar"));
    player.StartInMenu(); // one that was left doesn't

    player.Search();
    // The back button is pressed once before the cards are dealt and once after. Neither press may
    // stop a battle that counts, and the drag at the end shows that no hidden window catches the
    // touches.
    player.PressBack();
    player.WaitForCards();
    player.PressBack();
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("ID_QUITGAME_QUIT")) << "a battle that counts would go on behind the question";
    player.DragCard(player.TroopSlot(), LEFT_LANE);
    EXPECT_EQ(player.Plays().size(), 1u);
}

TEST(Battle, FitsOtherScreensAndLanguages)
{
    for (const PlayerOptions& device :
         AndOtherLanguages({{.language = "de", .screen = {420, 980}}, {.language = "ru", .screen = {720, 960}}})) {
        const std::string& language = device.language;
        Fighter player({.seconds = 10}, device);
        // With this many trophies the intro shows the icon of a tier, where the first test finds
        // the number of a league.
        player.EditAccount([](Tzor::Server::Account& account) { account.stat.Change().trophies = 3100; });
        player.StartInMenu();
        player.Search();
        player.WaitFor("TierIcon");
        player.Picture(fmt::format("battle-intro-{}", language));
        EXPECT_FALSE(player.Sees("ModeIcon"));
        player.WaitForCards();
        player.DragCard(player.TroopSlot(), {4, 0});
        // Row 0 has its middle at 500. A larger value would mean that the finger couldn't reach
        // the row on this screen.
        EXPECT_EQ(player.Plays().back().positionY, 500) << "the hand must leave the last rows free";
        player.Tap("EmoteButton");
        player.Picture(fmt::format("battle-emote-panel-{}", language));
        player.Tap("id_text_well_played");
        player.Picture(fmt::format("battle-{}", language));
        auto& words = player.WaitFor("*Time_SuddenDeath");
        const glm::vec3 bridge = Krel::PositionToWorld({AIWorld::SIM_BRIDGE_B_X_LEFT, AIWorld::SIM_HALF_HEIGHT});
        // Half the width of the words is compared with the distance from the middle to the near
        // edge of the right bridge. Words 300 wide need 150 on each side, so they fit if the
        // bridge begins at 160.
        EXPECT_LE(Engine::RectTransform::Of(words).Size().x / 2, Krel::UI::WindowsManager::SuperCamToUIRect(bridge).x)
            << "it would hide who fights on the bridges";
        player.Picture(fmt::format("battle-overtime-{}", language), 1.3);
    }
}

} // namespace Journeys
