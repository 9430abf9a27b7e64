#pragma once
// The picture of an item or a chest in the shape of a card, and the base of the pictures of real cards:
//
//     if (auto* view = UICardView::Create(container))
//         view->SetConfig({.spritePath = item.icon, .mainText = "+3", .framePath = Constants::CARD_ITEM_FRAME});
//
// A view fills its container, which should be 1.22 times as high as wide; its letters grow with it. It doesn't react to
// touches.

#include "canvas/Image.h"
#include "ui/framework/text/PulseTextController.h"

namespace Krel::UI {

class UICardView : public Engine::Component
{
public:
    static constexpr char ITEM_CARD[] = "Krel/Cards/ItemCard";
    static constexpr char CHEST_CARD[] = "Krel/Cards/ChestCard";
    static constexpr char DEFAULT_SPRITE_PATH[] = "ui_bundle/Krel/CommonIcons/CardIcons/pf_icon_card_default";

    struct Config
    {
        std::string spritePath{}; // a sprite's name, or the path of an icon's template
        std::string mainText{};
        std::string framePath{}; // a name in the atlas of card frames; if it is empty, the frame stays
    };

    // Null if the template is missing.
    static UICardView* Create(Engine::SceneObject* container, std::string_view path = ITEM_CARD);

    void SetConfig(const Config& value);
    const Config& GetConfig() const { return config; } // if the icon was missing, spritePath is the default icon's
    virtual void SetIcon(const std::string& spriteId);
    virtual void SetFrame(const std::string& frameId);
    PulseTextController* PulseText() const { return mainText.Get(); }

    template <class F> static void Fields(F& f)
    {
        f("icon", &UICardView::icon);
        f("frame", &UICardView::frame);
        f("mainText", &UICardView::mainText);
    }

protected:
    void OnEnable() override;

    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Engine::Image> frame;
    Engine::Handle<PulseTextController> mainText;

private:
    void FitLetters();

    Config config;
    float lettersMadeFor = 68; // the card's width for which the letters are sized; 68 in the templates
};

} // namespace Krel::UI
