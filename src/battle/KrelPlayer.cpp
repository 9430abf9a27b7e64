#include "battle/KrelPlayer.h"

#include "simulation/AISystem.h"

#include <algorithm>

namespace Krel {

using namespace Tzor::Simulation;
using Tzor::Client::Model::KrelPlayerInfo;

bool KrelPlayer::Init(AISystem& simulation, const KrelPlayerInfo& info, const Levels& levels, bool randomizeHand)
{
    nickname = info.nickname;
    std::vector<AICardLevel> deck, abilities;
    for (const auto& card : info.cards) {
        const auto model = card ? simulation.GameDataProvider().GetCardModel(card->id) : nullptr;
        if (!model)
            return false;
        const bool isAbility = model->cardType == GameplayCommon::CardTypes::SPECIAL;
        deck.push_back({card->id, isAbility ? 1 : levels(card->level, model->rarity)});
    }
    for (const auto& card : info.specials)
        if (card)
            abilities.push_back({card->id, card->level});
    if (!simulation.AddCardsForSlot(slot, deck, abilities, randomizeHand))
        return false;
    mana = simulation.GetAvailableEnergy(slot);
    return true;
}

void KrelPlayer::SetScore(int value)
{
    score = std::clamp(value, 0, 3);
}

bool KrelPlayer::FollowMana(const AISystem& simulation)
{
    const int previous = std::exchange(mana, simulation.GetAvailableEnergy(slot));
    return mana != previous;
}

const AICardData* KrelPlayer::GetCardFromTray(AISystem& simulation, int index) const
{
    return simulation.Loadout(slot).GetCardFromTray(index);
}

void KrelPlayer::UseCard(AISystem& simulation, const std::string& cardId) const
{
    simulation.Loadout(slot).UseCard(cardId);
}

void KrelPlayer::LoadCard(AISystem& simulation) const
{
    simulation.Loadout(slot).LoadCard();
}

} // namespace Krel
