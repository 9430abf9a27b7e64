/*
 * Checks how a player's chests are laid out in four slots, and how the held inventory follows the
 * server's replies. The slot tests need no server: they change an inventory, a list of chests and
 * a clock value by hand, ask for a layout and compare it as a short text. A layout is carried from
 * one request to the next, so the steps within such a test build on each other and can't be
 * reordered. The inventory tests use the fixture with a scripted server, and look at what replies
 * add, replace or leave alone.
 */
#include "PlayerTest.h"

#include "data/player/ChestSlots.h"
#include "data/player/PlayerRecords.h"

using namespace Tzor::Client;
using Krel::ChestSlots;
using Model::SlotState;
using testing::ElementsAre;

namespace {

using InventoryManagerTest = PlayerTest;

// Starts with the id given to ChestSlots below. One test reads the saved layout under this key and
// later overwrites it with rubbish.
constexpr char PREFERENCE[] = "u1_CHEST_CONFIGS_PREFS_KEY";

// The player "u1" with chests a and b, and a timer that may run for one of them.
struct Slots
{
    // Lays out the slots and writes them as text: recipe name, letter of the state, and "!" for a
    // new chest. "aobL!--" means that a is opening, b is locked and new, and two slots are empty.
    std::string Get(double now)
    {
        Model::PVPChestsConfig config = slots.Get(inventory, chests, "timer", now);
        std::string shown;
        for (const auto& slot : config.chestConfigs) {
            // Indexed by the number of the SlotState, so the letters must stay in the order of
            // that enum. The same numbers are in the saved layout, where 2 is opening and 3 is
            // locked.
            constexpr char LETTERS[] = "-ioLR"; // empty, idle, opening, locked, ready
            shown += slot.product ? slot.product->recipeName : "";
            shown += LETTERS[static_cast<int>(slot.state)];
            shown += slot.newChest ? "!" : "";
        }
        return shown;
    }

    // A count of 0 leaves the recipe in the list, so the layout also has to skip recipes that are
    // listed but used up.
    void Own(int a, int b) { inventory.recipes = {{"a", a}, {"b", b}}; }

    std::shared_ptr<Model::Product> MakeChest(const std::string& id, const std::string& recipe)
    {
        auto chest = std::make_shared<Model::Product>();
        chest->id = id;
        chest->recipeName = recipe;
        return chest;
    }

    Engine::Preferences preferences;
    Model::Inventory inventory;
    // The product ids differ from the recipe names because a timer's token may refer to either.
    // Tests also pick chests by their index here.
    Model::Products chests = {MakeChest("chest_a", "a"), MakeChest("chest_b", "b")};
    ChestSlots slots{"u1"};
};

} // namespace

TEST(ChestSlotsTest, LaysOutWhatThePlayerOwns)
{
    struct Case
    {
        const char* name;
        int a, b;
        const char* timer; // the recipe or product whose timer runs; null: none
        const char* expected;
    };
    // The timer ends at 100 and the layout is asked for at 50, so a timer in this table is still
    // running. It locks the other chests, but only if its own chest is owned: with b gone, a stays
    // idle.
    for (const Case& each : {
             Case{"no timer", 1, 1, nullptr, "aibi--"},
             Case{"of a recipe", 2, 0, "a", "aoaL--"},
             Case{"of a product", 1, 1, "chest_b", "aLbo--"},
             Case{"of a chest that is gone", 1, 0, "b", "ai---"},
             Case{"a fifth chest has no slot", 2, 3, nullptr, "aiaibibi"},
         }) {
        Slots player;
        player.Own(each.a, each.b);
        if (each.timer)
            player.inventory.tokens = {{.id = "timer", .expiresAt = 100, .referenceId = each.timer}};
        EXPECT_EQ(player.Get(50), each.expected) << each.name;
        // The second call starts from the layout that the first one left and must not move or
        // change anything.
        EXPECT_EQ(player.Get(50), each.expected) << each.name << ", once more";
    }
}

