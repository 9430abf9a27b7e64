/*
 * Tests how keys in the tables become things that a player sees: items and currencies, chat rooms,
 * sticker packs and the steps of the tutorial. Most functions read tables made by LoadGamedata.
 * The recent stickers take no tables at all, and their test keeps an Engine::Preferences alive
 * while it runs.
 */
#include "data/gamedata/Consumables.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/GuildAndChat.h"
#include "data/gamedata/Tutorial.h"
#include "engine/device/Preferences.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace Tzor::Client::Gamedata;
using testing::ElementsAre;
using testing::Field;
namespace Consumables = Tzor::Client::Consumables;

TEST(ConsumablesTest, ItemsFallBackToTheirType)
{
    const auto gamedata = LoadGamedata(R"({
        "items": {"pk": "id", "items": [{"id": "sc", "type": 6, "fid": "ID_GOLD"}, {"id": "key", "type": 77},
                                        {"id": "chest", "type": 2, "icon": "box", "qty": 3}]},
        "itemtypes": {"pk": "id", "items": [{"id": 6, "icon": "gold", "desc": "Gold"}, {"id": 12, "desc": "Gem"}]},
        "cards": {"pk": "id", "items": [{"id": "knight", "i": "icon_knight"}, {"id": "sc"}]}
    })");
    // "sc" is both an item and a card, and the item wins. It has no icon of its own, so it shows
    // that of type 6, while the chest's own icon comes before its type's. Type 77 has no row, and
    // the icon then stays empty, without the folder in front.
    EXPECT_EQ(Consumables::FindItemByKey(*gamedata, "sc")->icon, "Krel/CommonIcons/gold");
    EXPECT_EQ(Consumables::FindItemByKey(*gamedata, "chest")->icon, "Krel/CommonIcons/box");
    EXPECT_EQ(Consumables::FindItemByKey(*gamedata, "key")->icon, "");
    EXPECT_EQ(Consumables::FindItemByKey(*gamedata, "knight")->type, Consumables::Types::CARD);
    EXPECT_FALSE(Consumables::FindItemByKey(*gamedata, "nothing"));

    const Consumable gold = MakeConsumable(*gamedata, gamedata->itemTypes.items[0], 250);
    EXPECT_EQ(gold.name, "ID_GOLD"); // the name of the currency's item
    EXPECT_EQ(gold.quantity, 250);
    // No item has type 12, so the description of the type serves as the name.
    EXPECT_EQ(MakeConsumable(*gamedata, gamedata->itemTypes.items[1], 1).name, "Gem");

    // The card is left out of the result, and a quantity that isn't a number becomes 0 without
    // dropping its reward. The chest's row must still say 3 afterwards, so the 7 is written to a
    // copy.
    const auto rewards = Consumables::GetRewardConsumables(*gamedata, {{"chest", "7"}, {"knight", "1"}, {"sc", "x"}});
    EXPECT_THAT(rewards, ElementsAre(Field(&Consumable::quantity, 7), Field(&Consumable::quantity, 0)));
    EXPECT_EQ(gamedata->items.items[2].quantity, 3);
}

TEST(GuildAndChatTest, RoomsAndStickersAreGrouped)
{
    const auto gamedata = LoadGamedata(R"({
        "chatrooms": {"items": [{"id": "world"}, {"id": "r1", "priv": 1}, {"id": "guild", "priv": 2}]},
        "chatstickers": {"pk": "id", "items": [{"id": "s1", "pid": "A"}, {"id": "s2"}, {"id": "s3", "pid": "A"},
                                               {"id": "s4", "pid": "B"}]},
        "donationrewards": {"pk": "donation_rarity", "items": [{"donation_rarity": 1, "donation_essence": 5}]}
    })");
    // The name of this private room is the id of its row, an underscore and the user's id.
    EXPECT_EQ(FindRoom(*gamedata, "r1_u7", "u7"), &gamedata->chatRooms.items[1]);
    EXPECT_EQ(FindRoomByType(*gamedata, 2)->id, "guild");

    std::vector<std::string> packs;
    for (const auto& [pack, stickers] : GetStickerPacks(*gamedata))
        packs.push_back(fmt::format("{}:{}", pack, stickers.size()));
    // Packs come in the order in which they first appear, and s1 and s3 share one although s2 lies
    // between them. A sticker without a pid goes to a default pack.
    EXPECT_THAT(packs, ElementsAre("A:2", "D3FA07T:1", "B:1"));
    EXPECT_THAT(GetAllStickers(*gamedata, "A"), ElementsAre("s1", "s3"));
    EXPECT_THAT(GetAllStickers(*gamedata, "C"), ElementsAre());

    EXPECT_EQ(GetCurrencyRewardForRarity(*gamedata, 1), 5);
    EXPECT_EQ(GetCurrencyRewardForRarity(*gamedata, 2), 0);
}

TEST(GuildAndChatTest, RemembersElevenStickersNewestFirst)
{
    Engine::Preferences preferences;
    EXPECT_THAT(GetRecentStickers(), ElementsAre());
    AddStickerToRecent("st10");
    AddStickerToRecent("st1"); // part of the text "st10", but another sticker
    AddStickerToRecent("st10");
    // Adding st10 again neither repeats it nor moves it to the front.
    EXPECT_THAT(GetRecentStickers(), ElementsAre("st1", "st10"));
    for (int i = 20; i < 40; ++i)
        AddStickerToRecent(fmt::format("st{}", i));
    // Of the twenty new stickers the last eleven stay, st39 down to st29, which pushes out st1 and
    // st10.
    EXPECT_EQ(GetRecentStickers().size(), 11);
    EXPECT_EQ(GetRecentStickers().front(), "st39");
    EXPECT_EQ(GetRecentStickers().back(), "st29");
}

TEST(TutorialTest, StepsComeInTheirOrder)
{
    const auto gamedata = LoadGamedata(R"({"fte": {"pk": "id", "items": [
        {"id": "fte_b", "seq": 3}, {"id": "fte_a"}, {"id": "fte_b", "seq": 1}, {"id": "x_c"}, {"id": "fte_b", "seq": 2}]}})");
    EXPECT_THAT(GetFTESequence(*gamedata, "fte_b"),
                ElementsAre(Field(&FTEData::sequence, 1), Field(&FTEData::sequence, 2), Field(&FTEData::sequence, 3)));
    EXPECT_THAT(GetFTESequence(*gamedata, "none"), ElementsAre());
    // An id with several steps is listed once, where it first appears.
    EXPECT_THAT(GetIdsFromPrefix(*gamedata, "fte_"), ElementsAre("fte_b", "fte_a"));
}
