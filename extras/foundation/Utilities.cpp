/*
 * Converts colours, times and bytes, and shortens common calls on the log and on scene objects.
 * The log functions differ only in their level and in the prefix, which WithDate or WithObject
 * builds. The scene helpers accept null objects, and then do nothing or answer false.
 */
#include "extras/foundation/Utilities.h"

#include "engine/Log.h"
#include "engine/time/Clock.h"
#include "foundation/FindObject.h"
#include "foundation/storage/Digest.h"

#include <fmt/chrono.h>

#include <algorithm>
#include <cmath>
#include <ctime>
#include <limits>

namespace Tzor::Trevane::Utilities {

namespace {

std::string WithDate(std::string_view output)
{
    const auto now = static_cast<std::time_t>(Engine::Clock::Instance().UtcTime());
    std::tm local{};
    // Fills a struct of the caller, where std::localtime would share one between threads. The text
    // shows the device's local time, while GetSeconds counts in UTC.
    localtime_r(&now, &local);
    return fmt::format("[{:%Y-%m-%d %H:%M:%S}]- {}", local, output);
}

std::string WithObject(const Engine::SceneObject& object, std::string_view output)
{
    return fmt::format("{}({}): {}", object.name, object.Id(), output);
}

} // namespace

float ColorRGBAToScalar(int component)
{
    // Values outside the range are clamped first: 51 gives 0.2, 300 gives 1 and -5 gives 0.
    return static_cast<float>(std::clamp(component, 0, 255)) / 255;
}

float ColorScalarToRGBA(float component)
{
    return std::clamp(component, 0.0f, 1.0f) * 255;
}

bool AreFloatsEqual(float a, float b)
{
    // The limit is the smallest float above 0, so ordinary rounding errors still make two values
    // unequal.
    return std::abs(a - b) <= std::numeric_limits<float>::denorm_min();
}

int64_t GetSeconds()
{
    constexpr int64_t START_OF_2011 = 1293840000;
    // Rounds to the nearest second before subtracting: a clock at 1293840060.6 gives 61. Times
    // before 2011 are negative.
    return std::llround(Engine::Clock::Instance().UtcTime()) - START_OF_2011;
}

std::string ByteToString(std::string_view bytes)
{
    std::string text = ToHex(bytes);
    for (char& digit : text)
        if (digit >= 'a')
            digit = static_cast<char>(digit - 'a' + 'A');
    return text;
}

std::string HMACMD5(std::string_view key, std::string_view message)
{
    return ByteToString(HmacMd5(key, message));
}

void LogDate(std::string_view output)
{
    Engine::WriteLog(Engine::LogLevel::INFO, WithDate(output));
}

void LogDateWarning(std::string_view output)
{
    Engine::WriteLog(Engine::LogLevel::WARNING, WithDate(output));
}

void LogDateError(std::string_view output)
{
    Engine::WriteLog(Engine::LogLevel::ERROR, WithDate(output));
}

void Log(const Engine::SceneObject& object, std::string_view output)
{
    Engine::WriteLog(Engine::LogLevel::INFO, WithObject(object, output));
}

void LogError(const Engine::SceneObject& object, std::string_view output)
{
    Engine::WriteLog(Engine::LogLevel::ERROR, WithObject(object, output));
}

void ParentGameObject(Engine::SceneObject* parent, Engine::SceneObject* child)
{
    if (!parent || !child)
        return;
    // The parent has to be set before the position and rotation, which are meant relative to it.
    child->SetParent(parent, Engine::Placement::LOCAL);
    child->SetPosition({0, 0, 0});
    child->SetRotation(Engine::NO_ROTATION);
}

void AssignHierarchyLayer(Engine::SceneObject* root, int layer)
{
    if (root)
        Utils::SetLayer(*root, layer, true);
}

bool IsGameObjectInLayers(const Engine::SceneObject* object, uint32_t layerMask)
{
    // The range check must come before the shift, since shifting 32 bits by a negative number or
    // by 32 and more is undefined. Layer 2 with the mask 4 gives 4 >> 2 & 1, which is 1.
    return object && object->layer >= 0 && object->layer < 32 && (layerMask >> object->layer & 1) != 0;
}

} // namespace Tzor::Trevane::Utilities
