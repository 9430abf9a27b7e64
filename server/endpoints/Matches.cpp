// Finding, playing and watching matches.

#include "data/gamedata/TableLookup.h"
#include "model/match/KrelData.h"
#include "model/match/MatchMessage.h"
#include "net/match/MatchReportHash.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/matches/MatchSimulation.h"
#include "server/matches/Results.h"
#include "server/rules/Decks.h"
#include "server/rules/Guilds.h"
#include "server/rules/TournamentCalendar.h"
#include "simulation/match/AIWorld.h"

namespace Tzor::Server {

using Client::ClientErrorCodes::DATA_UPDATE;
using Client::Gamedata::DataBattleMode;
using Client::Gamedata::FindByPK;
using GameplayCommon::CardTypes;
using Simulation::AIWorld;

namespace {

constexpr int MAX_TICKS_AHEAD = 1500; // longer than it takes to save up mana for any card
constexpr size_t MAX_EMOTE_ID = 100;
constexpr std::ptrdiff_t MAX_PLAYS = 300;  // of one side; its mana allows only a fraction of them
constexpr std::ptrdiff_t MAX_EMOTES = 100; // of one side

Client::ResponseError NoMatch()
{
    return {.message = "ID_MATCH_ID_EMPTY", .statusCode = 404, .silent = true};
}

// An error after which the client tries again by itself.
Client::ResponseError NotYet()
{
    return {.message = "ID_ERROR_PROCESSING_REQUEST", .statusCode = 425, .retriable = true};
}

std::vector<std::string> IdsOf(const Model::UserCards& cards)
{
    std::vector<std::string> ids;
    for (const auto& card : cards)
        if (card)
            ids.push_back(card->id);
    return ids;
}

// In the first league, clients play against the bot in the next lesson's mode, whatever the server says. So the server
// has to use it too.
DataBattleMode ModeFor(const Call& call, MatchKind kind)
{
    const Model::UserStat& stat = *call.Player().stat;
    const auto* lesson = FindByPK(call.world.content.Gamedata().fteBattles, stat.totalWins + 1);
    if (stat.league == 0 && lesson)
        return lesson->gameMode;
    return kind == MatchKind::FRIENDLY     ? DataBattleMode::FRIENDLY
           : kind == MatchKind::TOURNAMENT ? DataBattleMode::TOURNAMENT
                                           : DataBattleMode::REGULAR;
}

// A search goes by the id of its request, so that a client can withdraw it without having heard of it. If that has
// already happened, the search gets no cards.
Search MakeSearch(const Call& call, MatchKind kind, Model::KrelPlayerInfo info)
{
    const std::string id = call.Header("tzor-req-id");
    info.requestId = id.empty() || id.size() > Matchmaking::MAX_REQUEST_ID ? NewId() : id;
    if (call.world.matchmaking.WasCancelled(call.Player().id, *info.requestId))
        info.cards.clear();
    return {.account = call.Player().id, .info = std::move(info), .kind = kind, .mode = ModeFor(call, kind)};
}

// A search with this deck. If the deck can't be played, the search has no cards, and no match comes of it.
Search SearchWith(const Call& call, MatchKind kind, const Model::UserDeck& deck)
{
    const Account& player = call.Player();
    return MakeSearch(call, kind,
                      IsPlayable(player, call.world.content.Gamedata(), deck)
                          ? DescribePlayer(player, deck.cards, deck.towers, deck.abilities)
                          : Model::KrelPlayerInfo());
}

Search SearchWithSentDeck(const Call& call, MatchKind kind)
{
    const auto sent = call.Body<Model::MatchRequest>();
    return SearchWith(call, kind,
                      {.abilities = IdsOf(sent.specials), .towers = IdsOf(sent.towers), .cards = IdsOf(sent.cards)});
}

Reply RequestMatch(const Call& call, const Search& search, bool againstBot)
{
    // Two players with different game data would see different battles.
    const std::string version = call.Header("tzor-data-version");
    if (!version.empty() && version != call.world.content.Descriptor().version)
        return Refuse(DATA_UPDATE, "ID_ERROR_GAMEDATAUPDATE_MESSAGE");
    if (search.info.cards.empty())
        return Refuse(400, "ID_ERROR_FIND_MATCH_MESSAGE");
    // The player has left a match whose end is still being computed.
    if (call.world.matches.IsEndingWithout(search.account))
        return NotYet();
    if (againstBot)
        call.world.matchmaking.StartAgainstBot(search);
    else
        call.world.matchmaking.Start(search);
    return Model::MatchRequestResponse{.mReqId = search.info.requestId,
                                       .bId = search.info.requestId,
                                       .waitTime =
                                           againstBot ? 0 : static_cast<int>(call.world.matchmaking.secondsUntilBot)};
}

// A match and the caller's side in it.
struct Seat
{
    MatchPtr match;
    MatchSide* side = nullptr;
};

std::optional<Seat> FindSeat(const Call& call)
{
    const MatchPtr match = call.world.matches.Find(call.Text("match_id"));
    MatchSide* side = match ? match->SideOf(call.Player().id) : nullptr;
    return side ? std::optional(Seat{match, side}) : std::nullopt;
}

template <class Command>
std::ptrdiff_t CountOf(const std::vector<std::shared_ptr<Command>>& commands, const MatchSide& side)
{
    return std::ranges::count(commands, side.info.slot, [](const auto& command) { return command->slot; });
}

std::shared_ptr<Simulation::PlayEmoteAISystemCommand> MakeEmote(int slot, int tick, const std::string& emoteId)
{
    return std::make_shared<Simulation::PlayEmoteAISystemCommand>(
        Simulation::PlayEmoteAISystemCommand{{.slot = slot, .tick = tick}, Json::Value(emoteId)});
}

// Each side has one ability, which can be used once in a match.
bool IsUsedUp(const Match& match, const MatchSide& side, std::string_view card)
{
    const auto isAbility = [&](std::string_view id) {
        return std::ranges::any_of(side.info.specials, [&](const auto& ability) { return ability->id == id; });
    };
    return isAbility(card) && std::ranges::any_of(match.plays, [&](const auto& earlier) {
               return earlier->slot == side.info.slot && isAbility(earlier->cardId);
           });
}

bool IsAcceptable(World& world, const Match& match, const MatchSide& side,
                  const Simulation::UseCardAISystemCommand& play)
{
    const int64_t now = RunningMatches::LatestEndTick(match);
    return world.matches.IsInTime(match, play) && !IsUsedUp(match, side, play.cardId) &&
           CountOf(match.plays, side) < MAX_PLAYS && side.Holds(play.cardId) && play.spawnTick >= 0 &&
           play.spawnTick <= now + MAX_TICKS_AHEAD && play.positionX >= 0 && play.positionX <= AIWorld::SIM_WIDTH &&
           play.positionY >= 0 && play.positionY <= AIWorld::SIM_HEIGHT && world.matches.IsInHand(match, play);
}

// Emotes against the bot are known only from the player's own record of the match.
EmoteCommands ReadEmotes(const std::string& gameData)
{
    EmoteCommands emotes;
    try {
        const auto record = Json::Parse<Model::KrelData>(gameData);
        for (const auto& command : record.serializedCommands.value_or(Simulation::AISystemCommands())) {
            const auto* emote = std::get_if<EmoteCommands::value_type>(&command);
            if (!emote || !*emote || std::ssize(emotes) == MAX_EMOTES)
                continue;
            const auto info = Json::Read<Model::EmoteInfo>((*emote)->emoteObj);
            if (info.emoteId.size() <= MAX_EMOTE_ID)
                emotes.push_back(MakeEmote(info.isPlayer ? 0 : BOT_SLOT, (*emote)->tick, info.emoteId));
        }
    } catch (const Json::Error&) {
        // If the record can't be read, only the emotes are missing.
    }
    return emotes;
}

// A client sends its plays against the bot again when it doesn't know whether they have arrived.
bool IsKnown(const Match& match, const Simulation::UseCardAISystemCommand& play)
{
    return match.HasBot() &&
           std::ranges::any_of(match.plays, [&](const auto& known) { return known->actionID == play.actionID; });
}

// Computes how the match has ended, whatever the client has reported, and completes it with that result.
Reply LookForEnding(Match& match, const World& world, const Model::MatchCompleteRequest& report)
{
    constexpr int TICKS_BETWEEN_LOOKS = 30; // since each look takes a while
    const int64_t now = RunningMatches::LatestEndTick(match);
    // Clients repeat a report whose answer is late, which mustn't give a busy server more work.
    const bool isLooking =
        match.look.valid() && match.look.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
    if (now >= match.nextLook && !isLooking) {
        match.nextLook = now + TICKS_BETWEEN_LOOKS;
        match.look = {}; // so that Rerun, which copies the match, doesn't copy the old look
        const auto rerun = std::make_shared<const Rerun>(world.content, match);
        match.look = std::async(std::launch::deferred, [=] { return rerun->FindEnding(static_cast<int>(now)); });
    }
    return Reply::After([look = match.look, record = match.HasBot() ? report.gameData : ""]() -> Reply::Continuation {
        const std::optional<Ending> ending = look.get();
        if (!ending)
            return [](Call&) { return NotYet(); };
        return [ending, emotes = ReadEmotes(record)](Call& call) {
            if (const auto seat = FindSeat(call); seat && !seat->match->ending) {
                seat->match->ending = ending;
                if (seat->match->HasBot())
                    seat->match->emotes = emotes;
            }
            return CompleteMatch(call);
        };
    });
}

// For developers: simulates a finished match again, and describes each of its ticks. Only one such simulation runs at a
// time, whoever asks for it, since it keeps a thread busy.
Reply Simulate(const Call& call, TickRange snapshots)
{
    const MatchPtr match = call.world.matches.Find(call.Text("match_id"));
    if (!match || !match->ending)
        return NoMatch();
    if (!call.world.matches.description.expired())
        return NotYet();
    auto rerun = std::make_shared<const Rerun>(call.world.content, *match);
    call.world.matches.description = rerun;
    return Reply::After([rerun, snapshots]() mutable {
        const auto text = std::make_shared<std::string>(Json::WriteText(rerun->Describe(snapshots)));
        rerun.reset(); // lets the next simulation begin
        return [text](Call&) { return Reply::FromText(std::move(*text)); };
    });
}

Reply SignalOpponent(Call& call, std::string_view event)
{
    const auto seat = FindSeat(call);
    if (!seat)
        return NoMatch();
    call.world.sockets.Push(seat->match->OpponentOf(*seat->side).account, event,
                            Model::VerifyConnMessage{seat->match->id});
    return {};
}

// Counts a view of a replay if the player watches it from the message with which a guild member has shared it.
void CountReplayView(const Call& call)
{
    GuildRecord* guild = FindGuild(call.world, call.Player());
    Model::ChatMessage* shared =
        guild ? FindMessage(*guild, call.Number("message_id"), Model::GuildMessageTypes::SHARE_REPLAY) : nullptr;
    if (!shared)
        return;
    ++shared->payload->replayViews;
    Announce(call.world, *guild, *shared);
}

} // namespace

Search SearchWithDeck(const Call& call, int64_t deckIndex)
{
    const auto& decks = call.Player().deck->userDecks;
    const bool isKnown = deckIndex >= 0 && deckIndex < std::ssize(decks);
    return SearchWith(call, MatchKind::FRIENDLY, isKnown ? *decks[deckIndex] : Model::UserDeck());
}

Reply RequestRankedMatch(Call& call)
{
    return RequestMatch(call, SearchWithSentDeck(call, MatchKind::RANKED), false);
}

// A beginner's first matches are lessons, so they are always against the bot.
Reply RequestFirstMatch(Call& call)
{
    return RequestMatch(call, SearchWithSentDeck(call, MatchKind::RANKED), true);
}

Reply RequestTrainingMatch(Call& call)
{
    return RequestMatch(call, SearchWithSentDeck(call, MatchKind::TRAINING), true);
}

Reply RequestTournamentMatch(Call& call)
{
    Account& player = call.Player();
    const Model::Tournament& tournament = CurrentRun(player, call.world.content.Gamedata());
    if (tournament.activeTournamentId.empty() || tournament.completed || !tournament.draftCardOptions.empty())
        return Refuse(400, "ID_ERROR_FIND_MATCH_MESSAGE");

    Model::KrelPlayerInfo info = DescribePlayer(player, {}, {}, {});
    for (const auto& card : tournament.loadout.value_or(Model::UserCards())) {
        const auto* model = FindByPK(call.world.content.Gamedata().cards, card->id);
        if (model && model->cardType == CardTypes::TOWER)
            info.towers[1]->id = info.towers[2]->id = card->id;
        else
            (model && model->cardType == CardTypes::SPECIAL ? info.specials : info.cards).push_back(card);
    }
    Search search = MakeSearch(call, MatchKind::TOURNAMENT, std::move(info));
    search.tournament = tournament.activeTournamentId;
    return RequestMatch(call, search, false);
}

// Also withdraws what a player has offered. Refused once a match has been found: the client then waits for its start.
Reply CancelMatchRequest(Call& call)
{
    return call.world.matchmaking.Cancel(call.Player().id, call.Text("m_req_id")) ? Reply() : NoMatch();
}

Reply OfferDirectMatch(Call& call)
{
    const Search search = SearchWithDeck(call, call.Number("selected_deck"));
    if (search.info.cards.empty())
        return Refuse(400, "ID_ERROR_FIND_MATCH_MESSAGE");
    return Model::DirectMatchRequestResponse{call.world.matchmaking.Offer(search)};
}

Reply AcceptDirectMatch(Call& call)
{
    const Search search = SearchWithDeck(call, call.Number("selected_deck"));
    const auto offer =
        search.info.cards.empty() ? std::nullopt : call.world.matchmaking.TakeOffer(call.Text("match_code"));
    if (!offer || offer->account == search.account)
        return Refuse(404, "ID_ERROR_FIND_MATCH_MESSAGE");
    call.world.matchmaking.StartBetween(*offer, search);
    return {};
}

// Notes that the player is ready. The request also brings towers, but the server already knows them.
Reply SetReadyForMatch(Call& call)
{
    const auto seat = FindSeat(call);
    if (!seat)
        return NoMatch();
    call.world.matches.SetReady(seat->match, *seat->side);
    return Model::StartGameMessage{seat->match->id, RunningMatches::StartTimestamp(*seat->match)};
}

Reply PlayCard(Call& call)
{
    const auto action = call.Body<Model::KrelMatchAction>();
    const auto seat = FindSeat(call);
    if (!seat || seat->match->finished || seat->side->report)
        return NoMatch();
    if (seat->match->HasBot()) // the message that the player is ready may have been lost
        call.world.matches.SetReady(seat->match, *seat->side);
    if (action.command)
        call.world.matches.Correct(*seat->match, *seat->side, *action.command);
    if (!action.command || !seat->match->started ||
        !(IsKnown(*seat->match, *action.command) ||
          IsAcceptable(call.world, *seat->match, *seat->side, *action.command)))
        return Client::ResponseError{.message = "ID_ERROR_PROCESSING_REQUEST", .statusCode = 400, .silent = true};
    return call.world.matches.Play(*seat->match, *seat->side, action);
}

Reply SendEmote(Call& call)
{
    const auto seat = FindSeat(call);
    const std::string emote = call.Text("emote_id");
    if (!seat || emote.empty() || emote.size() > MAX_EMOTE_ID ||
        CountOf(seat->match->emotes, *seat->side) >= MAX_EMOTES)
        return NoMatch();
    Match& match = *seat->match;
    const int slot = seat->side->info.slot;
    match.emotes.push_back(MakeEmote(slot, RunningMatches::CurrentTick(match), emote));
    call.world.matches.Tell(
        match, {.type = Model::MatchMessageType::EMOTE, .matchId = match.id, .slot = slot, .emoteId = emote});
    return {};
}

Reply SendCheer(Call& call)
{
    const MatchPtr match = call.world.matches.Find(call.Text("match_id"));
    if (!match || !match->spectators.contains(call.Player().id))
        return NoMatch();
    call.world.matches.Tell(
        *match, {.type = Model::MatchMessageType::CHEER, .matchId = match->id, .slot = call.Number("slot") == 1});
    return {};
}

Reply CheckConnection(Call& call)
{
    return SignalOpponent(call, "checkConnection");
}

Reply VerifyConnection(Call& call)
{
    return SignalOpponent(call, "connectionVerified");
}

// The plays of a running or finished match, for whoever wants to watch or check it.
Reply GetMatchCommands(Call& call)
{
    const MatchPtr match = call.world.matches.Find(call.Text("match_id"));
    if (!match)
        return NoMatch();
    return Model::GetMatchCommandsResponse{match->towers, match->plays};
}

Reply CompleteMatch(Call& call)
{
    const auto seat = FindSeat(call);
    if (!seat)
        return NoMatch();
    if (const auto unheard = seat->side->unheard) {
        call.world.matches.SetHeard(seat->match, *seat->side);
        return *unheard;
    }
    // A client that has started again doesn't know that it has reported the match.
    if (seat->side->report || seat->match->finished)
        return Model::PVPMatchCompleteResponse{.matchId = seat->match->id};
    const auto report = call.Body<Model::MatchCompleteRequest>();
    if (report.requestHash != Client::MatchReportHash(report))
        return Refuse();
    if (!seat->match->ending)
        return LookForEnding(*seat->match, call.world, report);
    const auto response = Settle(call.world, *seat->match, *seat->side, report);
    if (seat->match->IsPlaying(seat->match->OpponentOf(*seat->side)))
        call.world.matches.TellGuilds(*seat->match);
    else
        call.world.matches.Finish(seat->match);
    return response;
}

// Finds the match of a client that has restarted, even if the match hasn't begun yet. No result if there is none.
Reply ReconnectToMatch(Call& call)
{
    const MatchPtr match = call.world.matches.FindCurrent(call.Player().id, call.Text("ended"));
    if (!match)
        return {};
    MatchSide& side = *match->SideOf(call.Player().id);
    if (side.unheard && !FindWatchable(call.world, call.Player(), match->id)) {
        // The game data has changed since the match, which would now go differently on the client's screen.
        call.world.matches.SetHeard(match, side);
        return {};
    }
    return RunningMatches::Describe(*match, side.info.slot);
}

Reply RejoinMatch(Call& call)
{
    const MatchPtr match = call.world.matches.Find(call.Text("match_id"));
    if (!match || match->finished)
        return NoMatch();
    if (call.Flag("spectate"))
        call.world.matches.Join(*match, call.Player().id);
    else
        call.world.matches.TellSpectatorCount(*match); // a client that has started again doesn't know the number
    return {};
}

Reply LeaveMatch(Call& call)
{
    if (const MatchPtr match = call.world.matches.Find(call.Text("match_id"))) {
        call.world.matches.Leave(*match, call.Player().id);
        if (MatchSide* side = match->SideOf(call.Player().id)) {
            // The player has seen the result, so their client needn't lead them back to the match.
            call.world.matches.SetHeard(match, *side);
            if (match->kind == MatchKind::TRAINING) // may be left at any time, and nothing comes of it
                call.world.matches.Finish(match);
        }
    }
    return {};
}

Reply SpectateMatch(Call& call)
{
    const Account* target = call.world.accounts.FindByNickname(call.Text("nickname"));
    const MatchPtr match = target ? call.world.matches.FindRunning(target->id) : nullptr;
    if (!match || match->SideOf(call.Player().id))
        return NoMatch();
    call.world.matches.Join(*match, call.Player().id);
    const int slot = match->SideOf(target->id)->info.slot;
    const auto description = RunningMatches::Describe(*match, slot);
    return Model::SpectateMatchResponse{.createTowerCommands = match->towers,
                                        .useCardCommands = match->plays,
                                        .match = description,
                                        .slot = slot,
                                        .startTimestamp = RunningMatches::StartTimestamp(*match),
                                        .spectators = static_cast<int>(match->spectators.size()),
                                        .gameMode = description.gameMode};
}

Reply GetMatchHistory(Call& call)
{
    return Model::GetUserReplaysResponse{call.Player().matches};
}

Reply GetLatestMatches(Call& call)
{
    std::vector<std::string> ids;
    for (const Model::MatchInfo& match : call.Player().matches)
        ids.push_back(match.matchId);
    return ids;
}

// Returns a replay as seen by the player, by their opponent, or by the guild member who has shared it.
Reply GetMatchReplay(Call& call)
{
    const std::string matchId = call.Text("match_id");
    std::string user = call.Text("user_id").empty() ? call.Player().id : call.Text("user_id");
    if (const MatchPtr match = call.Flag("opponent_team") ? call.world.matches.Find(matchId) : nullptr)
        if (MatchSide* side = match->SideOf(user); side && match->OpponentOf(*side).report)
            user = match->OpponentOf(*side).account;
    const Account* player = call.world.accounts.Find(user);
    const Model::GetMatchReplayResponse* replay = player && FindWatchable(call.world, *player, matchId)
                                                      ? call.world.replays.Find(player->ReplayId(matchId))
                                                      : nullptr;
    if (!replay)
        return Model::GetMatchReplayResponse();
    CountReplayView(call);
    return *replay;
}

Reply SendRevengeMessage(Call& call)
{
    const auto message = call.Body<Model::RevengeMessage>();
    const auto seat = FindSeat(call);
    if (!seat || message.message.size() > MAX_EMOTE_ID)
        return NoMatch();
    // The sender gets the message too, since a client goes on only when its own message comes back.
    for (const MatchSide& side : seat->match->sides)
        call.world.sockets.Push(side.account, "revengeMessage", message);
    return {};
}

Reply SimulateMatch(Call& call)
{
    return Simulate(call, {});
}

Reply SimulateSnapshots(Call& call)
{
    constexpr int64_t MOST_SNAPSHOTS = 150; // since computing them keeps a thread busy
    constexpr int64_t LAST_TICK = 1'000'000;
    const int64_t first = call.Number("start_at_tick");
    const int64_t last = call.Number("end_at_tick");
    if (first < 0 || first > LAST_TICK || last < first || last - first >= MOST_SNAPSHOTS)
        return Refuse();
    return Simulate(call, {.first = static_cast<int>(first), .last = static_cast<int>(last)});
}

} // namespace Tzor::Server