TEST(ChestSlotsTest, FollowsAChestFromItsArrivalToItsOpening)
{
    Slots player;
    player.slots.NewChestReceived("a"); // gets its slot in the next Get
    player.Own(1, 0);
    // Although a was announced, the first layout doesn't mark it as new. The mark appears for b,
    // which arrives after a layout exists.
    EXPECT_EQ(player.Get(0), "ai---");
    player.slots.NewChestReceived("b");
    player.Own(1, 1);
    EXPECT_EQ(player.Get(0), "aibi!--");
    // Without products no recipe can be matched to a chest, so the slots show as empty. That must
    // not replace the remembered layout, or b would lose its mark.
    const auto store = std::exchange(player.chests, {});
    EXPECT_EQ(player.Get(0), "----") << "the store isn't known yet";
    player.chests = store;
    EXPECT_EQ(player.Get(0), "aibi!--") << "nothing is lost by that";

    // Reports a slot's new state; chest is an index into the chests, or negative for no product.
    const auto set = [&](int slot, SlotState state, int chest) {
        player.slots.SetChestSlotInfo(
            {.state = state, .product = chest < 0 ? nullptr : player.chests[chest], .slot = slot});
    };
    player.inventory.tokens = {{.id = "timer", .expiresAt = 100, .referenceId = "a"}};
    set(0, SlotState::OPENING, 0);
    EXPECT_EQ(player.Get(50), "aobL!--");
    player.slots.NewChestReceived("b");
    player.Own(1, 2);
    EXPECT_EQ(player.Get(50), "aobL!bL!-");
    // Saved are all four slots, the empty one too, with the recipe name as the id rather than the
    // product's id.
    EXPECT_EQ(player.preferences.GetString(PREFERENCE),
              R"([{"Id":"a","Slot":0,"NewChest":false,"State":2},{"Id":"b","Slot":1,"NewChest":true,"State":3},)"
              R"({"Id":"b","Slot":2,"NewChest":true,"State":3},{"Id":"","Slot":3,"NewChest":false,"State":0}])");

    set(0, SlotState::IDLE, 0);
    // The token for a still runs at 50, which outweighs the idle state just set. Both b chests
    // lose their new marks here.
    EXPECT_EQ(player.Get(50), "aobLbL-") << "the run ended before the timer's start was answered";
    EXPECT_EQ(player.Get(50), "aobLbL-");

    set(0, SlotState::READY, 0);
    // The timer ends at 100, so a chest is ready from exactly that time on; at 99 the same state
    // is refused.
    EXPECT_EQ(player.Get(100), "aRbLbL-");
    EXPECT_EQ(player.Get(99), "aobLbL-") << "it isn't ready yet: laid out anew";

    set(0, SlotState::EMPTY, -1);
    // Once a is used up its slot stays empty, and the b chests keep their places instead of moving
    // up.
    player.Own(0, 2);
    player.inventory.tokens.clear();
    EXPECT_EQ(player.Get(100), "-bibi-");

    // Neither entry can be used: one has a number as its id, the other isn't an object. The layout
    // starts afresh from slot 0, and the announced a gets no slot because none is owned.
    player.preferences.SetString(PREFERENCE, R"([{"Id":7},"?"])");
    player.slots.NewChestReceived("a");
    EXPECT_EQ(player.Get(100), "bibi--");
}

TEST(ChestSlotsTest, ATokenThatStaysAfterItsChestMakesNoOtherReady)
{
    Slots player;
    player.Own(2, 1);
    player.inventory.tokens = {{.id = "timer", .expiresAt = 100, .referenceId = "a"}};
    EXPECT_EQ(player.Get(100), "aRaibi-") << "the timer has run out while the game was closed";
    player.slots.SetChestSlotInfo({.state = SlotState::EMPTY, .slot = 0});
    player.Own(1, 1);
    // The token has expired but still names a. The second a must stay idle, since the chest that
    // the token was for has left slot 0.
    EXPECT_EQ(player.Get(100), "-aibi-");
    player.inventory.tokens[0].expiresAt = 200;
    EXPECT_EQ(player.Get(150), "aobL--") << "the next timer's start was never answered";
}

