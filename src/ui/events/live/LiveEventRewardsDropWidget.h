#pragma once
// One reward of a live event, a tournament or a letter, as a card, a chest or an item. A tap tells more of a card or a
// chest. Templates use the piece `reward_drop`, which has all fields but the tooltip's origin.
//
//     widget.Init(LiveEventRewardsDropWidget::GetDropConfig({"hc", "100"}));

#include "model/store/ChestData.h"
#include "ui/cards/views/UICharacterCardView.h"
#include "ui/store/products/StoreProductView.h"
#include "ui/store/rewards/RewardGroupController.h"

namespace Krel::UI {

class LiveEventRewardsDropWidget : public Engine::Component
{
public:
    using Reward = Tzor::Client::Gamedata::GamedataKeyValueStringInteger; // a product or an item, and its amount

    static constexpr char ANIM_DEFAULT_VIEW[] = "EventRewardDropDefault";
    static constexpr char ANIM_BUTTON_VIEW[] = "EventRewardDropButton";

    struct ViewConfig
    {
        std::string id{};
        std::string iconPath{};
        std::string mainText{};
        std::optional<Tzor::Client::Model::ChestData> contents{};
        CardModelPtr cardModel{};
    };

    // None unless the store has a view of the key, or of the key in the player's league. The amount is the view's.
    static std::optional<ViewConfig> GetDropConfigForProduct(const Reward& reward);
    static ViewConfig GetDropConfigForItem(const Reward& reward);
    static ViewConfig GetDropConfig(const Reward& reward); // as a product, or else as an item
    // A product of currency or cards appears as the first of its contents, any other as itself.
    static ViewConfig GetDropConfigForView(const StoreProductView& view);

    void Init(ViewConfig newConfig);
    const ViewConfig& Config() const { return config; }
    void OnClick();

    template <class F> static void Fields(F& f)
    {
        using This = LiveEventRewardsDropWidget;
        f("button", &This::button);
        f("animation", &This::animation);
        f("itemView", &This::itemView);
        f("chestView", &This::chestView);
        f("card", &This::card);
        f("tooltipOrigin", &This::tooltipOrigin);
        f.Method("OnClick", &This::OnClick);
    }

private:
    void OnStart() override { SetButtonState(); }
    void SetButtonState();

    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> button;
    Engine::Handle<Engine::ClipPlayer> animation;
    Engine::Handle<RewardWidgetLayout> itemView;
    Engine::Handle<RewardWidgetLayout> chestView;
    Engine::Handle<UICharacterCardView> card;
    Engine::Handle<Engine::SceneObject> tooltipOrigin; // none: its own object
    ViewConfig config;
};

// Shows the first rewards in as many widgets as there are, and hides the widgets that are left over.
void ShowRewardDrops(const std::vector<Engine::Handle<LiveEventRewardsDropWidget>>& widgets,
                     const std::vector<LiveEventRewardsDropWidget::Reward>& rewards);

} // namespace Krel::UI
