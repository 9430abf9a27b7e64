/*
 * Holds the player's tournament state and turns server replies into changes of it. Requests wrap
 * the caller's callback, by Take or TakeReward in most cases, so that a reply first updates the
 * state and the failure flag and only then reaches the caller. UpdateTournament is the one place
 * that replaces the state, and it also works out when the list of offers runs out. The static
 * functions need no state: they look up store products for a table row and combine them with the
 * inventory to tell free entries, fees and prizes.
 */
#include "data/events/TournamentManager.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "data/player/CollectionUpdates.h"
#include "data/player/InventoryManager.h"
#include "data/store/Products.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/Constants.h"
#include "foundation/Neighbour.h"
#include "foundation/text/CurrencySymbol.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/ICards.h"
#include "net/neighbours/IProducts.h"
#include "net/services/Drops.h"
#include "net/services/TournamentService.h"
#include "json/Find.h"

#include <algorithm>

namespace Tzor::Client::Model {

void CopyTournament(Tournament& held, const Tournament& update)
{
    // The old list must be saved before the assignment below, which overwrites it.
    auto available = update.availableTournaments ? update.availableTournaments : std::move(held.availableTournaments);
    held = update;
    held.availableTournaments = std::move(available);
}

UserCards GetCardsForType(const Tournament& tournament, Tournament::CardTypes type)
{
    using GameplayCommon::CardTypes;
    UserCards cards;
    const auto gamedata = Gamedata::CurrentGamedata();
    for (const auto& card : tournament.loadout.value_or(UserCards())) {
        // An empty card slot, missing game data or an unknown id leaves the model null, and the
        // card is skipped.
        const Gamedata::CardModel* model = card && gamedata ? FindByPK(gamedata->cards, card->id) : nullptr;
        if (!model)
            continue;
        // Whatever is neither a tower nor a special counts as a plain card.
        const auto kind = model->cardType == CardTypes::TOWER     ? Tournament::CardTypes::TOWER
                          : model->cardType == CardTypes::SPECIAL ? Tournament::CardTypes::SPECIAL
                                                                  : Tournament::CardTypes::CARD;
        if (kind == type)
            cards.push_back(card);
    }
    return cards;
}

} // namespace Tzor::Client::Model

