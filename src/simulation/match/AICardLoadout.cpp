/*
 * Gathers the cards of one side with their unit stats, then moves card ids in a circle: from the
 * queue to nextCard, from there into the tray, and after a play back into the queue. UseCard
 * empties a slot and LoadCard fills it, as two separate steps. The tray and the queue hold ids
 * only, which Find resolves against the shared list of cards.
 */
#include "simulation/match/AICardLoadout.h"

#include "simulation/data/GameDataCache.h"
#include "simulation/maths/SeededRandom.h"
#include "json/Find.h"

#include <algorithm>

namespace Tzor::Simulation {

AICardData::AICardData(GameDataCache& cache, const IGameDataProvider& provider,
                       std::shared_ptr<const AICardModel> cardModel, int level)
    : model(std::move(cardModel)), level(level)
{
    // With level 5, summonCount {3} and levelOffset {-1}, the first unit is added three times at
    // level 4; a second unit, past the end of both lists, is added once at level 5.
    for (size_t i = 0; i < model->unit.size(); ++i) {
        const int count = i < model->summonCount.size() ? model->summonCount[i] : 1;
        const int unitLevel = i < model->levelOffset.size() ? level + model->levelOffset[i] : level;
        if (const AgentDataPtr data = cache.CreateAgent(provider, model->id, unitLevel, model->unit[i]);
            data && count > 0)
            agentDatas.insert(agentDatas.end(), std::min(count, MOST_AGENTS), data);
    }
}

AICardLoadout::AICardLoadout(std::vector<AICardData> deckCards, std::vector<AICardData> abilityCards, bool randomize,
                             SeededRandom& random)
{
    // Taken before the abilities are moved, since a moved-from card has no model any more.
    if (!abilityCards.empty())
        specialCard = abilityCards.front().model->id;
    std::move(abilityCards.begin(), abilityCards.end(), std::back_inserter(deckCards));
    // Sorting by id makes the shuffle independent of the order in which the deck was listed.
    if (randomize)
        std::stable_sort(deckCards.begin(), deckCards.end(),
                         [](const AICardData& a, const AICardData& b) { return a.model->id < b.model->id; });
    cards = std::make_shared<const std::vector<AICardData>>(std::move(deckCards));
    GenerateTray(randomize, random);
}

const std::vector<AICardData>& AICardLoadout::Cards() const
{
    static const std::vector<AICardData> none;
    return cards ? *cards : none;
}

const AICardData* AICardLoadout::Find(const std::string& cardID) const
{
    return Json::FindRowIf(Cards(), [&](const AICardData& card) { return card.model->id == cardID; });
}

const AICardData* AICardLoadout::Special() const
{
    return specialCard.empty() ? nullptr : Find(specialCard);
}

const AICardData* AICardLoadout::GetCardFromTray(int index) const
{
    if (index < 0 || index >= MAX_TRAY_COUNT || !tray[index] || tray[index]->empty())
        return nullptr;
    return Find(*tray[index]);
}

bool AICardLoadout::CanUseCard(int index, int mana) const
{
    const AICardData* card = GetCardFromTray(index);
    return card && card->model->cost <= mana;
}

void AICardLoadout::UseCard(const std::string& cardID)
{
    const auto slot = std::find(tray.begin(), tray.end(), cardID);
    if (slot == tray.end())
        return;
    slot->reset();
    // With eight cards and no other slot empty, three ids wait ahead of this one, so the fifth
    // card loaded from now on is this one again.
    EnqueueDeck(cardID);
}

void AICardLoadout::LoadCard()
{
    // Only nullopt counts as free; a slot with an empty text isn't refilled.
    const auto slot = std::find(tray.begin(), tray.end(), std::nullopt);
    if (slot == tray.end())
        return;
    *slot = nextCard;
    nextCard = DequeueDeck();
}

void AICardLoadout::Reset()
{
    LoadCard();
}

std::string AICardLoadout::LogInfo() const
{
    std::string text = "[T: ";
    for (const auto& card : tray)
        text += card.value_or("NULL") + ",";
    text += "][N: " + nextCard + "][D:";
    for (const std::string& card : deck)
        text += card + ",";
    return text;
}

void AICardLoadout::GenerateTray(bool randomize, SeededRandom& random)
{
    std::vector<std::string> ids;
    for (const AICardData& card : Cards())
        if (card.model->cardType != GameplayCommon::CardTypes::SPECIAL)
            ids.push_back(card.model->id);
    // With `randomize`, each card takes one random number, even the last, so the number of cards
    // affects the match's later draws.
    while (!ids.empty()) {
        const auto drawn = ids.begin() + (randomize ? random.Next(0, static_cast<int>(ids.size())) : 0);
        EnqueueDeck(*drawn);
        ids.erase(drawn);
    }
    // Eight cards leave three in the queue. With only three cards, the fourth slot and nextCard
    // get an empty text.
    for (auto& slot : tray)
        slot = DequeueDeck();
    nextCard = DequeueDeck();
}

void AICardLoadout::EnqueueDeck(const std::string& cardID)
{
    if (const auto place = std::find(deck.begin(), deck.end(), ""); place != deck.end())
        *place = cardID;
}

std::string AICardLoadout::DequeueDeck()
{
    std::string front = std::move(deck.front());
    std::move(deck.begin() + 1, deck.end(), deck.begin());
    // A moved-from string may still hold some text, and EnqueueDeck looks for empty ones.
    deck.back().clear();
    return front;
}

} // namespace Tzor::Simulation
