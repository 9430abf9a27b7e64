#pragma once
// A row with the rewards of a battle or a new level. Templates use the piece `reward_group`, 96 canvas units high. Call
// Init only once: a second call would add to the first.

#include "canvas/Image.h"
#include "ui/cards/views/UICharacterCardView.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/store/rewards/DropFx.h"

namespace Krel::UI {

// The sprite of this name in the atlases, or else the sprite of the template at this path. Empty if there is neither.
Engine::AssetRef<Engine::Sprite> FindRewardSprite(std::string_view nameOrPath);

// Shows a card as a reward, in the same way on all screens: framed, and with its cost.
void ShowRewardCard(UICharacterCardView& view, const CardModel& card, const std::string& amount);

class RewardWidgetLayout : public Engine::Component
{
public:
    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Engine::Label> text;

    template <class F> static void Fields(F& f)
    {
        f("icon", &RewardWidgetLayout::icon);
        f("text", &RewardWidgetLayout::text);
    }
};

// The widget for one reward, for a short list of rewards, or for a button that looks like a reward.
class RewardWidgetController : public Tzor::Trevane::UI::ButtonBaseController
{
public:
    static constexpr char POST_BATTLE_REWARD_WIDGET_PREFAB[] = "Krel/1.0_Battle/RewardWidget";

    struct ViewConfig
    {
        std::string iconPath{};
        std::string mainText{};
        std::function<void()> onClick{}; // if it is empty, the widget can't be pressed
        CardModelPtr card{};             // shown in place of the icon
    };

    static ViewConfig GetConfigForReward(const Consumable& reward);

    void Init(const ViewConfig& config);
    void Init(const Consumable& reward) { Init(GetConfigForReward(reward)); }
    void Init(const std::vector<Consumable>& rewards);

    template <class F> static void Fields(F& f)
    {
        ButtonBaseController::Fields(f);
        f("singleLayout", &RewardWidgetController::singleLayout);
        f("listLayout", &RewardWidgetController::listLayout);
        f("container", &RewardWidgetController::container);
        f("item", &RewardWidgetController::item);
        f("card", &RewardWidgetController::card);
    }

private:
    Engine::Handle<RewardWidgetLayout> singleLayout;
    Engine::Handle<RewardWidgetLayout> listLayout; // the layout that is copied for each reward of a list
    Engine::Handle<Engine::SceneObject> container;
    Engine::Handle<Engine::SceneObject> item; // all that is shown if the reward isn't a card
    Engine::Handle<UICharacterCardView> card;
};

class RewardGroupController : public Engine::Component
{
public:
    void Init(const std::vector<Consumable>& rewards);

    // Shows the rewards of a battle. After a replay, `onReplay` is set, and the row begins with a button that calls it
    // to play the replay again. `onReplay` returns false if that isn't possible.
    void Init(const std::vector<Consumable>& rewards, bool showChestFull, std::function<bool()> onReplay = {});

    template <class F> static void Fields(F& f)
    {
        f("resultsLabel", &RewardGroupController::resultsLabel);
        f("container", &RewardGroupController::container);
    }

private:
    void Add(const RewardWidgetController::ViewConfig& config);

    Engine::Handle<Engine::SceneObject> resultsLabel;
    Engine::Handle<Engine::SceneObject> container;
};

} // namespace Krel::UI
