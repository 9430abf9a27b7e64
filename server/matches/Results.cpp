#include "server/matches/Results.h"

#include "data/gamedata/BattleModes.h"
#include "data/gamedata/Cards.h"
#include "data/gamedata/Leagues.h"
#include "data/gamedata/TableLookup.h"
#include "engine/Log.h"
#include "foundation/ConstantWrapper.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/matches/MatchSimulation.h"
#include "server/rules/Guilds.h"
#include "server/rules/LiveEvents.h"
#include "server/rules/Quests.h"
#include "server/rules/Rewards.h"
#include "server/rules/Tutorial.h"

namespace Tzor::Server {

namespace {

constexpr int TROPHIES_WON = 30;
constexpr int TROPHIES_LOST = -20;
constexpr int STARS_TO_WIN_ALL = 3;
constexpr size_t MAX_HISTORY = 25;
constexpr size_t MAX_VERDICTS = 1000;

// The match's ending as one player saw it.
struct Outcome
{
    int result = 0; // MatchResult
    int stars = 0;
    int opponentStars = 0;

    Outcome(const Match& match, const MatchSide& side)
        : result(match.ending->ResultOf(side.info.slot)), stars(match.ending->stars[side.info.slot]),
          opponentStars(match.ending->stars[1 - side.info.slot])
    {
    }
};

bool IsTrue(const Match& match, const MatchSide& side)
{
    const Outcome outcome(match, side);
    return side.report->result == outcome.result && side.report->stars == outcome.stars &&
           side.report->opponentStars == outcome.opponentStars && side.report->lastTick == match.ending->lastTick;
}

void Judge(World& world, const Match& match, const MatchSide& side)
{
    const Outcome outcome(match, side);
    if (!IsTrue(match, side))
        Engine::LogWarning("match {} ended {}:{} in tick {} for slot {}, who reports {}:{} in tick {}", match.id,
                           outcome.stars, outcome.opponentStars, match.ending->lastTick, side.info.slot,
                           side.report->stars, side.report->opponentStars, side.report->lastTick);
    const MatchSide& first = match.sides[0];
    const MatchSide& second = match.sides[1];
    if (!first.report || !(second.report || match.HasBot()))
        return;
    auto& verdicts = world.matches.verdicts;
    if (verdicts.size() == MAX_VERDICTS)
        verdicts.erase(verdicts.begin());
    const MatchSide& last = match.HasBot() ? first : second;
    verdicts.push_back({match.id,
                        IsTrue(match, first) && IsTrue(match, last),
                        {first.report->lastTick, last.report->lastTick},
                        {first.report->result, last.report->result}});
}

int ChangeRanking(Account& account, const Client::Gamedata::GamedataWrapper& gamedata, const Outcome& outcome,
                  bool isLesson)
{
    Model::UserStat& stat = account.stat.Change();
    const int league = stat.league;
    const int before = stat.trophies;
    if (outcome.result == MatchResult::WON) {
        ++stat.totalWins;
        stat.totalThreeStarWins += outcome.stars == STARS_TO_WIN_ALL;
        stat.pvpStreak = std::max(stat.pvpStreak, 0) + 1;
        stat.trophies += isLesson ? TrophiesForLesson(gamedata) : TROPHIES_WON;
    } else if (outcome.result == MatchResult::LOST && !isLesson) {
        stat.pvpStreak = std::min(stat.pvpStreak, 0) - 1;
        stat.trophies = std::max(stat.trophies + TROPHIES_LOST, 0);
    }
    const auto* reached = Client::Gamedata::GetLeagueByTrophies(gamedata, stat.trophies);
    const auto* present = Client::Gamedata::GetLeagueByIndex(gamedata, stat.league);
    if (reached && (reached->number > league || !present || stat.trophies < present->trophiesForDemo))
        stat.league = reached->number;
    stat.highestLeague = std::max(stat.highestLeague, stat.league);
    if (stat.league > league)
        GiveLeagueCards(account, gamedata);
    account.pvp.totalWins = stat.totalWins;
    account.pvp.highestTrophies = std::max(account.pvp.highestTrophies, stat.trophies);
    account.pvp.currentSeasonHighestTrophies = std::max(account.pvp.currentSeasonHighestTrophies, stat.trophies);
    return stat.trophies - before;
}

void CountPlays(World& world, const Match& match, const MatchSide& side, Account& account)
{
    std::map<std::string_view, int> plays; // by the card type that quests ask for: "SPELL", or "" for all others
    for (const auto& play : match.ending->plays)
        if (const auto* card = FindByPK(world.content.Gamedata().cards, play->cardId);
            card && play->slot == side.info.slot) {
            ++plays[card->cardType == GameplayCommon::CardTypes::SPELL ? "SPELL" : ""];
            if (Client::Gamedata::IsDeckCard(*card))
                ++account.cardPlays[card->id];
        }
    for (const auto& [type, count] : plays)
        CountForQuests(world, account, QuestCondition::CARDS_PLAYED, count, type);
}

// The id of the chest that a win brings, or empty if the player has no free slot. Every fourth win brings a better one.
std::string FindChest(const Account& account, const Client::Gamedata::GamedataWrapper& gamedata)
{
    const Client::Gamedata::ConstantWrapper constants(gamedata);
    const std::string prefix = constants.GetPVPChestRecipePrefix();
    int owned = 0;
    for (const Model::InventoryItem& recipe : account.inventory->recipes)
        owned += recipe.id.starts_with(prefix) ? recipe.quantity : 0;
    const int wins = account.stat->totalWins;
    const char* kind = wins % 12 == 11 ? "moon" : wins % 4 == 3 ? "amber" : "bark";
    const int league = account.stat->league;
    const char* pace = league == 1 && wins <= WINS_WITH_QUICK_CHESTS ? "quick_" : "";
    const auto* chest =
        Client::Gamedata::FindByPK(gamedata.items, fmt::format("{}{}_{}{}", prefix, kind, pace, league));
    return chest && owned < constants.GetMaxPVPChestSlots() ? chest->id : "";
}

void PayWinner(Account& account, const Client::Gamedata::GamedataWrapper& gamedata, bool isFirstLesson,
               Model::PVPMatchCompleteResponse& response)
{
    const int gold = NextBattleReward(account, gamedata);
    if (gold <= 0)
        return;
    account.goldFromBattles.Add(gold);
    const std::pair<std::string, int> rewards[] = {{"sc", gold},
                                                   {isFirstLesson ? TUTORIAL_CHEST : FindChest(account, gamedata), 1}};
    response.drops.emplace();
    for (const auto& [key, quantity] : rewards)
        if (Give(account, gamedata, key, quantity, Told::BY_SERVER).quantity > 0)
            response.drops->push_back({key, std::to_string(quantity)});
    response.dropsRewarded = true;
}

void CountForTournament(Account& account, const Client::Gamedata::GamedataWrapper& gamedata, int result)
{
    Model::Tournament& tournament = account.tournament;
    const auto* row = Client::Gamedata::FindByPK(gamedata.tournamentData, tournament.activeTournamentId);
    if (!row || tournament.completed)
        return;
    tournament.wins += result == MatchResult::WON;
    tournament.losses += result == MatchResult::LOST;
    if (auto& stats = account.stat.Change().tournamentStats)
        stats->wins += result == MatchResult::WON;
    tournament.completed = tournament.wins >= row->maxWins || tournament.losses >= row->maxLosses;
}

Model::GetMatchReplayResponse MakeReplay(const World& world, const Match& match, const MatchSide& side)
{
    Model::GetMatchReplayResponse replay{.gameData =
                                             Json::WriteText(DescribeStart(world.content, match, side.info.slot))};
    for (const auto& command : match.towers)
        replay.commands.push_back(Json::Write(*command));
    for (const auto& command : match.ending->plays)
        replay.commands.push_back(Json::Write(*command));
    for (const auto& sent : match.emotes) {
        Simulation::PlayEmoteAISystemCommand emote = *sent;
        const bool isOwn = emote.slot == side.info.slot;
        emote.emoteObj = Json::WriteText(Model::EmoteInfo{std::string(emote.emoteObj.as_string()), isOwn});
        replay.commands.push_back(Json::Write(emote));
    }
    return replay;
}

// The player's cards, at the levels that count in the match's mode.
Model::UserCards AsFought(const Client::Gamedata::GamedataWrapper& gamedata, const Match& match,
                          const Model::UserCards& cards)
{
    const auto* mode = FindByPK(gamedata.battleModes, match.mode);
    Model::UserCards fought;
    for (const auto& card : cards) {
        const auto& copy = fought.emplace_back(card ? std::make_shared<Model::UserCard>(*card) : nullptr);
        if (const auto* model = copy ? FindByPK(gamedata.cards, copy->id) : nullptr)
            copy->level = Client::Gamedata::GetOverrideLevelForRarity(
                mode, copy->level,
                model->cardType == GameplayCommon::CardTypes::TOWER ? Client::Gamedata::TOWER_RARITY : model->rarity);
    }
    return fought;
}

std::string GameplayDataVersion(const World& world)
{
    return Client::Gamedata::ConstantWrapper(world.content.Gamedata()).GetGameplayDataVersion();
}

void AddToHistory(World& world, const Match& match, const MatchSide& side, Account& account, int trophyDelta)
{
    const Model::KrelMatchFoundResponse seen = RunningMatches::Describe(match, side.info.slot);
    const Model::KrelPlayerInfo& opponent = seen.opponent;
    Model::MatchInfo info{.matchId = match.id,
                          .playerId = account.id,
                          .playerScore = match.ending->stars[side.info.slot],
                          .opponentScore = match.ending->stars[1 - side.info.slot],
                          .playerName = side.info.nickname,
                          .opponentName = opponent.nickname,
                          .playerCards = side.info.cards,
                          .playerTowers = side.info.towers,
                          .playerAbilities = side.info.specials,
                          .opponentCards = opponent.cards,
                          .opponentTowers = opponent.towers,
                          .opponentAbilities = opponent.specials,
                          .playerGuildName = side.info.guildName,
                          .opponentGuildName = opponent.guildName,
                          .playerGuildIcon = side.info.guildIcon,
                          .opponentGuildIcon = opponent.guildIcon,
                          .playerTrophies = side.info.trophies,
                          .opponentTrophies = opponent.trophies,
                          .trophyDelta = trophyDelta,
                          .timestamp = UtcSeconds(),
                          .gameDataVersion = world.content.Descriptor().version,
                          .tournamentId = match.tournament,
                          .gameMode = seen.gameMode,
                          .gameplayDataVersion = GameplayDataVersion(world)};
    for (Model::UserCards* cards : {&info.playerCards, &info.playerTowers, &info.opponentCards, &info.opponentTowers})
        *cards = AsFought(world.content.Gamedata(), match, *cards);
    account.matches.insert(account.matches.begin(), std::move(info));
    world.replays[account.ReplayId(match.id)] = MakeReplay(world, match, side);
    if (account.matches.size() > MAX_HISTORY) {
        world.replays.Erase(account.ReplayId(account.matches.back().matchId));
        account.matches.pop_back();
    }
}

// A sample player gains or loses trophies when the bot has played under their name.
void CountForRival(World& world, const Match& match)
{
    const MatchSide& bot = match.sides[1];
    Account* rival = match.HasBot() ? world.accounts.ChangeByNickname(bot.info.nickname) : nullptr;
    if (rival && rival->sampleWinsPerWeek > 0)
        ChangeRanking(*rival, world.content.Gamedata(), Outcome(match, bot), false);
}

Model::PVPMatchCompleteResponse Pay(World& world, const Match& match, const MatchSide& side)
{
    const auto& gamedata = world.content.Gamedata();
    Account& account = *world.accounts.Change(side.account);
    const Outcome outcome(match, side);
    Model::PVPMatchCompleteResponse response{.matchId = match.id, .starsReceived = outcome.stars};
    if (match.kind == MatchKind::RANKED) {
        response.trophyDelta = ChangeRanking(account, gamedata, outcome, match.isLesson);
        CountForRival(world, match);
        account.store.stars += outcome.stars;
        CountForGuildQuest(world, account, outcome.stars);
        if (!match.isLesson) {
            CountForLiveEvents(account, EventDeed::TOWER, outcome.stars);
            CountForLiveEvents(account, EventDeed::WIN, outcome.result == MatchResult::WON);
            CountPlays(world, match, side, account);
        }
        if (outcome.result == MatchResult::WON)
            PayWinner(account, gamedata, match.isLesson && account.stat->totalWins == 1, response);
        if (outcome.result == MatchResult::WON && !match.isLesson)
            CountForQuests(world, account, QuestCondition::WINS);
    } else if (match.kind == MatchKind::TOURNAMENT && match.tournament == account.tournament.activeTournamentId) {
        CountForTournament(account, gamedata, outcome.result);
    }
    response.dailyRewards = BattleRewardsLeft(account, gamedata);
    account.inventory.Change();
    AddToHistory(world, match, side, account, response.trophyDelta);
    return response;
}

} // namespace

Model::PVPMatchCompleteResponse Settle(World& world, Match& match, MatchSide& side,
                                       const Model::MatchCompleteRequest& report)
{
    // Only these numbers are kept. The rest of the report may be large, and nobody needs it.
    side.report = Model::MatchCompleteRequest{.matchId = match.id,
                                              .result = report.result,
                                              .stars = report.stars,
                                              .opponentStars = report.opponentStars,
                                              .lastTick = report.lastTick};
    Judge(world, match, side);
    return Pay(world, match, side);
}

bool CountsForAbsent(const Match& match)
{
    const auto isAbsent = [](const MatchSide& side) { return !side.account.empty() && !side.report; };
    return match.started && !match.isLesson && match.kind != MatchKind::TRAINING &&
           std::ranges::any_of(match.sides, isAbsent);
}

void SettleAbsent(World& world, Match& match)
{
    if (!match.ending || !CountsForAbsent(match))
        return;
    for (MatchSide& side : match.sides) {
        if (side.report || side.account.empty())
            continue;
        const auto response = Pay(world, match, side);
        if (!side.left)
            side.unheard = response;
    }
}

const Model::MatchInfo* FindWatchable(const World& world, const Account& account, const std::string& matchId)
{
    const auto match = std::ranges::find(account.matches, matchId, &Model::MatchInfo::matchId);
    return match != account.matches.end() && match->gameplayDataVersion == GameplayDataVersion(world) ? &*match
                                                                                                      : nullptr;
}

} // namespace Tzor::Server
