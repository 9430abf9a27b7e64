/*
 * Finds a font that can show a character, asking fontconfig for an installed one when the label's
 * fonts don't do. MainFor picks one font for the whole text, and For then starts from that font
 * for each character and departs from it only where needed. Both reach the installed fonts through
 * DeviceFonts, which remembers its answers, failures included, so a character is matched only
 * once. Its maps have no lock.
 */
#include "canvas/text/FontChoice.h"

#include "canvas/text/Font.h"
#include "canvas/text/Unicode.h"

#include <fmt/format.h>
#include <fontconfig/fontconfig.h>
#include <unicode/uchar.h>

#include <map>

namespace Engine {

namespace {

// The fonts that are installed on the device. Once found, they stay loaded for the whole run.
class DeviceFonts
{
public:
    static DeviceFonts& Instance()
    {
        static DeviceFonts fonts;
        return fonts;
    }

    ~DeviceFonts() { FcConfigDestroy(config); }

    // Null if no font has the character.
    const Font* Find(char32_t character, bool colored)
    {
        const auto [entry, isNew] = byCharacter.try_emplace({character, colored});
        if (isNew)
            entry->second = Match(character, colored);
        return entry->second;
    }

private:
    using Pattern = std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)>;

    // Asks for a pattern such as "sans-serif:bold:charset=4e2d". Fontconfig returns the closest
    // font even if that lacks the character, hence the test with Has at the end.
    const Font* Match(char32_t character, bool colored)
    {
        const Pattern wanted(FcNameParse(reinterpret_cast<const FcChar8*>(
                                 fmt::format("{}:charset={:x}", colored ? "emoji:color=true" : "sans-serif:bold",
                                             static_cast<uint32_t>(character))
                                     .c_str())),
                             &FcPatternDestroy);
        if (!config || !wanted)
            return nullptr;
        FcConfigSubstitute(config, wanted.get(), FcMatchPattern);
        FcDefaultSubstitute(wanted.get());

        FcResult result;
        const Pattern best(FcFontMatch(config, wanted.get(), &result), &FcPatternDestroy);
        FcChar8* file = nullptr;
        int index = 0;
        if (!best || FcPatternGetString(best.get(), FC_FILE, 0, &file) != FcResultMatch)
            return nullptr;
        FcPatternGetInteger(best.get(), FC_INDEX, 0, &index);

        // Many characters lead to the same file, so it is loaded once. The index is part of the
        // key because one file can hold several fonts. A file that can't be loaded stays as null
        // and isn't tried again.
        const auto [entry, isNew] = byFile.try_emplace({reinterpret_cast<const char*>(file), index});
        if (isNew)
            entry->second = Font::FromFile(entry->first.first, index);
        return entry->second && entry->second->Has(character) ? entry->second.get() : nullptr;
    }

    FcConfig* config = FcInitLoadConfigAndFonts();
    std::map<std::pair<std::string, int>, std::shared_ptr<Font>> byFile;
    std::map<std::pair<char32_t, bool>, const Font*> byCharacter;
};

// Digits and a few signs are emoji only when a selector, a keycap or a skin tone follows.
bool IsEmoji(std::u32string_view character)
{
    // A plain "1" is no emoji, but "1" followed by U+FE0F and U+20E3 is one.
    return std::ranges::any_of(character, [](char32_t point) {
        return point == 0xFE0F || point == 0x20E3 || u_hasBinaryProperty(point, UCHAR_EMOJI_PRESENTATION);
    });
}

bool CanSet(const Font* font, std::u32string_view character)
{
    // Joiners and variation selectors show nothing themselves, so the font needn't have them.
    // Everything else must be in the one font, accents included.
    return font && std::ranges::all_of(character, [font](char32_t point) {
               return font->Has(point) || u_hasBinaryProperty(point, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
           });
}

} // namespace

const Font* FontChoice::MainFor(std::u16string_view text) const
{
    if (!font)
        return fallback ? fallback : DeviceFonts::Instance().Find(U'a', false);
    const auto needsFallback = [this](char16_t unit) {
        // Tests single UTF-16 units. Halves of surrogate pairs aren't letters, so characters above
        // U+FFFF never switch the whole text; nor do missing digits and signs. For deals with
        // those one by one.
        return !font->Has(unit) && u_isalpha(unit) && fallback->Has(unit);
    };
    return fallback && std::ranges::any_of(text, needsFallback) ? fallback : font;
}

const Font& FontChoice::For(std::u16string_view character, const Font& main) const
{
    // Spares ordinary letters the conversion and the emoji test.
    if (character.size() == 1 && character[0] < 0x2000 && main.Has(character[0]))
        return main;

    const std::u32string points = CodePoints(character);
    // Emoji are looked up in colour before the label's own fonts, which would otherwise win with a
    // plain glyph.
    if (const Font* colored = IsEmoji(points) ? DeviceFonts::Instance().Find(points[0], true) : nullptr)
        return *colored;
    for (const Font* own : {&main, fallback})
        if (CanSet(own, points))
            return *own;
    // Only the first code point counts here; the accents may be missing from the installed font.
    const Font* installed = DeviceFonts::Instance().Find(points[0], false);
    return installed ? *installed : main;
}

} // namespace Engine
