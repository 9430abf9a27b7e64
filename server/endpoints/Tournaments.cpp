// A player pays to enter a tournament, puts their deck together pick by pick, plays until they have won or lost often
// enough or the time is up, and claims their prize.

#include "server/rules/TournamentCalendar.h"

#include "data/gamedata/Cards.h"
#include "data/gamedata/TableLookup.h"
#include "foundation/ConstantWrapper.h"
#include "server/Chance.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/rules/Rewards.h"

#include <random>

namespace Tzor::Server {

using Client::Gamedata::CardModel;
using Client::Gamedata::FindByPK;
using Client::Gamedata::TournamentData;
using GameplayCommon::CardTypes;

namespace {

constexpr size_t OPTIONS = 3;
constexpr char OWN_DECK_TOURNAMENT[] = "tournament_classic"; // it has no draft

Model::Tournament& RunOf(const Call& call)
{
    return CurrentRun(call.Player(), call.world.content.Gamedata());
}

Model::Tournament Show(const Call& call)
{
    Model::Tournament shown = RunOf(call);
    shown.availableTournaments = ListTournaments(call.world.content.Gamedata());
    return shown;
}

bool BelongsToPick(const CardModel& card, size_t pick)
{
    return pick == 0   ? card.cardType == CardTypes::TOWER
           : pick == 1 ? card.cardType == CardTypes::SPECIAL
                       : Client::Gamedata::IsDeckCard(card);
}

// The cards to choose the next pick from: towers for the first pick, abilities for the second, then other cards. None
// when the deck is full.
std::vector<std::string> DrawOptions(const Client::Gamedata::GamedataWrapper& gamedata, const Model::UserCards& loadout)
{
    const int total = Client::Gamedata::ConstantWrapper(gamedata).GetDraftCardsCount();
    std::vector<std::string> options;
    if (static_cast<int>(loadout.size()) >= total)
        return options;
    for (const CardModel& card : gamedata.cards.items)
        if (Client::Gamedata::GetAvailableType(card) == Client::Gamedata::AvailableType::AVAILABLE &&
            BelongsToPick(card, loadout.size()) &&
            std::ranges::none_of(loadout, [&](const auto& drafted) { return drafted->id == card.id; }))
            options.push_back(card.id);
    std::ranges::shuffle(options, std::mt19937(RandomBetween(0, INT32_MAX)));
    options.resize(std::min(options.size(), OPTIONS));
    return options;
}

bool PayEntry(Account& player, const Model::Product& entry, bool withTicket)
{
    if (!withTicket)
        return Pay(player, entry.currencyType, static_cast<int>(entry.price));
    if (!Take(player, entry.recipeName, 1))
        return false;
    player.inventory.ChangeSilently(); // the client removes the ticket from its own copy
    return true;
}

// Gives the rewards for the wins that this run has reached, unless an earlier run of the same tournament has brought
// them. The last possible win also brings the top reward.
std::vector<Model::ProductDrop> GiveOneTimeRewards(const Call& call, const TournamentData& row)
{
    Model::Tournament& run = call.Player().tournament;
    int& claimed = run.winsClaimed[run.instanceTournamentId];
    std::vector<Model::ProductDrop> drops;
    const auto giveAt = [&](int wins, const std::string& product) {
        if (wins > claimed && wins <= run.wins)
            std::ranges::move(GiveProduct(call.Player(), call.world.content, product), std::back_inserter(drops));
    };
    for (size_t i = 0; i < std::min(row.oneTimeRewardsAtWins.size(), row.oneTimeRewardsProduct.size()); ++i)
        giveAt(row.oneTimeRewardsAtWins[i], row.oneTimeRewardsProduct[i]);
    giveAt(row.maxWins, row.topReward);
    claimed = std::max(claimed, run.wins);
    return drops;
}

Reply ShowWithDrops(const Call& call, std::vector<Model::ProductDrop> drops)
{
    return Model::TournamentClaimRewardResponse{std::make_shared<Model::Tournament>(Show(call)),
                                                Model::ProductDropWrapper{.drops = std::move(drops)}};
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
    Model::Tournament& run = player.tournament;
    const auto chosen = FindRunningTournament(gamedata, call.Text("tournament_id"));
    if (!chosen)
        return Refuse(400, "ID_TOURNAMENT_MAIN_HAS_ENDED");
    const TournamentData& row = *FindByPK(gamedata.tournamentData, chosen->gamedataId);
    const Model::Product* entry = call.world.content.FindProduct(row.entryProduct);
    if (!run.activeTournamentId.empty() || (entry && !PayEntry(player, *entry, call.Flag("free_token"))))
        return Refuse();

    auto winsClaimed = std::move(run.winsClaimed);
    std::erase_if(winsClaimed, [&](const auto& claim) { return !FindRunningTournament(gamedata, claim.first); });
    run = {.activeTournamentId = row.id,
           .instanceTournamentId = chosen->id,
           .loadout = Model::UserCards(),
           .winsClaimed = std::move(winsClaimed)};
    const auto& decks = player.deck->userDecks;
    const auto selected = static_cast<size_t>(player.deck->selectedDeckId);
    if (row.id == OWN_DECK_TOURNAMENT)
        run.loadout = AsDrafted(gamedata, *decks.at(selected < decks.size() ? selected : 0));
    else
        run.draftCardOptions = DrawOptions(gamedata, {});
    if (auto& stats = player.stat.Change().tournamentStats)
        ++stats->entries;
    return Show(call);
}

// A pick that comes after the tournament's end is answered with the completed run.
Reply DraftCard(Call& call)
{
    const auto& gamedata = call.world.content.Gamedata();
    Model::Tournament& run = RunOf(call);
    if (run.completed)
        return Show(call);
    const std::string id = call.Text("card_id");
    if (std::ranges::find(run.draftCardOptions, id) == run.draftCardOptions.end())
        return Refuse();
    std::ranges::move(AtTournamentLevel(gamedata, {id}), std::back_inserter(*run.loadout));
    run.draftCardOptions = DrawOptions(gamedata, *run.loadout);
    return Show(call);
}

Reply QuitTournament(Call& call)
{
    Model::Tournament& run = RunOf(call);
    run.completed = !run.activeTournamentId.empty();
    run.draftCardOptions.clear();
    return Show(call);
}

// Gives the chest for the number of wins, with the one-time rewards that haven't been claimed, and ends the run.
Reply ClaimTournamentPrize(Call& call)
{
    Model::Tournament& run = RunOf(call);
    const auto* row = FindByPK(call.world.content.Gamedata().tournamentData, run.activeTournamentId);
    if (!row || !run.completed)
        return Refuse();
    auto drops = GiveProduct(call.Player(), call.world.content, fmt::format("{}_{}", row->productReward, run.wins));
    std::ranges::move(GiveOneTimeRewards(call, *row), std::back_inserter(drops));
    run = {.winsClaimed = std::move(run.winsClaimed)};
    return ShowWithDrops(call, std::move(drops));
}

Reply ClaimOneTimeReward(Call& call)
{
    const auto* row = FindByPK(call.world.content.Gamedata().tournamentData, RunOf(call).activeTournamentId);
    return row ? ShowWithDrops(call, GiveOneTimeRewards(call, *row)) : Refuse();
}

} // namespace Tzor::Server
