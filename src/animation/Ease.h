#pragma once
// The ways in which a value can get from 0 to 1. Files name them in any letter case, with hyphens: "out-back".

#include "json/Fields.h"

#include <cstdint>
#include <optional>

namespace Engine {

// clang-format off
enum class Ease : uint8_t
{
    LINEAR,
    IN, OUT, IN_OUT, // the same as IN_QUAD, OUT_QUAD and IN_OUT_QUAD
    IN_SINE, OUT_SINE, IN_OUT_SINE,
    IN_QUAD, OUT_QUAD, IN_OUT_QUAD,
    IN_CUBIC, OUT_CUBIC, IN_OUT_CUBIC,
    IN_QUART, OUT_QUART, IN_OUT_QUART,
    IN_EXPO, OUT_EXPO, IN_OUT_EXPO,
    IN_CIRC, OUT_CIRC, IN_OUT_CIRC,
    IN_BACK, OUT_BACK, IN_OUT_BACK,
    IN_ELASTIC, OUT_ELASTIC, IN_OUT_ELASTIC,
    IN_BOUNCE, OUT_BOUNCE, IN_OUT_BOUNCE,
    STEP,  // stays at 0 until the very end
    PUNCH, // swings out to 1 and dies away: it ends at 0
};
JSON_ENUM(Ease, LINEAR, IN, OUT, IN_OUT, IN_SINE, OUT_SINE, IN_OUT_SINE, IN_QUAD, OUT_QUAD, IN_OUT_QUAD,
          IN_CUBIC, OUT_CUBIC, IN_OUT_CUBIC, IN_QUART, OUT_QUART, IN_OUT_QUART, IN_EXPO, OUT_EXPO, IN_OUT_EXPO,
          IN_CIRC, OUT_CIRC, IN_OUT_CIRC, IN_BACK, OUT_BACK, IN_OUT_BACK, IN_ELASTIC, OUT_ELASTIC, IN_OUT_ELASTIC,
          IN_BOUNCE, OUT_BOUNCE, IN_OUT_BOUNCE, STEP, PUNCH)
// clang-format on

// The progress at this share of the time, which is clamped. Some eases go beyond 0 and 1 on their way.
float Eased(Ease ease, float t);

std::optional<Ease> EaseNamed(std::string_view name);

} // namespace Engine
