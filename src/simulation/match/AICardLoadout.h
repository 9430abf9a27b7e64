#pragma once
// The cards of one side: four in hand, the next one, and the others in a queue. A played card goes to the back of the
// queue. A human's hand is changed from outside, in answer to events; a bot changes its own.

#include "simulation/data/AICardModel.h"
#include "simulation/data/AgentData.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Simulation {

class GameDataCache;
class IGameDataProvider;
class SeededRandom;

// A card at a level, with the stats of each unit that it puts on the field.
struct AICardData
{
    std::shared_ptr<const AICardModel> model; // never null
    int level = 0;
    std::vector<AgentDataPtr> agentDatas; // without the units that can't be made

    AICardData() = default;
    AICardData(GameDataCache& cache, const IGameDataProvider& provider, std::shared_ptr<const AICardModel> model,
               int level);
};

class AICardLoadout
{
public:
    static constexpr int MAX_CARD_COUNT = 8;
    static constexpr int MAX_TRAY_COUNT = 4;

    AICardLoadout() = default;
    // `randomize` shuffles the cards with the match's random numbers, so every device must make the loadout of player
    // slot 0 before that of slot 1.
    AICardLoadout(std::vector<AICardData> cards, std::vector<AICardData> abilityCards, bool randomize,
                  SeededRandom& random);

    // The deck's cards, then the abilities. Shared, since they never change.
    const std::vector<AICardData>& Cards() const;
    const AICardData* Find(const std::string& cardID) const; // null if it isn't in the loadout
    const AICardData* Special() const;                       // the ability, null if there is none
    const AICardData* GetCardFromTray(int index) const;      // null for an empty slot and a wrong index
    bool CanUseCard(int index, int mana) const;              // false for an empty slot, too

    void UseCard(const std::string& cardID);
    void LoadCard();
    void Reset(); // the same as LoadCard

    std::string LogInfo() const;

    // Card ids; an empty text means no card. After a card was played, its place in the tray is nullopt until LoadCard
    // puts the next card there.
    std::array<std::string, MAX_CARD_COUNT> deck;
    std::array<std::optional<std::string>, MAX_TRAY_COUNT> tray;
    std::string nextCard;
    std::string specialCard;

private:
    void GenerateTray(bool randomize, SeededRandom& random);
    void EnqueueDeck(const std::string& cardID);
    std::string DequeueDeck();

    std::shared_ptr<const std::vector<AICardData>> cards;
};

} // namespace Tzor::Simulation
