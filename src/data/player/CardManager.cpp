/*
 * Holds the player's cards and decks as the server sends them, and answers questions about them by
 * joining each card with its row in the game data. Answers from the server enter through the
 * Update methods, which change the held data, broadcast the change of the collection and check the
 * decks or the upgrade badges again. Since cards can arrive before the game data, the checks also
 * run once the game data is loaded. Queries give empty or false results while either side is still
 * missing.
 */
#include "data/player/CardManager.h"

#include "data/gamedata/CardLevels.h"
#include "data/gamedata/Cards.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/GamedataManager.h"
#include "data/gamedata/TableLookup.h"
#include "data/player/CollectionUpdates.h"
#include "foundation/Neighbour.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/events/TutorialTriggers.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/IBadges.h"
#include "net/services/PlayerServices.h"

#include <algorithm>
#include <chrono>

namespace Krel {

using namespace Tzor::Client;
using Gamedata::AvailableType;
using Gamedata::CardModel;
using Gamedata::CurrentGamedata;
using Tzor::Events::NotificationType;
using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::TutorialTriggers;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

UserCards AtLevel(UserCards cards, int level)
{
    // The pointers are replaced in a copy of the list, so the collection's own list keeps its
    // cards. The list must hold no null, which OwnedOf sees to.
    for (auto& card : cards)
        card = Model::AtLevel(*card, level);
    return cards;
}

} // namespace

double GetReleaseDateTime(int dateAvailable)
{
    using namespace std::chrono;
    // The number reads as year, month, day and hour in UTC: 2024031518 gives hour 18, year 2024,
    // month 3 and day 15, which is 1710525600 seconds after the start of 1970.
    const int hour = dateAvailable % 100;
    const year_month_day date{year(dateAvailable / 1000000), month(dateAvailable / 10000 % 100),
                              day(dateAvailable / 100 % 100)};
    // A value with fewer than ten digits, such as 20240315 without its hour, has no valid date.
    // The answer 0 lies in the past, so a card with such a release date counts as released.
    if (dateAvailable < 1000000000 || !date.ok() || hour > 23)
        return 0;
    return duration<double>(sys_days(date).time_since_epoch() + hours(hour)).count();
}

double GetTimeSpanToRelease(int dateAvailable)
{
    // In seconds: positive before the release, zero or negative from then on.
    return GetReleaseDateTime(dateAvailable) - ClientManager::Instance().GetUTCTime();
}

CardManager::CardManager()
{
    ServiceLocator::Register<ICards>(*this);
    // The login brings the cards before the game data, which these checks need.
    GameEventsManager::Instance().RegisterListener(GamedataManager::LOADED, Engine::Listener<>(this, [this] {
                                                       CheckDecks();
                                                       CheckForUpgradableCards();
                                                   }));
}

CardManager::~CardManager()
{
    ServiceLocator::Unregister<ICards>(*this);
}

int CardManager::PlayerLevel()
{
    const Model::UserStat* stat = ClientManager::Instance().UserStat();
    return stat ? stat->level : 0;
}

void CardManager::UpdateCard(const Card& collection)
{
    if (cards)
        Model::CopyCard(*cards, collection);
    else {
        // The first collection is taken over whole, without its null entries; later ones are
        // merged into it by CopyCard.
        cards = collection;
        std::erase(cards->userCards, nullptr);
    }
    GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_CARD_COLLECTION_UPDATED);
    CheckForUpgradableCards();
}

void CardManager::UpdateDeck(const Deck& update)
{
    if (decks && isSendingDecks) {
        decks->selectedDeckId = update.selectedDeckId;
        return; // edits are being sent, and the answer to them brings the latest decks
    }
    // The reply may not know yet which deck the player has selected last.
    const bool hasNewerChoice = decks && (isSendingSelection || selectedDeck != decks->selectedDeckId);
    if (decks)
        Model::CopyDeck(*decks, update);
    else {
        decks = update;
        std::erase(decks->userDecks, nullptr);
    }
    // selectedDeck is the player's choice, and decks->selectedDeckId is the last one the server
    // reported. If the player has picked B while the server still says A, the two differ before
    // the copy, and B stays. That is why the comparison is made before the new decks are taken in.
    if (!hasNewerChoice)
        selectedDeck = decks->selectedDeckId;
    CheckDecks();
}

void CardManager::UpdateCardAmounts(const std::map<std::string, int>& amounts)
{
    // Amounts that arrive before the collection are dropped.
    if (!cards)
        return;
    Model::UpdateCardAmounts(*cards, amounts);
    CheckDecks();
    GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_CARD_COLLECTION_UPDATED);
    CheckForUpgradableCards();
}

