// The decks of CardManager: reading them, editing them, and sending them to the server.

#include "data/gamedata/Cards.h"
#include "data/player/CardManager.h"
#include "data/player/CollectionUpdates.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientManager.h"
#include "net/services/PlayerServices.h"
#include "simulation/match/AICardLoadout.h"
#include "json/Find.h"
#include "json/Json.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Client;
using Tzor::Simulation::AICardLoadout;
using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;

namespace {

bool Contains(const std::vector<std::string>& list, const std::string& id)
{
    return std::ranges::find(list, id) != list.end();
}

} // namespace

// A deck's id doubles as its position in the list, so a negative id or one past the end gives
// null. The result is the stored object itself, and changes made through it are changes to the
// held decks.
std::shared_ptr<UserDeck> CardManager::GetDeckById(int deckId) const
{
    return decks && deckId >= 0 && deckId < static_cast<int>(decks->userDecks.size()) ? decks->userDecks[deckId]
                                                                                      : nullptr;
}

std::shared_ptr<UserDeck> CardManager::SelectedDeck() const
{
    return GetDeckById(selectedDeck);
}

bool CardManager::ChangeSelectedDeck(int deckId)
{
    if (!GetDeckById(deckId))
        return false;
    // Only the local choice changes. decks->selectedDeckId keeps the old id, and that difference
    // is what makes CallUpdateSelectedDeck send something later.
    selectedDeck = deckId;
    return true;
}

void CardManager::CallUpdateSelectedDeck(bool forceCall)
{
    // A call while a request is under way is dropped, even a forced one. Nothing gets lost, since
    // the answer compares the choice with what was sent.
    if (!decks || isSendingSelection || (!forceCall && selectedDeck == decks->selectedDeckId))
        return;
    isSendingSelection = true;
    // The reply has updated `decks` before the callback runs, so decks->selectedDeckId is the selection that the server
    // has stored. After an error it is still the old one.
    ClientManager::Instance().Get<CardService>().UpdateUserSelectedDeck(
        selectedDeck, [this, living = Engine::Handle(this), sent = selectedDeck](const Error&) {
            if (!living)
                return;
            isSendingSelection = false;
            if (!decks)
                return;
            // Example: deck 1 was sent and the player picked deck 2 before the answer. The second
            // call then sends 2, unless decks->selectedDeckId is 2 already.
            if (selectedDeck != sent)
                return CallUpdateSelectedDeck(false); // the player has chosen again
            // If the server still has deck 0 after deck 2 was sent, the choice falls back to 0,
            // and the event makes that visible.
            selectedDeck = decks->selectedDeckId;
            if (selectedDeck != sent)
                GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_DECKS_UPDATED);
        });
}

UserCards CardManager::GetEquippedCardsForDeck(int deckId) const
{
    UserCards equipped;
    if (const auto deck = GetDeckById(deckId); deck && cards)
        for (const std::string& id : deck->cards)
            equipped.push_back(GetUserCardById(id));
    return equipped;
}

UserCards CardManager::GetEquippedTowersForDeck(int deckId) const
{
    return EquippedAtLevel(deckId, &UserDeck::towers, PlayerLevel());
}

UserCards CardManager::GetEquippedAbilitiesForDeck(int deckId) const
{
    return EquippedAtLevel(deckId, &UserDeck::abilities, 1);
}

// Cards that the player doesn't own are skipped here, so a position in the result needn't be the
// slot, unlike in GetEquippedCardsForDeck. The level is set on copies because the stored cards
// must keep their own.
UserCards CardManager::EquippedAtLevel(int deckId, std::vector<std::string> UserDeck::*list, int level) const
{
    UserCards equipped;
    if (const auto deck = GetDeckById(deckId))
        for (const std::string& id : (*deck).*list)
            if (const auto card = GetUserCardById(id))
                equipped.push_back(Model::AtLevel(*card, level));
    return equipped;
}

// Returns the first of the cards that players get to see. The king tower's card is hidden, so for a deck's two towers
// this is the arena tower.
std::shared_ptr<UserCard> CardManager::FirstShown(const UserCards& equipped) const
{
    // A card without a row in the game's tables counts as not shown. The list holds no null cards,
    // since EquippedAtLevel leaves them out.
    const auto* shown = Json::FindRowIf(equipped, [&](const auto& card) {
        const Gamedata::CardModel* model = Row(card->id);
        return model && Gamedata::GetAvailableType(*model) != Gamedata::AvailableType::HIDDEN;
    });
    return shown ? *shown : nullptr;
}

