#pragma once
// Rewards that need no chest, shown one after the other from one point of the world: currencies fly into a top bar, and
// everything else rises as a text.
//
//     DropFx::ShowFXForDrops(DropFx::CreateFxConfigsForDrops(drops), button.WorldPosition());

#include "data/store/Products.h"
#include "ui/common/hud/GlobalTopBarController.h"

namespace Krel::UI {

using Tzor::Client::Gamedata::Consumable;
using Tzor::Client::Model::ProductDrop;

struct DropFx
{
    using Callback = std::function<void()>;

    struct DropFXConfig
    {
        int amount = 0;
        FXStatType fxType = FXStatType::XP; // which currency it is; unused if there is a callout
        std::string calloutText{};          // the text that rises; empty for a currency
        std::string cardId{};               // the card's id; empty for anything else
    };
    using Configs = std::vector<DropFXConfig>;

    // Shows a card by other means than a text, and then calls `done` exactly once.
    using CardEffect = std::function<void(const DropFXConfig& card, Callback done)>;

    static bool IsTournamentTicket(std::string_view id);

    static DropFXConfig CreateFxConfigForConsumable(const Consumable& reward);
    static Configs CreateFxConfigsForDrops(const std::vector<Consumable>& rewards);
    static Configs CreateFxConfigsForDrops(const std::vector<ProductDrop>& drops);

    // For drops that fly after the opening of a chest: makes the top bar, the popup's or else the HUD's, show the
    // player's amounts without these drops. What came out of the chest is included at once, since the opening has
    // already counted it up.
    static void ShowAllBut(const std::vector<ProductDrop>& drops, const PopupTopBarContainer* popup = nullptr);

    // The drops fly into the popup's bar, or else the HUD's. Without a bar the callback comes at once; if the bar is
    // destroyed meanwhile, it never comes.
    static void ShowFXForDrops(PopupTopBarContainer* bar, Configs configs, glm::vec3 origin, Callback done = {});
    static void ShowFXForDrops(Configs configs, glm::vec3 origin, Callback done = {}, CardEffect showCard = {});
};

} // namespace Krel::UI
