/*
 * Turns a chest's id into text and a picture, and fills the widgets that list its contents.
 * ChestContentsView::Show writes the labels and has ShowGuaranteedRarities build the rarity
 * widgets, whose result decides whether their group is visible.
 */
#include "ui/store/chests/ChestViews.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "simulation/data/ParseNumber.h"
#include "ui/cards/views/CardRarityAmountController.h"
#include "ui/common/LeagueText.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/store/chests/ChestArt.h"
#include "ui/store/products/StoreProductView.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<ChestContentsView> chestViewClasses;

bool NamesChest(std::string_view id)
{
    return id.find("chest") != std::string_view::npos;
}

// Cuts at the last underscore, so pass a whole id: a kind such as "pvp_chest_amber" would become
// "pvp_chest". An id with no underscore comes back whole.
std::string GetChestKind(std::string_view chestId)
{
    return std::string(chestId.substr(0, chestId.rfind('_')));
}

std::string GetChestLeagueText(std::string_view chestId)
{
    if (chestId.find("tutorial") != std::string_view::npos)
        return Tzor::Trevane::Localize("ID_CHEST_TUTORIAL_LEAGUE");
    // For "pvp_chest_amber_3" this is "3". With no underscore, `rfind` gives npos and adding 1
    // wraps to 0, so the whole id is taken.
    const std::string_view league = chestId.substr(chestId.rfind('_') + 1);
    if (const auto number = Tzor::Simulation::ParseNumber<int>(league))
        return LeagueText(*number, "ID_CHEST_NAME_FORMAT");
    return Localize("ID_CHEST_NAME_FORMAT", {league});
}

Engine::AssetRef<Engine::Sprite> GetChestPicture(std::string_view chestId, bool large)
{
    const auto find = [large](const std::string& icon) {
        return large ? UIPrefabsManager::LoadSprite(fmt::format("Krel/CommonIcons/PVP/pf_{}_large", icon))
                     : KrelSpriteManager::Find(icon);
    };
    // A product's own image wins over the art for the chest. If it has none in the size asked for,
    // the general picture of that size is used.
    if (const ProductViewPtr view = StoreProductView::GetStoreProductViewForKey(std::string(chestId)))
        if (const auto own = find(view->image))
            return own;
    return find(fmt::format("icon_chest_{}", GetChestArt(chestId)));
}

bool ShowGuaranteedRarities(Engine::SceneObject* container, const ChestData& contents)
{
    if (!container)
        return false;
    Tzor::Trevane::UI::UIUtility::ClearChildren(container);
    // The index is the rarity: counts of {0, 2, 0, 1} make a widget for rarity 1 with 2 cards and
    // one for rarity 3 with 1.
    for (int rarity = 0; rarity < std::ssize(contents.guaranteedCountForRarity); ++rarity)
        if (const int count = contents.guaranteedCountForRarity[rarity]; count > 0)
            if (auto* widget =
                    UIPrefabsManager::Load<CardRarityAmountController>("Krel/2.0_MainHub/CardRarityAmount", container))
                widget->Init(rarity, count);
    return container->ChildCount() > 0;
}

void ChestContentsView::Show(const ChestData& contents)
{
    if (currencyText)
        currencyText.Get()->SetPlainText(contents.softCurrency);
    if (cardsText)
        cardsText.Get()->SetText(std::to_string(contents.totalCards));
    SafeSetActive(raritiesGroup, ShowGuaranteedRarities(rarities.Get(), contents));
}

} // namespace Krel::UI
