#include "ui/events/rankings/RankingsTabController.h"

#include "data/events/TournamentManager.h"
#include "engine/ComponentClass.h"
#include "foundation/Constants.h"
#include "ui/cards/UICardUtility.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

static const Engine::ComponentClasses<RankingsTabController> rankingsTabClass;

// Null if there is nothing to play.
static const char* GetTournamentScreenPath(const TournamentManager::State& state)
{
    if (state.activeTournamentId.empty())
        return state.availableTournaments && !state.availableTournaments->empty() ? ITournamentList::PATH : nullptr;
    return state.completed || state.draftCardOptions.empty() ? ITournamentScreen::MAIN_PATH
                                                             : ITournamentScreen::DRAFT_PATH;
}

void RankingsTabController::OnTabWillBecomeActive()
{
    const bool isLocked = IsScreenLocked(HubScreens::RANKINGS);
    SafeSetActive(content, !isLocked);
    if (isLocked)
        return;
    if (view.Get()->IsActiveSelf() && tournamentScreen)
        return SetUpTournament();
    SafeSetActive(view, true);
    GetTournament();
}

void RankingsTabController::OnTabWillBecomeInactive()
{
    if (ITournamentScreen* screen = RunningScreen())
        screen->OnTabWillBecomeInactive();
    SafeSetActive(view, false);
}

void RankingsTabController::OnTabDidBecomeInactive()
{
    SafeSetActive(view, false);
}

void RankingsTabController::PlayIntro(std::function<void()> onComplete)
{
    if (!onComplete)
        onComplete = [] {};
    if (ITournamentScreen* screen = RunningScreen())
        screen->PlayResultsAnimation(std::move(onComplete));
    else
        onComplete();
}

ITournamentScreen* RankingsTabController::RunningScreen() const
{
    return tournamentScreen ? tournamentScreen.Get()->Get<ITournamentScreen>() : nullptr;
}

void RankingsTabController::GetTournament()
{
    if (ITournamentScreen* screen = RunningScreen())
        screen->Refresh();
    if (tournamentScreen)
        return;
    ToggleNoInfoGroup(false);
    SafeSetActive(loadingGroup, true);
    TournamentManager::Instance().GetTournament(
        loading.Expect([this] { SetUpTournament(); }, [this](const auto&) { ToggleNoInfoGroup(true); }));
}

void RankingsTabController::SetUpTournament()
{
    if (Engine::SceneObject* old = tournamentScreen.Get()) {
        old->SetActive(false);
        old->Destroy();
    }
    const auto& state = TournamentManager::Instance().Tournament();
    const char* path = state ? GetTournamentScreenPath(*state) : nullptr;
    Engine::SceneObject* screen = path ? UIPrefabsManager::Load(path, view.Get()) : nullptr;
    tournamentScreen = screen;
    ToggleNoInfoGroup(!screen);

    const Engine::Handle self(this);
    if (auto* list = screen ? screen->Get<ITournamentList>() : nullptr)
        list->Init([self](const TournamentJoinConfig& config) {
            if (self)
                self.Get()->OnJoinTournament(config);
        });
    else if (ITournamentScreen* running = RunningScreen())
        running->Init([self] {
            if (self)
                self.Get()->SetUpTournament();
        });
}

void RankingsTabController::OnJoinTournament(const TournamentJoinConfig& config)
{
    TournamentManager::Instance().JoinTournament(config.tournamentId, config.useFreeTokens,
                                                 joining.Expect([this] { SetUpTournament(); }));
}

void RankingsTabController::ToggleNoInfoGroup(bool on)
{
    SafeSetActive(loadingGroup, false);
    SafeSetActive(noInfoGroup, on);
    if (!on)
        return;
    const std::string owned =
        Constants::INLINE_ICON_TICKET + std::to_string(TournamentManager::GetDraftEntryTokensCount());
    ticketsAmount.Get()->SetText(UICardUtility::Format("ID_TOURNAMENT_ENTRIES_OWNED_FORMAT", {owned}));
}

} // namespace Krel::UI
