/*
 * Keeps colour and opacity as two separate lists of keys and joins them only when a colour is
 * asked for. Reading accepts several short forms, which all end up as such keys; writing always
 * gives the full form with both lists. Lookup is by bisection, so both lists have to stay sorted
 * by time.
 */
#include "animation/Gradient.h"

#include "animation/Curve.h"
#include "animation/WrittenKeys.h"
#include "engine/scene/Codecs.h"

namespace Engine {

namespace {

// Serves both lists: `value` selects the member to interpolate, `none` is the result without keys.
// As `next` is strictly later than `time`, the two keys around it never have the same time, and
// two keys at one time make a hard edge.
template <class Key, class T> T BetweenKeys(const std::vector<Key>& keys, T Key::*value, float time, T none)
{
    if (keys.empty())
        return none;
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (next == keys.begin())
        return keys.front().*value;
    const Key& from = *(next - 1);
    return next == keys.end() ? from.*value : Lerp(from.*value, *next.*value, InverseLerp(from.time, next->time, time));
}

Gradient ReadColorKeys(const Json::Value& json)
{
    const auto* list = json.if_array();
    // A list that starts with a number is one colour given by its components, not a list of keys.
    if (json.is_string() || (list && !list->empty() && list->front().is_number()))
        return Gradient::Constant(Json::Read<Color>(json));
    Gradient gradient;
    if (list && std::ranges::all_of(*list, &Json::Value::is_string)) {
        // The count of keys so far is the index of this colour, so three colours get the times 0,
        // 0.5 and 1. An empty list leaves the gradient without keys.
        for (const Json::Value& color : *list)
            gradient.AddKey(InverseLerp(0, float(list->size() - 1), float(gradient.colorKeys.size())),
                            Json::Read<Color>(color));
        return gradient;
    }
    // A single value is a colour by itself, such as a string. Several values are the components of
    // one colour.
    ReadKeys(json, [&](const WrittenKey& key) {
        gradient.AddKey(key.time, Json::Read<Color>(key.values.size() == 1 ? key.values[0] : key.values));
    });
    return gradient;
}

} // namespace

Gradient Gradient::Constant(Color color)
{
    return Between(color, color);
}

Gradient Gradient::Between(Color from, Color to)
{
    Gradient gradient;
    gradient.AddKey(0, from);
    gradient.AddKey(1, to);
    return gradient;
}

Color Gradient::Evaluate(float time) const
{
    time = Clamp01(time);
    return BetweenKeys(colorKeys, &ColorKey::color, time, Color::White())
        .WithAlpha(BetweenKeys(alphaKeys, &AlphaKey::alpha, time, 1.f));
}

void Gradient::AddKey(float time, Color color)
{
    // The opacity goes only into its own list, so that "alpha" in a file can replace it without
    // touching the colours.
    colorKeys.push_back({time, color.WithAlpha(1)});
    alphaKeys.push_back({time, color.a});
}

} // namespace Engine

void Json::Codec<Engine::Gradient>::Read(const Value& json, Engine::Gradient& into, const ReadOptions&)
{
    const auto* map = json.if_object();
    const Value* color = map ? map->if_contains("color") : nullptr;
    const Value* alpha = map ? map->if_contains("alpha") : nullptr;
    if (!color && !alpha) {
        into = Engine::ReadColorKeys(json);
        return;
    }
    // One of the two was found, so `map` isn't null here. An object with neither was taken as
    // colours by time above.
    if (map->size() != size_t(!!color + !!alpha))
        throw Error("keys other than \"color\" and \"alpha\"");
    into = color ? Engine::ReadColorKeys(*color) : Engine::Gradient();
    if (!alpha)
        return;
    // Drops the opacities that came with the colours. A plain number as "alpha" becomes two equal
    // keys, at 0 and 1.
    into.alphaKeys.clear();
    for (const Engine::CurveKey& key : Json::Read<Engine::Curve>(*alpha).keys)
        into.alphaKeys.push_back({key.time, key.value});
}

Json::Value Json::Codec<Engine::Gradient>::Write(const Engine::Gradient& gradient, const WriteOptions&)
{
    boost::json::array colors, alphas;
    for (const auto& key : gradient.colorKeys)
        colors.push_back(boost::json::array{key.time, key.color.r, key.color.g, key.color.b});
    for (const auto& key : gradient.alphaKeys)
        alphas.push_back(boost::json::array{key.time, key.alpha});
    return boost::json::object{{"color", colors}, {"alpha", alphas}};
}
