#pragma once
// A text in a rectangle, rich (text/Markup.h) or plain.
//
// A text that is too large for its rectangle shrinks, by default to 70 per cent; beyond that it sticks out, or ends in
// an ellipsis if `ellipsis` is set. In a row or column, a label without a size of its own asks for its text's size.
//
// Use SetPlainText for text that players wrote, or EscapeMarkup if it becomes a part of a rich text.

#include "canvas/Graphic.h"
#include "canvas/layout/Layout.h"
#include "canvas/text/Font.h"
#include "canvas/text/TextLayout.h"

namespace Engine {

struct Sprite;

// What is drawn around and behind the letters. Lengths are canvas units at the full size of the text.
struct TextEffect
{
    float outline = 0;
    Color outlineColor = Color::Black();
    glm::vec2 shadow{0}; // its offset, y upwards; none at 0
    Color shadowColor = Color::Black();
    std::optional<Color> face; // replaces the colour of the letters, as on a disabled button

    bool operator==(const TextEffect&) const = default;

    template <class F> static void Fields(F& f)
    {
        f("outline", &TextEffect::outline);
        f("outlineColor", &TextEffect::outlineColor);
        f("shadow", &TextEffect::shadow);
        f("shadowColor", &TextEffect::shadowColor);
        f("face", &TextEffect::face);
    }
};

class Label : public Graphic, public ILayoutSource
{
public:
    static constexpr int ALL_CHARACTERS = -1;

    // Translates a template's text, such as "ID_BUTTON_CONTINUE", into the player's language. A text that code has set
    // is never translated.
    static inline std::string (*translate)(std::string_view authored) = nullptr;

    const std::string& Text() const; // with its tags
    void SetText(std::string value);
    void SetPlainText(std::string_view value);
    std::string ShownText() const; // the text without its tags
    void Retranslate();            // to be called after a change of the language

    float FontSize() const { return fontSize; }
    bool Wraps() const { return wrap; }
    const TextEffect& Effect() const { return effect; }
    void SetRich(bool value) { Reshape(rich, value); }
    void SetFontSize(float value) { Reshape(fontSize, value); }
    void SetFont(const AssetRef<Font>& value) { Reshape(font, value); }
    void SetWrap(bool value) { Reshape(wrap, value); }
    void SetEvenLines(bool value) { Reshape(evenLines, value); } // see TextBox::even
    void SetEllipsis(bool value) { Reshape(ellipsis, value); }
    void SetEffect(const TextEffect& value);

    // For a text that appears letter by letter, without its lines moving. Tags don't count; an emoji or a sprite counts
    // as one.
    int CharacterCount();
    void SetVisibleCharacters(int count);

    // The size of the text before any shrinking, in canvas units.
    float PreferredWidth(); // without wrapping
    float PreferredHeight(float width);
    LayoutSize MeasureContent(Axis axis) override;

    // The address or id in the <link> tag of the text at this pixel of the screen.
    std::optional<std::string> LinkAt(glm::vec2 pixel);

    // Turns a pixel of the screen into a point in the space of Arranged().
    glm::vec2 ToTextSpace(glm::vec2 pixel) const;
    const TextLayout& Arranged(); // the text as it is currently laid out

    // For tests. A text that scrolls or ends in an ellipsis counts as fitting.
    bool Fits();
    std::string MissingGlyphs(); // the characters that no font has, and the tags of missing sprites

    template <class F> static void Fields(F& f)
    {
        Graphic::Fields(f);
        f("text", &Label::text);
        f("rich", &Label::rich);
        f("font", &Label::font);
        f("fallbackFont", &Label::fallbackFont);
        f("fontSize", &Label::fontSize);
        f("lineHeight", &Label::lineHeight);
        f("align", &Label::align);
        f("valign", &Label::verticalAlign);
        f("wrap", &Label::wrap);
        f("shrinkTo", &Label::shrinkTo);
        f("ellipsis", &Label::ellipsis);
        f("scrolls", &Label::scrolls);
        f("effect", &Label::effect);
        f.Unserialised(&Label::evenLines);
        f.Unserialised(&Label::isAuthored);
        f.Unserialised(&Label::visibleCharacters);
    }

protected:
    void BuildMesh(QuadMesh& mesh) override;

private:
    struct Pass;

    template <class T> void Reshape(T& member, const T& value)
    {
        if (std::exchange(member, value) != value)
            MarkTextChanged();
    }
    void MarkTextChanged();
    TextLayout& Shaped();
    TextBox BoxOf(glm::vec2 size) const;
    void AddPass(QuadMesh& mesh, const Pass& pass);
    void AddGlyphs(QuadMesh& mesh, const TextLayout::Character& character, const Pass& pass);
    void AddSprite(QuadMesh& mesh, const TextLayout::Character& character);
    glm::vec2 PenOf(const TextLayout::Character& character) const;

    std::string text;
    bool rich = true;
    AssetRef<Font> font;         // none: the device's plain font
    AssetRef<Font> fallbackFont; // see FontChoice
    float fontSize = 12;
    float lineHeight = 1.25f; // ems
    TextAlign align = TextAlign::CENTER;
    TextVerticalAlign verticalAlign = TextVerticalAlign::MIDDLE;
    bool wrap = false;
    bool evenLines = true;
    float shrinkTo = 0.7f; // how far the text may shrink, as a share of its size; 1 never shrinks
    bool ellipsis = false;
    bool scrolls = false; // the text sticks out on purpose, behind a mask
    TextEffect effect;
    bool isAuthored = true;
    int visibleCharacters = ALL_CHARACTERS;

    mutable std::optional<std::string> translated;
    TextLayout layout;
    bool isShaped = false;
    std::optional<TextBox> arrangedIn;
    std::vector<std::shared_ptr<Texture>> textures; // keeps alive the textures that the mesh shows
};

} // namespace Engine
