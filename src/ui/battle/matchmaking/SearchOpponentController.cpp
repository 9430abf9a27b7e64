/*
 * Runs one search for an opponent as a small state machine. Init shows the tips and sends the
 * request, which moves the state from IDLE to SEARCHING, and a cancel by the player or the time
 * limit moves it on to CANCELLING. The search ends either in OnAnswer with a match or in
 * CleanUpAndClose. Both set IDLE and stop the timers, so that late answers and timed calls do
 * nothing.
 */
#include "ui/battle/matchmaking/SearchOpponentController.h"

#include "audio/AudioManager.h"
#include "battle/game/MatchService.h"
#include "canvas/Image.h"
#include "data/events/TournamentManager.h"
#include "data/player/SelectedDeck.h"
#include "engine/Random.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/text/Text.h"
#include "foundation/text/TimeText.h"
#include "model/gamedata/GamedataWrapper.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/popups/Alert.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using ::UI::RichTextExtension;
using namespace Tzor::Client;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<SearchOpponentController> searchOpponentClasses;

static void ShowLeagueBadge(const Engine::Handle<Engine::Image>& image, const std::string* id)
{
    SafeSetActive(image, id != nullptr);
    if (image && id)
        image.Get()->SetSprite(UIPrefabsManager::LoadSprite("Krel/CommonIcons/Leagues/" + *id));
}

// All text keys that begin with this prefix.
static std::vector<std::string> FindTipKeys(std::string_view prefix)
{
    std::vector<std::string> keys;
    if (const auto gamedata = Gamedata::CurrentGamedata(); gamedata && !prefix.empty())
        for (const Gamedata::LocalizationData& row : gamedata->localization.items)
            if (row.id.starts_with(prefix))
                keys.push_back(row.id);
    return keys;
}

void SearchOpponentController::Init(const Gamedata::PvpLeagueData* league, const Gamedata::SeasonTiersData* tier,
                                    OnMatchFound found, Callback cancelled, bool isTournament)
{
    if (auto* audio = AudioManager::Existing())
        audio->PlayMusic("AudioEvent_menu_findmatch.prefab", 1);
    onMatchFound = std::move(found);
    onCancel = std::move(cancelled);
    ShowLeagueBadge(leagueIcon, league ? &league->id : nullptr);
    ShowLeagueBadge(tierIcon, tier ? &tier->id : nullptr);
    DrawTips();
    SafeSetActive(waitTime, false);
    RichTextExtension::Text(cancelText, Localize("ID_BUTTON_CANCEL"));
    SendRequest(isTournament);
}

// Ends the search if the window closes: nobody would play the match that it finds.
void SearchOpponentController::OnDestroy()
{
    if (state != State::IDLE && ClientManager::Existing())
        SearchService().StopWaitingForMatch();
}

void SearchOpponentController::DrawTips()
{
    std::vector<std::string> keys = FindTipKeys(Gamedata::ConstantWrapper().GetTooltipPrefix());
    // The second set of tips replaces the first and isn't added to it. With tipsAmount 3 and only
    // 2 keys found, those 2 are dropped.
    if (std::ssize(keys) < tipsAmount)
        keys = FindTipKeys(Gamedata::ConstantWrapper().GetNormalBattleLoadingTooltip());
    while (std::ssize(tips) < tipsAmount && !keys.empty()) {
        const auto drawn = keys.begin() + Engine::Random::Range(0, static_cast<int>(keys.size()));
        tips.push_back(Localize(*drawn));
        // A drawn key is removed so that no key is drawn twice. If the keys run out, there are
        // simply fewer tips.
        keys.erase(drawn);
    }
    ShowTip(0);
}

void SearchOpponentController::ShowTip(int index)
{
    if (const int count = static_cast<int>(tips.size()); count > 0) {
        // Wraps round in both directions. With 3 tips, index 3 gives 0, and index -1 gives (-1 +
        // 3) % 3 = 2; without the added count the remainder would be negative.
        currentTip = (index + count) % count;
        RichTextExtension::Text(tipText, tips[currentTip]);
    }
}

