/*
 * Finds the two keys around a time and interpolates between them, and converts such keys from and
 * to JSON. Evaluate searches by bisection, so whatever fills `keys` must leave them sorted by
 * time. The stretch between two keys follows the ease of the later one; only if that has none do
 * the tangents at its two ends count.
 */
#include "animation/Curve.h"

#include "animation/WrittenKeys.h"
#include "engine/Math.h"

namespace Engine {

Curve Curve::Constant(float value, float from, float to)
{
    return {{{from, value}, {to, value}}};
}

Curve Curve::Linear(float time0, float value0, float time1, float value1)
{
    // Keys at the same time would divide by 0. The two outer slopes stay 0, as Evaluate never uses
    // them.
    const float slope = time0 == time1 ? 0 : (value1 - value0) / (time1 - time0);
    return {{{time0, value0, 0, slope}, {time1, value1, slope, 0}}};
}

Curve Curve::EaseInOut(float time0, float value0, float time1, float value1)
{
    return {{{time0, value0}, {time1, value1}}};
}

float Curve::Evaluate(float time) const
{
    if (keys.empty())
        return 0;
    // The first key strictly later than `time`. Of two keys at the same time, the second therefore
    // counts from that time on, which makes a jump, and `span` below can't be 0.
    const auto next = std::ranges::upper_bound(keys, time, {}, &CurveKey::time);
    if (next == keys.begin())
        return next->value;
    const CurveKey& from = *(next - 1);
    if (next == keys.end())
        return from.value;
    const float span = next->time - from.time;
    const float t = (time - from.time) / span;
    if (next->ease)
        return LerpUnclamped(from.value, next->value, Eased(*next->ease, t));
    const float rest = 1 - t;
    // A cubic Hermite arc: the smooth step has flat ends, the other term adds the slopes.
    // Linear(0, 0, 2, 4) at 0.5 has t = 0.25 and gives 0.625 + 0.375 = 1, which is on the straight
    // line.
    return SmoothStep(from.value, next->value, t) + span * t * rest * (rest * from.outTangent - t * next->inTangent);
}

void Curve::AddKey(const CurveKey& key)
{
    keys.insert(std::ranges::upper_bound(keys, key.time, {}, &CurveKey::time), key);
}

} // namespace Engine

void Json::Codec<Engine::Curve>::Read(const Value& json, Engine::Curve& into, const ReadOptions&)
{
    using namespace Engine;
    if (const auto ease = json.is_string() ? EaseNamed(json.get_string()) : std::nullopt) {
        into = {{{0, 0}, {1, 1, 0, 0, ease}}};
    } else if (!json.is_structured()) {
        into = Curve::Constant(Json::Read<float>(json));
    } else {
        into = {};
        // A lone value without an ease must become LINEAR, since tangents of 0 would slow down at
        // both keys.
        ReadKeys(json, [&](const WrittenKey& key) {
            const std::vector<float> numbers = key.Numbers();
            if (numbers.size() == 1)
                into.keys.push_back({key.time, numbers[0], 0, 0, key.ease.value_or(Ease::LINEAR)});
            else if (numbers.size() == 3)
                into.keys.push_back({key.time, numbers[0], numbers[1], numbers[2], key.ease});
            else
                throw Error("a key has a value, or a value and two slopes");
        });
    }
}

Json::Value Json::Codec<Engine::Curve>::Write(const Engine::Curve& curve, const WriteOptions&)
{
    boost::json::array keys;
    for (const Engine::CurveKey& key : curve.keys) {
        boost::json::array written{key.time, key.value, key.inTangent, key.outTangent};
        if (key.ease)
            written.push_back(Json::Write(*key.ease, {.enums = EnumForm::NAME}));
        keys.push_back(std::move(written));
    }
    return keys;
}