std::shared_ptr<UserCard> CardManager::GetEquippedArenaTowerForDeck(int deckId) const
{
    return FirstShown(GetEquippedTowersForDeck(deckId));
}

std::shared_ptr<UserCard> CardManager::GetEquippedAbilityCardForDeck(int deckId) const
{
    return FirstShown(GetEquippedAbilitiesForDeck(deckId));
}

bool CardManager::IsCardEquipped(const std::string& id) const
{
    const auto deck = SelectedDeck();
    return deck && (Contains(deck->cards, id) || Contains(deck->towers, id) || Contains(deck->abilities, id));
}

// Goes through the collection in its stored order and returns the first regular card that the deck
// lacks, or an empty string if there is none. Towers and abilities of the deck aren't compared.
std::string CardManager::GetCardNotInDeck(const UserDeck& deck) const
{
    if (cards)
        for (const auto& card : cards->userCards)
            if (card && IsRegular(card->id) && !Contains(deck.cards, card->id))
                return card->id;
    return {};
}

void CardManager::Equip(int deckId, std::vector<std::string> UserDeck::*list, int slot, const std::string& cardId)
{
    if (!decks)
        return;
    const auto deck = std::ranges::find_if(decks->userDecks, [&](const auto& own) { return own->id == deckId; });
    // Only existing slots are overwritten. The list never grows here, and an unknown deck or slot
    // leaves all decks as they are.
    if (deck != decks->userDecks.end() && slot >= 0 && slot < static_cast<int>(((**deck).*list).size()))
        ((**deck).*list)[slot] = cardId;
    SendDecks();
}

void CardManager::EquipCardInDeck(int deckId, int slot, const std::string& cardId)
{
    Equip(deckId, &UserDeck::cards, slot, cardId);
}

void CardManager::EquipTowerInDeck(int deckId, int slot, const std::string& cardId)
{
    Equip(deckId, &UserDeck::towers, slot, cardId);
}

void CardManager::EquipAbilityInDeck(int deckId, int slot, const std::string& cardId)
{
    Equip(deckId, &UserDeck::abilities, slot, cardId);
}

void CardManager::EquipArenaTowerInBothSlots(int deckId, const std::string& cardId)
{
    if (!decks)
        return;
    // Slot 0 keeps its tower. In a deck with two towers only slot 1 is written, with three both 1
    // and 2 are. Both changes go out in a single request.
    for (const auto& deck : decks->userDecks)
        for (size_t slot : {1, 2})
            if (deck->id == deckId && slot < deck->towers.size())
                deck->towers[slot] = cardId;
    SendDecks();
}

void CardManager::ChangeNameForDeck(int deckId, const std::string& name, Done callback)
{
    if (name.empty()) {
        callback(ResponseError{.message = "ID_17_NAME_WARNING_EMPTY_MESSAGE"});
        return;
    }
    const auto deck = GetDeckById(deckId);
    if (!deck) {
        callback(ResponseError::Aborted());
        return;
    }
    // The old name must be read before the next line overwrites it. try_emplace keeps an existing
    // entry, so with overlapping renamings savedName stays the last name known to be saved, and
    // only the count grows.
    ++renames.try_emplace(deck->id, Renames{.savedName = deck->name}).first->second.underWay;
    deck->name = name;
    // The callback holds the deck by shared pointer, so the deck outlives a logout. The caller
    // gets its answer even if the manager is gone.
    CallUpdateUserDeck([=, this, living = Engine::Handle(this)](const Error& error) {
        if (living)
            FinishRename(*deck, name, !error);
        callback(error);
    });
}

// Settles one answered renaming. Example: "A" becomes "B" and then "C" before any answer, so
// savedName is "A" and underWay is 2. If "B" is saved, savedName becomes "B" and underWay 1. If
// "C" then fails, the deck is called "B" again.
void CardManager::FinishRename(UserDeck& deck, const std::string& name, bool isSaved)
{
    const auto known = renames.find(deck.id);
    if (known == renames.end())
        return; // the player has logged out
    if (isSaved)
        known->second.savedName = name;
    // While a later renaming is still unanswered, the deck goes on showing the newest name.
    if (--known->second.underWay > 0)
        return;
    if (!isSaved)
        deck.name = known->second.savedName;
    renames.erase(known);
}

