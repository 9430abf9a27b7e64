#pragma once
// A colour for each number from 0 to 1, interpolated between keys. Before the first key and after the last it stays at
// their colours. Without keys it is opaque white. Evaluating allocates nothing.
//
// In JSON:
//
//     "#ffcc00"                                      constant
//     ["#ffffff", "#ff8800", "#ff000000"]            evenly spaced
//     {"0": "#ffffff00", "0.2": "#ffffff"}           by time; also as [[0, "#ffffff00"], [0.2, "#ffffff"]]
//     {"color": ["#ffffff", "#ff0000"], "alpha": {"0": 1, "1": 0}}        colour and opacity separately

#include "engine/Math.h"
#include "json/Json.h"

#include <vector>

namespace Engine {

struct Gradient
{
    struct ColorKey
    {
        float time = 0;
        Color color; // its alpha is ignored
        bool operator==(const ColorKey&) const = default;
    };
    struct AlphaKey
    {
        float time = 0;
        float alpha = 1;
        bool operator==(const AlphaKey&) const = default;
    };

    // Both lists are sorted by time.
    std::vector<ColorKey> colorKeys;
    std::vector<AlphaKey> alphaKeys;

    static Gradient Constant(Color color);
    static Gradient Between(Color from, Color to);

    Color Evaluate(float time) const;
    void AddKey(float time, Color color); // `time` must not lie before the last key

    bool operator==(const Gradient&) const = default;
};

} // namespace Engine

template <> struct Json::Codec<Engine::Gradient>
{
    static void Read(const Value& json, Engine::Gradient& into, const ReadOptions& options);
    static Value Write(const Engine::Gradient& gradient, const WriteOptions& options);
};