namespace Krel {

using namespace Tzor::Client;
using Tzor::Trevane::Localize;

namespace {

TournamentService& Server()
{
    return ClientManager::Instance().Get<TournamentService>();
}

std::shared_ptr<Model::Product> EntryProduct(const TournamentManager::Row& row)
{
    return row.entryProduct.empty() ? nullptr : Neighbour<IProducts>().GetProductById(row.entryProduct);
}

// Counts the tickets in the inventory and the entries that the store gives away.
int CountFreeEntries(const Model::Product& product)
{
    // Two tickets and one token count as three entries. A product without tokens adds none.
    return InventoryManager::Instance().GetQuantity(product.recipeName) + (product.tokens ? product.tokens->count : 0);
}

} // namespace

TournamentManager::TournamentManager() {}

void TournamentManager::UpdateTournament(const State& update)
{
    // The held object is changed in place, so that those who share the pointer see the new state.
    if (tournament)
        Model::CopyTournament(*tournament, update);
    else
        tournament = std::make_shared<State>(update);

    hasFailed = false;
    // Finds the earliest end still to come. At time 1000, ends of 990, 1500 and 2000 give 1501.
    // Ended tournaments are passed over, or HasListChanged would be true again right after the
    // update. With none left it stays false.
    listEnd = std::numeric_limits<double>::max();
    for (const Config& listed : tournament->availableTournaments.value_or(std::vector<Config>()))
        // A second later, since the server's clock may be behind.
        if (const double end = listed.endTime + 1.0; ClientManager::Instance().GetUTCTime() < end)
            listEnd = std::min(listEnd, end);
}

bool TournamentManager::HasListChanged() const
{
    // The limit starts at 0, so this is true until the first reply has set it.
    return ClientManager::Instance().GetUTCTime() >= listEnd;
}

Answer<std::optional<TournamentManager::State>> TournamentManager::Take(Done callback, bool usedFreeToken)
{
    // The callback is called last and in every case, even when the manager is gone. With a living
    // manager it finds the state already updated.
    return [=, this, living = Engine::Handle(this)](const Error& error, const std::optional<State>& update) {
        if (update && living) {
            const auto gamedata = Gamedata::CurrentGamedata();
            const Row* row =
                gamedata ? Gamedata::FindByPK(gamedata->tournamentData, update->activeTournamentId) : nullptr;
            // A free entry is taken off locally only once the server has accepted the request. The
            // row comes from the tournament that the reply names as active.
            if (usedFreeToken && row)
                ForceRemoveToken(*row);
            UpdateTournament(*update);
        } else if (living) {
            hasFailed = true;
            if (!error) // the server lists nothing more, so it needn't be asked again and again
                listEnd = std::numeric_limits<double>::max();
        }
        callback(error);
    };
}

Answer<TournamentManager::Reward> TournamentManager::TakeReward(Answer<Reward> callback)
{
    // Runs while the request is still being put together, so the ids are stored before any drops
    // of this reward can arrive.
    Neighbour<ICards>().StorePreviousCardIds();
    return [=, this, living = Engine::Handle(this)](const Error& error, const Reward& reward) {
        if (!error && living) {
            // Both parts are optional. A reward without a tournament leaves the state and the
            // failure flag as they were.
            if (reward.tournament)
                UpdateTournament(*reward.tournament);
            if (reward.drops && reward.drops->drops)
                UpdateClientWithDrops(*reward.drops->drops);
        } else if (living) {
            hasFailed = true;
        }
        callback(error, reward);
    };
}

void TournamentManager::GetTournament(Done callback)
{
    Server().GetTournament(Take(std::move(callback)));
}

void TournamentManager::JoinTournament(const std::string& tournamentId, bool useFreeToken, Done callback)
{
    // The flag goes to the server and also to Take, which removes the token when the reply
    // arrives.
    Server().JoinTournament(tournamentId, useFreeToken, Take(std::move(callback), useFreeToken));
}

void TournamentManager::DraftCard(const std::string& cardId, Done callback)
{
    Server().DraftCard(cardId, Take(std::move(callback)));
}

void TournamentManager::QuitTournament(Answer<State> callback)
{
    // Doesn't use Take, because this caller wants the state itself. After a failure it gets an
    // empty state along with the error.
    Server().QuitTournament(
        [=, this, living = Engine::Handle(this)](const Error& error, const std::optional<State>& left) {
            if (left && living)
                UpdateTournament(*left);
            else if (living)
                hasFailed = true;
            callback(error, left.value_or(State()));
        });
}

void TournamentManager::ClaimReward(Answer<Reward> callback)
{
    Server().ClaimReward(TakeReward(std::move(callback)));
}

void TournamentManager::ClaimOneTimeReward(Answer<Reward> callback)
{
    Server().ClaimOneTimeReward(TakeReward(std::move(callback)));
}

const TournamentManager::Config* TournamentManager::GetTournamentConfigForCurrentInstance() const
{
    // An empty instance id means that no tournament is being played.
    if (!tournament || !tournament->availableTournaments || tournament->instanceTournamentId.empty())
        return nullptr;
    const auto& available = *tournament->availableTournaments;
    // The result points into the held list and is valid only until the next UpdateTournament.
    return Json::FindRow(available, tournament->instanceTournamentId, &Config::id);
}

int TournamentManager::GetHighestWinsClaimed(const std::string& instanceId) const
{
    // Before the first reply no wins are known, so none count as claimed.
    if (!tournament)
        return 0;
    return Json::ValueOr(tournament->winsClaimed, instanceId);
}

bool TournamentManager::HasFreeEntry(const Row& row)
{
    const auto product = EntryProduct(row);
    // Either source is enough: a ticket in the inventory or a token from the store.
    return product && (InventoryManager::Instance().GetQuantity(product->recipeName) >= 1 ||
                       (product->tokens && Model::GetTotal(*product->tokens) > 0));
}

void TournamentManager::ForceRemoveToken(const Row& row)
{
    const auto product = EntryProduct(row);
    // Takes one entry from one source: a ticket if TakeRecipe finds one, otherwise a token. This
    // keeps a single join from costing two.
    if (product && !InventoryManager::Instance().TakeRecipe(product->recipeName) && product->tokens)
        Model::ForceRemoveToken(*product->tokens);
}

std::string TournamentManager::GetEntryFeeText(const Row& row)
{
    const auto product = EntryProduct(row);
    if (!product)
        return {};
    // Free entries come before the price, so a fee is shown only when there are none. One entry
    // has a text of its own, and both texts get the ticket icon with the number.
    if (const int free = CountFreeEntries(*product); free >= 1)
        return Localize(free == 1 ? "ID_TOURNAMENT_1FREE_ENTRTY" : "ID_TOURNAMENT_FREE_ENTRIES",
                        {Constants::INLINE_ICON_TICKET + std::to_string(free)});
    using enum Consumables::Types;
    // Only prices in soft or hard currency can be shown, and any other gives an empty text.
    if (product->currencyType != SOFT_CURRENCY && product->currencyType != HARD_CURRENCY)
        return {};
    return PriceWithSymbol(product->currencyType, product->price);
}

int TournamentManager::GetDraftEntryTokensCount()
{
    // The product comes from the game's constants, not from a table row, so this works without a
    // tournament at hand. A missing id or product counts as 0.
    const std::string id = Gamedata::ConstantWrapper().GetTournamentEntryProductId();
    const auto product = id.empty() ? nullptr : Neighbour<IProducts>().GetProductById(id);
    return product ? CountFreeEntries(*product) : 0;
}

std::optional<Model::ChestData> TournamentManager::GetPrizeChestData(const Row& row, int wins)
{
    // Each number of wins has its own product: a productReward of "prize" and 3 wins give
    // "prize_3". If the store has no such product, there is no chest data.
    const auto product = Neighbour<IProducts>().GetProductById(fmt::format("{}_{}", row.productReward, wins));
    return product ? Model::GetChestDataForProduct(*product) : std::nullopt;
}

} // namespace Krel
