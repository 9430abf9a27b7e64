#include "animation/Ease.h"

#include "engine/Math.h"

namespace Engine {

namespace {

float BounceIn(float t)
{
    // Four arcs of one parabola. As t grows, each is four times as high as the one before.
    const float x = (1 - t) * 2.75f;
    const auto arc = [x](float middle, float height) { return height - (x - middle) * (x - middle); };
    return x < 1 ? arc(0, 1) : x < 2 ? arc(1.5f, 0.25f) : x < 2.5f ? arc(2.25f, 0.0625f) : arc(2.625f, 0.015625f);
}

// The IN function of each group of three in the enumeration. Eased makes OUT and IN_OUT from it.
constexpr float (*EaseFamilies[])(float) = {
    [](float t) { return t * t; },
    [](float t) { return 1 - std::cos(t * PI / 2); },
    [](float t) { return t * t; },
    [](float t) { return t * t * t; },
    [](float t) { return t * t * t * t; },
    [](float t) { return (std::exp2(10 * t) - 1) / 1023; },
    [](float t) { return 1 - std::sqrt(1 - t * t); },
    [](float t) { return t * t * (2.70158f * t - 1.70158f); }, // first goes back by a tenth
    [](float t) { return (std::exp2(10 * t) - 1) / 1023 * std::cos((1 - t) * PI * 20 / 3); },
    BounceIn,
};

float Punch(float t)
{
    constexpr float FIRST_PEAK = 0.7064f;
    return std::sin(t * PI * 3) * (1 - t) * (1 - t) / FIRST_PEAK;
}

} // namespace

float Eased(Ease ease, float t)
{
    if (t <= 0 || t >= 1)
        return t >= 1 && ease != Ease::PUNCH ? 1 : 0;
    if (ease == Ease::LINEAR)
        return t;
    if (ease >= Ease::STEP)
        return ease == Ease::PUNCH ? Punch(t) : 0;
    const int index = static_cast<int>(ease) - static_cast<int>(Ease::IN);
    const auto in = EaseFamilies[index / 3];
    if (index % 3 == 0)
        return in(t);
    if (index % 3 == 1)
        return 1 - in(1 - t);
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

std::optional<Ease> EaseNamed(std::string_view name)
{
    const auto plain = [](unsigned char letter) { return letter == '-' ? '_' : std::toupper(letter); };
    for (const Json::EnumName& entry : EnumNames(Ease()))
        if (std::ranges::equal(name, entry.name, {}, plain, plain))
            return static_cast<Ease>(entry.value);
    return std::nullopt;
}

} // namespace Engine
