#include "server/matches/RunningMatches.h"

#include "data/gamedata/BattleModes.h"
#include "data/gamedata/TableLookup.h"
#include "foundation/ConstantWrapper.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/matches/MatchRun.h"
#include "server/matches/MatchSimulation.h"
#include "server/matches/Results.h"
#include "server/rules/Guilds.h"
#include "simulation/data/ParseNumber.h"
#include "json/Find.h"

#include <algorithm>

namespace Tzor::Server {

using Client::Gamedata::FindByPK;

namespace {

constexpr int TICKS_PER_SECOND = 30;
constexpr int TICKS_TO_PASS_ON = 8; // the time that a play takes to the server, and from there to the opponent
constexpr double READY_SECONDS = 8; // the longest wait for the opponent; clients begin by themselves after 10
constexpr double PATIENCE = 90;     // seconds; twice the time after which a broken connection is noticed
constexpr double MAX_DISORDER = 45; // seconds by which a play against the bot may be older than the newest known one
constexpr double MATCH_SECONDS = 900;
constexpr size_t MAX_FINISHED = 100; // matches kept after their end; few, since each holds all its plays

// Clients get moments as timestamps, by the server's calendar time. If somebody sets the server's clock, the same
// moment has another timestamp.
double ToTimestamp(double realTime)
{
    const auto& clock = Engine::Clock::Instance();
    return std::round((clock.UtcTime() - clock.RealTime() + realTime) * 1000);
}

double FromTimestamp(double timestamp)
{
    const auto& clock = Engine::Clock::Instance();
    return clock.RealTime() - clock.UtcTime() + timestamp / 1000;
}

void SetStart(Match& match, double realTime)
{
    match.start = realTime;
    match.startTime = ToTimestamp(realTime);
}

// For a player who comes back after the end of a match against the bot: replaces the plays that they sent by those that
// took place, including the bot's.
void TakePlaysFromEnding(Match& match)
{
    constexpr int FIRST_NUMBER = 1'000'000; // of the bot's plays, beyond the numbers of the player's own
    match.plays.clear();
    for (const auto& made : match.ending->plays) {
        const auto& play = match.plays.emplace_back(std::make_shared<Simulation::UseCardAISystemCommand>(*made));
        if (play->slot == BOT_SLOT)
            play->actionID = std::to_string(FIRST_NUMBER + match.plays.size());
    }
}

int TicksSince(double realTime)
{
    return std::max(static_cast<int>((Engine::Clock::Instance().RealTime() - realTime) * TICKS_PER_SECOND), 0);
}

// The tick from which the play's delay counts. The player's device names the tick in which the card was put down, but
// no play takes effect sooner than if it had taken the usual time to the server, and each reaches the opponent before
// that. A play against the bot has already run on the player's device, so its tick stays.
int SpawnTickOf(const Match& match, const Simulation::UseCardAISystemCommand& play)
{
    const int earliest = std::max(-TICKS_TO_PASS_ON, TICKS_TO_PASS_ON - play.spawnDelay);
    return match.HasBot() ? play.spawnTick : std::max(play.spawnTick, RunningMatches::CurrentTick(match) + earliest);
}

// The level at which the player plays this card: that of their own copy, under the rules of the match's mode. Abilities
// have no levels in battle.
int LevelOf(const Client::Gamedata::GamedataWrapper& gamedata, const Match& match, const MatchSide& side,
            const std::string& cardId)
{
    const auto* own = Json::FindRowIf(side.info.cards, [&](const auto& card) { return card && card->id == cardId; });
    const auto* card = own ? FindByPK(gamedata.cards, cardId) : nullptr;
    return card ? GetOverrideLevelForRarity(FindByPK(gamedata.battleModes, match.mode), (*own)->level, card->rarity)
                : 1;
}

} // namespace

RunningMatches::RunningMatches(World& world) : world(world), matches(world.file, "matches") {}

RunningMatches::~RunningMatches() = default;

void RunningMatches::Resume()
{
    const auto isKnown = [&](const std::string& account) { return world.accounts.All().contains(account); };
    matches.EraseIf([&](const MatchPtr& match) {
        return match->sides.size() != 2 || !isKnown(match->sides[0].account) ||
               (!match->HasBot() && !isKnown(match->sides[1].account));
    });
    // If the server's clock was set back meanwhile, these moments seem to lie ahead. Battles would stand still, and
    // whoever missed the end of one would have to watch it from its beginning.
    for (const auto& [id, match] : matches.All()) {
        const double latest = Engine::Clock::Instance().RealTime() - (match->finished ? MATCH_SECONDS : 0);
        match->found = std::min(FromTimestamp(match->foundTime), latest);
        match->start = std::min(FromTimestamp(match->startTime), latest + READY_SECONDS);
        if (!match->finished)
            Watch(match);
    }
}

void RunningMatches::Begin(const MatchPtr& match)
{
    match->foundTime = static_cast<double>(UtcMilliseconds());
    match->found = Engine::Clock::Instance().RealTime();
    for (const MatchSide& player : match->sides)
        LeaveForGood(player.account);
    matches[match->id] = match;
    for (int slot : {0, 1})
        match->sides[slot].info.slot = slot;
    match->towers = MakeTowers(world.content, *match);
    Watch(match);
}

// Marks the player's earlier matches as left, since a player who begins a new one doesn't come back to them.
void RunningMatches::LeaveForGood(const std::string& account)
{
    std::vector<MatchPtr> abandoned;
    for (const auto& [id, match] : matches.All()) {
        if (!match->SideOf(account))
            continue;
        Find(id)->SideOf(account)->left = true;
        const auto isPlaying = [&match = *match](auto& side) { return match.IsPlaying(side); };
        if (std::ranges::none_of(match->sides, isPlaying))
            abandoned.push_back(match);
    }
    for (const MatchPtr& match : abandoned) {
        SetHeard(match, *match->SideOf(account));
        Finish(match);
    }
}

// Clients hear of no match before it is stored. Otherwise they could play a match that a restarted server doesn't know.
void RunningMatches::Watch(const MatchPtr& match)
{
    // The push waits until the request that led to the match has been answered.
    if (!match->started)
        world.schedule.After(0, [this, match] {
            world.file.Save();
            for (const MatchSide& side : match->sides)
                world.sockets.Push(side.account, "matchFound", Describe(*match, side.info.slot), Receipt::WANTED);
        });
    if (!match->started && match->startTime > 0)
        StartInTime(match);
    FinishInTime(*match);
}

// A lesson waits for its player until they begin another match. So does any match against the bot before its start,
// since their device may sleep while it loads the battle.
void RunningMatches::FinishInTime(const Match& match)
{
    if (match.isLesson || (match.HasBot() && !match.started))
        return;
    world.schedule.After(MATCH_SECONDS, [this, id = match.id] {
        if (const MatchPtr found = Find(id))
            Finish(found);
    });
}

Model::KrelMatchFoundResponse RunningMatches::Describe(const Match& match, int slot)
{
    Model::KrelMatchFoundResponse found{.matchId = match.id,
                                        .opponent = match.sides[1 - slot].info,
                                        .pc = match.sides[slot].info,
                                        .seed = match.seed,
                                        .isAsync = match.HasBot() && !match.finished,
                                        .oneTimeMatch = match.kind == MatchKind::TOURNAMENT ||
                                                        !match.IsPlaying(match.sides[1 - slot]),
                                        .levelId = match.levelId,
                                        .startTimestamp = match.started ? StartTimestamp(match) : 0,
                                        .tournamentConfigId = match.tournament,
                                        .isTraining = match.kind == MatchKind::TRAINING};
    found.gameMode = Json::Write(match.mode, {.enums = Json::EnumForm::NAME}).as_string();
    found.opponent.requestId.reset();
    return found;
}

MatchPtr RunningMatches::Find(const std::string& id)
{
    const MatchPtr* found = matches.Change(id);
    return found ? *found : nullptr;
}

MatchPtr RunningMatches::FindCurrent(const std::string& account, const std::string& ended) const
{
    for (const auto& [id, match] : matches.All()) {
        const MatchSide* side = match->SideOf(account);
        const bool isOpen = side && (match->IsPlaying(*side) || side->unheard);
        if (isOpen && (!match->isLesson || id == ended) && !IsLapsed(*match))
            return match;
    }
    return nullptr;
}

// Nothing is at stake in a training, so nobody needs to see how it has ended without them. Nor is anybody led into a
// battle that they left long ago, before it began.
bool RunningMatches::IsLapsed(const Match& match) const
{
    if (match.kind != MatchKind::TRAINING)
        return !match.started && !match.isLesson && TicksSince(match.found) >= MATCH_SECONDS * TICKS_PER_SECOND;
    const auto* mode = FindByPK(world.content.Gamedata().battleModes, match.mode);
    return mode && TicksSince(match.found) >= (mode->regularTimer + mode->overtimeLength) * TICKS_PER_SECOND;
}

MatchPtr RunningMatches::FindRunning(const std::string& account) const
{
    for (const auto& [id, match] : matches.All())
        if (const MatchSide* side = match->SideOf(account);
            side && match->started && !match->HasBot() && match->IsPlaying(*side))
            return match;
    return nullptr;
}

bool RunningMatches::HasBegun(const std::string& account, const std::string& requestId) const
{
    return std::ranges::any_of(matches.All(), [&](const auto& entry) {
        const MatchSide* side = entry.second->SideOf(account);
        return side && side->info.requestId == requestId;
    });
}

bool RunningMatches::IsEndingWithout(const std::string& account) const
{
    return std::ranges::any_of(
        matches.All(), [&](const auto& entry) { return entry.second->isBeingEnded && entry.second->SideOf(account); });
}

void RunningMatches::SetReady(const MatchPtr& match, MatchSide& side)
{
    side.ready = true;
    if (match->started)
        return;
    const double now = Engine::Clock::Instance().RealTime();
    if (match->startTime == 0) {
        SetStart(*match, now + READY_SECONDS);
        StartInTime(match);
    }
    if (match->HasBot() || match->OpponentOf(side).ready)
        StartGame(*match, now);
}

void RunningMatches::StartInTime(const MatchPtr& match)
{
    // After a restart of the server, the start may have passed.
    const double left = match->start - Engine::Clock::Instance().RealTime();
    world.schedule.After(left, [this, id = match->id] {
        if (const MatchPtr found = Find(id))
            StartGame(*found, found->start);
    });
}

void RunningMatches::StartGame(Match& match, double time)
{
    if (std::exchange(match.started, true))
        return;
    SetStart(match, time);
    if (match.HasBot())
        FinishInTime(match);
    matches.Touch(match.id);
    world.file.Save();
    for (const MatchSide& side : match.sides)
        world.sockets.Push(side.account, "startGame", Model::StartGameMessage{match.id, StartTimestamp(match)},
                           Receipt::WANTED);
    TellGuilds(match);
}

void RunningMatches::SetHeard(const MatchPtr& match, MatchSide& side)
{
    if (!side.unheard)
        return;
    matches.Touch(match->id);
    side.unheard.reset();
    Forget(match);
}

int RunningMatches::CurrentTick(const Match& match)
{
    return match.started ? TicksSince(match.start) : 0;
}

int RunningMatches::LatestEndTick(const Match& match)
{
    if (match.kind == MatchKind::TRAINING) // pays nothing, so it may be played as fast as the device can
        return INT32_MAX / 2;
    return match.HasBot() ? TicksSince(match.found) : CurrentTick(match) + TICKS_TO_PASS_ON;
}

void RunningMatches::Correct(const Match& match, const MatchSide& side, Simulation::UseCardAISystemCommand& play) const
{
    const auto& gamedata = world.content.Gamedata();
    play.slot = side.info.slot;
    play.level = LevelOf(gamedata, match, side, play.cardId);
    play.spawnDelay = Client::Gamedata::ConstantWrapper(gamedata).GetSpawnDelayTicks();
    play.spawnTick = SpawnTickOf(match, play);
}

bool RunningMatches::WasSilent(const Match& match) const
{
    return world.sockets.IsOnline(match.sides[0].account) &&
           Engine::Clock::Instance().RealTime() - match.lastSign > PATIENCE;
}

bool RunningMatches::IsInTime(const Match& match, const Simulation::UseCardAISystemCommand& play) const
{
    if (!match.HasBot())
        return true;
    const auto timeOf = [&](const auto& made) { return match.start + double(made.spawnTick) / TICKS_PER_SECOND; };
    const double time = timeOf(play);
    // After a restart, a device goes by the server's start of the match. If the message that the player is ready was
    // lost, that start is later than the device's own, and the next plays seem older than the last ones.
    return std::ranges::all_of(match.plays, [&](auto& known) { return time >= timeOf(*known) - MAX_DISORDER; }) &&
           (!WasSilent(match) || time >= Engine::Clock::Instance().RealTime() - PATIENCE);
}

bool RunningMatches::IsInHand(const Match& match, const Simulation::UseCardAISystemCommand& play)
{
    if (match.HasBot())
        return true;
    std::unique_ptr<MatchRun>& run = runs[match.id];
    if (!run)
        run = std::make_unique<MatchRun>(SetUp(world.content, match));
    const int tick = CurrentTick(match) + TICKS_TO_PASS_ON; // all plays before this tick are known
    while (run->Simulation().TotalTicks() < tick && run->RunTick(match))
        ;
    const auto isOnItsWay = [&](const auto& other) {
        return other->slot == play.slot && other->cardId == play.cardId && other->tick >= tick;
    };
    return run->IsInHand(play) && std::ranges::none_of(match.plays, isOnItsWay);
}

double RunningMatches::StartTimestamp(const Match& match)
{
    return match.startTime == 0 ? 0 : ToTimestamp(match.start);
}

Model::KrelMatchAction RunningMatches::Play(Match& match, MatchSide& side, const Model::KrelMatchAction& action)
{
    auto command = std::make_shared<Simulation::UseCardAISystemCommand>(*action.command);
    const int next = static_cast<int>(match.plays.size()) + 1;
    if (match.HasBot()) {
        command->actionID = std::to_string(Simulation::ParseNumber<int>(command->actionID).value_or(next));
        command->lastActionID.clear();
    } else {
        command->actionID = std::to_string(next);
        command->lastActionID = std::exchange(side.lastActionId, command->actionID);
    }
    command->tick = command->spawnTick + command->spawnDelay;
    const auto* known = Json::FindRowIf(match.plays, [&](auto& play) { return play->actionID == command->actionID; });
    if (!known || !WasSilent(match))
        match.lastSign = Engine::Clock::Instance().RealTime();
    if (known) {
        command = *known;
    } else {
        match.plays.push_back(command);
        match.startTime = StartTimestamp(match); // computed again, as the server's clock may have been set
        world.file.Save();                       // no client may have a play that a restarted server doesn't know
    }

    const Model::KrelMatchAction played{.matchId = match.id,
                                        .actionId = command->actionID,
                                        .lastActionId = command->lastActionID,
                                        .latency = action.latency,
                                        .command = command,
                                        .startTimestamp = StartTimestamp(match)};
    world.sockets.Push(match.OpponentOf(side).account, "pvpAction", played);
    for (const std::string& spectator : match.spectators)
        world.sockets.Push(spectator, "/spectate/match-action", played);
    return played;
}

void RunningMatches::Join(Match& match, const std::string& spectator)
{
    if (match.spectators.insert(spectator).second)
        TellSpectatorCount(match);
}

void RunningMatches::Leave(Match& match, const std::string& account)
{
    if (match.spectators.erase(account))
        TellSpectatorCount(match);
    const MatchSide* side = match.SideOf(account);
    if (!side || !match.IsPlaying(*side) || !match.IsPlaying(match.OpponentOf(*side)))
        return;
    // A client begins as soon as it hears that its opponent has left, so it must have the start time before that.
    const MatchSide& opponent = match.OpponentOf(*side);
    if (opponent.ready)
        StartGame(match, Engine::Clock::Instance().RealTime());
    if (match.started)
        world.sockets.Push(opponent.account, "oppDisconnected", Model::OpponentDisconnectedMessage{match.id});
}

void RunningMatches::TellSpectatorCount(const Match& match)
{
    Tell(match, {.type = Model::MatchMessageType::SPECTATE_COUNT,
                 .matchId = match.id,
                 .spectators = static_cast<int>(match.spectators.size())});
}

void RunningMatches::Tell(const Match& match, const Model::MatchMessage& message)
{
    for (const MatchSide& side : match.sides)
        if (!side.left)
            world.sockets.Push(side.account, "/match/message", message);
    for (const std::string& spectator : match.spectators)
        world.sockets.Push(spectator, "/match/message", message);
}

// Asks FindRunning, since a player may already be in the next match when this one ends.
void RunningMatches::TellGuilds(const Match& match)
{
    for (const MatchSide& side : match.sides)
        if (const GuildRecord* guild =
                side.account.empty() ? nullptr : FindGuild(world, *world.accounts.Find(side.account)))
            TellMembers(
                world, *guild, "/guild/member-match-status",
                Json::Write(Model::GuildMemberMatchStatus{side.info.nickname, FindRunning(side.account) != nullptr}),
                side.account);
}

// Doesn't stop a player's search for a match: it is short, and they may be back online before it ends.
void RunningMatches::OnPresence(const std::string& account, bool online)
{
    for (const auto& [id, match] : matches.All()) {
        if (!online) {
            Leave(*match, account);
        } else if (const MatchSide* side = match->SideOf(account)) {
            match->lastSign = Engine::Clock::Instance().RealTime();
            if (match->IsPlaying(*side) && match->IsPlaying(match->OpponentOf(*side)))
                world.sockets.Push(match->OpponentOf(*side).account, "oppReconnected",
                                   Model::OpponentReconnectedMessage{id});
        }
    }
}

void RunningMatches::Finish(const MatchPtr& match)
{
    if (match->finished || match->isBeingEnded)
        return;
    if (match->ending || !CountsForAbsent(*match))
        return Close(match);
    match->isBeingEnded = true;
    world.worker.Do([this, match, rerun = std::make_shared<const Rerun>(world.content, *match)] {
        return [this, match, ending = rerun->FindEnding(INT32_MAX)] {
            match->isBeingEnded = false;
            match->ending = ending;
            Close(match);
        };
    });
}

void RunningMatches::Close(const MatchPtr& match)
{
    match->finished = true;
    runs.erase(match->id);
    SettleAbsent(world, *match);
    if (match->HasBot() && IsKept(match))
        TakePlaysFromEnding(*match);
    matches.Touch(match->id);
    TellGuilds(*match);
    if (match->offer)
        CloseOffer(world, *match);
    Forget(match);
}

void RunningMatches::Forget(const MatchPtr& match)
{
    if (IsKept(match))
        return;
    finished.push_back(match->id);
    if (finished.size() > MAX_FINISHED) {
        matches.Erase(finished.front());
        finished.pop_front();
    }
}

} // namespace Tzor::Server
