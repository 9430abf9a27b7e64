/*
 * Leads from guild screens into live battles, spectated battles, replays and results. Accepting a
 * challenge and spectating both ask the server, hold a loading view until the answer and then meet
 * in EnterBattle, which completes the battle's data and starts the loading screen. Replays and
 * results start from a chat message instead, and both read its match through MatchOf.
 */
#include "ui/guild/GuildBattles.h"

#include "battle/records/BattleRecord.h"
#include "battle/records/KrelReplayManager.h"
#include "data/player/SelectedDeck.h"
#include "net/client/ClientManager.h"
#include "net/match/SpectateService.h"
#include "net/services/GuildService.h"
#include "ui/battle/history/MatchHistoryCellController.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/common/hub/MainHub.h"
#include "ui/framework/loading/LoadingScreenManager.h"
#include "ui/framework/windows/HeldLoadingView.h"
#include "ui/guild/GuildHelpers.h"

namespace Krel::UI::Guilds {

using Tzor::Client::Error;

namespace {

void EnterBattle(KrelData battle, bool isFriendly, std::string_view loadingPicture)
{
    const auto record = std::make_shared<KrelData>(std::move(battle));
    const IMainHub* hub = IMainHub::Find();
    // Remembers the hub's current tab for the battle. Friendly battles, and battles entered
    // without a hub, use CHAT.
    record->hubScreen = hub && !isFriendly ? hub->GetCurrentTabType() : HubScreens::CHAT;
    if (isFriendly)
        record->battleMode = Tzor::Client::Gamedata::DataBattleMode::FRIENDLY;
    LoadingScreenManager::Instance().LoadBattle(record, loadingPicture);
}

// The result points into the message, so it is valid only as long as the message keeps its
// payload.
const Model::MatchInfo* MatchOf(const Model::ChatMessage& message)
{
    return message.payload && message.payload->matchData ? &*message.payload->matchData : nullptr;
}

} // namespace

void EnterFriendlyBattle(const Model::KrelMatchFoundResponse& match)
{
    EnterBattle(BuildDataFromResponse(match, false), true, {});
}

void AcceptFriendlyBattle(int64_t invitation, std::function<void()> onFailure)
{
    // The loading view is held from the moment this callback is built, before the request goes
    // out. It is released first in the answer, so it is gone before either outcome runs. onFailure
    // is called unchecked and must not be empty.
    const auto onAnswer = [onFailure, waiting = HeldLoadingView()](const auto& match, const Error& error) {
        waiting.Release();
        if (error || !match)
            onFailure();
        else
            EnterFriendlyBattle(*match);
    };
    Service().FriendlyAccept(SelectedDeckId(), invitation, onAnswer);
}

void Spectate(const std::string& nickname, bool isFriendly, std::function<void()> onFailure)
{
    Tzor::Client::ClientManager::Instance().Get<Tzor::Client::SpectateService>().SpectateMatch(
        nickname, [isFriendly, onFailure, waiting = HeldLoadingView()](const Error& error,
                                                                       const Model::SpectateMatchResponse& watched) {
            waiting.Release();
            // An answer without a match counts as a failure too, even if there was no error.
            if (error || !watched.match)
                onFailure();
            else
                EnterBattle(BuildDataFromResponse(watched), isFriendly, LoadingScreenManager::SCIENTIST_TV);
        });
}

bool WatchReplay(const Model::ChatMessage& message)
{
    const Model::MatchInfo* match = MatchOf(message);
    if (!match)
        return false;
    const bool isShared = message.messageType == Model::GuildMessageTypes::SHARE_REPLAY;
    // Messages are identified by their timestamp, so that serves as the message's id here.
    KrelReplayManager::StartReplay({.matchId = match->matchId,
                                    .guildId = LocalPlayer::Stat().guildId,
                                    .messageId = message.timestamp,
                                    .userId = match->playerId,
                                    .tournamentId = isShared ? match->tournamentId : ""},
                                   "", false);
    return true;
}

bool ShowBattleResult(const Model::ChatMessage& message)
{
    const Model::MatchInfo* match = MatchOf(message);
    if (auto* popup = match ? OpenPopup<BattleResultsPopupController>() : nullptr)
        popup->Init(*match);
    // Tells whether the message had a match, not whether the popup could be opened.
    return match != nullptr;
}

} // namespace Krel::UI::Guilds