void SearchOpponentController::SendRequest(bool isTournament)
{
    Model::MatchRequest request;
    std::string tournamentId;
    const TournamentManager* tournaments = isTournament ? TournamentManager::Existing() : nullptr;
    // If no tournament is at hand, the request uses the selected deck and tournamentId stays
    // empty.
    if (const auto tournament = tournaments ? tournaments->Tournament() : nullptr) {
        using Types = Model::Tournament::CardTypes;
        tournamentId = tournament->instanceTournamentId;
        request.cards = Model::GetCardsForType(*tournament, Types::CARD);
        request.towers = Model::GetCardsForType(*tournament, Types::TOWER);
        request.specials = Model::GetCardsForType(*tournament, Types::SPECIAL);
    } else {
        request = MatchRequestForSelectedDeck();
    }

    const Gamedata::ConstantWrapper constants;
    const int maxWaitSeconds =
        isTournament ? constants.GetTournamentSearchSeconds() : constants.GetRegularSearchSeconds();
    // The answers may arrive after the window is gone, so the callbacks hold a handle and test it
    // first.
    const Engine::Handle self(this);
    // Set before sending, because OnAnswer ignores whatever arrives in the IDLE state.
    state = State::SEARCHING;
    SearchService().SendMatchRequest(
        std::move(request),
        [self](const Error& error, const std::optional<Model::KrelMatchFoundResponse>& match) {
            // An error is turned into a missing match, so OnAnswer has a single path for failure.
            if (self)
                self.Get()->OnAnswer(error ? std::nullopt : match);
        },
        [self, maxWaitSeconds](const Model::MatchRequestResponse& accepted) {
            if (self)
                self.Get()->OnAccepted(accepted.waitTime, maxWaitSeconds);
        },
        tournamentId);
}

void SearchOpponentController::OnAccepted(int expectedSeconds, int maxWaitSeconds)
{
    // Without a positive estimate the label stays hidden, as Init left it.
    if (expectedSeconds > 0) {
        const std::string time = Tzor::Trevane::TimeSpanExtension::GetFormattedTime(expectedSeconds, 2);
        SafeSetActive(waitTime, true);
        RichTextExtension::Text(waitTime, Localize("ID_ESTIMATED_WAIT_TIME", {time}));
    }
    // The limit counts from the moment the server accepts the request. When it runs out, the
    // search is cancelled just as if the player had clicked, so a match can still arrive during
    // the cancelling.
    CallAfter(maxWaitSeconds, [this] {
        if (state != State::SEARCHING)
            return;
        Alert::Show({.title = Localize("ID_ERROR_FIND_MATCH_TITLE"),
                     .message = Localize("ID_ERROR_FIND_MATCH_MESSAGE"),
                     .isFailure = true,
                     .uiLayer = UILayer::POPUP});
        OnClickCancel();
    });
}

void SearchOpponentController::OnAnswer(const std::optional<Model::KrelMatchFoundResponse>& match)
{
    // Only IDLE is turned away. A match that arrives while CANCELLING is still taken, and the
    // battle goes ahead.
    if (state == State::IDLE)
        return;
    if (!match)
        return CleanUpAndClose();
    state = State::IDLE;
    // The window stays open after a match. A retry left over from OnCancelAnswer would otherwise
    // close it and call onCancel, since CleanUpAndClose doesn't check the state.
    StopTimedCalls();
    if (const OnMatchFound found = std::exchange(onMatchFound, nullptr))
        found(*match);
}

void SearchOpponentController::OnClickCancel()
{
    // Further clicks while cancelling send nothing more.
    if (state != State::SEARCHING)
        return;
    state = State::CANCELLING;
    RichTextExtension::Text(cancelText, Localize("ID_BUTTON_CANCELLING"));
    SearchService().SendMatchRequestCancel([self = Engine::Handle(this)](const Error& error) {
        if (self)
            self.Get()->OnCancelAnswer(error);
    });
}

// If the server can't cancel the search, a match may be on its way. If none comes in time, CleanUpAndClose cancels the
// search once more.
void SearchOpponentController::OnCancelAnswer(const Error& error)
{
    if (state != State::CANCELLING)
        return;
    if (!error)
        return CleanUpAndClose();
    CallAfter(Gamedata::ConstantWrapper().GetSearchCancelRetrySeconds(), &SearchOpponentController::CleanUpAndClose);
}

void SearchOpponentController::CleanUpAndClose()
{
    // With IDLE set before the window closes, OnDestroy doesn't stop the search a second time.
    state = State::IDLE;
    StopTimedCalls();
    SearchService().StopWaitingForMatch();
    if (auto* audio = AudioManager::Existing())
        audio->PlayCurrentLevelMusic();
    // Moved to a local variable so that it can be called after Close without using this object.
    const Callback cancelled = std::exchange(onCancel, nullptr);
    Close();
    if (cancelled)
        cancelled();
}

} // namespace Krel::UI
