/*
 * Looks up cards in the game data and in the player's collection, and works out from them what
 * screens show: levels, prices and averages. Find is the base of the rest; CardProgress::Of and
 * AverageCost both start from it and skip what it doesn't know. Each lookup fetches the current
 * game data anew and checks for it, and the ownership queries check that a card manager exists, so
 * a call before either is there gets a fallback value.
 */
#include "ui/cards/CardRules.h"

#include "data/gamedata/BattleModes.h"
#include "data/gamedata/CardLevels.h"
#include "data/gamedata/Cards.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "data/player/CardManager.h"
#include "foundation/ConstantWrapper.h"
#include "ui/common/LocalPlayer.h"

namespace Krel::UI {

namespace Gamedata = Tzor::Client::Gamedata;

CardProgress CardProgress::Of(const UserCard& card)
{
    CardProgress progress{.level = card.level, .accumulated = card.accumulated};
    // Find gives null without game data, so a found model also means that `data` below is set.
    // Otherwise maxLevel stays 0 and IsMax holds for a card of level 0 or more.
    if (const CardModelPtr model = CardRules::Find(card.id)) {
        const auto data = Gamedata::CurrentGamedata();
        progress.maxLevel = CardRules::MaxLevel(model->rarity);
        // The tables are asked for the level to be reached: a card at level 4 gets the duplicates
        // and the price of level 5.
        progress.required = RequiredDuplicatesForLevel(data->cardLevelRequirements, card.level + 1, model->rarity);
        progress.cost = RequiredSoftCurrencyForLevel(data->cardCostRequirements, card.level + 1, model->rarity);
        progress.overdraft = Gamedata::ConstantWrapper().GetCardOverdraftLimitForRarity(model->rarity);
    }
    return progress;
}

bool CardProgress::CanPay() const
{
    return LocalPlayer::Stat().softCurrency >= cost;
}

CardModelPtr CardRules::Find(std::string_view cardId)
{
    const auto data = Gamedata::CurrentGamedata();
    return data ? Keep(data, FindByPK(data->cards, cardId)) : nullptr;
}

UserCardPtr CardRules::DisplayCard(std::string cardId, int level)
{
    auto card = std::make_shared<UserCard>();
    card->id = std::move(cardId);
    card->level = level;
    return card;
}

bool CardRules::IsOwned(const std::string& cardId)
{
    // Existing comes first, so that Instance isn't called while there is no manager; the answer is
    // then false.
    return CardManager::Existing() && CardManager::Instance().IsCardUnlocked(cardId);
}

bool CardRules::IsEquipped(const std::string& cardId)
{
    return CardManager::Existing() && CardManager::Instance().IsCardEquipped(cardId);
}

bool CardRules::IsReleased(const CardModel& card)
{
    return GetAvailableType(card) == Gamedata::AvailableType::AVAILABLE ||
           (CardManager::Existing() && CardManager::Instance().IsCardReleased(card.id));
}

int CardRules::MaxLevel(int rarity)
{
    const auto data = Gamedata::CurrentGamedata();
    return data ? MaxLevelForRarity(data->cardLevelRequirements, rarity) : 0;
}

int CardRules::TournamentLevel(int rarity)
{
    const auto data = Gamedata::CurrentGamedata();
    return data ? GetCardLevelForBattleMode(*data, rarity, Gamedata::DataBattleMode::DRAFT) : 1;
}

double CardRules::AverageCost(std::span<const std::string> cardIds)
{
    double total = 0;
    int count = 0;
    for (const std::string& id : cardIds)
        if (const CardModelPtr card = Find(id)) {
            total += card->cost;
            count++;
        }
    // Costs 2, 2, 2 and 3 make 9 * 10 / 4 = 22.5, which rounds to 22 and gives 2.2. `total` is a
    // double, so the division keeps its fraction.
    return count > 0 ? std::nearbyint(total * 10 / count) / 10 : 0;
}

} // namespace Krel::UI
