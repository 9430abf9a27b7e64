/*
 * Fills an icon, a rarity name and an amount from two numbers, skipping an icon or name label that
 * the template lacks.
 */
#include "ui/cards/views/CardRarityAmountController.h"

#include "engine/scene/ComponentClass.h"
#include "ui/cards/CardTexts.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using ::UI::RichTextExtension;

static const Engine::ComponentClasses<CardRarityAmountController> rarityAmountClasses;

void CardRarityAmountController::Init(int rarity, int amount)
{
    // Rarities count from 0 but the sprite names from 01, so rarity 0 uses icon_card_rarity_01.
    if (icon)
        icon.Get()->SetSprite(KrelSpriteManager::Find(fmt::format("icon_card_rarity_{:02}", rarity + 1)));
    if (typeText)
        typeText.Get()->SetText(UICardUtility::GetLocalizedRarity(static_cast<GameplayCommon::RarityTypes>(rarity)));
    RichTextExtension::Text(amountText, std::to_string(amount));
}

} // namespace Krel::UI