void CardManager::SendDecks()
{
    CallUpdateUserDeck([](const Error&) {});
}

// Sends all decks as they are now. Each caller's callback is queued first; if a request is already
// under way, the queue waits for its answer, and one further request then serves all who have
// waited.
void CardManager::CallUpdateUserDeck(Done callback)
{
    if (!decks) {
        callback(ResponseError::Aborted());
        return;
    }
    waitingForDecks.push_back(std::move(callback));
    if (isSendingDecks)
        return;
    isSendingDecks = true;
    // The id that the server had is kept in `known`, so that it can be put back if the request
    // fails.
    const int known = std::exchange(decks->selectedDeckId, selectedDeck); // the selection is sent with the decks
    // This request answers only the callbacks queued so far. Later ones gather in the emptied
    // list, which thereby also shows whether there were edits after sending.
    std::vector<Done> callbacks = std::exchange(waitingForDecks, {});
    ClientManager::Instance().Get<CardService>().UpdateUserDecks(
        *decks, [this, living = Engine::Handle(this), known, sent = selectedDeck,
                 callbacks = std::move(callbacks)](const Error& error, const std::optional<Deck>& received) {
            if (living) {
                // Cleared before the callbacks run, so that a callback which edits a deck can
                // start the next request at once.
                isSendingDecks = false;
                // Without decks in the reply the selection must be settled here. Example: the
                // server had 0 and 2 was sent. After an error the id returns to 0, and the
                // CallUpdateSelectedDeck below sees the difference and sends 2 by itself.
                if (!received && decks)
                    decks->selectedDeckId = error ? known : sent;
                // Taking over the reply now would overwrite those newer edits with the older state
                // that was sent.
                if (received && waitingForDecks.empty()) // waiting callbacks mean that the player has made more edits
                    UpdateDeck(*received);
            }
            if (!error)
                GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_DECKS_UPDATED);
            for (const Done& done : callbacks)
                done(error);
            if (living && !waitingForDecks.empty())
                SendDecks();
            else if (living)
                CallUpdateSelectedDeck(false); // sends the selected deck's id, unless the server already has it
        });
}

// The event goes out before the callback, and only if decks came. The callback runs in either
// case.
void CardManager::CallGetUserDecks(Done callback)
{
    ClientManager::Instance().Get<CardService>().GetUserDecks(
        [this, living = Engine::Handle(this), callback = std::move(callback)](const Error& error,
                                                                              const std::optional<Deck>& received) {
            if (received && living) {
                UpdateDeck(*received);
                GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_DECKS_UPDATED);
            }
            callback(error);
        });
}

// Fills up decks that lack cards. The server may refuse the repair and send the decks as they were, so the same repair
// is sent only once.
void CardManager::CheckDecks()
{
    if (!decks)
        return;
    const int owned = GetUserCardCollectionCount();
    const UserCards abilities = GetAbilityCollection();
    bool isRepaired = false;
    for (const auto& deck : decks->userDecks) {
        const int size = static_cast<int>(deck->cards.size());
        // The goal is a full deck, or every regular card if the player has fewer than that. With 6
        // owned, a deck of 4 and a limit of at least 6, two cards are added. Each round searches
        // again, so a card just added isn't picked twice.
        for (int missing = std::min(AICardLoadout::MAX_CARD_COUNT, owned) - size; missing > 0; --missing)
            if (const std::string id = GetCardNotInDeck(*deck); !id.empty()) {
                deck->cards.push_back(id);
                isRepaired = true;
            }
        if (deck->abilities.empty() && !abilities.empty()) {
            deck->abilities = {abilities.front()->id};
            isRepaired = true;
        }
    }
    // The hash is taken after the repair, so the same decks repaired in the same way give the same
    // hash. insert then reports false, and the repair stays local.
    if (isRepaired && sentRepairs.insert(Json::Hash(decks->userDecks)).second)
        SendDecks();
}

} // namespace Krel
