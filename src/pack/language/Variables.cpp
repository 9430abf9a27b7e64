/*
 * Replaces variables and calculations in the texts and keys of a node tree, and returns a new
 * tree. Substitute walks the tree and gives each text with a $ to a Substitution, which consumes
 * `rest` from the front. Its Sum, Product and Operand call each other by precedence, and each
 * begins where the one before it stopped in `rest`.
 */
#include "pack/language/Variables.h"

#include <fmt/format.h>

#include <charconv>

namespace Pack {

namespace {

// Replaces the variables in one text, from left to right.
class Substitution
{
public:
    Substitution(std::string_view text, const Node& place, const Variables& variables)
        : rest(text), place(place), variables(variables)
    {
    }

    Node Run()
    {
        Node result = place;
        result.text.clear();
        for (bool isFirst = true; !rest.empty(); isFirst = false) {
            // "$5" is no variable and stays as it is, while "$$" gives a single $.
            const bool isVariable = rest.size() > 1 && rest[0] == '$' && (rest[1] == '(' || BeginsName(rest[1]));
            if (!isVariable) {
                result.text += rest[0];
                rest.remove_prefix(rest.starts_with("$$") ? 2 : 1);
                continue;
            }
            rest.remove_prefix(1);
            Node value = Operand();
            // A text that is nothing but one variable becomes the value itself, which may be a map
            // or list. In quotes or beside other text, the value is inserted as text.
            if (isFirst && rest.empty() && !place.isQuoted) {
                value.key = place.key;
                value.keyFile = place.file;
                value.keyLine = place.line;
                return value;
            }
            if (value.kind != Node::NONE)
                result.text += value.Text();
        }
        return result;
    }

private:
    static bool BeginsName(char letter) { return std::isalpha(static_cast<unsigned char>(letter)); }

    bool Take(char sign)
    {
        // Spaces are skipped even if the sign isn't there, so that Operand finds a name or number
        // at the front.
        while (rest.starts_with(' '))
            rest.remove_prefix(1);
        const bool isThere = rest.starts_with(sign);
        rest.remove_prefix(isThere);
        return isThere;
    }

    // Ten digits hide the rounding of binary fractions: 0.1 + 0.2 gives "0.3".
    Node Computed(double number) const { return place.Scalar(fmt::format("{:.10g}", number)); }

    // Works from left to right, so 10 - 4 - 3 is 3. Number() is called only if a sign follows, so
    // a lone value in brackets can be a map or list.
    Node Sum()
    {
        Node value = Product();
        while (true) {
            if (Take('+'))
                value = Computed(value.Number() + Product().Number());
            else if (Take('-'))
                value = Computed(value.Number() - Product().Number());
            else
                return value;
        }
    }

    Node Product()
    {
        Node value = Operand();
        while (true) {
            if (Take('*'))
                value = Computed(value.Number() * Operand().Number());
            else if (Take('/'))
                value = Computed(value.Number() / Operand().Number());
            else if (Take('%'))
                value = Computed(std::fmod(value.Number(), Operand().Number()));
            else
                return value;
        }
    }

    Node Operand()
    {
        if (Take('-'))
            return Computed(-Operand().Number());
        if (Take('(')) {
            Node value = Sum();
            if (!Take(')'))
                place.Fail("a bracket is missing after $(");
            return value;
        }
        // Inside brackets the $ can be left out: $($n + 1) equals $(n + 1).
        Take('$');
        if (!rest.empty() && BeginsName(rest[0]))
            return Variable();

        double number = 0;
        const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), number);
        if (error != std::errc())
            place.Fail(fmt::format("can't calculate \"{}\"", rest));
        rest.remove_prefix(end - rest.data());
        return Computed(number);
    }

    // Takes the longest name that is known: "$color_top" finds `color` if there is no `color_top`.
    Node Variable()
    {
        const auto end = std::ranges::find_if(rest, [](unsigned char c) { return !std::isalnum(c) && c != '_'; });
        const std::string_view whole(rest.begin(), end);
        for (std::string_view name = whole;; name = name.substr(0, name.rfind('_'))) {
            if (const auto found = variables.find(name); found != variables.end()) {
                // Only the part that was found is taken: if `color` is "red", "$color_top" becomes
                // "red_top".
                rest.remove_prefix(name.size());
                return found->second;
            }
            if (name.find('_') == name.npos)
                place.Fail(fmt::format("${} is no parameter here", whole));
        }
    }

    std::string_view rest;
    const Node& place;
    const Variables& variables;
};

// A node with `repeat` gets its counters only when it is repeated. Until then $i, $n and $item stay in the text, since
// each is replaced by itself.
Variables WithWaitingCounters(Variables variables, const Node& place)
{
    // The brackets keep the name apart from what follows: "$(i)2" must not turn into "$i2". They
    // also hide the counters of an outer repeat, so that the inner one can fill in its own.
    for (const char* name : {"i", "n", "item"})
        variables[name] = place.Scalar(fmt::format("$({})", name));
    return variables;
}

} // namespace

Node Substitute(const Node& node, const Variables& variables)
{
    if (node.kind == Node::SCALAR)
        return node.text.find('$') == node.text.npos ? node : Substitution(node.text, node, variables).Run();

    Node result = node.Empty(node.kind).WithKey(node.key);
    for (const Node& item : node.items) {
        const bool isRepeated = item.Find("repeat");
        const Variables& visible = isRepeated ? WithWaitingCounters(variables, item) : variables;
        result.items.push_back(Substitute(item, visible));
        // Substitute doesn't replace the key of the node that it is given, so this is done here
        // for the items. For the topmost node it is left to the caller.
        result.items.back().key = SubstituteKey(item, visible);
    }
    return result;
}

std::string SubstituteKey(const Node& node, const Variables& variables)
{
    if (node.key.find('$') == node.key.npos)
        return node.key;
    return Substitute(node.Scalar(node.key), variables).Text();
}

} // namespace Pack
