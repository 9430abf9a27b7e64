#pragma once
// Opens the preferences of this installation. Start-up does this before anything reads preferences:
//
//     DevicePreferences preferences(dataFolder);
//
// The folder then holds two files that only their owner can read, each with a backup copy: the encrypted preferences,
// and the secret from which all keys derive. The secret is made at the first start. Deleting all preferences leaves the
// secret alone; without the secret the preferences can't be read any more.

#include "engine/device/Preferences.h"

#include <filesystem>

namespace Tzor::Trevane {

class DevicePreferences
{
public:
    explicit DevicePreferences(const std::filesystem::path& folder);

private:
    DevicePreferences(const std::filesystem::path& folder, const std::string& secret);

    Engine::Preferences preferences;
};

} // namespace Tzor::Trevane
