/*
 * Draws a card and shows how near the mana is to its cost. Show sets up the picture unlit;
 * FollowMana then sets light and shade from the same eased amount, so the two agree.
 */
#include "ui/battle/hand/ManaShadedCard.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "model/gamedata/Cards.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

static const Engine::ComponentClasses<ManaShadedCard> manaShadedCardClass;

void ManaShadedCard::Show(const CardData* card)
{
    UICharacterCardView::CharConfig config;
    if (card) {
        config = UICharacterCardView::CharConfig::Of(*card->model);
    } else {
        // Without a card, the badge is hidden below.
        config.spritePath = UICharacterCardView::UNRELEASED_ICON;
        config.framePath = isAbility ? Constants::CARD_ABILITY_FRAME : "";
    }
    config.showCost = false;
    SafeSetActive(costBadge, card != nullptr);
    ::UI::RichTextExtension::Text(costText, std::to_string(config.cost));
    config.state = UICharacterCardView::State::INACTIVE;
    UICharacterCardView::Show(view, container.Get(), config);
    const bool isLegendary = config.rarity == static_cast<int>(GameplayCommon::RarityTypes::LEGENDARY);
    // Ability cards keep the shade sprite of their template.
    if (shade && !isAbility)
        shade.Get()->SetSprite(KrelSpriteManager::Find(isLegendary ? "card_frame_filllegendary" : "card_frame_fill"));
}

void ManaShadedCard::SetLit(bool lit)
{
    if (view)
        view.Get()->SetState(lit ? UICharacterCardView::State::ACTIVE : UICharacterCardView::State::INACTIVE);
}

void ManaShadedCard::SetShade(float share)
{
    if (shade)
        shade.Get()->SetFillAmount(share);
}

float ManaShadedCard::FollowMana(float mana, int cost)
{
    const float shown = smoother.Follow(mana);
    SetLit(shown >= cost);
    // With a cost of 4 and 3 mana shown, a quarter stays shaded. A cost of 0 is handled apart to
    // avoid dividing by zero.
    SetShade(cost > 0 ? 1 - Engine::Clamp01(shown / cost) : 0);
    return shown;
}

} // namespace Krel::UI
