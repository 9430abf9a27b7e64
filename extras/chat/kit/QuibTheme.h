#pragma once
// A look for the chat: sprites, fonts and colours by their role, and components that apply them once, when they are
// created. The theme is the resource "QuibTheme" (QuibTheme.quibtheme.yaml). For other games: in this one the templates
// say how the chat looks. Without the resource the components change nothing.

#include "canvas/Image.h"
#include "canvas/controls/Button.h"
#include "canvas/text/Font.h"

namespace Quib::UI {

enum class ThemeSprite
{
    CHANNEL_ACTIVATED_BUTTON,
    CHANNEL_DEACTIVATED_BUTTON,
    CHANNEL_BACKGROUND,
    CHANNEL_BACKGROUND_GLOW,
    CHANNEL_HEADER,
    CHANNEL_FOOTER,
    CLOSE_BUTTON,
    SEND_BUTTON,
    MORE_BUTTON,
    DELIVERY_STATUS_ICON,
    TRANSLATION_ICON,
    LATEST_PAGE_ICON,
    HEADER_ACTIVATED_BUTTON,
    HEADER_DEACTIVATED_BUTTON,
    HEADER_TABS_BACKGROUND,
    HEADER_TABS_BACKGROUND_GLOW,
    LOAD_HISTORY_ICON,
    MESSAGES_BACKGROUND,
    OTHER_CHAT_BACKGROUND,
    OWN_CHAT_CELL_BACKGROUND,
    MESSAGE_INPUT_BACKGROUND,
    RECENT_ICON,
};
JSON_ENUM(ThemeSprite, CHANNEL_ACTIVATED_BUTTON, CHANNEL_DEACTIVATED_BUTTON, CHANNEL_BACKGROUND,
          CHANNEL_BACKGROUND_GLOW, CHANNEL_HEADER, CHANNEL_FOOTER, CLOSE_BUTTON, SEND_BUTTON, MORE_BUTTON,
          DELIVERY_STATUS_ICON, TRANSLATION_ICON, LATEST_PAGE_ICON, HEADER_ACTIVATED_BUTTON, HEADER_DEACTIVATED_BUTTON,
          HEADER_TABS_BACKGROUND, HEADER_TABS_BACKGROUND_GLOW, LOAD_HISTORY_ICON, MESSAGES_BACKGROUND,
          OTHER_CHAT_BACKGROUND, OWN_CHAT_CELL_BACKGROUND, MESSAGE_INPUT_BACKGROUND, RECENT_ICON)

enum class ThemeFont
{
    BOLD,
    NORMAL,
};
JSON_ENUM(ThemeFont, BOLD, NORMAL)

enum class ThemeColor
{
    PRIMARY,
    SECONDARY,
    BASE_1,
    BASE_2,
};
JSON_ENUM(ThemeColor, PRIMARY, SECONDARY, BASE_1, BASE_2)

struct QuibThemeData
{
    std::vector<Engine::AssetRef<Engine::Sprite>> sprites; // in the order of ThemeSprite
    Engine::AssetRef<Engine::Font> boldFont;
    Engine::AssetRef<Engine::Font> normalFont;
    Engine::Color primary;
    Engine::Color secondary;
    Engine::Color base1;
    Engine::Color base2;

    template <class F> static void Fields(F& f)
    {
        f("sprites", &QuibThemeData::sprites);
        f("boldFont", &QuibThemeData::boldFont);
        f("normalFont", &QuibThemeData::normalFont);
        f("primary", &QuibThemeData::primary);
        f("secondary", &QuibThemeData::secondary);
        f("base1", &QuibThemeData::base1);
        f("base2", &QuibThemeData::base2);
    }
};

struct QuibTheme : Engine::Asset
{
    static constexpr std::string_view KIND = "quibtheme";

    std::optional<QuibThemeData> currentTheme;

    static QuibTheme& Instance(); // an empty theme if the resource is missing

    template <class F> static void Fields(F& f) { f("currentTheme", &QuibTheme::currentTheme); }
};

// Holds the role of a sprite, and shows nothing itself.
class ThemeImage : public Engine::Component
{
public:
    ThemeSprite sprite = ThemeSprite::CHANNEL_BACKGROUND;

    static Engine::AssetRef<Engine::Sprite> GetThemeSprite(ThemeSprite role); // none without a theme

    template <class F> static void Fields(F& f) { f("sprite", &ThemeImage::sprite); }
};

// A button that shows its state by the sprite of its image. A disabled button looks selected, since the selected row of
// the channel list is disabled.
class ThemeImageButton : public Engine::Button
{
public:
    template <class F> static void Fields(F& f)
    {
        Button::Fields(f);
        f("activatedSprite", &ThemeImageButton::activatedSprite);
        f("deactivatedSprite", &ThemeImageButton::deactivatedSprite);
    }

private:
    void OnCreate() override;
    void ShowState() override;

    ThemeSprite activatedSprite = ThemeSprite::CHANNEL_ACTIVATED_BUTTON;     // shown while disabled (the selected row)
    ThemeSprite deactivatedSprite = ThemeSprite::CHANNEL_DEACTIVATED_BUTTON; // shown while pressed, despite the name
    std::optional<Engine::AssetRef<Engine::Sprite>> resting; // the sprite at rest; none without a theme or an image
};

// Colours the object's image or label, which keeps its own alpha.
class ThemeImageColor : public Engine::Component
{
public:
    template <class F> static void Fields(F& f) { f("color", &ThemeImageColor::color); }

private:
    void OnCreate() override;

    ThemeColor color = ThemeColor::PRIMARY;
};

class ThemeLabelColor : public ThemeImageColor
{
};

class ThemeLabel : public Engine::Component
{
public:
    template <class F> static void Fields(F& f) { f("font", &ThemeLabel::font); }

private:
    void OnCreate() override;

    ThemeFont font = ThemeFont::BOLD;
};

} // namespace Quib::UI
