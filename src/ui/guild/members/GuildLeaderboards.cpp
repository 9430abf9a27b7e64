/*
 * Lists the members of the player's guild in ranked order. The base class runs the cycle: when a
 * board is shown or the guild is updated, Refresh asks the gate, shows the waiting status and
 * calls the subclass's Fetch, which ends in Show or Fail. Subclasses put the number to display
 * into each row's score and name what it counts in countType. The quest board must know its quest
 * before it fetches, so it calls ShowQuest ahead of the base class's steps.
 */
#include "ui/guild/members/GuildLeaderboards.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "net/services/GuildService.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/guild/members/GuildMemberCells.h"

namespace Krel::UI {

using namespace Guilds;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<GuildWeeklyLeaderboardController, QuestLeaderboardController> guildBoardClasses;

void GuildBoard::OnCreate()
{
    // The binding reads countType when a cell is filled, so Fetch or ShowQuest has to set it
    // before Show hands over the rows.
    rows.Attach<QuestLeaderboardCellController>(
        scrollView, TemplatePath("GuildQuestCell"),
        [this](QuestLeaderboardCellController& cell, const Row& row, int) { cell.Init(row, countType, row.score); });
    Events().RegisterListener(Event::ON_CURRENT_GUILD_UPDATED, {this, &GuildBoard::OnGuildUpdated});
}

void GuildBoard::OnEnable()
{
    gate.Restart(*this);
    Refresh();
}

void GuildBoard::OnGuildUpdated()
{
    gate.Open();
    Refresh();
}

void GuildBoard::Refresh()
{
    // An inactive board returns before it asks the gate; OnEnable refreshes it when it is shown
    // again.
    if (!IsActive() || !gate.Pass())
        return;
    ShowListStatus(status, !rows.Items().empty(), ListStatus::State::WAITING);
    Fetch();
}

void GuildBoard::Show(std::vector<Row> ranked)
{
    // The rows are replaced before the status is set, because the status depends on whether there
    // are any.
    rows.UpdateItems(std::move(ranked));
    ShowListStatus(status, !rows.Items().empty(), ListStatus::State::EMPTY);
}

void GuildBoard::Fail()
{
    // Lets the next Refresh try again without waiting. Rows from an earlier reply stay in the
    // list.
    gate.Open();
    ShowListStatus(status, !rows.Items().empty(), ListStatus::State::FAILED);
}

void GuildWeeklyLeaderboardController::OnCreate()
{
    // The base class attaches the list and listens for guild updates; without this call the board
    // would have neither.
    GuildBoard::OnCreate();
    Events().RegisterListener(Event::ON_GUILD_XP_UPDATE, {this, &GuildWeeklyLeaderboardController::OnCardsGiven});
}

// Each gift of a member brings the guild experience.
void GuildWeeklyLeaderboardController::OnCardsGiven()
{
    gate.OpenAndRefreshSoon(*this, &GuildWeeklyLeaderboardController::Refresh);
}

void GuildWeeklyLeaderboardController::Fetch()
{
    countType = "Donations";
    const auto show = [this](const Model::GuildLeaderboardResponse& reply) {
        std::vector<Row> ranked = RankMembers(reply, &Row::weeklyDonations);
        // Cells show the score, so it is overwritten with the figure that the ranking used.
        // Otherwise the order and the numbers could disagree.
        for (Row& row : ranked)
            row.score = row.weeklyDonations;
        Show(std::move(ranked));
    };
    Service().GetGuildLeaderboard(LocalPlayer::Stat().guildId, request.Expect(show, [this](const auto&) { Fail(); }));
}

void QuestLeaderboardController::OnEnable()
{
    // The base class may fetch at once, and Fetch gives an empty list as long as countType is
    // empty.
    ShowQuest();
    GuildBoard::OnEnable();
}

void QuestLeaderboardController::OnGuildUpdated()
{
    ShowQuest();
    GuildBoard::OnGuildUpdated();
}

void QuestLeaderboardController::ShowQuest()
{
    const auto& quest = CurrentGuild::Instance().quest;
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    // The row is null without a quest, without gamedata or if the table lacks the quest's id. The
    // group is then hidden, and the empty countType keeps Fetch from asking the server.
    const auto* row = quest && gamedata ? Tzor::Client::Gamedata::FindByPK(gamedata->achievements, quest->id) : nullptr;
    SafeSetActive(questGroup, row != nullptr);
    countType = row ? row->category : "";
    if (!row)
        return;
    ::UI::RichTextExtension::Text(questText, Localize(row->description, {std::to_string(quest->total)}));
    // A progress of 30 out of 120 fills a quarter of the bar. The lower limit of 1 prevents a
    // division by zero when the total is 0.
    if (questBar)
        questBar.Get()->Set(static_cast<float>(quest->progress) / static_cast<float>(std::max(quest->total, 1)),
                            fmt::format("{}/{}", quest->progress, quest->total));
}

void QuestLeaderboardController::Fetch()
{
    const auto& quest = CurrentGuild::Instance().quest;
    if (!quest || countType.empty() || LocalPlayer::Stat().guildId.empty()) {
        gate.Open(); // the board may fetch again when it is next shown, as there may be a quest by then
        return Show({});
    }
    // This reply holds only the contributors, so the board is not shown yet; AddMembers makes a
    // second request for the rest.
    Service().GetGuildQuestLeaderboard(
        LocalPlayer::Stat().guildId, quest->id,
        request.Expect([this](const Model::GuildLeaderboardResponse& reply) { AddMembers(reply.leaderboard); },
                       [this](const auto&) { Fail(); }));
}

// The service's copy of the members may still be that of the player's last guild, so the server is asked for them.
void QuestLeaderboardController::AddMembers(const std::vector<Row>& contributors)
{
    // The lambdas copy the contributors, which belong to the first reply. If the second request
    // fails, they are shown alone rather than as a failure.
    Service().GetGuildLeaderboard(
        LocalPlayer::Stat().guildId,
        request.Expect([=, this](const auto& reply) { Show(WithIdleMembers(contributors, reply.leaderboard)); },
                       [=, this](const auto&) { Show(contributors); }));
}

std::vector<GuildBoard::Row> QuestLeaderboardController::WithIdleMembers(std::vector<Row> contributors,
                                                                         const std::vector<Row>& members)
{
    // With contributors A and B and members B, C and D, B is skipped, C gets position 3 and D
    // position 4, both with a score of 0. The position is the size after appending, so it counts
    // from 1. The search covers appended rows too, so a member listed twice is added once.
    for (const Row& member : members) {
        if (std::ranges::find(contributors, member.id, &Row::id) != contributors.end())
            continue;
        Row& row = contributors.emplace_back(member);
        row.score = 0;
        row.position = static_cast<int>(contributors.size());
    }
    return contributors;
}

} // namespace Krel::UI
