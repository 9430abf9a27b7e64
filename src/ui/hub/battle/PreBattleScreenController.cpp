/*
 * Prepares the battle page, presents what recent battles have brought, and leads from the fight
 * button to the search for an opponent. Init collects new wins and a league change by comparing
 * statistics, and the gold from the menu's configuration. PlayBattleRewards then presents these
 * and clears each one as it goes, so it has to come after Init. The fight button leads through the
 * warning about full chest slots and the choice of a deck to StartSearch, which takes the snapshot
 * for the next comparison. In the tutorial's battles it leads straight to the search.
 */
#include "ui/hub/battle/PreBattleScreenController.h"

#include "animation/AnimatorExtension.h"
#include "audio/AudioManager.h"
#include "chat/window/OpenChatWindow.h"
#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "data/notifications/NotificationsManager.h"
#include "data/player/ChestSlots.h"
#include "data/player/InventoryManager.h"
#include "engine/device/Preferences.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "foundation/AnalyticsNames.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "tutorial/FtueManager.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/FlyingIconSpawnerController.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/hub/DailyLogin.h"
#include "ui/common/hub/HubWidgets.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/events/leagues/LeaguePopups.h"
#include "ui/framework/UIColors.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/ObjectGroup.h"
#include "ui/framework/popups/Alert.h"
#include "ui/framework/windows/LoadingLayerController.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/hub/ExternalLinks.h"

