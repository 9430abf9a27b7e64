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

Consumable ToConsumable(const ProductDrop& drop); // without name and icon if the game data doesn't know it

struct DropFx
{
    using Callback = std::function<void()>;

    struct DropFXConfig
    {
        int amount = 0;
        FXStatType fxType = FXStatType::XP; // of a currency
        std::string calloutText{};          // empty for a currency
        std::string cardId{};               // empty unless it is a card
    };
    using Configs = std::vector<DropFXConfig>;

    // Shows a card in place of its text, and calls back exactly once.
    using CardEffect = std::function<void(const DropFXConfig& card, Callback done)>;

    static bool IsTournamentTicket(std::string_view id);

    static DropFXConfig CreateFxConfigForConsumable(const Consumable& reward);
    static Configs CreateFxConfigsForDrops(const std::vector<Consumable>& rewards);
    static Configs CreateFxConfigsForDrops(const std::vector<ProductDrop>& drops);

    // For drops that fly after the opening of a chest. What came out of it has been counted there, so the popup's bar,
    // or else the HUD's, shows it at once.
    static void ShowAllBut(const std::vector<ProductDrop>& drops, const PopupTopBarContainer* popup = nullptr);

    // Into a popup's bar, or the HUD's. Without that bar they call back at once; if it goes meanwhile, never.
    static void ShowFXForDrops(PopupTopBarContainer* bar, Configs configs, glm::vec3 origin, Callback done = {});
    static void ShowFXForDrops(Configs configs, glm::vec3 origin, Callback done = {}, CardEffect showCard = {});
};

} // namespace Krel::UI
