/*
 * Turns the keys of a JSON map or list into WrittenKeys and hands them to a reader, sorted by
 * time. ReadKeys takes each time from the map's key or the list's first element, then ReadKey
 * flattens the rest into single values and splits off a closing ease. Numbers relies on that ease
 * being gone when a reader asks for plain numbers.
 */
#include "animation/WrittenKeys.h"

#include <fmt/format.h>

#include <charconv>
#include <sstream>

namespace Engine {

namespace {

// The whole word has to be a finite number: "0.5" passes, while "12px", "nan", "1e99" and an empty
// word give none.
std::optional<float> NumberIn(std::string_view word)
{
    float number = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    const bool isNumber = error == std::errc() && end == word.data() + word.size() && std::isfinite(number);
    return isNumber ? std::optional(number) : std::nullopt;
}

// Nested lists are unrolled in order. The text "1 0.5 x" becomes 1, 0.5 and the word "x"; a blank
// text adds nothing.
void Flatten(const Json::Value& value, boost::json::array& into)
{
    if (const auto* list = value.if_array()) {
        for (const Json::Value& element : *list)
            Flatten(element, into);
    } else if (const auto* text = value.if_string()) {
        std::istringstream words{std::string(*text)};
        for (std::string word; words >> word;) {
            const std::optional<float> number = NumberIn(word);
            into.push_back(number ? Json::Value(*number) : Json::Value(boost::json::string(word)));
        }
    } else {
        into.push_back(value);
    }
}

} // namespace

std::vector<float> WrittenKey::Numbers() const
{
    std::vector<float> numbers;
    for (const Json::Value& value : values) {
        // ReadKey has already removed a valid ease, so a word behind a first value is reported as
        // an unknown one, together with the known names.
        if (value.is_string() && !numbers.empty()) {
            std::vector<std::string_view> eases;
            for (const Json::EnumName& entry : EnumNames(Ease()))
                eases.push_back(entry.name);
            throw Json::UnknownName("ease", value.get_string(), eases);
        }
        numbers.push_back(value.is_bool() ? float(value.get_bool()) : Json::Read<float>(value));
    }
    return numbers;
}

WrittenKey ReadKey(float time, const Json::Value& value)
{
    WrittenKey key{.time = time};
    Flatten(value, key.values);
    // A word that stands alone is the key's value, never its ease.
    if (key.values.size() > 1 && key.values.back().is_string())
        key.ease = EaseNamed(key.values.back().get_string());
    if (key.ease)
        key.values.pop_back();
    return key;
}

float ReadKeyTime(std::string_view text)
{
    if (const std::optional<float> time = NumberIn(text))
        return *time;
    throw Json::Error(fmt::format("\"{}\" is no time", text));
}

void ReadKeys(const Json::Value& json, const std::function<void(const WrittenKey&)>& reader)
{
    std::vector<std::pair<std::string, WrittenKey>> keys;
    if (const auto* map = json.if_object()) {
        for (const auto& entry : *map)
            keys.emplace_back(entry.key(), ReadKey(ReadKeyTime(entry.key()), entry.value()));
    } else {
        for (const auto& list : Json::Read<std::vector<std::vector<Json::Value>>>(json)) {
            if (list.size() < 2)
                throw Json::Error("a key needs a time and a value");
            const boost::json::array value(list.begin() + 1, list.end());
            // Named by its place in the list as written, counted from 0, because the sorting below
            // changes the order.
            keys.emplace_back(fmt::format("[{}]", keys.size()), ReadKey(Json::Read<float>(list[0]), value));
        }
    }
    // Keys of equal time, such as "1" and "1.0", keep the order in which they were written.
    std::ranges::stable_sort(keys, {}, [](const auto& entry) { return entry.second.time; });
    for (const auto& [step, key] : keys) {
        try {
            reader(key);
        } catch (Json::Error& error) {
            error.Within(step);
            throw;
        }
    }
}

} // namespace Engine
