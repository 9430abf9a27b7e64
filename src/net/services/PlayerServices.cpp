/*
 * Turns calls about the player's data into server requests and hands the answers to the callers'
 * callbacks. Where the answer is an optional record, SendForUpdate usually takes the callback as
 * it is; UpdateStats and UpdateUserDecks use SendForReply instead and pick their field out of the
 * whole reply. Calls with a Done callback go through Send and report just the error. Two methods
 * also change local data: CompleteRateMyApp before it sends, FTEChooseCard after the server has
 * agreed.
 */
#include "net/services/PlayerServices.h"

#include "foundation/ConstantWrapper.h"
#include "foundation/Neighbour.h"
#include "net/neighbours/ICards.h"
#include "net/requests/Endpoints.h"
#include "json/Json.h"

namespace Tzor::Client {

void UserSettingsService::GetSettings(Answer<std::optional<Model::UserSettings>> callback)
{
    SendForUpdate(Endpoints::SETTINGS, {}, std::move(callback));
}

void UserSettingsService::SaveOptions(const Model::UserSettings& settings, Done callback)
{
    // Just settings.options is sent, as JSON text in a single field. Changes to other members,
    // such as rateMyAppComplete, don't reach the server this way.
    Send(Endpoints::SAVE_OPTIONS, {{"options", Json::Write(settings.options)}}, std::move(callback));
}

void UserSettingsService::CompleteRateMyApp(Model::UserSettings& settings)
{
    // Stays true even if the request fails, since no callback is passed that could set it back.
    settings.rateMyAppComplete = true;
    Send(Endpoints::RATE_MY_APP, {});
}

void UserSettingsService::CompleteFTECheckpoint(const std::string& fteId,
                                                Answer<std::optional<Model::UserSettings>> callback)
{
    SendForUpdate(Endpoints::FTE_CHECKPOINT, {{"fte_id", fteId}}, std::move(callback));
}

void UserSettingsService::BatchUpdateFTE(const std::vector<std::string>& fteIds,
                                         Answer<std::optional<Model::UserSettings>> callback)
{
    // The whole list travels as one JSON text, so two steps "a" and "b" cost one request with
    // ["a","b"].
    SendForUpdate(Endpoints::FTE_BATCH, {{"fte_list", Json::Write(fteIds)}}, std::move(callback));
}

void UserSettingsService::FTEChooseCard(const std::string& cardId, Done callback)
{
    // Must come before UpdateCardAmounts below, so that it works on the cards as they were before
    // the choice.
    Neighbour<ICards>().StorePreviousCardIds();
    Send(
        Endpoints::FTE_CHOOSE_CARD, {{"card_id", cardId}},
        [cardId, callback = std::move(callback)](const Error& error) {
            // The amount comes from the game's constants, not from the reply. It is applied before
            // the callback runs, so the caller already finds the new card.
            if (!error)
                Neighbour<ICards>().UpdateCardAmounts({{cardId, Gamedata::ConstantWrapper().GetFTEChooseCardAmount()}});
            callback(error);
        });
}

void UserStatService::UpdateStats(Answer<std::optional<Model::UserStat>> callback)
{
    SendForReply(Endpoints::STATS, {}, [callback = std::move(callback)](const Error& error, const auto& reply) {
        callback(error, error ? std::nullopt : reply.stat);
    });
}

void UserInventoryService::GetInventory(Answer<std::optional<Model::Inventory>> callback)
{
    SendForUpdate(Endpoints::INVENTORY, {}, std::move(callback));
}

void UserInventoryService::SellItem(const std::string& itemId, int quantity,
                                    Answer<std::optional<Model::Inventory>> callback)
{
    // These values have no field names and are matched by position: first the id, then the
    // quantity.
    SendForUpdate(Endpoints::SELL_ITEM, {itemId, quantity}, std::move(callback));
}

void UserInventoryService::CraftGem(const std::string& gemId, int quantity,
                                    Answer<std::optional<Model::Inventory>> callback)
{
    SendForUpdate(Endpoints::CRAFT_GEM, {gemId, quantity}, std::move(callback));
}

void UserInventoryService::UsePotion(const std::string& potionId, const std::string& targetId,
                                     Answer<std::optional<Model::UsePotionResponse>> callback)
{
    // Matched by position too. Both are strings, so the compiler wouldn't notice if they were
    // swapped.
    SendForUpdate(Endpoints::USE_POTION, {potionId, targetId}, std::move(callback));
}

void CardService::GetUserCards(Answer<std::optional<Model::Card>> callback)
{
    SendForUpdate(Endpoints::USER_CARDS, {}, std::move(callback));
}

void CardService::GetUserDecks(Answer<std::optional<Model::Deck>> callback)
{
    SendForUpdate(Endpoints::USER_DECKS, {}, std::move(callback));
}

void CardService::UpdateUserDecks(const Model::Deck& decks, Answer<std::optional<Model::Deck>> callback)
{
    SendForReply(Endpoints::UPDATE_DECKS, decks,
                 [callback = std::move(callback)](const Error& error, const auto& reply) {
                     // After an error the callback gets no decks, whatever the reply holds.
                     callback(error, error ? std::nullopt : reply.deck);
                 });
}

void CardService::UpdateUserSelectedDeck(int deckIndex, Done callback)
{
    // The index isn't checked against the number of decks here.
    Send(Endpoints::SELECT_DECK, {{"selected_deck", deckIndex}}, std::move(callback));
}

void CardService::LevelUpCard(const Model::UserCard& card, Answer<Model::UserCard> callback)
{
    // Sends just the id. The caller's card stays unchanged; the levelled card arrives in the
    // callback.
    Send(Endpoints::LEVEL_UP_CARD, {{"id", card.id}}, std::move(callback));
}

} // namespace Tzor::Client
