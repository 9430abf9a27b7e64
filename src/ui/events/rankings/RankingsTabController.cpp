/*
 * Fills the hub's page of tournaments with one screen at a time: the list, the choice of cards or
 * the running tournament. Opening the tab leads to GetTournament, which asks the server if no
 * screen can be kept, and the reply leads to SetUpTournament, which builds the screen from the
 * state in TournamentManager. The screens call back into SetUpTournament when the state has moved
 * on. Meanwhile a routine watches for changes of the list.
 */
#include "ui/events/rankings/RankingsTabController.h"

#include "data/events/TournamentManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Awaited.h"
#include "foundation/Constants.h"
#include "foundation/text/Text.h"
#include "ui/events/tournaments/TournamentCardSelectController.h"
#include "ui/events/tournaments/TournamentInfoController.h"
#include "ui/events/tournaments/TournamentListController.h"
#include "ui/events/tournaments/TournamentMainController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<RankingsTabController> rankingsTabClass;

// The template of the screen that fits the state. Null if there is nothing to play.
static const char* GetTournamentScreenPath(const TournamentManager::State& state)
{
    // Without an active tournament the list is shown, provided that it has come and has an entry.
    if (state.activeTournamentId.empty())
        return state.availableTournaments && !state.availableTournaments->empty() ? TournamentListController::PATH
                                                                                  : nullptr;
    // A completed tournament goes to the main screen even if card options are left in its state.
    return state.completed || state.draftCardOptions.empty() ? TournamentMainController::PATH
                                                             : TournamentCardSelectController::PATH;
}

template <class Screen> Screen* RankingsTabController::Shown() const
{
    return tournamentScreen ? tournamentScreen.Get()->Get<Screen>() : nullptr;
}

void RankingsTabController::OnTabWillBecomeActive()
{
    const bool isLocked = IsScreenLocked(HubScreens::RANKINGS);
    SafeSetActive(content, !isLocked);
    if (isLocked)
        return;
    // The page is already open with a screen, so it is rebuilt from the state at hand, without a
    // request.
    if (view.Get()->IsActiveSelf() && tournamentScreen)
        return SetUpTournament();
    SafeSetActive(view, true);
    GetTournament();
}

void RankingsTabController::OnTabWillBecomeInactive()
{
    // The running tournament is told before the view is hidden.
    if (auto* screen = Shown<TournamentMainController>())
        screen->OnTabWillBecomeInactive();
    SafeSetActive(view, false);
}

void RankingsTabController::OnTabDidBecomeInactive()
{
    SafeSetActive(view, false);
}

void RankingsTabController::OnEnable()
{
    StartRoutine(FollowCalendar());
}

// When a listed tournament ends while the player looks at the list, the new list takes its place. Until that has come,
// the player can still enter the other tournaments.
Engine::Routine RankingsTabController::FollowCalendar()
{
    constexpr double INTERVAL = 60; // seconds between two requests, if the first one fails
    for (;;) {
        // Waits until the list is on screen and has changed, so nothing is requested while another
        // screen is shown.
        co_await Engine::Until([this] {
            return Shown<TournamentListController>() && view.Get()->IsActive() &&
                   TournamentManager::Instance().HasListChanged();
        });
        const Engine::Awaited<Tzor::Client::Error> answer;
        TournamentManager::Instance().GetTournament(answer);
        // The player may have joined a tournament while the answer was under way. The list is
        // therefore looked for again, so that the new screen isn't replaced.
        if (const auto [error] = co_await answer; error)
            co_await Engine::Seconds(INTERVAL);
        else if (Shown<TournamentListController>())
            SetUpTournament();
    }
}

// Without a screen that can play the results, onComplete is called at once, so the caller isn't
// kept waiting. The flag stays set, and a running tournament that is set up later plays its
// results then.
void RankingsTabController::PlayIntro(std::function<void()> onComplete)
{
    hasIntroCome = true;
    if (auto* progress = Shown<TournamentInfoController>())
        progress->PlayResultsAnimation(std::move(onComplete));
    else if (onComplete)
        onComplete();
}

void RankingsTabController::GetTournament()
{
    // The checks below count on the handle being empty once its screen is destroyed. Otherwise no
    // new state would be requested.
    if (tournamentScreen && TournamentManager::Instance().IsOutdated())
        tournamentScreen.Get()->Destroy();
    if (auto* screen = Shown<TournamentMainController>())
        screen->Refresh();
    if (tournamentScreen)
        return;
    // Has to come before the loading group is shown, because ToggleNoInfoGroup hides that group
    // whichever way it is called.
    ToggleNoInfoGroup(false);
    SafeSetActive(loadingGroup, true);
    TournamentManager::Instance().GetTournament(
        loading.Expect([this] { SetUpTournament(); }, [this](const auto&) { ToggleNoInfoGroup(true); }));
}

// Replaces the screen with one that fits the current state. If there is no state or no path for
// it, the page is left without a screen and shows the group for no tournaments.
void RankingsTabController::SetUpTournament()
{
    if (Engine::SceneObject* old = tournamentScreen.Get()) {
        // Hidden first, so that the old screen can't be seen beside the new one, whenever Destroy
        // takes effect.
        old->SetActive(false);
        old->Destroy();
    }
    const auto& state = TournamentManager::Instance().Tournament();
    const char* path = state ? GetTournamentScreenPath(*state) : nullptr;
    Engine::SceneObject* screen = path ? UIPrefabsManager::Load(path, view.Get()) : nullptr;
    tournamentScreen = screen;
    ToggleNoInfoGroup(!screen);

    // The screens keep these callbacks, so they hold a handle and check it, in case the page is
    // gone by the time one is called.
    const Engine::Handle self(this);
    // This destroys the very screen that calls it, since that is the one in tournamentScreen.
    const auto setUpAgain = [self] {
        if (self)
            self.Get()->SetUpTournament();
    };
    if (auto* list = Shown<TournamentListController>()) {
        list->Init([self](const TournamentJoinConfig& config) {
            if (self)
                self.Get()->OnJoinTournament(config);
        });
    } else if (auto* draft = Shown<TournamentCardSelectController>()) {
        draft->Init(setUpAgain);
    } else if (auto* running = Shown<TournamentMainController>()) {
        // Init comes before PlayIntro, so the screen has its callback before the results are
        // played.
        running->Init(setUpAgain);
        if (hasIntroCome) // on a slow connection the tournament arrives after the hub has faded in
            PlayIntro({});
    }
}

void RankingsTabController::OnJoinTournament(const TournamentJoinConfig& config)
{
    // The state is read again after the server has accepted, and the list then gives way to the
    // next screen.
    TournamentManager::Instance().JoinTournament(config.tournamentId, config.useFreeTokens,
                                                 joining.Expect([this] { SetUpTournament(); }));
}

void RankingsTabController::ToggleNoInfoGroup(bool on)
{
    SafeSetActive(loadingGroup, false);
    SafeSetActive(noInfoGroup, on);
    if (!on)
        return;
    // The count is read each time the group is shown, so it is up to date at that moment.
    const std::string owned =
        Constants::INLINE_ICON_TICKET + std::to_string(TournamentManager::GetDraftEntryTokensCount());
    ticketsAmount.Get()->SetText(Localize("ID_TOURNAMENT_ENTRIES_OWNED_FORMAT", {owned}));
}

} // namespace Krel::UI
