/*
 * Small helpers without state of their own: conversions for sound and colour, seconds since 2011,
 * hex digests, log lines with a date or an object, and work on scene objects. The conversions
 * clamp their input first, so values out of range give the nearest limit.
 */
#include "foundation/Utilities.h"

#include "engine/Log.h"
#include "engine/time/Clock.h"
#include "foundation/Utils.h"
#include "foundation/storage/Digest.h"

#include <fmt/chrono.h>

#include <algorithm>
#include <cmath>
#include <ctime>
#include <limits>

namespace Tzor::Trevane {

namespace {

// The engine's clock supplies the time, shown in the device's time zone with fractions of a second
// dropped.
std::string WithDate(std::string_view output)
{
    const auto now = static_cast<std::time_t>(Engine::Clock::Instance().UtcTime());
    std::tm local{};
    localtime_r(&now, &local);
    return fmt::format("[{:%Y-%m-%d %H:%M:%S}]- {}", local, output);
}

std::string WithObject(const Engine::SceneObject& object, std::string_view output)
{
    return fmt::format("{}({}): {}", object.name, object.Id(), output);
}

} // namespace

float Utilities::VolumeScalarToDecibels(float volume)
{
    // The lower limit avoids the logarithm of zero, which is minus infinity: 0.0001 gives -80 dB,
    // 1 gives 0 dB.
    return 20 * std::log10(std::clamp(volume, 0.0001f, 1.0f));
}

float Utilities::VolumeDecibelsToScalar(float decibels)
{
    return std::pow(10.0f, std::clamp(decibels, -80.0f, 0.0f) / 20);
}

float Utilities::PitchScalarToSemitones(float pitch)
{
    // The limits are four octaves each way: 16 is 2 to the power of 4, so it gives 48 semitones,
    // and a doubled pitch gives 12.
    return 12 * std::log2(std::clamp(pitch, 0.0625f, 16.0f));
}

float Utilities::PitchSemitonesToScalar(float semitones)
{
    return std::exp2(std::clamp(semitones, -48.0f, 48.0f) / 12);
}

float Utilities::ColorRGBAToScalar(int component)
{
    // The cast comes before the division, as integers would give 0 for everything below 255; 51
    // becomes 0.2.
    return static_cast<float>(std::clamp(component, 0, 255)) / 255;
}

float Utilities::ColorScalarToRGBA(float component)
{
    return std::clamp(component, 0.0f, 1.0f) * 255;
}

bool Utilities::AreFloatsEqual(float a, float b)
{
    return std::abs(a - b) <= std::numeric_limits<float>::denorm_min();
}

int64_t Utilities::GetSeconds()
{
    // Midnight UTC on 1 January 2011, in seconds since 1970.
    constexpr int64_t START_OF_2011 = 1293840000;
    return std::llround(Engine::Clock::Instance().UtcTime()) - START_OF_2011;
}

std::string Utilities::ByteToString(std::string_view bytes)
{
    std::string text = ToHex(bytes);
    // Only letters are changed to capitals; the digits 0 to 9 come before 'a' in ASCII and stay as
    // they are.
    for (char& digit : text)
        if (digit >= 'a')
            digit = static_cast<char>(digit - 'a' + 'A');
    return text;
}

std::string Utilities::HMACMD5(std::string_view key, std::string_view message)
{
    return ByteToString(HmacMd5(key, message));
}

void Utilities::LogDate(std::string_view output)
{
    Engine::WriteLog(Engine::LogLevel::INFO, WithDate(output));
}

void Utilities::LogDateWarning(std::string_view output)
{
    Engine::WriteLog(Engine::LogLevel::WARNING, WithDate(output));
}

void Utilities::LogDateError(std::string_view output)
{
    Engine::WriteLog(Engine::LogLevel::ERROR, WithDate(output));
}

void Utilities::Log(const Engine::SceneObject& object, std::string_view output)
{
    Engine::WriteLog(Engine::LogLevel::INFO, WithObject(object, output));
}

void Utilities::LogError(const Engine::SceneObject& object, std::string_view output)
{
    Engine::WriteLog(Engine::LogLevel::ERROR, WithObject(object, output));
}

void Utilities::ParentGameObject(Engine::SceneObject* parent, Engine::SceneObject* child)
{
    if (!parent || !child)
        return;
    // The child gets its parent first, then loses its own offset and rotation; its scale isn't set
    // here.
    child->SetParent(parent, Engine::Placement::LOCAL);
    child->SetPosition({0, 0, 0});
    child->SetRotation(Engine::NoRotation);
}

void Utilities::AssignHierarchyLayer(Engine::SceneObject* root, int layer)
{
    if (root)
        Utils::SetLayer(*root, layer, true);
}

bool Utilities::IsGameObjectInLayers(const Engine::SceneObject* object, uint32_t layerMask)
{
    // The range is checked before the shift, because shifting 32 bits by a negative number or by
    // 32 or more is undefined. Layer 5 is in the mask 0x20, as 0x20 >> 5 is 1.
    return object && object->layer >= 0 && object->layer < 32 && (layerMask >> object->layer & 1) != 0;
}

} // namespace Tzor::Trevane
