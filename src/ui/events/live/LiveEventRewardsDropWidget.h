#pragma once
// One reward of a live event, a tournament or a letter, as a card, a chest or an item. A tap on a card or a chest shows
// its details. Templates use the piece `reward_drop`, which sets all fields but the tooltip's origin.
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
    using Reward = Tzor::Client::Gamedata::GamedataKeyValueStringInteger; // a product's or item's id, and its amount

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

    // What the store's view for the reward's id shows, including the amount. If there is no such view, tries the id
    // with the player's league appended. Returns nothing if that has no view either.
    static std::optional<ViewConfig> GetDropConfigForProduct(const Reward& reward);
    static ViewConfig GetDropConfigForItem(const Reward& reward);
    static ViewConfig GetDropConfig(const Reward& reward); // as a product if the store has it, else as an item
    // A product of currency or cards is shown as the first of its contents, any other product as itself.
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
    Engine::Handle<Engine::SceneObject> tooltipOrigin; // where the tooltip opens; if null, at this object
    ViewConfig config;
};

// Shows the first rewards, one in each widget. Hides the widgets that are left over.
void ShowRewardDrops(const std::vector<Engine::Handle<LiveEventRewardsDropWidget>>& widgets,
                     const std::vector<LiveEventRewardsDropWidget::Reward>& rewards);

} // namespace Krel::UI
