// Values as JSON text and as the query part of an address, and the differences between two values.

#include "json/Json.h"

#include <fmt/format.h>

#include <cmath>

namespace Json {

namespace {

// Copies unescaped text in whole runs; done marks the first byte not yet written. At a quote,
// backslash or control character it appends the run before it, then the escape, and moves done
// past it. The last run follows the loop. Bytes from 0x80 up pass unchanged, so UTF-8 text stays
// as it is.
void PrintString(std::string& out, std::string_view text)
{
    out += '"';
    size_t done = 0;
    for (size_t at = 0; at < text.size(); ++at) {
        // The cast matters where char is signed: bytes from 0x80 up would be negative, count as
        // below 0x20 and be escaped.
        auto c = static_cast<unsigned char>(text[at]);
        if (c >= 0x20 && c != '"' && c != '\\')
            continue;
        out.append(text, done, at - done);
        done = at + 1;
        constexpr std::string_view PLAIN = "\"\\\n\r\t\b\f", LETTERS = "\"\\nrtbf";
        if (auto found = PLAIN.find(text[at]); found != PLAIN.npos)
            out += {'\\', LETTERS[found]};
        else
            fmt::format_to(std::back_inserter(out), "\\u{:04x}", c);
    }
    out.append(text, done);
    out += '"';
}

// Prints the fewest digits that read back as the same number: 0.1, 7.0. Infinity and NaN become null.
void PrintDouble(std::string& out, double number)
{
    if (!std::isfinite(number)) {
        out += "null";
        return;
    }
    size_t start = out.size();
    fmt::format_to(std::back_inserter(out), "{}", number);
    // The search begins at start because out already holds earlier output, whose dots or letters
    // would count otherwise. 7 has neither sign and becomes 7.0, so it reads back as a double,
    // while 1e+20 stays.
    if (out.find_first_of(".e", start) == out.npos)
        out += ".0";
}

// Walks a value recursively and appends to a string owned by the caller, which must outlive the
// printer. depth is the number of arrays and objects now open.
struct Printer
{
    std::string& out;
    bool indented;
    size_t depth = 0;

    void NewLine()
    {
        if (!indented)
            return;
        out += '\n';
        out.append(depth * 2, ' ');
    }

    // Shared by arrays and objects; print writes one item and may come back here for nested ones.
    // The comma goes before each item but the first, so none trails.
    template <class Items, class Print> void PrintItems(char open, char close, const Items& items, Print print)
    {
        out += open;
        ++depth;
        bool first = true;
        for (const auto& item : items) {
            if (!first)
                out += ',';
            first = false;
            NewLine();
            print(item);
        }
        // Lowered before the last line break, so that the closing bracket lines up with the line
        // that opened it. Empty items get no break and print as [] or {}.
        --depth;
        if (!items.empty())
            NewLine();
        out += close;
    }

