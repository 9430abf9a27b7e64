#pragma once
// Conversions of sound, colour and bytes, which any thread may use, and small helpers for scene objects, which belong
// to the main thread.

#include "engine/scene/SceneObject.h"
#include "foundation/RandomUtility.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Tzor::Trevane {

struct Utilities
{
    static float VolumeScalarToDecibels(float volume);    // 0 to 1 becomes -80 to 0
    static float VolumeDecibelsToScalar(float decibels);  // at least 0.0001
    static float PitchScalarToSemitones(float pitch);     // -48 to 48
    static float PitchSemitonesToScalar(float semitones); // 1/16 to 16
    static float ColorRGBAToScalar(int component);        // 0 to 255 becomes 0 to 1
    static float ColorScalarToRGBA(float component);      // and back, unrounded
    static bool AreFloatsEqual(float a, float b);         // in effect exactly

    static int64_t GetSeconds(); // since the start of 2011, UTC

    // Two upper-case hexadecimal digits a byte.
    static std::string ByteToString(std::string_view bytes);
    static std::string HMACMD5(std::string_view key, std::string_view message);

    template <class T> static void Shuffle(std::vector<T>& list)
    {
        for (int n = static_cast<int>(list.size()); n > 1; --n)
            std::swap(list[RandomUtility::RandRange(0, n - 1)], list[n - 1]);
    }

    // With the time, or the object that it is about, in front.
    static void LogDate(std::string_view output);
    static void LogDateWarning(std::string_view output);
    static void LogDateError(std::string_view output);
    static void Log(const Engine::SceneObject& object, std::string_view output);
    static void LogError(const Engine::SceneObject& object, std::string_view output);

    // Puts the child at its new parent's own place.
    static void ParentGameObject(Engine::SceneObject* parent, Engine::SceneObject* child);

    static void AssignHierarchyLayer(Engine::SceneObject* root, int layer);
    static bool IsGameObjectInLayers(const Engine::SceneObject* object, uint32_t layerMask);
};

} // namespace Tzor::Trevane
