#pragma once
// The part of Utilities that only our other games call: conversions, for any thread, and small helpers for scene
// objects and the log, for the main thread.

#include "engine/scene/SceneObject.h"
#include "foundation/RandomUtility.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Tzor::Trevane::Utilities {

float ColorRGBAToScalar(int component);   // 0 to 255 becomes 0 to 1
float ColorScalarToRGBA(float component); // 0 to 1 becomes 0 to 255, unrounded
bool AreFloatsEqual(float a, float b);    // in effect a == b

int64_t GetSeconds(); // since the start of 2011, UTC

// Two upper-case hexadecimal digits a byte.
std::string ByteToString(std::string_view bytes);
std::string HMACMD5(std::string_view key, std::string_view message);

template <class T> void Shuffle(std::vector<T>& list)
{
    for (int n = static_cast<int>(list.size()); n > 1; --n)
        std::swap(list[RandomUtility::RandRange(0, n - 1)], list[n - 1]);
}

// The LogDate functions put the time in front of the text, Log and LogError the object's name.
void LogDate(std::string_view output);
void LogDateWarning(std::string_view output);
void LogDateError(std::string_view output);
void Log(const Engine::SceneObject& object, std::string_view output);
void LogError(const Engine::SceneObject& object, std::string_view output);

// Gives the child this parent, and moves it to the parent's position.
void ParentGameObject(Engine::SceneObject* parent, Engine::SceneObject* child);

void AssignHierarchyLayer(Engine::SceneObject* root, int layer);
bool IsGameObjectInLayers(const Engine::SceneObject* object, uint32_t layerMask);

} // namespace Tzor::Trevane::Utilities
