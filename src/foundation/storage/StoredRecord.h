#pragma once
// Records in the preferences, each as JSON under a key of its own.

#include "engine/Log.h"
#include "engine/device/Preferences.h"
#include "json/Json.h"

namespace Tzor::Trevane {

// Returns an empty record if none is stored, or if it can't be read, which is logged.
template <class T> T ReadStored(std::string_view key)
{
    const std::string text = Engine::Preferences::Instance().GetString(key);
    try {
        return text.empty() ? T() : Json::Parse<T>(text);
    } catch (const Json::Error& error) {
        Engine::LogWarning("what is stored as {} can't be read: {}", key, error.what());
        return {};
    }
}

template <class T> void WriteStored(std::string_view key, const T& record)
{
    Engine::Preferences::Instance().SetString(key, Json::WriteText(record));
}

} // namespace Tzor::Trevane
