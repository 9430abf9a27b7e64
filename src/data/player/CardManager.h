#pragma once
// The player's cards and decks: takes over what replies bring, answers what
// screens ask, and sends edits of decks. Made once at start-up, after
// ClientManager; main thread only.
//
// Before the first login, and for what isn't owned, queries answer with nothing.
// Towers and abilities come as copies that show the level at which they play;
// all other cards are the held ones, which replies keep up to date.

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

    // -- What replies change

    void UpdateCard(const Card& collection) override;
    void UpdateDeck(const Deck& update) override;
    void UpdateCardAmounts(const std::map<std::string, int>& amounts) override;
    void CheckAndUnlockTowersAndAbilitiesForLeague(int league) override;
    void DecrementAccumulated(const std::string& id, int amount) override;
    void ClearCardsAndDecks() override;

    // -- The collection

    const std::optional<Card>& Cards() const { return cards; }
    std::shared_ptr<UserCard> GetUserCardById(const std::string& id) const override;
    bool IsCardUnlocked(const std::string& id) const { return GetUserCardById(id) != nullptr; }
    UserCards GetCardCollection() const; // owned, released, neither tower nor ability
    UserCards GetTowerCollection() const;
    UserCards GetAbilityCollection() const;
    int GetUserCardCollectionCount() const { return static_cast<int>(GetCardCollection().size()); }
    int GetCollectedCountForCollection(const UserCards& cards) const;
    void LevelUpCard(const UserCard& card, Tzor::Client::Done callback);
    void CallGetUserCards(Tzor::Client::Done callback); // loads them anew; replies bring them anyway

    // -- All cards of the game

    bool IsTower(std::string_view id) const;
    bool IsAbility(std::string_view id) const;
    bool IsCardReleased(std::string_view id) const;
    std::vector<std::string> GetAllCardsAvailable() const; // hidden and unreleased ones included, like the next two
    std::vector<std::string> GetAllTowersAvailable() const;
    std::vector<std::string> GetAllAbilitiesAvailable() const;
    UserCards GetUnreleasedCards() const; // still to come, as cards with nothing but their id
    UserCards GetUnreleasedTowers() const;
    UserCards GetUnreleasedAbilities() const;
    int GetTotalCardCollectionCount() const;

    // -- Decks. A deck's id is its position. Without an id it is the selected one.

    const std::optional<Deck>& Decks() const { return decks; }
    std::shared_ptr<UserDeck> SelectedDeck() const;
    std::shared_ptr<UserDeck> GetDeckById(int deckId) const;
    bool ChangeSelectedDeck(int deckId);         // false for an unknown one; sends nothing
    void CallUpdateSelectedDeck(bool forceCall); // tells the server, if it knows another selection

    UserCards GetEquippedCards() const { return GetEquippedCardsForDeck(selectedDeck); }
    UserCards GetEquippedTowers() const { return GetEquippedTowersForDeck(selectedDeck); }
    UserCards GetEquippedAbilities() const { return GetEquippedAbilitiesForDeck(selectedDeck); }
    std::shared_ptr<UserCard> GetEquippedArenaTower() const { return GetEquippedArenaTowerForDeck(selectedDeck); }
    std::shared_ptr<UserCard> GetEquippedAbilityCard() const { return GetEquippedAbilityCardForDeck(selectedDeck); }
    UserCards GetEquippedCardsForDeck(int deckId) const; // by slot; null where the card isn't owned
    UserCards GetEquippedTowersForDeck(int deckId) const;
    UserCards GetEquippedAbilitiesForDeck(int deckId) const;
    std::shared_ptr<UserCard> GetEquippedArenaTowerForDeck(int deckId) const;
    std::shared_ptr<UserCard> GetEquippedAbilityCardForDeck(int deckId) const;
    bool IsCardEquipped(const std::string& id) const; // in the selected deck
    std::string GetCardNotInDeck(const UserDeck& deck) const;

    // Edits show at once and are sent. Ownership is the screens' concern.
    void EquipCardInDeck(int deckId, int slot, const std::string& cardId);
    void EquipTowerInDeck(int deckId, int slot, const std::string& cardId); // this game's screens set both at once
    void EquipAbilityInDeck(int deckId, int slot, const std::string& cardId);
    void EquipArenaTowerInBothSlots(int deckId, const std::string& cardId);
    void ChangeNameForDeck(int deckId, const std::string& name, Tzor::Client::Done callback);
    void CallUpdateUserDeck(Tzor::Client::Done callback);
    void CallGetUserDecks(Tzor::Client::Done callback);

    // -- What is new

    bool IsCardNew(const std::string& id) const; // until it has been looked at
    void RemoveNewCardNotificationForId(const std::string& id);
    void StorePreviousCardIds() override;
    bool IsNewCard(const std::string& id) const { return !previousCards.contains(id); } // since the last store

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
    int selectedDeck = 0; // the player's choice; the decks hold the one that the server has last told of
    std::set<std::string> previousCards;

    // One update of the decks is on its way at a time, and one of the selection; the latest state follows it. Until it
    // is answered, decks that other replies bring may be older than the player's edits.
    bool isSendingDecks = false;
    bool isSendingSelection = false;
    std::vector<Tzor::Client::Done> waitingForDecks;
    struct Renames
    {
        std::string savedName; // to go back to if the last one fails
        int underWay = 0;
    };
    std::map<int, Renames> renames; // by deck, until the last one is answered
    std::set<uint64_t> sentRepairs; // hashes of the decks that they led to
};

// UTC seconds of the hour "yyyyMMddHH" at which a card comes out; 0 for what is no such hour.
double GetReleaseDateTime(int dateAvailable);
double GetTimeSpanToRelease(int dateAvailable); // seconds from now; not above 0 once it is out

} // namespace Krel
