#pragma once
// The picture of a unit, spell, tower or ability card. Every screen builds it the same way:
//
//     auto config = UICharacterCardView::CharConfig::Of(model);
//     config.SetLabel("+12", UICardUtility::GetLocalizedName(model));
//     UICharacterCardView::Show(view, container, config);   // makes the view the first time
//
// A card that answers taps by itself is a UICharacterCardController or a LoadoutSlotController.

#include "animation/ClipPlayer.h"
#include "ui/cards/CardRules.h"
#include "ui/cards/views/UICardView.h"

namespace Krel::UI {

class UICharacterCardView : public UICardView
{
public:
    static constexpr char CHARACTER_CARD[] = "Krel/Cards/CharacterCard";
    static constexpr char TOWER_CARD[] = "Krel/Cards/TowerCard";
    static constexpr char ABILITY_CARD[] = "Krel/Cards/AbilityCard";
    static constexpr char STORE_CARD[] = "Krel/Cards/StoreCharacterCard";
    static constexpr char UNRELEASED_ICON[] = "icon_card_unreleased";
    static constexpr char LOCKED_ICON[] = "icon_card_locked";

    enum class State
    {
        ACTIVE,
        INACTIVE, // the card is grey
    };

    // If framePath is empty, the card gets the frame of its rarity.
    struct CharConfig : Config
    {
        // The card's portrait, cost and frame, and the colours of its rarity; the state is ACTIVE, and there is no
        // label.
        static CharConfig Of(const CardModel& card);

        CharConfig& SetLabel(std::string main, std::string small = {}); // the label is hidden if the main text is empty
        CharConfig& SetReleaseLabel(const CardModel& card);             // says when the card will be available

        State state = State::ACTIVE;
        int cost = 0;
        std::string smallText{};
        Engine::Color mainTextColor = Engine::Color::White();
        Engine::Color labelColor = Engine::Color::White();
        bool showLabel = false;
        bool showCost = true;
        int rarity = 0;
    };

    // Makes a view below the container. Null if the template is missing.
    static UICharacterCardView* Create(Engine::SceneObject* container, std::string_view path = CHARACTER_CARD);
    // Shows the config in the handle's view. If the handle is empty, a view is made from the template that fits the
    // frame.
    static void Show(Engine::Handle<UICharacterCardView>& view, Engine::SceneObject* container,
                     const CharConfig& config);
    static std::string GetFrameIconForRarity(int rarity);

    void SetConfig(const CharConfig& value);
    const CharConfig& GetConfig() const { return config; }
    void SetState(State state);
    void SetIcon(const std::string& spriteId) override;
    void SetFrame(const std::string& frameId) override;
    void SetFrame(int rarity) { SetFrame(GetFrameIconForRarity(rarity)); }
    void ToggleLegendaryLayout(bool on);

    template <class F> static void Fields(F& f)
    {
        UICardView::Fields(f);
        f("animator", &UICharacterCardView::animator);
        f("cost", &UICharacterCardView::costObj);
        f("costText", &UICharacterCardView::costText);
        f("smallText", &UICharacterCardView::smallText);
        f("labelImage", &UICharacterCardView::labelImage);
        f("sheen", &UICharacterCardView::sheenObject);
        f("elite", &UICharacterCardView::modContainer);
    }

private:
    void OnEnable() override;
    void SetView();
    void SetModState();
    void ShowState(bool atOnce);

    Engine::Handle<Engine::ClipPlayer> animator;
    Engine::Handle<Engine::SceneObject> costObj;
    Engine::Handle<Engine::Label> costText;
    Engine::Handle<Engine::Label> smallText;
    Engine::Handle<Engine::Image> labelImage;
    Engine::Handle<Engine::SceneObject> sheenObject;
    Engine::Handle<Engine::SceneObject> modContainer;

    CharConfig config;
};

} // namespace Krel::UI