void CardManager::CheckAndUnlockTowersAndAbilitiesForLeague(int league)
{
    const auto gamedata = CurrentGamedata();
    const Model::UserStat* stat = ClientManager::Instance().UserStat();
    // Nothing is unlocked unless the player's known league is the one that the caller names.
    if (!gamedata || !stat || stat->league != league)
        return;
    std::map<std::string, int> unlocked;
    // The league must match exactly: for league 3, a tower that unlocks in league 2 isn't added
    // again.
    for (const CardModel& card : gamedata->cards.items)
        if (card.arenaUnlock == league && (IsTower(card.id) || IsAbility(card.id)))
            unlocked[card.id] = 1;
    UpdateCardAmounts(unlocked);
}

void CardManager::DecrementAccumulated(const std::string& id)
{
    // This changes the card in the collection itself, but neither broadcasts nor checks the
    // badges. The count stops at 0.
    if (const auto card = GetUserCardById(id))
        card->accumulated = std::max(card->accumulated - 1, 0);
}

void CardManager::ClearCardsAndDecks()
{
    cards.reset();
    decks.reset();
    sentRepairs.clear();
    renames.clear();
    // Whoever still waits for decks gets an error instead of no answer. The list is emptied before
    // the callbacks run, so a callback may queue a new request without disturbing the loop.
    for (const Done& callback : std::exchange(waitingForDecks, {}))
        callback(ResponseError::Aborted());
}

std::shared_ptr<UserCard> CardManager::GetUserCardById(const std::string& id) const
{
    return cards ? Model::FindCard(*cards, id) : nullptr;
}

const CardModel* CardManager::Row(std::string_view id) const
{
    const auto gamedata = CurrentGamedata();
    // The row belongs to the game data, so use the pointer at once and don't store it.
    return gamedata ? Gamedata::FindByPK(gamedata->cards, id) : nullptr;
}

bool CardManager::IsTower(std::string_view id) const
{
    const CardModel* card = Row(id);
    return card && card->cardType == CardType::TOWER;
}

bool CardManager::IsAbility(std::string_view id) const
{
    const CardModel* card = Row(id);
    return card && card->cardType == CardType::SPECIAL;
}

bool CardManager::IsRegular(std::string_view id) const
{
    const CardModel* card = Row(id);
    // This isn't simply the opposite of the two tests above: an id without a row is neither tower,
    // ability nor regular.
    return card && card->cardType != CardType::TOWER && card->cardType != CardType::SPECIAL;
}

bool CardManager::IsCardReleased(std::string_view id) const
{
    const CardModel* card = Row(id);
    // A missing row counts as hidden, which also keeps the release date below from being read
    // through a null pointer.
    const AvailableType type = card ? Gamedata::GetAvailableType(*card) : AvailableType::HIDDEN;
    return type == AvailableType::AVAILABLE ||
           (type == AvailableType::RELEASE_DATE && GetTimeSpanToRelease(card->availableDate) <= 0);
}

UserCards CardManager::OwnedOf(bool (CardManager::*isOfKind)(std::string_view) const) const
{
    UserCards owned;
    // The result shares its card objects with the collection, so a change to one of them shows in
    // both. Cards that aren't released yet are left out even if the player owns them.
    if (cards)
        std::ranges::copy_if(cards->userCards, std::back_inserter(owned), [&](const auto& card) {
            return card && (this->*isOfKind)(card->id) && IsCardReleased(card->id);
        });
    return owned;
}

UserCards CardManager::GetCardCollection() const
{
    return OwnedOf(&CardManager::IsRegular);
}

UserCards CardManager::GetTowerCollection() const
{
    // Towers and abilities follow the player's level, whatever level the stored card has.
    return AtLevel(OwnedOf(&CardManager::IsTower), PlayerLevel());
}

UserCards CardManager::GetAbilityCollection() const
{
    return AtLevel(OwnedOf(&CardManager::IsAbility), PlayerLevel());
}

int CardManager::GetCollectedCountForCollection(const UserCards& collection) const
{
    // Uses the same tests as GetTotalCardCollectionCount, so the two numbers can be set against
    // each other.
    return static_cast<int>(std::ranges::count_if(
        collection, [&](const auto& card) { return card && IsRegular(card->id) && IsCardReleased(card->id); }));
}

void CardManager::LevelUpCard(const UserCard& card, Done callback)
{
    ClientManager::Instance().Get<CardService>().LevelUpCard(
        card, [this, living = Engine::Handle(this), callback = std::move(callback)](const Error& error,
                                                                                    const UserCard& upgraded) {
            // The manager may be gone when the answer comes, hence the handle. The card is updated
            // before the callback, so that the callback already sees the new level.
            if (!error && living)
                if (const auto owned = GetUserCardById(upgraded.id)) {
                    owned->level = upgraded.level;
                    owned->accumulated = upgraded.accumulated;
                }
            callback(error);
            // The handle is tested again because the callback may have ended the manager's life.
            if (error || !living)
                return;
            GameEventsManager::Instance().BroadcastMessage(TutorialTriggers::CARD_MANAGER_CARD_UPGRADED);
            GameEventsManager::Instance().BroadcastMessage(GameEventsConstants::ON_CARD_UPGRADED);
            CheckForUpgradableCards();
        });
}

