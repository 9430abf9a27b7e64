#pragma once
// A description's words about an object's rectangle (left, width, fill, ...), and the anchors that follow from them.
// content/README.md has the rules.

#include "pack/language/Yaml.h"

#include <array>

namespace Pack {

class Rectangle
{
public:
    static const std::vector<std::string_view>& Words();

    // Adds the words of a piece, or of the description that uses the piece. Later words replace earlier ones. Throws
    // Mistake.
    void Say(const std::vector<Node>& words);

    // Whether the description wants a rectangle for the object: false after `rect: false`, true after any other word.
    // Null if there were no words; the object's components, parent and children then decide.
    std::optional<bool> IsWanted() const { return isWanted; }

    Node Fields(const Node& place) const; // the fields of the RectTransform

    std::optional<double> Grow() const { return grow; }

private:
    struct Length
    {
        double share = 0; // a share of the parent's size, which is added to `units`
        double units = 0;
    };

    // The extent along one axis. Its low edge is the left or the bottom one.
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
