#pragma once
// Vectors, colours and rectangles for drawing. A match mustn't depend on them, since devices round them differently.
//
// Space is left-handed: x right, y up, z forward. Angles are degrees, and Euler angles are applied z first, then x,
// then y. A positive turn about y leads from z to x. The JSON forms of these types are in engine/scene/Codecs.h.

#include <glm/common.hpp>
#include <glm/ext/quaternion_float.hpp>
#include <glm/geometric.hpp>
#include <glm/mat4x4.hpp>
#include <glm/trigonometric.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

inline constexpr float PI = 3.14159265358979f;

// A colour as screens show it (sRGB). Each part goes from 0 to 1 and isn't multiplied by alpha. White by default.
struct Color
{
    float r = 1, g = 1, b = 1, a = 1;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }
    static constexpr Color Hex(uint32_t rgb, float alpha = 1)
    {
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
    }
    static Color From(const glm::vec4& v) { return {v.x, v.y, v.z, v.w}; }
    static std::optional<Color> Parse(std::string_view text); // "#rgb", "#rrggbb" or "#rrggbbaa"

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    glm::vec4 Rgba() const { return {r, g, b, a}; }
    uint32_t Packed() const;   // red in the lowest byte, as vertices and textures hold it
    std::string ToHex() const; // "#rrggbbaa"

    bool operator==(const Color&) const = default;
    constexpr Color operator+(const Color& o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr Color operator-(const Color& o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
    constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
};

// A rectangle, given by its lower left corner and its size.
struct Rect
{
    float x = 0, y = 0, width = 0, height = 0;

    static Rect Between(glm::vec2 min, glm::vec2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }

    glm::vec2 Min() const { return {x, y}; }
    glm::vec2 Max() const { return {x + width, y + height}; }
    glm::vec2 Size() const { return {width, height}; }
    glm::vec2 Center() const { return {x + width / 2, y + height / 2}; }
    bool IsEmpty() const { return width <= 0 || height <= 0; }
    bool Contains(glm::vec2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
    bool Overlaps(const Rect& o) const
    {
        return o.x < x + width && x < o.x + o.width && o.y < y + height && y < o.y + o.height;
    }
    Rect Intersection(const Rect& other) const; // the part that both share; empty if they don't overlap
    Rect Union(const Rect& other) const;

    bool operator==(const Rect&) const = default;
};

struct Ray
{
    glm::vec3 origin{0, 0, 0};
    glm::vec3 direction{0, 0, 1};

    glm::vec3 At(float distance) const { return origin + direction * distance; }
    // Where the ray meets the plane; nothing if it doesn't.
    std::optional<glm::vec3> HitPlane(const glm::vec3& point, const glm::vec3& normal) const;
};

inline float Clamp01(float value)
{
    return std::clamp(value, 0.f, 1.f);
}

// Goes from one value to the other: t is 0 at the first and 1 at the second, and may be outside that range. For
// numbers, vectors and colours.
template <class T> T LerpUnclamped(const T& from, const T& to, float t)
{
    return from + (to - from) * t;
}
template <class T> T Lerp(const T& from, const T& to, float t)
{
    return LerpUnclamped(from, to, Clamp01(t));
}

float InverseLerp(float from, float to, float value); // 0 to 1; 0 if both ends are the same
float SmoothStep(float from, float to, float t);
// Wraps a value into the range from 0 to the length, like an angle into a full turn.
float Wrap(float value, float length);
float PingPong(float value, float length); // from 0 to the length and back
float DeltaAngle(float from, float to);    // the shorter way, -180 to 180
float LerpAngle(float from, float to, float t);
bool Approximately(float a, float b);

// A step of a spring that reaches the target in about the smoothing time and never overshoots.
float SmoothDamp(float from, float to, float& velocity, float smoothSeconds, float stepSeconds);

glm::vec3 Normalized(const glm::vec3& vector); // zero for a vector without length
glm::vec2 Normalized(const glm::vec2& vector);

inline constexpr glm::quat NO_ROTATION{1, 0, 0, 0};

glm::quat FromEuler(const glm::vec3& degrees);
glm::vec3 ToEuler(const glm::quat& rotation); // each from 0 up to 360
glm::quat AngleAxis(float degrees, const glm::vec3& axis);
glm::quat LookRotation(const glm::vec3& forward, const glm::vec3& up = {0, 1, 0}); // NO_ROTATION if `forward` is zero
glm::quat FromToRotation(const glm::vec3& from, const glm::vec3& to);
glm::quat Slerp(const glm::quat& from, const glm::quat& to, float t); // the shorter way; t is clamped
glm::quat RotateTowards(const glm::quat& from, const glm::quat& to, float maxDegrees);
float Angle(const glm::quat& a, const glm::quat& b);
float Angle(const glm::vec3& a, const glm::vec3& b);

// Scales, then turns, then moves.
glm::mat4 Compose(const glm::vec3& position, const glm::quat& rotation, const glm::vec3& scale);

// The matrix product, for code that runs in every frame. GLM's own product isn't always inlined. The linker then keeps
// one of the copies that the source files have compiled, and some are three times as slow as others.
glm::mat4 Product(const glm::mat4& left, const glm::mat4& right);

} // namespace Engine
