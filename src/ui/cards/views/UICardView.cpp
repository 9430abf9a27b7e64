/*
 * Shows a card's picture, frame and main text, and keeps its lettering in proportion to the card's
 * width. SetConfig stores the config and applies its parts, while SetIcon and SetFrame can also be
 * called alone to change one image. Apart from that, each resize, and each time the view is
 * enabled, leads to FitLetters, which rescales the labels relative to the width they were last
 * made for.
 */
#include "ui/cards/views/UICardView.h"

#include "engine/scene/ComponentClass.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

static const Engine::ComponentClasses<UICardView> cardViewClasses;

UICardView* UICardView::Create(Engine::SceneObject* container, std::string_view path)
{
    auto* view = UIPrefabsManager::Load<UICardView>(path, container);
    if (view)
        Tzor::Trevane::UI::UIUtility::ExpandToParent(container, &Engine::RectTransform::Of(view->Object()));
    return view;
}

void UICardView::SetConfig(const Config& value)
{
    config = value;
    SetIcon(value.spritePath);
    SetFrame(value.framePath);
    if (mainText)
        mainText.Get()->SetText(value.mainText);
}

void UICardView::SetIcon(const std::string& spriteId)
{
    // An empty id keeps the picture that is already shown.
    if (spriteId.empty() || !icon)
        return;
    auto sprite = KrelSpriteManager::Find(spriteId);
    config.spritePath = spriteId;
    if (!sprite.IsSet()) {
        // An id without a loaded sprite is tried as a file: hero becomes ui_bundle/hero and, if
        // that doesn't exist, the default picture. config.spritePath ends up holding the path
        // really used.
        const std::string path = "ui_bundle/" + config.spritePath;
        config.spritePath = UIPrefabsManager::PrefabExists(path) ? path : DEFAULT_SPRITE_PATH;
        sprite = UIPrefabsManager::LoadSprite(config.spritePath, {.absolutePath = true});
    }
    icon.Get()->SetSprite(std::move(sprite));
}

void UICardView::SetFrame(const std::string& frameId)
{
    if (const auto* sprites = KrelSpriteManager::Existing(); sprites && frame && !frameId.empty())
        frame.Get()->SetSprite(sprites->GetSprite("KrelAtlas_CardFrames", frameId));
}

void UICardView::OnEnable()
{
    Engine::RectTransform::Of(Object()).onResized.Add({this, &UICardView::FitLetters});
    // The width may already differ from lettersMadeFor, and no resize event would report that.
    FitLetters();
}

// Sizes the letters for the card's width, since scaling the whole view would blur them on a large card.
void UICardView::FitLetters()
{
    const float width = Engine::RectTransform::Of(Object()).Size().x;
    // Before layout the width can be 0. Scaling by it would make the font size 0, and no later
    // factor could bring it back.
    if (width < 1 || width == lettersMadeFor)
        return;
    // Stores the new width and divides by the old one. From 200 to 300 the factor is 1.5, so a
    // font of 20 becomes 30; back at 200 it is 20 again.
    const float growth = width / std::exchange(lettersMadeFor, width);
    for (Engine::Label* label : Object().GetAllBelow<Engine::Label>(Engine::Search::ALL)) {
        Engine::TextEffect effect = label->Effect();
        effect.outline *= growth;
        effect.shadow *= growth;
        label->SetEffect(effect);
        label->SetFontSize(label->FontSize() * growth);
    }
}

} // namespace Krel::UI
