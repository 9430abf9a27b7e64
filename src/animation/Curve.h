#pragma once
// A number that changes over time, given by keys. Before the first key and after the last it stays at their values;
// without keys it is 0. Evaluating allocates nothing.
//
// In JSON:
//
//     0.5                                       constant
//     "out-back"                                from (0, 0) to (1, 1) with that ease
//     {"0": 0, "0.3": "1.2 out", "1": 1}        values by time; a word is the ease on the way (none: straight)
//     [[0, 0], [0.3, 1.2, "out"], [1, 1]]       as above, but two keys may have the same time
//     [[0, 0, 0, 2], [1, 1, 0, 0]]              time, value, and the slopes before and after the key

#include "animation/Ease.h"
#include "json/Json.h"

#include <vector>

namespace Engine {

struct CurveKey
{
    float time = 0;
    float value = 0;
    float inTangent = 0; // value per time
    float outTangent = 0;
    std::optional<Ease> ease; // for the way to this key; without one the tangents make a cubic Hermite arc

    bool operator==(const CurveKey&) const = default;
};

struct Curve
{
    std::vector<CurveKey> keys; // in the order of their times

    static Curve Constant(float value, float from = 0, float to = 1);
    static Curve Linear(float time0, float value0, float time1, float value1);
    static Curve EaseInOut(float time0, float value0, float time1, float value1); // flat at both ends

    float Evaluate(float time) const;
    float EndTime() const { return keys.empty() ? 0 : keys.back().time; }
    bool IsEmpty() const { return keys.empty(); }
    void AddKey(const CurveKey& key); // puts the key in its place, after others of the same time

    bool operator==(const Curve&) const = default;
};

} // namespace Engine

template <> struct Json::Codec<Engine::Curve>
{
    static void Read(const Value& json, Engine::Curve& into, const ReadOptions& options);
    static Value Write(const Engine::Curve& curve, const WriteOptions& options);
};
