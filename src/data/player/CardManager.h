#pragma once
// The player's cards and decks: takes them from the server's replies, tells screens about them, and sends the player's
// edits of decks. Made once at start-up, after ClientManager; main thread only.
//
// Before the first login, and for cards that the player doesn't own, queries return nothing. Towers and abilities come
// as copies that show the level at which they play; all other cards are the stored objects, which replies keep up to
// date.

#include "engine/SingleInstance.h"
#include "engine/scene/Handle.h"
#include "model/gamedata/GamedataWrapper.h"
#include "net/neighbours/ICards.h"
#include "net/requests/Answer.h"

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace Krel {

using Tzor::Client::Model::Card;
using Tzor::Client::Model::Deck;
using Tzor::Client::Model::UserCard;
using Tzor::Client::Model::UserCards;
using Tzor::Client::Model::UserDeck;

class CardManager : public Engine::SingleInstance<CardManager>, public Engine::Tracked, public Tzor::Client::ICards
{
public:
    CardManager();
    ~CardManager() override;
    CardManager(const CardManager&) = delete;

    // -- Changes that the server's replies bring

    void UpdateCard(const Card& collection) override;
    void UpdateDeck(const Deck& update) override;
    void UpdateCardAmounts(const std::map<std::string, int>& amounts) override;
    void CheckAndUnlockTowersAndAbilitiesForLeague(int league) override;
    void DecrementAccumulated(const std::string& id) override;
    void ClearCardsAndDecks() override;

    // -- The collection

    const std::optional<Card>& Cards() const { return cards; }
    std::shared_ptr<UserCard> GetUserCardById(const std::string& id) const override;
    bool IsCardUnlocked(const std::string& id) const { return GetUserCardById(id) != nullptr; }
    UserCards GetCardCollection() const; // the player's released cards that are neither towers nor abilities
    UserCards GetTowerCollection() const;
    UserCards GetAbilityCollection() const;
    int GetUserCardCollectionCount() const { return static_cast<int>(GetCardCollection().size()); }
    int GetCollectedCountForCollection(const UserCards& cards) const;
    void LevelUpCard(const UserCard& card, Tzor::Client::Done callback);
    void CallGetUserCards(Tzor::Client::Done callback); // rarely needed, since other replies bring all changes

    // -- All cards of the game

    bool IsTower(std::string_view id) const;
    bool IsAbility(std::string_view id) const;
    bool IsCardReleased(std::string_view id) const;
    std::vector<std::string> GetAllCardsAvailable() const; // this and the next two include hidden and unreleased cards
    std::vector<std::string> GetAllTowersAvailable() const;
    std::vector<std::string> GetAllAbilitiesAvailable() const;
    UserCards GetUnreleasedCards() const; // cards that are still to come; only their ids are set
    UserCards GetUnreleasedTowers() const;
    UserCards GetUnreleasedAbilities() const;
    int GetTotalCardCollectionCount() const;

    // -- Decks. A deck's id is its index. Functions without an id apply to the selected deck.

    const std::optional<Deck>& Decks() const { return decks; }
    std::shared_ptr<UserDeck> SelectedDeck() const;
    std::shared_ptr<UserDeck> GetDeckById(int deckId) const;
    bool ChangeSelectedDeck(int deckId); // false for an unknown deck; doesn't tell the server
    // Tells the server which deck is selected, if the selection has changed or forceCall is set.
    void CallUpdateSelectedDeck(bool forceCall);

    UserCards GetEquippedCards() const { return GetEquippedCardsForDeck(selectedDeck); }
    UserCards GetEquippedTowers() const { return GetEquippedTowersForDeck(selectedDeck); }
    UserCards GetEquippedAbilities() const { return GetEquippedAbilitiesForDeck(selectedDeck); }
    std::shared_ptr<UserCard> GetEquippedArenaTower() const { return GetEquippedArenaTowerForDeck(selectedDeck); }
    std::shared_ptr<UserCard> GetEquippedAbilityCard() const { return GetEquippedAbilityCardForDeck(selectedDeck); }
    UserCards GetEquippedCardsForDeck(int deckId) const; // by slot; null where the player doesn't own the card
    UserCards GetEquippedTowersForDeck(int deckId) const;
    UserCards GetEquippedAbilitiesForDeck(int deckId) const;
    std::shared_ptr<UserCard> GetEquippedArenaTowerForDeck(int deckId) const;
    std::shared_ptr<UserCard> GetEquippedAbilityCardForDeck(int deckId) const;
    bool IsCardEquipped(const std::string& id) const;
    std::string GetCardNotInDeck(const UserDeck& deck) const;

    // Edits are visible at once and then sent. Callers check that the player owns the card.
    void EquipCardInDeck(int deckId, int slot, const std::string& cardId);
    // This game's screens call EquipArenaTowerInBothSlots instead.
    void EquipTowerInDeck(int deckId, int slot, const std::string& cardId);
    void EquipAbilityInDeck(int deckId, int slot, const std::string& cardId);
    void EquipArenaTowerInBothSlots(int deckId, const std::string& cardId);
    void ChangeNameForDeck(int deckId, const std::string& name, Tzor::Client::Done callback);
    void CallUpdateUserDeck(Tzor::Client::Done callback);
    void CallGetUserDecks(Tzor::Client::Done callback);

    // -- What is new

    bool IsCardNew(const std::string& id) const; // true until the player has looked at the card
    void RemoveNewCardNotificationForId(const std::string& id);
    void StorePreviousCardIds() override;
    // Whether the player didn't have the card yet when StorePreviousCardIds was last called.
    bool IsNewCard(const std::string& id) const { return !previousCards.contains(id); }

private:
    using CardType = GameplayCommon::CardTypes;

    static int PlayerLevel(); // 0 before the login
    const Tzor::Client::Gamedata::CardModel* Row(std::string_view id) const;
    std::vector<std::string> AllOf(bool (CardManager::*isOfKind)(std::string_view) const) const;
    bool IsRegular(std::string_view id) const;
    UserCards OwnedOf(bool (CardManager::*isOfKind)(std::string_view) const) const;
    UserCards Unreleased(const std::vector<std::string>& ids) const;
    UserCards EquippedAtLevel(int deckId, std::vector<std::string> UserDeck::*list, int level) const;
    std::shared_ptr<UserCard> FirstShown(const UserCards& cards) const;
    void Equip(int deckId, std::vector<std::string> UserDeck::*list, int slot, const std::string& cardId);
    void CheckForUpgradableCards() const;
    void CheckDecks();
    void SendDecks();
    void FinishRename(UserDeck& deck, const std::string& name, bool isSaved);

    std::optional<Card> cards;
    std::optional<Deck> decks;
    int selectedDeck = 0; // the player's choice; Deck::selectedDeckId is the one that the server has or is being sent
    std::set<std::string> previousCards;

    // At most one update of the decks and one of the selection are under way at a time. After the answer, the latest
    // state is sent if it differs. Until then, decks that other replies bring may be older than the player's edits.
    bool isSendingDecks = false;
    bool isSendingSelection = false;
    std::vector<Tzor::Client::Done> waitingForDecks;
    struct Renames
    {
        std::string savedName; // the name to return to if the last renaming fails
        int underWay = 0;
    };
    std::map<int, Renames> renames; // by deck; an entry is removed when its last renaming is answered
    std::set<uint64_t> sentRepairs; // hashes of the decks that were sent as repairs (CheckDecks)
};

// The time at which a card comes out, in UTC seconds. `dateAvailable` is its hour, written as "yyyyMMddHH"; any other
// number gives 0.
double GetReleaseDateTime(int dateAvailable);
double GetTimeSpanToRelease(int dateAvailable); // seconds from now; 0 or less if the card is already out

} // namespace Krel
