/*
 * Keeps the searches and offers of players and turns them into matches. A search is stored and
 * gets two timers: the first looks for another player, or else lets the search be found from then
 * on; the second brings in the bot. StartBetween and StartAgainstBot both end in Begin, which
 * gives up what else the two sides have open and hands a new Match to world.matches. Searches are
 * stored and survive a restart, while offers and withdrawals live only in memory.
 */
#include "server/matches/Matchmaking.h"

#include "data/gamedata/TableLookup.h"
#include "server/Calendar.h"
#include "server/Chance.h"
#include "server/World.h"
#include "server/matches/BotOpponents.h"
#include "server/rules/Guilds.h"
#include "server/rules/Rewards.h"
#include "server/rules/TournamentCalendar.h"
#include "simulation/match/AICardLoadout.h"
#include "json/Find.h"

namespace Tzor::Server {

namespace {

constexpr size_t MAX_CANCELLED = 1000; // withdrawals that wait for their request, which seldom takes over some seconds

// With level 0, each card keeps the level that it has in the account. Ids that the account doesn't
// own are skipped without using up a place.
Model::UserCards CopyCards(const Account& account, const std::vector<std::string>& ids, int level)
{
    Model::UserCards cards;
    for (const std::string& id : ids)
        if (const Model::UserCard* card = FindCard(account, id);
            card && cards.size() < Simulation::AICardLoadout::MAX_CARD_COUNT)
            cards.push_back(std::make_shared<Model::UserCard>(Model::UserCard{id, level ? level : card->level}));
    return cards;
}

Model::UserCards MakeCards(const std::vector<std::string>& ids, int level)
{
    Model::UserCards cards;
    for (const std::string& id : ids)
        cards.push_back(std::make_shared<Model::UserCard>(Model::UserCard{id, level}));
    return cards;
}

} // namespace

// Clients take the level of towers from the first tower card, but against the bot that of their own from the account.
// So all towers get the account's level. Abilities have no levels in battle.
Model::KrelPlayerInfo DescribePlayer(const Account& account, const std::vector<std::string>& cards,
                                     const std::vector<std::string>& towers, const std::vector<std::string>& specials)
{
    const Model::UserStat& stat = *account.stat;
    Model::KrelPlayerInfo info{.nickname = account.user->nickname.value_or(""),
                               .trophies = stat.trophies,
                               .guildName = stat.guildName,
                               .guildIcon = stat.guildIcon,
                               .towers = CopyCards(account, towers, stat.level),
                               .specials = CopyCards(account, specials, 1),
                               .cards = CopyCards(account, cards, 0)};
    // Towers that the player doesn't own are gone by now, so even a longer list can end up here.
    if (info.towers.size() < 2)
        info.towers = MakeCards({"card_tower_king", "card_tower_arena", "card_tower_arena"}, stat.level);
    return info;
}

Matchmaking::Matchmaking(World& world) : world(world), searches(world.file, "searches") {}

void Matchmaking::Resume()
{
    // MakeBot and Begin use the account without testing for null, so a search without one must not
    // get timers.
    searches.EraseIf([&](const Search& search) { return !world.accounts.All().contains(search.account); });
    // The waiting times begin again from zero, but canMeet is stored, so a search that could be
    // met still can be.
    for (const auto& [account, search] : searches.All())
        WaitForOpponent(search);
}

void Matchmaking::Start(Search search)
{
    GiveUp(search.account);
    world.sockets.ForgetUnacknowledged(search.account);
    search.since = UtcMilliseconds();
    searches[search.account] = search;
    WaitForOpponent(search);
}

void Matchmaking::WaitForOpponent(const Search& search)
{
    const auto after = [&](double seconds, void (Matchmaking::*goOn)(const Search&)) {
        // A timer isn't stopped when its search ends, so it compares the request's id. If search A
        // is replaced by B after 3 s, A's timer at 5 s finds B's id and does nothing; B gets the
        // bot at 8 s.
        world.schedule.After(seconds, [this, goOn, account = search.account, id = search.info.requestId] {
            const Search* waiting = searches.Find(account);
            // This has to be a copy, since Begin erases the row and reads the search afterwards.
            if (waiting && waiting->info.requestId == id)
                (this->*goOn)(Search(*waiting));
        });
    };
    after(secondsUntilOpponent, &Matchmaking::LookForOpponent);
    after(secondsUntilBot, &Matchmaking::StartAgainstBot);
}

// Picks the search that has waited longest among those that fit. With the default times, A begins
// at 0 s and can be met from 1 s on; B begins at 3 s and finds A at 4 s. Had B begun at 4.5 s, A
// would have got the bot at 5 s, before B looked at 5.5 s.
void Matchmaking::LookForOpponent(const Search& search)
{
    const Search* opponent = nullptr;
    for (const auto& [account, other] : searches.All())
        if (other.canMeet && account != search.account && other.kind == search.kind && other.mode == search.mode &&
            other.tournament == search.tournament && (!opponent || other.since < opponent->since))
            opponent = &other;
    if (opponent)
        StartBetween(Search(*opponent), search);
    else
        searches[search.account].canMeet = true;
}

void Matchmaking::GiveUp(const std::string& account)
{
    searches.Erase(account);
    const auto isTheirs = [&](const auto& entry) { return entry.second.account == account; };
    while (const auto* offer = Json::FindRowIf(offers, isTheirs))
        WithdrawOffer(offer->first);
}

bool Matchmaking::Cancel(const std::string& account, const std::string& requestId)
{
    const auto isMeant = [&](const Search& search) {
        return search.account == account && search.info.requestId == requestId;
    };
    const Search* search = searches.Find(account);
    const auto* offer = Json::FindRowIf(offers, [&](const auto& entry) { return isMeant(entry.second); });
    if (search && isMeant(*search))
        searches.Erase(account);
    else if (offer)
        WithdrawOffer(offer->first);
    else if (requestId.empty() || requestId.size() > MAX_REQUEST_ID || world.matches.HasBegun(account, requestId))
        return false;
    else
        cancelled.emplace_back(account, requestId);
    // WasCancelled doesn't use up an entry, which stays until 1000 newer ones have pushed it out.
    if (cancelled.size() > MAX_CANCELLED)
        cancelled.pop_front();
    return true;
}

bool Matchmaking::WasCancelled(const std::string& account, const std::string& requestId) const
{
    return std::ranges::count(cancelled, std::pair(account, requestId)) > 0;
}

std::string Matchmaking::Offer(const Search& search)
{
    GiveUp(search.account);
    const std::string code = NewId();
    offers[code] = search;
    return code;
}

void Matchmaking::WithdrawOffer(const std::string& code)
{
    // The code must exist, since the result is used without a test. It may also refer to the key
    // inside `offers`, which is gone after this line, so it can't be read later.
    const auto offer = TakeOffer(code);
    GuildRecord* guild = offer->offer ? FindGuild(world, *world.accounts.Find(offer->account)) : nullptr;
    if (Model::ChatMessage* message =
            guild ? FindMessage(*guild, offer->offer, Model::GuildMessageTypes::FRIENDLY_BATTLE) : nullptr)
        Server::WithdrawOffer(world, *guild, *message);
}

std::optional<Search> Matchmaking::TakeOffer(const std::string& code)
{
    // Extracting removes the offer, so a code works once. Unlike WithdrawOffer, this leaves the
    // message in the guild's chat as it is.
    const auto offer = offers.extract(code);
    return offer ? std::optional(offer.mapped()) : std::nullopt;
}

std::optional<Search> Matchmaking::TakeOffer(const std::string& account, int64_t message)
{
    const auto* offer = Json::FindRowIf(
        offers, [&](const auto& entry) { return entry.second.account == account && entry.second.offer == message; });
    return offer ? TakeOffer(offer->first) : std::nullopt;
}

void Matchmaking::StartBetween(const Search& first, const Search& second)
{
    // The match takes its kind, mode, level, tournament, offer and wins from `first`, who gets
    // slot 0. `second` adds only an account and a description.
    Begin(first, {second.account, second.info});
}

void Matchmaking::StartAgainstBot(const Search& search)
{
    Begin(search, {"", MakeBot(search)});
}

// The bot appears under the name, guild and trophies of a sample player, and plays a ready-made deck.
Model::KrelPlayerInfo Matchmaking::MakeBot(const Search& search) const
{
    const auto& gamedata = world.content.Gamedata();
    const Account& player = *world.accounts.Find(search.account);
    const auto* deck = DrawRivalDeck(gamedata, player);

    Model::KrelPlayerInfo bot{.nickname = "Bot", .trophies = player.stat->trophies};
    // Without a rival, the bot keeps the plain name and the player's trophies. The towers that
    // DescribePlayer fills in are replaced below.
    if (const Account* rival = FindRival(world, player))
        bot = DescribePlayer(*rival, {}, {}, {});
    // Without a deck, the bot plays the player's own cards and towers. Otherwise the cards follow
    // the player's trophies, not the rival's.
    bot.cards = deck ? DealRivalCards(gamedata, deck->cards, player.stat->trophies) : search.info.cards;
    if (deck && search.kind == MatchKind::TOURNAMENT)
        bot.cards = AtTournamentLevel(gamedata, deck->cards);
    bot.towers = deck ? MakeCards(deck->tower, player.stat->level) : search.info.towers;
    bot.specials = search.info.specials;
    return bot;
}

void Matchmaking::Begin(const Search& search, const MatchSide& opponent)
{
    GiveUp(search.account);
    GiveUp(opponent.account);
    const Model::UserStat& stat = *world.accounts.Find(search.account)->stat;
    // A player with 2 wins gets a lesson if fteBattles has a row 3; otherwise this is an ordinary
    // match against the bot.
    const bool isLesson = opponent.account.empty() && search.kind == MatchKind::RANKED && stat.league == 0 &&
                          Client::Gamedata::FindByPK(world.content.Gamedata().fteBattles, stat.totalWins + 1);
    // The seed is drawn once and kept in the match, so DescribeStart gives the same one to both
    // sides and to each rerun.
    world.matches.Begin(std::make_shared<Match>(Match{.id = NewId(),
                                                      .kind = search.kind,
                                                      .mode = search.mode,
                                                      .levelId = search.levelId,
                                                      .tournament = search.tournament,
                                                      .offer = search.offer,
                                                      .seed = RandomBetween(0, INT32_MAX),
                                                      .wins = stat.totalWins,
                                                      .isLesson = isLesson,
                                                      .sides = {MatchSide{search.account, search.info}, opponent}}));
}

} // namespace Tzor::Server
