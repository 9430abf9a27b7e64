#pragma once
// A row in the table of quests of our other games. This game's quests are rows of the achievements.

#include "data/gamedata/Consumables.h"
#include "model/gamedata/GamedataWrapper.h"

namespace Tzor::Client::Gamedata {

struct QuestData
{
    std::string id;
    std::string titleId;
    std::string descId;
    std::string type;
    int amountNeeded = 0;
    std::string rarity;
    std::string icon;
    std::vector<GamedataKeyValueStringInteger> rewards;

    std::vector<Consumable> Rewards(const GamedataWrapper& gamedata) const // only rewards that are items
    {
        return Consumables::GetRewardConsumables(gamedata, rewards);
    }

    template <class F> static void Fields(F& f)
    {
        f("id", &QuestData::id);
        f("title", &QuestData::titleId);
        f("desc", &QuestData::descId);
        f("type", &QuestData::type);
        f("value", &QuestData::amountNeeded);
        f("rarity", &QuestData::rarity);
        f("icon", &QuestData::icon);
        f("rewards", &QuestData::rewards);
    }
};

using QuestsWrapper = BaseGameData<QuestData>;

} // namespace Tzor::Client::Gamedata
