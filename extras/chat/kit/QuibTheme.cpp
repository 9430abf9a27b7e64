/*
 * Applies one shared theme to the images, buttons, graphics and labels of the chat. Colours and
 * fonts are set once, in OnCreate, while a button fetches its sprites whenever it shows its state.
 * Without a theme, objects keep the look they have.
 */
#include "extras/chat/kit/QuibTheme.h"

#include "assets/AssetLibrary.h"
#include "assets/AssetLoader.h"
#include "canvas/text/Label.h"
#include "engine/scene/ComponentClass.h"

namespace Quib::UI {

static const Engine::AssetLoader<QuibTheme> quibThemeLoader(".quibtheme");
static const Engine::ComponentClasses<ThemeImage, ThemeImageButton, ThemeImageColor, ThemeLabelColor, ThemeLabel>
    quibThemeClasses;

QuibTheme& QuibTheme::Instance()
{
    // The result of the first load is kept, even if it is null.
    static const std::shared_ptr<QuibTheme> loaded = Engine::Resources::Load<QuibTheme>("QuibTheme");
    static QuibTheme empty;
    return loaded ? *loaded : empty;
}

Engine::AssetRef<Engine::Sprite> ThemeImage::GetThemeSprite(ThemeSprite role)
{
    const auto& theme = QuibTheme::Instance().currentTheme;
    // A role that the theme has no entry for falls back to the channel background; if that is
    // missing too, the result is empty.
    for (const ThemeSprite tried : {role, ThemeSprite::CHANNEL_BACKGROUND})
        if (const auto index = static_cast<size_t>(tried); theme && index < theme->sprites.size())
            return theme->sprites[index];
    return {};
}

void ThemeImageButton::OnCreate()
{
    if (const auto* image = Object().Get<Engine::Image>(); image && QuibTheme::Instance().currentTheme)
        resting = image->GetSprite();
}

void ThemeImageButton::ShowState()
{
    auto* image = Object().Get<Engine::Image>();
    // OnCreate leaves the resting sprite unset without a theme, and the plain button's look then
    // applies.
    if (!image || !resting)
        Button::ShowState();
    else if (!IsInteractable())
        image->SetSprite(ThemeImage::GetThemeSprite(activatedSprite));
    else
        image->SetSprite(IsPressed() ? ThemeImage::GetThemeSprite(deactivatedSprite) : *resting);
}

void ThemeImageColor::OnCreate()
{
    const auto& theme = QuibTheme::Instance().currentTheme;
    auto* graphic = Object().Get<Engine::Graphic>();
    if (!theme || !graphic)
        return;
    const std::array colors{theme->primary, theme->secondary, theme->base1, theme->base2};
    // The array must follow the order of the enum's values. A value past the end takes the last
    // colour, base2.
    Engine::Color themed = colors[std::min(static_cast<size_t>(color), colors.size() - 1)];
    // Keeps the graphic's own alpha, so the theme doesn't change how transparent it is.
    themed.a = graphic->GetColor().a;
    graphic->SetColor(themed);
}

void ThemeLabel::OnCreate()
{
    const auto& theme = QuibTheme::Instance().currentTheme;
    if (auto* label = Object().Get<Engine::Label>(); label && theme)
        label->SetFont(font == ThemeFont::BOLD ? theme->boldFont : theme->normalFont);
}

} // namespace Quib::UI