TEST(ChestSlotsTest, TheTimersChestMayShareItsRecipe)
{
    Slots player;
    // The order is now chest_a, chest_a2, chest_b. One owned recipe a fills two slots, one for
    // each product, and the token's product id decides which of them opens.
    player.chests.insert(player.chests.begin() + 1, player.MakeChest("chest_a2", "a"));
    player.inventory.tokens = {{.id = "timer", .expiresAt = 100, .referenceId = "chest_a2"}};
    player.Own(1, 0);
    EXPECT_EQ(player.Get(50), "aLao--");
    player.slots.NewChestReceived("b");
    player.Own(1, 1);
    EXPECT_EQ(player.Get(50), "aLaobL!-") << "the slots are still right";
}

TEST_F(InventoryManagerTest, KeepsTheOrderOfRecipes)
{
    inventory.UpdateInventoryRecipes({{"chest", 1}});
    Own(R"([{"id":"chest","qty":1},{"id":"ruby","qty":9}])");
    LogInWith(R"("inventory":{"gems":[{"id":"ruby","qty":1}]})");
    // The login's reply has replaced the chest added before it, so this gives 1 + 2 = 3 and not 4.
    inventory.UpdateInventoryRecipes({{"chest", 2}, {"new", 1}});
    EXPECT_EQ(inventory.GetQuantity("chest"), 3);
    EXPECT_EQ(inventory.GetQuantity("ruby"), 1) << "gems come first";

    // Recipes already held keep their places and take the new counts, b goes to the end, and ruby
    // drops out of the recipes because the list lacks it. The gems have no list here and stay.
    Receive(R"("inventory":{"recipes":[{"id":"b","qty":1},{"id":"new","qty":5},{"id":"chest","qty":1}],
                            "tokens":[{"id":"t"}]})");
    const auto& held = *inventory.Held();
    EXPECT_EQ(Json::ToText(Json::Write(held.recipes)),
              R"([{"id":"chest","qty":1},{"id":"new","qty":5},{"id":"b","qty":1}])");
    EXPECT_EQ(held.gems.size(), 1u);
    EXPECT_TRUE(Model::GetToken(held, "t"));

    EXPECT_TRUE(inventory.TakeRecipe("new"));
    EXPECT_TRUE(inventory.TakeRecipe("b"));
    EXPECT_FALSE(inventory.TakeRecipe("b"));
    EXPECT_EQ(inventory.GetQuantity("new"), 4);

    // The replies are used in turn: the refused sale leaves the chest, and the accepted one
    // empties the recipes with its empty list.
    Answer("/inventory/sell", ErrorReply(400), {R"({"result":{"recipes":[]}})"});
    EXPECT_TRUE(Finish([&](const Done& done) { inventory.SellItem("chest", 1, done); }));
    EXPECT_EQ(inventory.GetQuantity("chest"), 1);
    EXPECT_FALSE(Finish([&](const Done& done) { inventory.SellItem("chest", 1, done); }));
    EXPECT_EQ(inventory.GetQuantity("chest"), 0);
    EXPECT_EQ(LastRequest("/inventory/sell").body(), R"({"item_id":"chest","qty":1})");
}

TEST_F(InventoryManagerTest, NothingIsLeftOfAnotherPlayer)
{
    LogInWith(R"("inventory":{"gems":[{"id":"ruby","qty":1}],"potions":[{"id":"brew","qty":1}]})");
    client.StoreCurrentUserStat();
    // The same player with an empty inventory part: nothing is dropped, neither the gems nor the
    // stored stat.
    Receive(R"("user":{"_id":"u1"},"inventory":{})");
    EXPECT_EQ(inventory.GetQuantity("ruby"), 1);
    EXPECT_TRUE(client.PreviousUserStat());

    // Another id clears what u1 had, even the potions that this reply doesn't mention. The
    // clearing has to come before the reply's own inventory is taken in, or the pearl would be
    // lost.
    Receive(R"("user":{"_id":"u2"},"stat":{"league":2},"inventory":{"gems":[{"id":"pearl","qty":1}]})");
    EXPECT_EQ(inventory.GetQuantity("ruby"), 0);
    EXPECT_EQ(inventory.GetQuantity("brew"), 0);
    EXPECT_EQ(inventory.GetQuantity("pearl"), 1);
    EXPECT_FALSE(client.PreviousUserStat()) << "the next screen would show how the player's league has changed";
}