    void Print(const Value& value)
    {
        switch (value.kind()) {
        case boost::json::kind::null:
            out += "null";
            break;
        case boost::json::kind::bool_:
            out += value.get_bool() ? "true" : "false";
            break;
        case boost::json::kind::int64:
            out += fmt::format_int(value.get_int64()).c_str();
            break;
        case boost::json::kind::uint64:
            out += fmt::format_int(value.get_uint64()).c_str();
            break;
        case boost::json::kind::double_:
            PrintDouble(out, value.get_double());
            break;
        case boost::json::kind::string:
            PrintString(out, value.get_string());
            break;
        case boost::json::kind::array:
            PrintItems('[', ']', value.get_array(), [this](const Value& element) { Print(element); });
            break;
        case boost::json::kind::object:
            PrintItems('{', '}', value.get_object(), [this](const auto& member) {
                PrintString(out, member.key());
                out += indented ? ": " : ":";
                Print(member.value());
            });
            break;
        }
    }
};

// Works byte by byte, so a character of several bytes gives several escapes: é in UTF-8 becomes
// %C3%A9. A space becomes %20, not a plus sign.
void PrintPercentEncoded(std::string& out, std::string_view text)
{
    for (char c : text) {
        bool plain = (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') ||
                     std::string_view("-_.~").find(c) != std::string_view::npos;
        if (plain)
            out += c;
        else
            fmt::format_to(std::back_inserter(out), "%{:02X}", static_cast<unsigned char>(c));
    }
}

// Differs from the JSON text: strings have no quotes, flags are capitalised and null is empty.
// Integers, arrays and objects still go through ToText.
std::string QueryValue(const Value& value)
{
    if (value.is_bool())
        return value.get_bool() ? "True" : "False";
    if (value.is_string())
        return std::string(value.get_string());
    // Fifteen significant digits hide rounding noise: 0.1 + 0.2 gives 0.3, and 7.0 gives 7.
    if (value.is_double())
        return fmt::format("{:.15G}", value.get_double());
    return value.is_null() ? "" : ToText(value);
}

// Gives the path, such as "rewards[2].id" (or "here" for the value itself), and both values.
std::string Describe(const std::string& path, const Value* a, const Value* b)
{
    // A null pointer means that this side has no such member or element; a JSON null that is
    // present prints as null instead.
    auto text = [](const Value* value) { return value ? ToText(*value) : "nothing"; };
    return fmt::format("{}: {} against {}", path.empty() ? "here" : path, text(a), text(b));
}

// Searches depth first and returns the description of the first difference, or an empty string if
// there is none. Either pointer may be null, for a part that only the other side has.
std::string FindDifference(const std::string& path, const Value* a, const Value* b)
{
    if (a && b && *a == *b)
        return "";
    if (a && b && a->is_object() && b->is_object()) {
        // No dot goes before a name at the top, so the path reads rewards and not .rewards.
        const auto pathOf = [&](std::string_view name) {
            return fmt::format("{}{}{}", path, path.empty() ? "" : ".", name);
        };
        for (const auto& member : a->get_object())
            if (auto found =
                    FindDifference(pathOf(member.key()), &member.value(), b->get_object().if_contains(member.key()));
                !found.empty())
                return found;
        // The loop above goes through a's members only, so those that just b has are looked for
        // here. Members are matched by name, and their order makes no difference.
        for (const auto& member : b->get_object())
            if (!a->get_object().contains(member.key()))
                return Describe(pathOf(member.key()), nullptr, &member.value());
    }
    // Runs to the longer length, where if_contains gives null past the end of the shorter array:
    // [1,2] against [1] yields "[1]: 2 against nothing".
    if (a && b && a->is_array() && b->is_array())
        for (size_t index = 0; index < std::max(a->get_array().size(), b->get_array().size()); ++index)
            if (auto found = FindDifference(fmt::format("{}[{}]", path, index), a->get_array().if_contains(index),
                                            b->get_array().if_contains(index));
                !found.empty())
                return found;
    // Reached when one side is absent, the kinds differ or two plain values are unequal.
    return Describe(path, a, b);
}

} // namespace

std::string ToText(const Value& value, Layout layout)
{
    std::string text;
    Printer{text, layout == Layout::INDENTED}.Print(value);
    return text;
}

// Anything but an object gives an empty string. Nested values are turned to text first and then
// encoded as a whole: {"a":1,"b":null} becomes a=1&b=.
std::string ToQuery(const Value& object)
{
    std::string query;
    if (const auto* members = object.if_object())
        for (const auto& member : *members) {
            // The equals sign is written for each member, so the query can't be empty after the
            // first one, even if its name and value are.
            if (!query.empty())
                query += '&';
            PrintPercentEncoded(query, member.key());
            query += '=';
            PrintPercentEncoded(query, QueryValue(member.value()));
        }
    return query;
}

std::string Difference(const Value& a, const Value& b)
{
    return FindDifference("", &a, &b);
}

} // namespace Json