void CardManager::CallGetUserCards(Done callback)
{
    ClientManager::Instance().Get<CardService>().GetUserCards(
        [this, living = Engine::Handle(this), callback = std::move(callback)](const Error& error,
                                                                              const std::optional<Card>& received) {
            // The collection is updated first, so the callback can read it; the callback runs in
            // any case, also after an error.
            if (received && living)
                UpdateCard(*received);
            callback(error);
        });
}

std::vector<std::string> CardManager::AllOf(bool (CardManager::*isOfKind)(std::string_view) const) const
{
    const auto gamedata = CurrentGamedata();
    std::vector<std::string> ids = gamedata ? Gamedata::GetCardKeys(*gamedata) : std::vector<std::string>();
    // These ids come from the game data and not from the player's cards, so they include cards
    // that are unreleased, hidden or not owned.
    std::erase_if(ids, [&](const std::string& id) { return !(this->*isOfKind)(id); });
    return ids;
}

std::vector<std::string> CardManager::GetAllCardsAvailable() const
{
    return AllOf(&CardManager::IsRegular);
}

std::vector<std::string> CardManager::GetAllTowersAvailable() const
{
    return AllOf(&CardManager::IsTower);
}

std::vector<std::string> CardManager::GetAllAbilitiesAvailable() const
{
    return AllOf(&CardManager::IsAbility);
}

UserCards CardManager::Unreleased(const std::vector<std::string>& ids) const
{
    UserCards coming;
    // Row is used here without a null test, so the ids must come from AllOf, which keeps only ids
    // that have a row. The cards made here carry just their id; the player doesn't own them.
    for (const std::string& id : ids)
        if (!IsCardReleased(id) && Gamedata::GetAvailableType(*Row(id)) != AvailableType::HIDDEN)
            coming.push_back(std::make_shared<UserCard>(UserCard{.id = id}));
    return coming;
}

UserCards CardManager::GetUnreleasedCards() const
{
    return Unreleased(GetAllCardsAvailable());
}

UserCards CardManager::GetUnreleasedTowers() const
{
    return Unreleased(GetAllTowersAvailable());
}

UserCards CardManager::GetUnreleasedAbilities() const
{
    return Unreleased(GetAllAbilitiesAvailable());
}

int CardManager::GetTotalCardCollectionCount() const
{
    return static_cast<int>(
        std::ranges::count_if(GetAllCardsAvailable(), [&](const std::string& id) { return IsCardReleased(id); }));
}

// Cards with a release date never get the badge, not even once they are out.
void CardManager::CheckForUpgradableCards() const
{
    const auto gamedata = CurrentGamedata();
    if (!gamedata || !cards)
        return;
    IBadges& badges = Neighbour<IBadges>();
    for (const auto& card : cards->userCards) {
        const CardModel* model = card ? Row(card->id) : nullptr;
        // Skipped cards are left as they are: a badge they already have isn't removed.
        if (!model || !IsRegular(card->id) || Gamedata::GetAvailableType(*model) != AvailableType::AVAILABLE)
            continue;
        // The requirement is that of the next level: a card at level 3 needs the duplicates for
        // level 4.
        const int needed =
            Gamedata::RequiredDuplicatesForLevel(gamedata->cardLevelRequirements, card->level + 1, model->rarity);
        // A card at its highest level loses the badge, however many duplicates are left over.
        // Checking again is cheap for listeners, since NotificationsManager announces neither the
        // removal of an absent badge nor null stored over null.
        if (card->accumulated < needed || Gamedata::IsCardMaxLevel(*gamedata, card->level, model->rarity))
            badges.RemoveNotification(NotificationType::UPGRADABLE_CARDS, card->id);
        else
            badges.StoreNewNotification(NotificationType::UPGRADABLE_CARDS, card->id, nullptr);
    }
}

bool CardManager::IsCardNew(const std::string& id) const
{
    // The badge's mere presence marks the card as new; its data plays no part.
    return Neighbour<IBadges>().GetNotifications(NotificationType::NEW_CARDS).contains(id);
}

void CardManager::RemoveNewCardNotificationForId(const std::string& id)
{
    Neighbour<IBadges>().RemoveNotification(NotificationType::NEW_CARDS, id);
}

void CardManager::StorePreviousCardIds()
{
    // Without a collection the ids remembered earlier stay, rather than being replaced by an empty
    // set.
    if (!cards)
        return;
    previousCards.clear();
    for (const auto& card : cards->userCards)
        if (card)
            previousCards.insert(card->id);
}

} // namespace Krel
