#pragma once
// The colours and text styles of content/theme.yaml, by name.

#include "pack/language/Yaml.h"

namespace Pack {

class Theme
{
public:
    static constexpr std::string_view FILE_NAME = "theme.yaml";

    Theme() = default;
    explicit Theme(const Node& document);

    // Returns the colour that the text names or spells, as "#rrggbb" or "#rrggbbaa". An opacity may follow: "amber
    // 50%". No value if the text isn't a colour.
    std::optional<std::string> FindColor(std::string_view text) const { return FindColor(text, 0); }
    std::string Color(const Node& value) const; // throws Mistake

    // The fields of the text style, with those of the style on which it is based. Throws Mistake.
    Node Style(const Node& name) const { return Style(name, 0); }

    const Node& Colors() const { return colors; }
    const Node& Styles() const { return styles; }

private:
    std::optional<std::string> FindColor(std::string_view text, int depth) const;
    Node Style(const Node& name, int depth) const;

    Node colors;
    Node styles;
};

} // namespace Pack
