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

    // Shows a card in place of the rising text, and then calls `done` exactly once.
    using CardEffect = std::function<void(const DropFXConfig& card, Callback done)>;

    static bool IsTournamentTicket(std::string_view id);

    static DropFXConfig CreateFxConfigForConsumable(const Consumable& reward);
    static Configs CreateFxConfigsForDrops(const std::vector<Consumable>& rewards);
    static Configs CreateFxConfigsForDrops(const std::vector<ProductDrop>& drops);

    // Makes a top bar show what the player has, less these drops, which are about to fly into it. The bar is the
    // popup's or, if `popup` is null, the HUD's.
    static void ShowAllBut(const std::vector<ProductDrop>& drops, const PopupTopBarContainer* popup = nullptr);

    // The first version makes the drops fly into the popup's bar, the second into the HUD's. If there is no bar, `done`
    // is called at once. If the bar is destroyed meanwhile, `done` is never called.
    static void ShowFXForDrops(PopupTopBarContainer* bar, Configs configs, glm::vec3 origin, Callback done = {});
    static void ShowFXForDrops(Configs configs, glm::vec3 origin, Callback done = {}, CardEffect showCard = {});
};

} // namespace Krel::UI
