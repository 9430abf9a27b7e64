#pragma once
// The hub's middle page, which starts matches and presents what the last ones have brought. To know what has changed,
// it compares the statistics with a snapshot that it takes when a fight is confirmed.

#include "modes/MenuMode.h"
#include "ui/framework/tabs/TabView.h"
#include "ui/framework/widgets/ProgressBarController.h"
#include "ui/hub/battle/LeagueGroupController.h"
#include "ui/hub/frame/WidgetPlace.h"

namespace Krel::UI {

class PreBattleScreenController : public Tzor::Trevane::UI::TabViewCell
{
public:
    using OnMatchFound = std::function<void(const Tzor::Client::Model::KrelMatchFoundResponse&)>;

    // The player's league and trophies before the last battles.
    struct LeagueChange
    {
        int league = 0;
        int highestLeague = 0;
        int trophies = 0;
    };

    void Init(const std::shared_ptr<MenuConfig>& config, OnMatchFound onFight);

    // Presents a new chest, progress in the tutorial and in quests, the gold that was won, and a new league. Nothing is
    // presented twice.
    void PlayBattleRewards(std::function<void()> onComplete);

    // Opens the ladder of leagues, on which the player moves from `before` to `league`. Calls back when it has been
    // closed.
    void StartLeagueUpFlow(const LeagueChange& before, int league, std::function<void()> onComplete);

    void UpdateQuest();
    void UpdateLeague();

    // Whether to warn that all chest slots are full. Only true for the first call of each UTC day.
    static bool ShouldShowChestsFullPopup();

    template <class F> static void Fields(F& f)
    {
        f("chests", &PreBattleScreenController::chests);
        f("quest", &PreBattleScreenController::quest);
        f("league", &PreBattleScreenController::leagueGroup);
        f("dropSpawnLocation", &PreBattleScreenController::dropSpawnLocation);
        f("enableForFte", &PreBattleScreenController::enableForFte);
        f("disableForFte", &PreBattleScreenController::disableForFte);
        f("winsBar", &PreBattleScreenController::winsBar);
        f("winsIcon", &PreBattleScreenController::winsIcon);
        f.Method("OnClickFight", &PreBattleScreenController::OnClickFight);
        f.Method("OnClickSettings", &PreBattleScreenController::OnClickSettings);
        f.Method("OnClickChat", &PreBattleScreenController::OnClickChat);
        f.Method("OnClickMoreGames", &PreBattleScreenController::OnClickMoreGames);
    }

private:
    void OnCreate() override;
    void UpdateDailyReward();

    void SetUpTutorialBattles();
    void ShowWins(int wins);
    void DetectLeagueChange();
    void TakeWinnings(MenuConfig& config);
    void TakeSnapshot() const;

    Engine::Routine PresentRewards(std::function<void()> onComplete);
    void FlyStarToWins();
    Engine::Routine PresentGold();
    Engine::Routine ShowArenaList(std::optional<LeagueChange> before, int league, std::function<void()> onComplete);

    void OnClickFight();
    void ChooseDeck();
    void StartSearch();
    void OnCancel();
    void OnClickArenaIcon();
    void OnClickSettings();
    void OnClickChat();
    void OnClickMoreGames();
    void PlayPageClip(std::string_view name);

    Engine::Handle<WidgetPlace> chests;
    Engine::Handle<WidgetPlace> quest;
    Engine::Handle<LeagueGroupController> leagueGroup;
    Engine::Handle<Engine::SceneObject> dropSpawnLocation;
    std::vector<Engine::Handle<Engine::SceneObject>> enableForFte; // shown only until the tutorial's battles are won
    std::vector<Engine::Handle<Engine::SceneObject>> disableForFte;
    Engine::Handle<ProgressBarController> winsBar;
    Engine::Handle<Engine::SceneObject> winsIcon;

    OnMatchFound onMatchFound;
    bool searchingForMatch = false;

    // Changes that are still to be presented to the player.
    bool hasNewTutorialWins = false;
    int goldGained = 0;
    std::optional<LeagueChange> leagueChange;
};

} // namespace Krel::UI
