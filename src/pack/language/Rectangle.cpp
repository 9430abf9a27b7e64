/*
 * Collects words about a rectangle per axis and turns them into anchors, pivot, position and size.
 * Say gathers the words of one layer in fresh spans, settles `fill`, rejects contradictions and
 * lays the result over what earlier layers left in `axes`. Fields then works out both edges of
 * each axis from that state. Index 0 is the horizontal axis and 1 the vertical one throughout.
 */
#include "pack/language/Rectangle.h"

#include <fmt/format.h>

#include <map>

namespace Pack {

namespace {

// A single number holds for both axes.
const Node& OnAxis(const Node& value, int axis)
{
    if (value.kind == Node::LIST && value.items.size() != 2)
        value.Fail(fmt::format("{} takes one number or two", value.key));
    return value.kind == Node::LIST ? value.items[axis] : value;
}

} // namespace

const std::vector<std::string_view>& Rectangle::Words()
{
    static const std::vector<std::string_view> words = {"left",   "right", "bottom", "top",   "x",    "y",   "width",
                                                        "height", "size",  "fill",   "pivot", "grow", "rect"};
    return words;
}

// "50%" becomes a share of 0.5 and "20" becomes 20 units; a single word never gives both.
Rectangle::Length Rectangle::ReadLength(const Node& value)
{
    if (value.Text().ends_with('%'))
        return {.share = value.Scalar(value.text.substr(0, value.text.size() - 1)).Number() / 100};
    return {.units = value.Number()};
}

void Rectangle::Read(const Node& word, std::array<Span, 2>& said)
{
    static const std::map<std::string_view, std::pair<int, std::optional<Length> Span::*>> lengths = {
        {"left", {0, &Span::low}},   {"right", {0, &Span::high}},  {"x", {0, &Span::shift}},
        {"width", {0, &Span::size}}, {"bottom", {1, &Span::low}},  {"top", {1, &Span::high}},
        {"y", {1, &Span::shift}},    {"height", {1, &Span::size}},
    };

    if (const auto found = lengths.find(word.key); found != lengths.end())
        said[found->second.first].*found->second.second = ReadLength(word);
    if (word.key == "grow")
        grow = word.Number();
    for (const int axis : {0, 1}) {
        Span& span = said[axis];
        // `width` and `height` win over `size` in either order: they overwrite it if they come
        // later, and it skips them if they came first. `size: [100, 40]` with `width: 60` makes 60
        // by 40.
        if (word.key == "size" && !span.size)
            span.size = ReadLength(OnAxis(word, axis));
        if (word.key == "pivot")
            span.pivot = OnAxis(word, axis).Number();
    }
}

void Rectangle::Span::LayOver(Span& under) const
{
    // Edges and shift are replaced together, so `right` in a later layer drops an earlier `left`.
    // A size laid over two edges clears them as well, since all three would contradict each other.
    if (low || high || shift || (size && under.low && under.high))
        std::tie(under.low, under.high, under.shift) = std::tie(low, high, shift);
    // Two new edges determine the size, so an earlier one is cleared. A single new edge keeps it:
    // `left: 10` over `width: 80` has both.
    if (size || (low && high))
        under.size = size;
    if (pivot)
        under.pivot = pivot;
}

void Rectangle::Say(const std::vector<Node>& words)
{
    std::array<Span, 2> said;
    for (const Node& word : words) {
        // The last word decides, so `width` after `rect: false` asks for a rectangle again.
        isWanted = word.key != "rect" || word.IsTrue();
        Read(word, said);
    }

    const auto fill = std::ranges::find(words, "fill", &Node::key);
    for (const int axis : {0, 1}) {
        Span& span = said[axis];
        // `fill` acts after all other words and gives way to them. With `fill: 10` and `left: 30`,
        // the margins are 30 and 10; with a `height`, the vertical axis isn't filled at all.
        if (fill != words.end() && !span.size) {
            const Length margin = fill->text == "true" ? Length() : ReadLength(OnAxis(*fill, axis));
            span.low = span.low.value_or(margin);
            span.high = span.high.value_or(margin);
        }
        if (span.low && span.high && span.size)
            words.front().Fail(axis == 0 ? "left, right and a width are one too many"
                                         : "top, bottom and a height are one too many");
        span.LayOver(axes[axis]);
    }
}

Node Rectangle::Fields(const Node& place) const
{
    Node fields = place.Empty(Node::MAP);
    // The order must match that of `values` below. Each list receives its x value first and then
    // its y value.
    for (const char* name : {"anchorMin", "anchorMax", "pivot", "anchoredPosition", "sizeDelta"})
        fields.items.push_back(place.Empty(Node::LIST).WithKey(name));

    for (const Span& span : axes) {
        // `from` and `to` are the rectangle's edges, measured from the parent's left or bottom edge: a share of the
        // parent's size plus a number of units.
        const Length size = span.size.value_or(Length());
        Length from = span.low.value_or(Length());
        // The high edge is given from the parent's far side, hence the subtraction. `left: 10` and
        // `right: 20` give edges at 0 plus 10 and 1 minus 20 units, so the size delta is -30 and
        // the position -5. Without any words, the rectangle fills the parent.
        Length to{1 - span.high.value_or(Length()).share, -span.high.value_or(Length()).units};
        double pivot = 0.5;
        if (span.low && !span.high) {
            to = {from.share + size.share, from.units + size.units};
            // Without a size, both edges coincide, and the pivot sits on the given edge.
            pivot = span.size ? 0.5 : 0;
        } else if (span.high && !span.low) {
            from = {to.share - size.share, to.units - size.units};
            pivot = span.size ? 0.5 : 1;
        } else if (!span.low && (span.size || span.shift)) {
            from = {0.5 - size.share / 2, -size.units / 2};
            to = {0.5 + size.share / 2, size.units / 2};
        }
        pivot = span.pivot.value_or(pivot);

        const Length shift = span.shift.value_or(Length());
        // The position is computed with the final pivot, so another pivot doesn't move the
        // rectangle. A shift moves both edges alike and leaves the size as it is.
        const double values[] = {from.share + shift.share, to.share + shift.share, pivot,
                                 from.units + pivot * (to.units - from.units) + shift.units, to.units - from.units};
        for (size_t i = 0; i < std::size(values); ++i)
            fields.items[i].items.push_back(place.Scalar(fmt::format("{:.7g}", values[i])));
    }
    return fields;
}

} // namespace Pack
