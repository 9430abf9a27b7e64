/*
 * Lists the player's matches, newest first, and lets each row start its replay or share it with
 * the guild. OnStart binds the row template to the adapter and calls Load. The server's reply goes
 * to Show, which builds row items whose callbacks carry their index back to OnClickWatchMatch or
 * OnClickShareMatch, and these read the match from the adapter by that index. The time of the last
 * share is kept in the preferences: it is written when a share succeeds and read before the next
 * one.
 */
#include "ui/battle/history/MatchHistoryPopupController.h"

#include "battle/game/MatchService.h"
#include "battle/records/KrelReplayManager.h"
#include "engine/device/Preferences.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/text/Text.h"
#include "foundation/text/TimeText.h"
#include "net/services/GuildService.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/common/hub/GuildRights.h"
#include "ui/framework/popups/InputMessagePopupController.h"

namespace Krel::UI {

using namespace Tzor::Client;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<MatchHistoryPopupController> historyPopupClasses;

static std::string GetReplayCooldownKey()
{
    // The user's id is part of the key, so accounts on the same device keep separate cooldowns.
    return LocalPlayer::User().id.value_or("") + "_REPLAY_COOLDOWN_KEY";
}

static void SaveReplayTime()
{
    // Must use the same clock as GetReplayCooldown, which subtracts this stored time from
    // ServerTime.
    Engine::Preferences::Instance().SetInt(GetReplayCooldownKey(), static_cast<int>(LocalPlayer::ServerTime()));
}

static void ShowHistoryMessage(std::string_view key)
{
    GlobalCalloutsController::ShowMessage(Tzor::Trevane::Localize(key));
}

bool MatchHistoryPopupController::IsReplayAvailable(const Model::MatchInfo& match)
{
    return match.gameplayDataVersion == Gamedata::ConstantWrapper().GetGameplayDataVersion();
}

int MatchHistoryPopupController::GetReplayCooldown()
{
    const Engine::Preferences& preferences = Engine::Preferences::Instance();
    if (!preferences.HasKey(GetReplayCooldownKey()))
        return 0;
    // With a cooldown of 300 and a share 100.7 seconds ago, the cast cuts 100.7 to 100 and 200
    // seconds are left. After 400 seconds the result is -100, which counts as ready.
    const double since = LocalPlayer::ServerTime() - preferences.GetInt(GetReplayCooldownKey());
    return Gamedata::ConstantWrapper().GetShareReplayCooldownSeconds() - static_cast<int>(since);
}

void MatchHistoryPopupController::OnStart()
{
    WindowController::OnStart();
    // The adapter is attached before Load, so that the reply finds it bound to its list and
    // template.
    rows.Attach<MatchHistoryCellController>(
        list, MatchHistoryCellController::PATH,
        [](MatchHistoryCellController& cell, const MatchCellInfo& info, int) { cell.Init(info); });
    Load();
}

void MatchHistoryPopupController::Load()
{
    status.Get()->Show(ListStatus::State::WAITING);
    MatchService().GetUserReplays(
        loading.Expect([this](const Model::GetUserReplaysResponse& reply) { Show(reply.matches); },
                       [this](const ResponseError&) { status.Get()->Show(ListStatus::State::FAILED); }));
}

void MatchHistoryPopupController::Show(std::vector<Model::MatchInfo> matches)
{
    // A stable sort keeps the server's order for matches with equal timestamps.
    std::ranges::stable_sort(matches, std::greater(), &Model::MatchInfo::timestamp);
    std::vector<MatchCellInfo> items;
    // The index is the size of items before the push, so the first row gets 0. It must match the
    // position in rows, since the click handlers look the match up with at().
    for (const Model::MatchInfo& match : matches)
        items.push_back({.index = static_cast<int>(items.size()),
                         .matchInfo = match,
                         .replayAvailable = IsReplayAvailable(match),
                         .onClickWatch = [this](int index) { OnClickWatchMatch(index); },
                         .onClickShare = [this](int index) { OnClickShareMatch(index); }});
    // This must come before the move, which gives the items away.
    ShowListStatus(status, !items.empty(), ListStatus::State::EMPTY);
    rows.SetItems(std::move(items));
}

void MatchHistoryPopupController::OnClickWatchMatch(int index)
{
    const Model::MatchInfo& match = rows.Items().at(index).matchInfo;
    if (!IsReplayAvailable(match))
        return ShowHistoryMessage("ID_ERROR_REPLAY_NOT_AVAILABLE");
    Model::ReplayOptions options;
    options.matchId = match.matchId;
    options.tournamentId = match.tournamentId;
    KrelReplayManager::StartReplay(options, "", false);
}

void MatchHistoryPopupController::OnClickShareMatch(int index)
{
    const Model::MatchInfo& match = rows.Items().at(index).matchInfo;
    if (!IsReplayAvailable(match))
        return ShowHistoryMessage("ID_ERROR_REPLAY_NOT_AVAILABLE");
    // The refusals run from the match to the guild to the cooldown, and the first that applies
    // shows its message and ends the call.
    if (LocalPlayer::Stat().guildId.empty())
        return ShowHistoryMessage("ID_GUILD_MUST_BE_IN_GUILD_TO_SHARE");
    if (const int seconds = GetReplayCooldown(); seconds >= 1) {
        const std::string time = Tzor::Trevane::TimeSpanExtension::GetFormattedTime(seconds, 2);
        return GlobalCalloutsController::ShowMessage(Localize("ID_GUILD_SHARE_REPLAY_COOLDOWN", {time}));
    }
    // The match is copied, because the reference points into rows, and a new Load may replace them
    // while the player is typing. The handle covers the case that the history popup is gone by the
    // time the message is sent.
    const auto share = [self = Engine::Handle(this), match](const std::string& message) {
        if (self)
            self.Get()->Share(match, message);
    };
    if (auto* popup = OpenWithRank<InputMessagePopupController>(GuildUserStatus::MEMBER,
                                                                "Krel/2.0_MainHub/Guilds/9.1_ShareMessage"))
        popup->Init(share, "");
}

void MatchHistoryPopupController::Share(const Model::MatchInfo& match, const std::string& message)
{
    ClientManager::Instance().Get<GuildService>().ShareReplay(
        message, match,
        sharing.Expect(
            [] {
                // The cooldown starts with a successful share, so after a failed one the player
                // can try again at once.
                ShowHistoryMessage("ID_GUILD_REPLAY_SHARED");
                SaveReplayTime();
            },
            [](const ResponseError&) { ShowHistoryMessage("ID_ERROR_SHARE_NOT_AVAILABLE"); }));
}

} // namespace Krel::UI
