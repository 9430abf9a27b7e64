/*
 * Does the arithmetic behind colours, rectangles, rays, easing, angles and rotations, and keeps no
 * state between calls. Much of it rests on two helpers. Wrap folds a number into a range and
 * carries PingPong, DeltaAngle and ToEuler. Normalized turns a vector too short to have a
 * direction into zero, which AngleAxis and LookRotation then test for. Angles go in and come out
 * as degrees, and radians stay inside the functions.
 */
#include "engine/Math.h"

#include <fmt/format.h>
#include <glm/gtc/quaternion.hpp>

#include <charconv>

namespace Engine {

namespace {

constexpr float NO_LENGTH = 1e-6f;

uint32_t ColorByte(float part)
{
    // Adding a half rounds to the nearest byte, as the cast cuts off: 0.5 gives 127.5 + 0.5 = 128.
    return static_cast<uint32_t>(Clamp01(part) * 255 + 0.5f);
}

glm::vec3 AnyPerpendicular(const glm::vec3& direction)
{
    // The helper axis must not be nearly parallel to the direction, or the cross product would
    // shrink to nothing.
    const glm::vec3 other = std::abs(direction.z) < 0.9f ? glm::vec3(0, 0, -1) : glm::vec3(0, 1, 0);
    return glm::normalize(glm::cross(direction, other));
}

} // namespace

std::optional<Color> Color::Parse(std::string_view text)
{
    if (!text.starts_with('#'))
        return std::nullopt;
    text.remove_prefix(1);
    uint32_t number = 0;
    // The digits must reach the end of the text, so "#12x" fails here. An empty or overlong run of
    // digits gets through and is refused by its length below.
    if (std::from_chars(text.data(), text.data() + text.size(), number, 16).ptr != text.data() + text.size())
        return std::nullopt;
    // Doubles each digit: 0xabc becomes 0xaa0000 | 0xbb00 | 0xcc, that is 0xaabbcc.
    if (text.size() == 3)
        return Hex((number & 0xf00) * 0x1100 | (number & 0xf0) * 0x110 | (number & 0xf) * 0x11);
    if (text.size() == 6)
        return Hex(number);
    if (text.size() == 8)
        return Hex(number >> 8, float(number & 255) / 255);
    return std::nullopt;
}

uint32_t Color::Packed() const
{
    return ColorByte(r) | ColorByte(g) << 8 | ColorByte(b) << 16 | ColorByte(a) << 24;
}

std::string Color::ToHex() const
{
    return fmt::format("#{:02x}{:02x}{:02x}{:02x}", ColorByte(r), ColorByte(g), ColorByte(b), ColorByte(a));
}

Rect Rect::Intersection(const Rect& other) const
{
    const glm::vec2 min = glm::max(Min(), other.Min());
    // The outer max keeps the size from going negative: spans 0 to 2 and 5 to 7 give 5 to 5.
    return Between(min, glm::max(min, glm::min(Max(), other.Max())));
}

Rect Rect::Union(const Rect& other) const
{
    return Between(glm::min(Min(), other.Min()), glm::max(Max(), other.Max()));
}

std::optional<glm::vec3> Ray::HitPlane(const glm::vec3& point, const glm::vec3& normal) const
{
    const float approach = glm::dot(direction, normal);
    if (std::abs(approach) < NO_LENGTH)
        return std::nullopt;
    // Counted in lengths of the direction, which needn't be 1. Negative means that the plane lies
    // behind the origin.
    const float distance = glm::dot(point - origin, normal) / approach;
    return distance < 0 ? std::nullopt : std::optional(At(distance));
}

float InverseLerp(float from, float to, float value)
{
    return from == to ? 0 : Clamp01((value - from) / (to - from));
}

float SmoothStep(float from, float to, float t)
{
    t = Clamp01(t);
    return Lerp(from, to, t * t * (3 - 2 * t));
}

float Wrap(float value, float length)
{
    if (length <= 0)
        return 0;
    // floor rounds down for negative values too, so -30 in 360 becomes -30 + 360 = 330.
    const float rest = value - std::floor(value / length) * length;
    return rest >= 0 && rest < length ? rest : 0; // rounding may give the length itself, or a little less than 0
}

float PingPong(float value, float length)
{
    return length - std::abs(Wrap(value, 2 * length) - length);
}

float DeltaAngle(float from, float to)
{
    // From 350 to 10, the difference -340 wraps to 20. From 10 to 350 it is 340, which becomes
    // -20.
    const float turn = Wrap(to - from, 360);
    return turn > 180 ? turn - 360 : turn;
}

float LerpAngle(float from, float to, float t)
{
    return from + DeltaAngle(from, to) * Clamp01(t);
}

bool Approximately(float a, float b)
{
    return std::abs(a - b) <= 1e-6f * std::max({1.f, std::abs(a), std::abs(b)});
}

// The exact motion of a critically damped spring.
float SmoothDamp(float from, float to, float& velocity, float smoothSeconds, float stepSeconds)
{
    // The caller keeps the velocity between steps. From 0 to 10 at rest, with a smoothing time of
    // 1 and a step of 0.5, the rate is 2 and the new offset -20 * 0.368, so the result is about
    // 2.64.
    const float rate = 2 / std::max(smoothSeconds, 1e-4f);
    const float decay = std::exp(-rate * stepSeconds);
    const float offset = from - to;
    const float drift = (velocity + rate * offset) * stepSeconds;
    const float newOffset = (offset + drift) * decay;
    // A change of sign means that the step went past the target.
    const bool overshoots = newOffset * offset < 0;
    velocity = overshoots ? 0 : (velocity - rate * drift) * decay;
    return overshoots ? to : to + newOffset;
}

glm::vec3 Normalized(const glm::vec3& vector)
{
    const float length = glm::length(vector);
    return length > NO_LENGTH ? vector / length : glm::vec3(0);
}

glm::vec2 Normalized(const glm::vec2& vector)
{
    return Normalized(glm::vec3(vector, 0));
}

glm::quat AngleAxis(float degrees, const glm::vec3& axis)
{
    const glm::vec3 unit = Normalized(axis);
    return unit == glm::vec3(0) ? NO_ROTATION : glm::angleAxis(glm::radians(degrees), unit);
}

glm::quat FromEuler(const glm::vec3& degrees)
{
    const glm::vec3 half = glm::radians(degrees) / 2.f;
    const glm::vec3 c = glm::cos(half), s = glm::sin(half);
    // The constructor takes w first. The rightmost factor acts first, hence z, x, y.
    return glm::quat(c.y, 0, s.y, 0) * glm::quat(c.x, s.x, 0, 0) * glm::quat(c.z, 0, 0, s.z);
}

glm::vec3 ToEuler(const glm::quat& rotation)
{
    const glm::dmat3 m = glm::mat3_cast(glm::normalize(glm::dquat(rotation)));
    const double level = std::hypot(m[2][0], m[2][2]);
    glm::dvec3 angles(std::atan2(-m[2][1], level), std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1]));
    if (level < 1e-5) // looking straight up or down, y and z turn about the same axis
        angles = {angles.x, std::atan2(-m[0][2], m[0][0]), 0};
    // Rounding first turns a tiny -0.00001 into 0, which would otherwise wrap to almost 360.
    const auto positive = [](double radians) {
        return Wrap(float(std::round(glm::degrees(radians) * 1e4) / 1e4), 360);
    };
    return {positive(angles.x), positive(angles.y), positive(angles.z)};
}

