#include "ui/store/reveal/TreasureViews.h"

#include "animation/AnimatorExtension.h"
#include "animation/Tween.h"
#include "audio/AudioManager.h"
#include "data/player/CardManager.h"
#include "data/store/Products.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Constants.h"
#include "foundation/text/Text.h"
#include "ui/cards/CardTexts.h"
#include "ui/cards/views/UICharacterCardView.h"
#include "ui/framework/UIColors.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/widgets/CountUp.h"
#include "ui/store/rewards/RewardGroupController.h"

namespace Krel::UI {

using GameplayCommon::RarityTypes;
using Tzor::Client::Consumables::Types;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<TreasureRevealLayoutCard, TreasureRevealLayoutItem> revealLayoutClasses;

namespace {

constexpr float CONVERSION_FADE_SECONDS = 0.5f;

// The sounds with which treasures land, by GetFxId.
constexpr std::array LANDING_SOUNDS = {"ui_fx_star_1",    "ui_fx_star_2", "ui_fx_star_3",
                                       "ui_card_levelup", "ui_purchase",  "ui_purchase"};

bool IsNewTreasure(const TreasureConfig& card)
{
    const CardManager* cards = CardManager::Existing();
    return !cards || !cards->Cards() || cards->IsNewCard(card.key);
}

} // namespace

bool ShowTreasureCard(Engine::SceneObject* container, const TreasureConfig& treasure, bool inSummary)
{
    const std::string amount = "+" + std::to_string(treasure.quantity + treasure.overflowQty);
    if (treasure.type != Types::CARD) {
        if (UICardView* view = UICardView::Create(container))
            view->SetConfig({.spritePath = ToConsumable(treasure).icon,
                             .mainText = amount,
                             .framePath = Constants::CARD_ITEM_FRAME});
        return true;
    }
    const CardModelPtr card = CardRules::Find(treasure.key);
    const char* path = inSummary ? UICharacterCardView::STORE_CARD : UICharacterCardView::CHARACTER_CARD;
    UICharacterCardView* view = card ? UICharacterCardView::Create(container, path) : nullptr;
    if (!view)
        return false;
    auto config = UICharacterCardView::CharConfig::Of(*card);
    if (inSummary)
        config.SetLabel(amount, UICardUtility::GetLocalizedName(*card));
    else
        config.SetLabel(IsNewTreasure(treasure) ? Localize("ID_CARD_SLOT_UNLOCKED") : amount);
    view->SetConfig(config);
    return true;
}

bool IsLegendary(const TreasureConfig& treasure)
{
    return GetTreasureRarity(treasure) == static_cast<int>(RarityTypes::LEGENDARY);
}

std::string GetTreasureEffect(std::string_view prefix, int variant)
{
    const std::string id = fmt::format("{}{}", prefix, variant);
    return UIFXController::ECExists(id) ? id : fmt::format("{}0", prefix);
}

void TreasureRevealLayoutBase::Init(const RevealStep& newStep)
{
    step = newStep;
    nameText.Get()->SetText(ToConsumable(step.treasure).name);
    idleFX.Get()->ecString = GetTreasureEffect("ec_ui_chest_card_idle_", GetFxId());
    flyEndFX.Get()->ecString = GetTreasureEffect("ec_ui_chest_card_fly_end_", GetFxId());
    ShowTreasureCard(cardContainer.Get(), step.treasure, false);
    animation.Get()->Play("ChestOpeningLayoutHidden");
}

int TreasureRevealLayoutBase::GetFxId() const
{
    const Types type = step.treasure.type;
    return type == Types::SOFT_CURRENCY ? 4 : type == Types::HARD_CURRENCY ? 5 : GetTreasureRarity(step.treasure);
}

void TreasureRevealLayoutBase::Land()
{
    idleFX.Get()->PlayEC();
    flyEndFX.Get()->PlayEC();
    AudioManager::PlayIdFromAudioBank(LANDING_SOUNDS[std::clamp<int>(GetFxId(), 0, LANDING_SOUNDS.size() - 1)]);
}

void TreasureRevealLayoutBase::AnimateIn()
{
    animation.Get()->Play("ChestOpeningLayoutIn");
    animation.Get()->Queue("ChestOpeningLayoutIdle");
    if (!std::exchange(hasLanded, true))
        Land();
}

bool TreasureRevealLayoutBase::IsComingIn() const
{
    return animation.Get()->IsPlaying("ChestOpeningLayoutIn");
}

void TreasureRevealLayoutBase::SkipIntro()
{
    animation.Get()->Play("ChestOpeningLayoutIdle");
    if (!std::exchange(hasLanded, true))
        Land();
}

void TreasureRevealLayoutBase::AnimateOut()
{
    idleFX.Get()->StopEC();
    StartRoutine(Tzor::Trevane::AnimatorExtension::PlayWithCallback(animation, "ChestOpeningLayoutOut",
                                                                    [this] { Object().Destroy(); }));
}

void TreasureRevealLayoutBase::ShowAmount(int amount)
{
    amountText.Get()->SetText(std::to_string(amount));
}

Engine::Routine TreasureRevealLayoutBase::CountAmount(int from, int to)
{
    for (::UI::CountUp count(countSeconds); count.Advance(); co_await Engine::NextFrame())
        ShowAmount(count.Between(from, to));
}

void TreasureRevealLayoutCard::Init(const RevealStep& newStep)
{
    TreasureRevealLayoutBase::Init(newStep);
    const CardManager* cards = CardManager::Existing();
    const UserCardPtr owned = cards ? cards->GetUserCardById(step.treasure.key) : nullptr;
    progress = CardProgress::Of(owned ? *owned : *CardRules::DisplayCard(step.treasure.key, 1));

    const int rarity = GetTreasureRarity(step.treasure);
    typeText.Get()->SetText(
        Localize("ID_CARD_RARITY_FORMAT", {UICardUtility::GetLocalizedRarity(static_cast<RarityTypes>(rarity))}));
    typeText.Get()->SetColor(::UI::UIColorsHelper::GetRarityColor(rarity).textColor);
    levelText.Get()->SetText(UICardUtility::LevelText(progress.level));
    ShowDuplicates(step.startCount);
}

void TreasureRevealLayoutCard::ShowDuplicates(int amount)
{
    progress.accumulated = amount;
    progressBar.Get()->Set(progress);
}

// The bar grows smoothly, but its text and its colour change only with whole numbers.
Engine::Routine TreasureRevealLayoutCard::CountDuplicates(int from, int to, int required)
{
    (progress.IsMax() ? progress.overdraft : progress.required) = required;
    auto* fill = progressBar.Get()->Object().Get<ProgressBarController>();
    for (::UI::CountUp count(countSeconds); count.Advance(); co_await Engine::NextFrame()) {
        if (const int amount = count.Between(from, to); amount != progress.accumulated) {
            const bool wasUpgradable = progress.IsUpgradable();
            ShowDuplicates(amount);
            if (progress.IsUpgradable() != wasUpgradable)
                AudioManager::PlayIdFromAudioBank("ui_fx_progress_bar_end");
            else
                AudioManager::PlayTick();
        }
        fill->Set(static_cast<float>((from + (to - from) * count.Progress()) / std::max(1, required)));
    }
}

Engine::Routine TreasureRevealLayoutCard::PlayAnimation()
{
    const TreasureConfig& card = step.treasure;
    SafeSetActive(maxStack, card.overflowQty > 0);
    co_await CountDuplicates(step.startCount, step.EndCount(),
                             progress.IsMax() ? progress.overdraft : progress.required);
    if (card.overflowQty > 0) {
        ShowConversion();
        co_await CountAmount(step.softCurrencyBefore, step.softCurrencyBefore + card.overflowCurrency);
    }
}

void TreasureRevealLayoutCard::ShowConversion()
{
    SafeSetActive(maxStack, true);
    convertedText.Get()->SetText(
        Localize("ID_GLOBAL_EXTRA_GOLD_FORMAT", {std::to_string(step.treasure.overflowCurrency)}));
    Engine::Tween::To(progressBar.Get()->Object(), "alpha", 0.f, CONVERSION_FADE_SECONDS);
    Engine::Tween::To(*currencyContainer.Get(), "alpha", 1.f, CONVERSION_FADE_SECONDS);
}

void TreasureRevealLayoutCard::SkipReveal()
{
    StopRoutines();
    ShowDuplicates(step.EndCount());
    if (step.treasure.overflowQty > 0) {
        ShowConversion();
        ShowAmount(step.softCurrencyBefore + step.treasure.overflowCurrency);
    }
}

void TreasureRevealLayoutItem::Init(const RevealStep& newStep)
{
    TreasureRevealLayoutBase::Init(newStep);
    const Consumable item = ToConsumable(step.treasure);
    typeText.Get()->SetText(item.description);
    ShowAmount(step.startCount);
    for (const std::string& path : {item.icon + "_small", item.icon})
        if (const auto sprite = FindRewardSprite(path))
            return itemIcon.Get()->SetSprite(sprite);
}

void TreasureRevealLayoutItem::SkipReveal()
{
    StopRoutines();
    ShowAmount(step.EndCount());
}

} // namespace Krel::UI
