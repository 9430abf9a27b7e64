#pragma once
// What the server keeps for the player: settings, statistics, inventory, cards and decks. The managers that hold the
// local copies call these services; an answer with neither an error nor a record leaves the copy as it is.

#include "model/player/Card.h"
#include "model/player/Deck.h"
#include "model/player/Inventory.h"
#include "model/player/UserSettings.h"
#include "model/player/UserStat.h"
#include "net/requests/Service.h"

#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client {

class UserSettingsService : public Service
{
public:
    using Service::Service;

    void GetSettings(Answer<std::optional<Model::UserSettings>> callback);
    void SaveOptions(const Model::UserSettings& settings, Done callback);
    void CompleteRateMyApp(Model::UserSettings& settings); // sets rateMyAppComplete without waiting for the server

    // Both functions report completed steps of the tutorial. The first function is for a step that must be on the
    // server before the next one begins; this game uses the second and sends several at once.
    void CompleteFTECheckpoint(const std::string& fteId, Answer<std::optional<Model::UserSettings>> callback);
    void BatchUpdateFTE(const std::vector<std::string>& fteIds, Answer<std::optional<Model::UserSettings>> callback);
    void FTEChooseCard(const std::string& cardId, Done callback);
};

class UserStatService : public Service
{
public:
    using Service::Service;

    // Fetches the statistics now. Every reply brings them anyway, so this is only for callers that can't wait for the
    // next reply.
    void UpdateStats(Answer<std::optional<Model::UserStat>> callback);
};

class UserInventoryService : public Service
{
public:
    using Service::Service;

    void GetInventory(Answer<std::optional<Model::Inventory>> callback);
    void SellItem(const std::string& itemId, int quantity, Answer<std::optional<Model::Inventory>> callback);
    void CraftGem(const std::string& gemId, int quantity, Answer<std::optional<Model::Inventory>> callback);
    void UsePotion(const std::string& potionId, const std::string& targetId,
                   Answer<std::optional<Model::UsePotionResponse>> callback);
};

class CardService : public Service
{
public:
    using Service::Service;

    void GetUserCards(Answer<std::optional<Model::Card>> callback);
    void GetUserDecks(Answer<std::optional<Model::Deck>> callback);
    // Answers with the decks as the server then has them.
    void UpdateUserDecks(const Model::Deck& decks, Answer<std::optional<Model::Deck>> callback);
    void UpdateUserSelectedDeck(int deckIndex, Done callback);
    void LevelUpCard(const Model::UserCard& card, Answer<Model::UserCard> callback);
};

} // namespace Tzor::Client
