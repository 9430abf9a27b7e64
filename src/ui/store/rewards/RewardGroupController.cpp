#include "ui/store/rewards/RewardGroupController.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "foundation/Constants.h"
#include "foundation/text/Text.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/store/chests/ChestViews.h"

namespace Krel::UI {

using Tzor::Client::Consumables::Types;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<RewardWidgetLayout, RewardWidgetController, RewardGroupController>
    rewardGroupClasses;

static void ShowRewardLayout(RewardWidgetLayout& layout, const RewardWidgetController::ViewConfig& config)
{
    if (const auto sprite = FindRewardSprite(config.iconPath); sprite && layout.icon)
        layout.icon.Get()->SetSprite(sprite);
    if (layout.text)
        layout.text.Get()->SetText(config.mainText);
    layout.Object().SetActive(true);
}

Engine::AssetRef<Engine::Sprite> FindRewardSprite(std::string_view nameOrPath)
{
    const auto sprite = KrelSpriteManager::Find(nameOrPath);
    return sprite || nameOrPath.empty() ? sprite : UIPrefabsManager::LoadSprite(nameOrPath);
}

void ShowRewardCard(UICharacterCardView& view, const CardModel& card, const std::string& amount)
{
    auto config = UICharacterCardView::CharConfig::Of(card).SetLabel(amount);
    if (!CardRules::IsReleased(card))
        config.spritePath = UICharacterCardView::UNRELEASED_ICON;
    view.SetConfig(config);
}

RewardWidgetController::ViewConfig RewardWidgetController::GetConfigForReward(const Consumable& reward)
{
    if (reward.type == Types::CHEST || reward.id.find(Constants::ID_ITEM_PREFIX_PVP_CHEST) != std::string::npos)
        return {.iconPath = reward.icon, .mainText = GetChestLeagueText(reward.id)};
    if (reward.type == Types::SOFT_CURRENCY || reward.type == Types::HARD_CURRENCY)
        return {.iconPath = reward.icon + "_rewards", .mainText = "+" + std::to_string(reward.quantity)};
    return {.iconPath = reward.icon,
            .mainText = std::to_string(reward.quantity),
            .card = reward.type == Types::CARD ? CardRules::Find(reward.id) : nullptr};
}

void RewardWidgetController::Init(const ViewConfig& config)
{
    SafeSetActive(item, !config.card);
    SafeSetActive(card, config.card != nullptr);
    if (config.card && card)
        ShowRewardCard(*card.Get(), *config.card, config.mainText);
    else if (RewardWidgetLayout* layout = container ? singleLayout.Get() : nullptr) {
        layout->Object().SetParent(container.Get(), Engine::Placement::LOCAL);
        ShowRewardLayout(*layout, config);
    }
    interactable = config.onClick != nullptr;
    if (config.onClick)
        onClick.Add({this, config.onClick});
}

void RewardWidgetController::Init(const std::vector<Consumable>& rewards)
{
    interactable = false;
    if (!listLayout || !container)
        return;
    for (const Consumable& reward : rewards) {
        Engine::SceneObject& copy = Engine::World::Instance().Copy(listLayout.Get()->Object(), container.Get());
        ShowRewardLayout(*copy.Get<RewardWidgetLayout>(), GetConfigForReward(reward));
    }
}

void RewardGroupController::Init(const std::vector<Consumable>& rewards)
{
    SafeSetActive(resultsLabel, !rewards.empty());
    for (const Consumable& reward : rewards)
        if (reward.id.find(Constants::ID_ITEM_PREFIX_START_CHEST) == std::string::npos)
            Add(RewardWidgetController::GetConfigForReward(reward));
}

void RewardGroupController::Init(const std::vector<Consumable>& rewards, bool showChestFull,
                                 std::function<bool()> onReplay)
{
    if (onReplay)
        Add({.iconPath = "icon_button_play", .mainText = Localize("ID_GLOBAL_REPLAY"), .onClick = [this, onReplay] {
                 const glm::vec3 place = Object().WorldPosition();
                 if (!onReplay())
                     GlobalCalloutsController::ShowCallout(Localize("ID_ERROR_REPLAY_NOT_AVAILABLE"),
                                                           {.worldPosition = place});
             }});
    Init(rewards);
    if (showChestFull && !rewards.empty())
        Add({.iconPath = "icon_chestfull", .mainText = Localize("ID_GLOBAL_CHEST_SLOTS_FULL")});
}

void RewardGroupController::Add(const RewardWidgetController::ViewConfig& config)
{
    if (auto* widget = UIPrefabsManager::Load<RewardWidgetController>(
            RewardWidgetController::POST_BATTLE_REWARD_WIDGET_PREFAB, container.Get()))
        widget->Init(config);
}

} // namespace Krel::UI
