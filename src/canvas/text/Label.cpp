/*
 * Draws a text as quads, in up to three passes, from a chain of cached steps: translate, shape,
 * arrange, build the mesh. The steps run on demand, and a change discards only what depends on it:
 * MarkTextChanged() goes back to the shaping, a new size of the rectangle to the arranging, and an
 * effect or the number of visible characters to the mesh alone. Code that reads `layout` must
 * therefore call Shaped() or Arranged() first.
 */
#include "canvas/text/Label.h"

#include "canvas/Canvas.h"
#include "canvas/text/GlyphAtlas.h"
#include "canvas/text/TextSprites.h"
#include "canvas/text/Unicode.h"
#include "engine/scene/Codecs.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "graphics/images/Sprite.h"

namespace Engine {

static const ComponentClasses<Label> labelClasses;

// One drawing of all letters: as shadows, as outlines or as they are. The shadows come first, then the outlines, so
// that none covers a neighbouring letter.
struct Label::Pass
{
    float pixelsPerUnit; // kept here, since ScaleFactor() searches for the canvas at each call
    glm::vec2 offset{0};
    float outline = 0;
    std::optional<Color> color; // none: draws the letters themselves
};

const std::string& Label::Text() const
{
    // SetText() clears isAuthored, so a translation cached before it is no longer returned and
    // needs no reset there.
    if (!isAuthored || !translate)
        return text;
    if (!translated)
        translated = translate(text);
    return *translated;
}

void Label::SetText(std::string value)
{
    // An authored text is replaced even by an equal one, because the same string is shown
    // translated when authored and as it stands when set by code.
    if (!isAuthored && value == text)
        return;
    text = std::move(value);
    isAuthored = false;
    MarkTextChanged();
}

void Label::SetPlainText(std::string_view value)
{
    // Whether the text is escaped depends on `rich` at this moment, so SetRich() belongs before
    // this call.
    SetText(rich ? EscapeMarkup(value) : std::string(value));
}

std::string Label::ShownText() const
{
    return rich ? StripMarkup(Text()) : Text();
}

void Label::Retranslate()
{
    // Without a cached translation, nothing that is shown came from the old language, and the
    // layout can stay.
    if (std::exchange(translated, std::nullopt))
        MarkTextChanged();
}

void Label::SetEffect(const TextEffect& value)
{
    if (std::exchange(effect, value) != value)
        MarkMeshDirty();
}

void Label::SetVisibleCharacters(int count)
{
    if (std::exchange(visibleCharacters, count) != count)
        MarkMeshDirty();
}

void Label::MarkTextChanged()
{
    isShaped = false;
    MarkMeshDirty();
    MarkLayoutDirty();
}

TextLayout& Label::Shaped()
{
    if (!std::exchange(isShaped, true)) {
        layout.Shape(rich ? StyledText::Rich(Text(), fontSize) : StyledText::Plain(Text(), fontSize),
                     {font.Get(), fallbackFont.Get()});
        // A new shape has to be arranged even if the box is the same as before; the reset makes
        // Arranged() see a difference.
        arrangedIn.reset();
    }
    return layout;
}

TextBox Label::BoxOf(glm::vec2 size) const
{
    // A scrolling text keeps its full size, since sticking out of the rectangle is what it is
    // meant to do.
    return {size, align, verticalAlign, wrap, evenLines, ellipsis, scrolls ? 1 : shrinkTo, lineHeight};
}

const TextLayout& Label::Arranged()
{
    // Has to come before the comparison, as it may reset arrangedIn.
    Shaped();
    if (const TextBox box = BoxOf(GetRect().Size()); std::exchange(arrangedIn, box) != box)
        layout.Arrange(box);
    return layout;
}

int Label::CharacterCount()
{
    return static_cast<int>(Shaped().Characters().size());
}

float Label::PreferredWidth()
{
    return Shaped().Measure({}).x;
}

float Label::PreferredHeight(float width)
{
    return Shaped().Measure(BoxOf({width, 0})).y;
}

LayoutSize Label::MeasureContent(Axis axis)
{
    // The height is that of the text at the rectangle's present width, so a wrapping label needs
    // its final width before its height is measured.
    return {.preferred = axis == HORIZONTAL ? PreferredWidth() : PreferredHeight(GetRect().Size().x)};
}

glm::vec2 Label::ToTextSpace(glm::vec2 pixel) const
{
    const Canvas* canvas = Canvas::RootOf(Object());
    const glm::vec2 local = canvas ? canvas->ScreenToLocal(pixel, Object()) : pixel;
    const Rect rect = GetRect().LocalRect();
    // Text space starts at the top left corner with y downwards, while the rectangle's y points
    // upwards. In a rectangle from (-50, -10) to (50, 10), the local point (-40, 5) becomes (10,
    // 5).
    return {local.x - rect.x, rect.Max().y - local.y};
}

std::optional<std::string> Label::LinkAt(glm::vec2 pixel)
{
    const TextLayout::Character* character = Arranged().CharacterAt(ToTextSpace(pixel));
    // Reads `layout` directly, which is up to date after Arranged() in the line above. Text
    // outside of links has the index -1.
    const int link = character ? layout.Text().spans[character->span].link : -1;
    return link < 0 ? std::nullopt : std::optional(layout.Text().links[link]);
}

bool Label::Fits()
{
    return scrolls || Arranged().Fits();
}

std::string Label::MissingGlyphs()
{
    std::string missing;
    for (const char32_t character : Shaped().MissingCharacters())
        missing += fmt::format("U+{:04X} ", static_cast<uint32_t>(character));
    for (const TextSpan& span : layout.Text().spans)
        if (!span.spriteSheet.empty() && !TextSprites::Find(span.spriteSheet, span.spriteIndex))
            missing += fmt::format("<sprite=\"{}\" index={}> ", span.spriteSheet, span.spriteIndex);
    return missing;
}

void Label::BuildMesh(QuadMesh& mesh)
{
    Arranged();
    // AddGlyphs() and AddSprite() collect the textures anew, so those that only the previous mesh
    // showed are let go.
    textures.clear();
    const float pixelsPerUnit = ScaleFactor();
    // The shadow gets the outline's width too, so that it matches the outlined letters and not the
    // bare ones.
    if (effect.shadow != glm::vec2(0))
        AddPass(mesh, {pixelsPerUnit, effect.shadow, effect.outline, effect.shadowColor});
    if (effect.outline > 0)
        AddPass(mesh, {pixelsPerUnit, {0, 0}, effect.outline, effect.outlineColor});
    AddPass(mesh, {pixelsPerUnit});
}

void Label::AddPass(QuadMesh& mesh, const Pass& pass)
{
    auto characters = layout.Characters();
    // Only the drawing is cut short; the layout keeps all characters, which is why the lines stay
    // in place. With 5 of 8 characters visible, the ellipsis is left out as well. It appears once
    // the count reaches 8, or with ALL_CHARACTERS.
    if (visibleCharacters >= 0 && visibleCharacters < std::ssize(characters))
        characters = characters.first(visibleCharacters);
    else if (layout.Ellipsis().isPlaced)
        AddGlyphs(mesh, layout.Ellipsis(), pass);

    for (const TextLayout::Character& character : characters) {
        if (!character.isPlaced || character.isSpace)
            continue;
        if (layout.Text().spans[character.span].spriteSheet.empty())
            AddGlyphs(mesh, character, pass);
        else if (!pass.color)
            AddSprite(mesh, character);
    }
}

glm::vec2 Label::PenOf(const TextLayout::Character& character) const
{
    const Rect rect = GetRect().LocalRect();
    // The way back from text space to the rectangle's own space, with y upwards again.
    return {rect.x + character.pen.x, rect.Max().y - character.pen.y};
}

void Label::AddGlyphs(QuadMesh& mesh, const TextLayout::Character& character, const Pass& pass)
{
    GlyphAtlas& atlas = World::Instance().System<GlyphAtlas>();
    const TextSpan& span = layout.Text().spans[character.span];
    const float em = span.size * layout.Scale();

    for (const TextLayout::Glyph& glyph : layout.GlyphsOf(character)) {
        const bool isEmoji = glyph.font->IsColored();
        if (isEmoji && pass.color)
            continue;
        // The atlas takes the size in pixels and the outline as a share of the em, so the outline
        // shrinks with the text. An outline of 2 at size 20 is 0.1 em; at a scale of 0.7 the em is
        // 14 and the outline 1.4 units.
        const GlyphAtlas::Entry& entry =
            atlas.Get(*glyph.font, glyph.id, em * pass.pixelsPerUnit, pass.outline / span.size);
        if (!entry.page)
            continue;
        // The quads hold plain pointers to the pages, so each page in use needs an owner here, but
        // one entry is enough.
        if (std::ranges::find(textures, entry.page) == textures.end())
            textures.push_back(entry.page);

        // The glyph's offset has y downwards and is flipped; the shadow's offset already points
        // upwards. Both are lengths at full size and shrink with the text.
        const glm::vec2 pen = PenOf(character) + (glyph.offset * glm::vec2(1, -1) + pass.offset) * layout.Scale();
        Quad& quad = mesh.Add(pen + entry.bounds.Min() * em, pen + entry.bounds.Max() * em, entry.page.get(),
                              entry.uv.Min(), entry.uv.Max());
        // The first that applies wins: emoji keep their own colours, then comes the colour of the
        // pass, then that of a tag, then the effect's face. If there is none, the quad stays white
        // and is marked as tinted.
        const std::optional<Color> own = isEmoji      ? Color::White()
                                         : pass.color ? pass.color
                                         : span.color ? span.color
                                                      : effect.face;
        quad.top = quad.bottom = own.value_or(Color::White());
        quad.tinted = !own;
    }
}

// A sprite keeps its shape. Its middle is at half the height of a capital letter.
void Label::AddSprite(QuadMesh& mesh, const TextLayout::Character& character)
{
    const TextSpan& span = layout.Text().spans[character.span];
    const std::shared_ptr<Sprite> sprite = TextSprites::Find(span.spriteSheet, span.spriteIndex);
    if (!sprite)
        return;
    textures.push_back(sprite->texture);

    const float side = span.size * TextLayout::SPRITE_SIZE * layout.Scale();
    const glm::vec2 centre =
        PenOf(character) + glm::vec2(side, span.size * layout.Scale() * TextLayout::CAP_HEIGHT) / 2.f;
    // The longer side fills the square and the other follows in proportion: with a side of 10, a
    // sprite of 64 by 32 is drawn 10 by 5.
    const glm::vec2 half = sprite->Size() * side / std::max(sprite->Size().x, sprite->Size().y) / 2.f;
    mesh.Add(centre - half, centre + half, sprite->texture.get(), sprite->Uv().Min(), sprite->Uv().Max()).tinted =
        false;
}

} // namespace Engine