glm::quat LookRotation(const glm::vec3& forward, const glm::vec3& up)
{
    const glm::vec3 z = Normalized(forward);
    if (z == glm::vec3(0))
        return NO_ROTATION;
    const glm::vec3 x = Normalized(glm::cross(up, z));
    if (x == glm::vec3(0))
        return FromToRotation({0, 0, 1}, z);
    return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

glm::quat FromToRotation(const glm::vec3& from, const glm::vec3& to)
{
    const glm::vec3 a = Normalized(from), b = Normalized(to);
    const float cosine = glm::dot(a, b);
    // For opposite vectors the quaternion below would be almost zero and have no axis, so any
    // perpendicular serves for the half turn.
    if (cosine < NO_LENGTH - 1)
        return AngleAxis(180, AnyPerpendicular(a));
    // Normalizing 1 + cosine and the cross product yields the cosine and sine of half the angle,
    // as a quaternion needs. A zero vector gives no rotation.
    return glm::normalize(glm::quat(1 + cosine, glm::cross(a, b)));
}

glm::quat Slerp(const glm::quat& from, const glm::quat& to, float t)
{
    return glm::normalize(glm::slerp(from, to, Clamp01(t)));
}

glm::quat RotateTowards(const glm::quat& from, const glm::quat& to, float maxDegrees)
{
    const float angle = Angle(from, to);
    return angle <= maxDegrees || angle == 0 ? to : Slerp(from, to, maxDegrees / angle);
}

float Angle(const glm::quat& a, const glm::quat& b)
{
    const glm::quat turn = glm::conjugate(a) * b;
    // A quaternion and its negative are the same rotation. The absolute value picks the shorter
    // turn, so the result stays within 0 to 180.
    return glm::degrees(2 * std::atan2(glm::length(glm::vec3(turn.x, turn.y, turn.z)), std::abs(turn.w)));
}

float Angle(const glm::vec3& a, const glm::vec3& b)
{
    return glm::degrees(std::atan2(glm::length(glm::cross(a, b)), glm::dot(a, b)));
}

glm::mat4 Compose(const glm::vec3& position, const glm::quat& rotation, const glm::vec3& scale)
{
    const glm::mat3 axes = glm::mat3_cast(rotation);
    return {glm::vec4(axes[0] * scale.x, 0), glm::vec4(axes[1] * scale.y, 0), glm::vec4(axes[2] * scale.z, 0),
            glm::vec4(position, 1)};
}

glm::mat4 Product(const glm::mat4& left, const glm::mat4& right)
{
    glm::mat4 result;
    // Each column is the left matrix applied to that column of the right one, so the right
    // transform acts first.
    for (int i = 0; i < 4; ++i)
        result[i] = left[0] * right[i].x + left[1] * right[i].y + left[2] * right[i].z + left[3] * right[i].w;
    return result;
}

} // namespace Engine
