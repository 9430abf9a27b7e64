#pragma once
// What is said about an object's rectangle in words (left, width, fill, ...), and the anchors that follow from it.
// content/README.md has the rules.

#include "pack/language/Yaml.h"

#include <array>

namespace Pack {

class Rectangle
{
public:
    static const std::vector<std::string_view>& Words();

    // Takes what one piece or its user says. Throws Mistake.
    void Say(const std::vector<Node>& words);

    // What `rect` says, or true once any other word has been said; none leaves it to the object's neighbours.
    std::optional<bool> IsWanted() const { return isWanted; }

    Node Fields(const Node& place) const; // of a RectTransform

    std::optional<double> Grow() const { return grow; }

private:
    struct Length
    {
        double share = 0; // of the parent
        double units = 0;
    };

    // One axis. The low edge is the left or the bottom one.
    struct Span
    {
        std::optional<Length> low;
        std::optional<Length> high;
        std::optional<Length> shift;
        std::optional<Length> size;
        std::optional<double> pivot;

        void LayOver(Span& under) const;
    };

    static Length ReadLength(const Node& value);
    void Read(const Node& word, std::array<Span, 2>& said);

    std::array<Span, 2> axes;
    std::optional<double> grow;
    std::optional<bool> isWanted;
};

} // namespace Pack