namespace Krel::UI {

using Tzor::Client::ClientManager;
using Tzor::Client::Gamedata::CurrentGamedata;
using Tzor::FTE::FtueManager;
using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::Localize;

namespace {

const Engine::ComponentClasses<PreBattleScreenController> battlePageClass;

constexpr double PAUSE_BETWEEN_REWARDS = 1; // seconds

// Gives an empty id if there is no tier or no game data, so that two results can be compared
// without further checks.
std::string TierIdFor(int trophies)
{
    const auto gamedata = CurrentGamedata();
    const auto* tier = gamedata ? GetTierByTrophies(*gamedata, trophies) : nullptr;
    return tier ? tier->id : std::string();
}

// The result is at least 1, because the progress of the wins is divided by it.
int TutorialBattleCount()
{
    const auto gamedata = CurrentGamedata();
    return gamedata ? std::max(static_cast<int>(gamedata->fteBattles.items.size()), 1) : 1;
}

// Sets the badges for new towers and abilities, if the leagues above `highestLeagueBefore` have unlocked any.
void MarkNewUnlocks(int highestLeagueBefore)
{
    using Tzor::Events::NotificationType;
    auto& badges = Tzor::Events::NotificationsManager::Instance();
    const auto gamedata = CurrentGamedata();
    for (const auto& league : gamedata->pvpLeaguesData.items) {
        // With 3 as the highest league before and 5 as the current one, leagues 4 and 5 count. A
        // player who returns to a league reached earlier gets no badges, since its number isn't
        // above the highest one.
        if (league.number <= highestLeagueBefore || league.number > LocalPlayer::Stat().league)
            continue;
        for (const std::string& id : GetCardUnlocks(*gamedata, league)) {
            const CardTypes type = FindByPK(gamedata->cards, id)->cardType;
            if (type == CardTypes::TOWER)
                badges.StoreNewNotification(NotificationType::NEW_TOWERS, "NewTowers");
            else if (type == CardTypes::SPECIAL)
                badges.StoreNewNotification(NotificationType::NEW_ABILITIES, "NewAbilities");
        }
    }
}

// Input stays blocked for as long as the caller keeps the returned pointer. Callers therefore hold
// it in a scope that ends where the player may tap again.
std::shared_ptr<void> BlockInput()
{
    return WindowsManager::Instance()->LoadingLayer()->Hold(LoadingViewType::INVISIBLE);
}

} // namespace

void PreBattleScreenController::OnCreate()
{
    GameEventsManager::Instance().RegisterWhileActive(GameEventsConstants::ON_SEASON_RESET, this,
                                                      &PreBattleScreenController::UpdateLeague);
    // USER_STATS_UPDATED: the player may claim the day's reward on another device. QUEST_UPDATED: new quests come with
    // a new day, which has its own reward.
    for (const auto& event : {GameEventsConstants::USER_STATS_UPDATED, GameEventsConstants::QUEST_UPDATED})
        GameEventsManager::Instance().RegisterListener(event, {this, &PreBattleScreenController::UpdateDailyReward});
}

void PreBattleScreenController::UpdateDailyReward()
{
    if (!FtueManager::InFteBattles())
        DailyLogin::UpdateDailyLoginNotifications();
}

void PreBattleScreenController::Init(const std::shared_ptr<MenuConfig>& config, OnMatchFound onFight)
{
    // StartSearch hands this callback to the search popup, so it must be in place before the
    // player can start a fight.
    onMatchFound = std::move(onFight);
    if (auto* slots = WidgetPlace::In<IChestGroup>(chests))
        slots->Init(config);
    UpdateLeague();
    SetUpTutorialBattles();
    DetectLeagueChange();
    if (config->HubScreen == Tzor::Client::Model::HubScreens::BATTLE) // no other page presents the winnings
        TakeWinnings(*config);
}

void PreBattleScreenController::UpdateLeague()
{
    const auto gamedata = CurrentGamedata();
    const auto* league = gamedata ? GetPlayerLeague(*gamedata) : nullptr;
    // The tier may be null, which the group shows by hiding its icon.
    if (league && leagueGroup)
        leagueGroup.Get()->Init(*league, GetPlayerTier(*gamedata), [this] { OnClickArenaIcon(); });
}

void PreBattleScreenController::UpdateQuest()
{
    if (auto* group = WidgetPlace::In<IQuestGroup>(quest))
        group->SetUpQuest();
}

void PreBattleScreenController::SetUpTutorialBattles()
{
    const bool inTutorialBattles = FtueManager::InFteBattles();
    ToggleObjects(enableForFte, inTutorialBattles);
    ToggleObjects(disableForFte, !inTutorialBattles);
    if (!inTutorialBattles)
        return DailyLogin::UpdateDailyLoginNotifications(); // the hub's intro does this too, but not during lessons

    // Right after a login there are no earlier statistics to compare with. All wins so far are then presented as new,
    // unless a lesson runs, which would leave no time to present them.
    const int wins = LocalPlayer::Stat().totalWins;
    const auto* before = ClientManager::Instance().PreviousUserStat();
    // The earlier count is capped at the current one, so the bar can't start above it. With 1 win
    // before and 2 now, the bar first shows 1, and the star's arrival moves it to 2. Without
    // earlier statistics the count starts from 0, or from all wins during a lesson, which leaves
    // nothing new.
    const int winsBefore = before ? std::min(before->totalWins, wins) : FtueManager::InTutorial() ? wins : 0;
    hasNewTutorialWins = winsBefore < wins;
    ShowWins(winsBefore);
}

void PreBattleScreenController::ShowWins(int wins)
{
    const int needed = TutorialBattleCount();
    const std::string text = Localize("ID_PROGRESS_WINS", {std::to_string(wins), std::to_string(needed)});
    // With 2 of 4 wins the bar is half full.
    if (winsBar)
        winsBar.Get()->Set(static_cast<float>(wins) / static_cast<float>(needed), text);
}

void PreBattleScreenController::DetectLeagueChange()
{
    const auto* before = ClientManager::Instance().PreviousUserStat();
    const auto& now = LocalPlayer::Stat();
    // A new tier counts as a change even if the league is the same. Without earlier statistics
    // there is nothing to compare, so no change is recorded.
    if (before && (before->league != now.league || TierIdFor(before->trophies) != TierIdFor(now.trophies)))
        leagueChange = {before->league, before->highestLeague, before->trophies};
}

// After the next match, the page presents what has changed since this snapshot. If a promotion hasn't been shown yet,
// the snapshot keeps the old league, so that the promotion is shown later, even if the player leaves this page first.
void PreBattleScreenController::TakeSnapshot() const
{
    ClientManager& client = ClientManager::Instance();
    client.StoreCurrentUserStat();
    // If the player rose from league 3 to 4 and hasn't seen it, the snapshot says 3, and the next
    // Init finds the difference again. The highest league and the trophies are kept back as well,
    // because the badges and the tier's progress are worked out from them. Wins aren't kept back.
    if (auto& snapshot = client.Session().previousStat; snapshot && leagueChange) {
        snapshot->league = leagueChange->league;
        snapshot->highestLeague = leagueChange->highestLeague;
        snapshot->trophies = leagueChange->trophies;
    }
}

// The top bar shows the gold without the winnings until they have flown in.
void PreBattleScreenController::TakeWinnings(MenuConfig& config)
{
    if (config.BattleDrops.empty())
        return;
    // The list is emptied as it is read, since the configuration is shared and another Init with
    // it would count the same gold again. The sum is added to gold that still waits to be
    // presented. Drops of 50 and 30 make 80, and the bar is then lowered by 80.
    for (const auto& drop : std::exchange(config.BattleDrops, {}))
        if (drop.type == Tzor::Client::Consumables::Types::SOFT_CURRENCY)
            goldGained += drop.quantity;
    config.MatchResponse = nullptr;
    if (GlobalTopBarController* bar = GlobalHudController::TopBar())
        bar->UpdateSoftCurrency(false, -goldGained);
}

void PreBattleScreenController::PlayBattleRewards(std::function<void()> onComplete)
{
    StartRoutine(PresentRewards(std::move(onComplete)));
    // From here on, the current statistics are the base for the next comparison. A league change
    // that is still waiting stays in the snapshot, and PresentRewards takes another one when its
    // turn comes.
    TakeSnapshot();
}

Engine::Routine PreBattleScreenController::PresentRewards(std::function<void()> onComplete)
{
    {
        // Input is blocked only within this scope. It has to be free again before the wait for the
        // end of the tutorial below, because the player must be able to go on with the lesson.
        const std::shared_ptr<void> inputBlock = BlockInput();
        if (auto* slots = WidgetPlace::In<IChestGroup>(chests))
            slots->PlayChestReceivedAnimation();
        if (std::exchange(hasNewTutorialWins, false)) {
            FlyStarToWins();
            co_await Engine::Seconds(PAUSE_BETWEEN_REWARDS);
        }
        // The pause follows only if the quests had progress to animate.
        if (auto* group = WidgetPlace::In<IQuestGroup>(quest); group && group->AnimateNewQuestProgress([] {}))
            co_await Engine::Seconds(PAUSE_BETWEEN_REWARDS);
        if (goldGained > 0)
            co_await PresentGold();
    }

    if (leagueChange) {
        // The last lesson brings a promotion. Its popup would open beneath the tutorial's dialogues.
        co_await Engine::Wait::IfNot([] { return !FtueManager::InTutorial(); });
        // The change has to be cleared before the snapshot is taken. Otherwise TakeSnapshot would
        // write the old league back, and the same promotion would be presented again.
        const std::optional<LeagueChange> change = std::exchange(leagueChange, std::nullopt);
        TakeSnapshot();
        MarkNewUnlocks(change->highestLeague);
        const Engine::Awaited<> closed;
        StartLeagueUpFlow(*change, LocalPlayer::Stat().league, closed);
        // The caller's callback has to wait until the ladder is closed and the page is back.
        co_await closed;
    }
    if (onComplete)
        onComplete();
}

void PreBattleScreenController::FlyStarToWins()
{
    auto* spawner =
        UIPrefabsManager::Load<FlyingIconSpawnerController>(FlyingIconSpawnerController::TEMPLATE, &Object());
    // Without the icon or the bar, the star has no target. The new wins then count as presented,
    // since the caller has already cleared the flag.
    if (!spawner || !winsIcon || !winsBar)
        return;
    const auto onArrival = [this] {
        AudioManager::PlayIdFromAudioBank("ui_star_fly");
        if (auto* player = winsIcon.Get()->Get<Engine::ClipPlayer>())
            player->Replay();
        const int wins = LocalPlayer::Stat().totalWins;
        // The bar moves first, and its text changes to the new number when the movement ends.
        winsBar.Get()->Animate(static_cast<float>(wins) / static_cast<float>(TutorialBattleCount()),
                               [this, wins] { ShowWins(wins); });
    };
    spawner->SpawnObjects({.amount = 1,
                           .origin = spawner->Object().WorldPosition(),
                           .target = winsIcon.Get()->WorldPosition(),
                           .objectType = "_quest",
                           .time = 1,
                           .onArrival = onArrival,
                           .onComplete = [spawner] { spawner->Object().Destroy(); }});
}

Engine::Routine PreBattleScreenController::PresentGold()
{
    // Without a place of its own, the gold starts from the middle object of the page itself.
    const glm::vec3 origin = (dropSpawnLocation ? *dropSpawnLocation.Get() : Object()).WorldPosition();
    const Engine::Color gold =
        ::UI::UIColorsHelper::GetCurrencyColor(Tzor::Client::Consumables::Types::SOFT_CURRENCY, Engine::Color::White());
    // The amount is set to 0 as it is read, so a later call finds no gold to present. The callout
    // lasts only while no popup is open.
    GlobalCalloutsController::ShowCallout("+ " + std::to_string(std::exchange(goldGained, 0)),
                                          {.color = gold, .worldPosition = origin, .whileTrue = [] {
                                               return WindowsManager::GetWindowCountForLayer(UILayer::POPUP) == 0;
                                           }});
    if (const Engine::Handle bar = GlobalHudController::TopBar()) {
        const Engine::Awaited<> arrived;
        bar.Get()->PlayFlyFX(origin, FXStatType::SOFT_CURRENCY, arrived);
        // The bar has shown the gold without the winnings since TakeWinnings. Its values may rise
        // only when the icons have arrived.
        co_await arrived;
        bar.Get()->AnimateBarValues();
    }
}

void PreBattleScreenController::StartLeagueUpFlow(const LeagueChange& before, int league,
                                                  std::function<void()> onComplete)
{
    StartRoutine(ShowArenaList(before, league, std::move(onComplete)));
}

// Serves both a promotion and a tap on the league's icon. Without `before`, the ladder just shows
// the current league and tier.
Engine::Routine PreBattleScreenController::ShowArenaList(std::optional<LeagueChange> before, int league,
                                                         std::function<void()> onComplete)
{
    {
        // The block ends with this scope, when the page has moved out, so that the player can use
        // the ladder.
        const std::shared_ptr<void> inputBlock = BlockInput();
        ArenaListPopupController::Preload();
        co_await Tzor::Trevane::AnimatorExtension::PlayWithCallback(Object().Get<Engine::ClipPlayer>(), "HUBOut");
    }
    const Engine::Handle list = OpenPopup<IArenaListPopup>();
    const Engine::Awaited<> closed;
    const std::string tierId = TierIdFor(LocalPlayer::Stat().trophies);
    // The fifth argument is true only for a league that the player has never reached before. If
    // the highest was 4, a return from 3 to 4 gives false.
    if (list && before)
        list.Get()->Init(before->league, league, TierIdFor(before->trophies), tierId, before->highestLeague < league,
                         closed);
    else if (list)
        list.Get()->Init(league, tierId, closed);
    // The wait also ends if the popup didn't open or is gone without having called back. Otherwise
    // the page would stay moved out, and `onComplete` would never be called.
    co_await Engine::Until([&] { return closed.IsThere() || !list; });
    PlayPageClip("HUBIn");
    if (onComplete)
        onComplete();
}

void PreBattleScreenController::OnClickArenaIcon()
{
    StartRoutine(ShowArenaList(std::nullopt, LocalPlayer::Stat().league, {}));
}

void PreBattleScreenController::PlayPageClip(std::string_view name)
{
    if (auto* player = Object().Get<Engine::ClipPlayer>())
        player->Play(name);
}

void PreBattleScreenController::OnClickFight()
{
    // The button can be tapped again while the search is opening, and a second tap must not go
    // through the popups once more.
    if (searchingForMatch)
        return;
    if (FtueManager::InFteBattles())
        return StartSearch();
    const auto chests = InventoryManager::Instance().GetPVPChestsConfig();
    const bool slotsAreFull = chests && std::ssize(chests->activeChests) >= ChestSlots::MAX_CHEST_SLOTS;
    // The check for the daily warning comes last because it uses the warning up. A fight with a
    // free slot thus doesn't cost the player the warning for that day.
    if (!slotsAreFull || !ShouldShowChestsFullPopup())
        return ChooseDeck();
    // The alert may outlive the page, so the callback holds a handle and does nothing if the page
    // is gone.
    const auto goOn = [page = Engine::Handle(this)] {
        if (page)
            page.Get()->ChooseDeck();
    };
    Alert::Show({.title = Localize("ID_GLOBAL_CHEST_SLOTS_FULL"),
                 .message = Localize("ID_CHEST_SLOTS_FULL_MESSAGE"),
                 .windowActions = {goOn},
                 .buttonInfo = {Localize("ID_CHEST_SLOTS_FULL_FIGHT")},
                 .uiLayer = UILayer::POPUP});
}

void PreBattleScreenController::ChooseDeck()
{
    if (auto* popup = OpenPopup<IBattleConfirmPopup>())
        popup->Init([page = Engine::Handle(this)] {
            if (page)
                page.Get()->StartSearch();
        });
}

void PreBattleScreenController::StartSearch()
{
    const auto gamedata = CurrentGamedata();
    // The flag is checked here too, since a popup's callback can arrive when a search is already
    // running. Without game data, no popup is opened at all.
    auto* search = searchingForMatch || !gamedata ? nullptr : OpenPopup<ISearchOpponentPopup>();
    if (!search)
        return;
    // The flag is set only after the popup has opened. If it were set earlier, a popup that fails
    // to open would leave the fight button dead.
    searchingForMatch = true;
    PlayPageClip("HUBOut");
    if (GlobalHudController* hud = GlobalHudController::Find())
        hud->Toggle(false);
    // This must happen before the match can change the statistics, or its results would be missing
    // from the next comparison.
    TakeSnapshot();
    const auto onCancel = [page = Engine::Handle(this)] {
        if (page)
            page.Get()->OnCancel();
    };
    search->Init(GetPlayerLeague(*gamedata), GetPlayerTier(*gamedata), onMatchFound, onCancel, false);
}

// Takes back what StartSearch did to the flag, the page and the top display. The snapshot stays,
// as no match has changed anything since.
void PreBattleScreenController::OnCancel()
{
    searchingForMatch = false;
    PlayPageClip("HUBIn");
    if (GlobalHudController* hud = GlobalHudController::Find())
        hud->Toggle(true);
}

void PreBattleScreenController::OnClickSettings()
{
    OpenPopup("Krel/2.0_MainHub/8.0_Settings");
}

void PreBattleScreenController::OnClickChat()
{
    OpenChatWindow();
}

void PreBattleScreenController::OnClickMoreGames()
{
    ExternalLinks::OpenMoreGames(Constants::ANALYTICS_VALUE_MAIN_MENU);
}

bool PreBattleScreenController::ShouldShowChestsFullPopup()
{
    auto& preferences = Engine::Preferences::Instance();
    // The key contains the user's id, so each account on a device has its own warning.
    const std::string key = LocalPlayer::User().id.value_or("") + "_SLOTS_FULL_WARNING";
    const double lastAsked = Tzor::Client::Gamedata::ParseValue<double>(preferences.GetString(key)).value_or(0);
    // The time is written on every call, even when the answer is false. With 23:50 of the day
    // before stored, a call at 00:10 gives true and stores that time, and one at 08:00 gives
    // false. A missing or unreadable entry counts as time 0, which gives true.
    preferences.SetString(key, fmt::format("{:.0f}", std::floor(LocalPlayer::ServerTime())));
    return !LocalPlayer::IsToday(lastAsked);
}

} // namespace Krel::UI
