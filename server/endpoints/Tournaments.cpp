// Draft tournaments. One of each kind runs every week. A player pays to enter,
// puts his deck together pick by pick, plays until he has won or lost often
// enough, and claims his prize.

#include "data/gamedata/BattleSetup.h"
#include "data/gamedata/Cards.h"
#include "data/gamedata/ConstantWrapper.h"
#include "data/gamedata/Tables.h"
#include "server/Rewards.h"
#include "server/Week.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"

#include <random>

namespace Tzor::Server {

using Client::Gamedata::CardModel;
using Client::Gamedata::DataBattleMode;
using Client::Gamedata::FindByPK;
using GameplayCommon::CardTypes;

namespace {

constexpr size_t OPTIONS = 3;

std::vector<Model::TournamentConfig> ListRunning(const Call& call)
{
    const int64_t week = CurrentWeek();
    std::vector<Model::TournamentConfig> running;
    for (const auto& row : call.world.content.Gamedata().tournamentData.items)
        running.push_back({fmt::format("{}_{}", row.id, week), row.id, static_cast<int>(StartOfWeek(week)),
                           static_cast<int>(EndOfThisWeek())});
    return running;
}

Model::Tournament Show(const Call& call)
{
    Model::Tournament shown = call.Player().tournament;
    shown.availableTournaments = ListRunning(call);
    return shown;
}

bool BelongsToPick(const CardModel& card, size_t pick)
{
    const bool isRegular =
        card.cardType != CardTypes::TOWER && card.cardType != CardTypes::SPECIAL && card.cardType != CardTypes::SPANWED;
    return pick == 0 ? card.cardType == CardTypes::TOWER : pick == 1 ? card.cardType == CardTypes::SPECIAL : isRegular;
}

// A tower first, then an ability, then the cards; none when the deck is full.
std::vector<std::string> DrawOptions(const Client::Gamedata::GamedataWrapper& gamedata, const Model::UserCards& loadout)
{
    const int total = Client::Gamedata::ConstantWrapper(gamedata).GetIntConstant("draft_cards_total_count", 10);
    std::vector<std::string> options;
    if (static_cast<int>(loadout.size()) >= total)
        return options;
    for (const CardModel& card : gamedata.cards.items)
        if (Client::Gamedata::GetAvailableType(card) == Client::Gamedata::AvailableType::AVAILABLE &&
            BelongsToPick(card, loadout.size()) &&
            std::ranges::none_of(loadout, [&](const auto& drafted) { return drafted->id == card.id; }))
            options.push_back(card.id);
    std::ranges::shuffle(options, std::mt19937(std::random_device{}()));
    options.resize(std::min(options.size(), OPTIONS));
    return options;
}

bool PayEntry(Account& player, const Model::Product& entry, bool withTicket)
{
    return withTicket ? Take(player, entry.recipeName, 1)
                      : Pay(player, entry.currencyType, static_cast<int>(entry.price));
}

} // namespace

Reply GetTournament(Call& call)
{
    return Show(call);
}

Reply JoinTournament(Call& call)
{
    const auto& gamedata = call.world.content.Gamedata();
    Account& player = call.Player();
    const auto running = ListRunning(call);
    const auto chosen = std::ranges::find(running, call.Text("tournament_id"), &Model::TournamentConfig::id);
    const auto* row = chosen == running.end() ? nullptr : FindByPK(gamedata.tournamentData, chosen->gamedataId);
    const Model::Product* entry = row ? call.world.content.FindProduct(row->entryProduct) : nullptr;
    if (!row || !player.tournament.activeTournamentId.empty() ||
        (entry && !PayEntry(player, *entry, call.Flag("free_token"))))
        return Refuse();

    auto winsClaimed = std::move(player.tournament.winsClaimed);
    player.tournament = {.activeTournamentId = row->id,
                         .instanceTournamentId = chosen->id,
                         .draftCardOptions = DrawOptions(gamedata, {}),
                         .loadout = Model::UserCards(),
                         .winsClaimed = std::move(winsClaimed)};
    if (auto& stats = player.stat.Change().tournamentStats)
        ++stats->entries;
    return Show(call);
}

Reply DraftCard(Call& call)
{
    const auto& gamedata = call.world.content.Gamedata();
    Model::Tournament& tournament = call.Player().tournament;
    const std::string id = call.Text("card_id");
    if (std::ranges::find(tournament.draftCardOptions, id) == tournament.draftCardOptions.end())
        return Refuse();
    const int level =
        GetCardLevelForBattleMode(gamedata, FindByPK(gamedata.cards, id)->rarity, DataBattleMode::TOURNAMENT);
    tournament.loadout->push_back(std::make_shared<Model::UserCard>(Model::UserCard{id, level}));
    tournament.draftCardOptions = DrawOptions(gamedata, *tournament.loadout);
    return Show(call);
}

Reply QuitTournament(Call& call)
{
    Model::Tournament& tournament = call.Player().tournament;
    tournament.completed = !tournament.activeTournamentId.empty();
    tournament.draftCardOptions.clear();
    return Show(call);
}

// The chest for the number of wins ends the run.
Reply ClaimTournamentPrize(Call& call)
{
    Account& player = call.Player();
    const auto* row = FindByPK(call.world.content.Gamedata().tournamentData, player.tournament.activeTournamentId);
    if (!row || !player.tournament.completed)
        return Refuse();
    const std::string prize = fmt::format("{}_{}", row->productReward, player.tournament.wins);
    const Model::ProductDropWrapper drops{.drops = GiveProduct(player, call.world.content, prize)};
    player.tournament = {.winsClaimed = std::move(player.tournament.winsClaimed)};
    return Model::TournamentClaimRewardResponse{std::make_shared<Model::Tournament>(Show(call)), drops};
}

// A one-time reward is paid when the player first reaches its number of wins.
Reply ClaimOneTimeReward(Call& call)
{
    Account& player = call.Player();
    Model::Tournament& tournament = player.tournament;
    const auto* row = FindByPK(call.world.content.Gamedata().tournamentData, tournament.activeTournamentId);
    if (!row)
        return Refuse();
    Model::ProductDropWrapper drops{.drops = std::vector<Model::ProductDrop>()};
    int& claimed = tournament.winsClaimed[tournament.instanceTournamentId];
    for (size_t i = 0; i < std::min(row->oneTimeRewardsAtWins.size(), row->oneTimeRewardsProduct.size()); ++i)
        if (const int wins = row->oneTimeRewardsAtWins[i]; wins > claimed && wins <= tournament.wins)
            for (const auto& drop : GiveProduct(player, call.world.content, row->oneTimeRewardsProduct[i]))
                drops.drops->push_back(drop);
    claimed = std::max(claimed, tournament.wins);
    return Model::TournamentClaimRewardResponse{std::make_shared<Model::Tournament>(Show(call)), drops};
}

} // namespace Tzor::Server
