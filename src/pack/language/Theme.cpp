/*
 * Looks up colours and text styles by name and follows the names on which they are built, until
 * plain hex text or a full set of fields is left. Both lookups call themselves with a growing
 * depth, which ends circles: a colour then counts as unknown, while a style throws. A section that
 * the document lacks stays empty.
 */
#include "pack/language/Theme.h"

#include <fmt/format.h>

namespace Pack {

namespace {

// Ends the search if names refer to each other in a circle.
constexpr int LONGEST_CHAIN = 16;

bool IsHexColor(std::string_view text)
{
    return text.starts_with('#') && (text.size() == 4 || text.size() == 7 || text.size() == 9) &&
           text.find_first_not_of("0123456789abcdefABCDEF", 1) == text.npos;
}

} // namespace

Theme::Theme(const Node& document)
{
    if (const Node* found = document.Find("colors"))
        colors = *found;
    if (const Node* found = document.Find("styles"))
        styles = *found;
}

std::optional<std::string> Theme::FindColor(std::string_view text, int depth) const
{
    if (const size_t space = text.rfind(' '); space != text.npos && text.ends_with('%')) {
        const auto color = FindColor(text.substr(0, space), depth);
        const auto percent = colors.Scalar(std::string(text.substr(space + 1, text.size() - space - 2))).AsNumber();
        if (!color || !percent)
            return std::nullopt;
        // The share becomes the last byte: 50% is 127.5, which is rounded to 128 and written as
        // 80. The first seven characters leave out an opacity that the colour already had, so a
        // new one replaces it.
        return fmt::format("{}{:02x}", color->substr(0, 7), std::lround(std::clamp(*percent, 0.0, 100.0) * 255 / 100));
    }
    if (IsHexColor(text))
        return text.size() == 4 ? fmt::format("#{0}{0}{1}{1}{2}{2}", text[1], text[2], text[3]) : std::string(text);
    const Node* named = colors.Find(text);
    return named && depth < LONGEST_CHAIN ? FindColor(named->text, depth + 1) : std::nullopt;
}

std::string Theme::Color(const Node& value) const
{
    if (const auto color = FindColor(value.Text()))
        return *color;
    value.FailUnknown("colour", value.text, colors.Keys());
}

Node Theme::Style(const Node& name, int depth) const
{
    const Node* style = styles.Find(name.Text());
    if (!style)
        name.FailUnknown("style", name.text, styles.Keys());
    if (depth == LONGEST_CHAIN)
        name.Fail("this style builds on itself");

    // The base comes first, so that the style's own fields are merged onto it. The link to the
    // base stays out of the result.
    const Node* base = style->Find("style");
    Node fields = base ? Style(*base, depth + 1) : style->Empty(Node::MAP);
    for (const Node& field : style->Entries())
        if (&field != base)
            fields.Merge(field);
    return fields;
}

} // namespace Pack
