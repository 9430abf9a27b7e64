#pragma once
// Preferences that mustn't be changed from outside: login tokens, ids, purchases. Each value is stored with a digest of
// it and the number of the salt used for the digest. A value that doesn't match its digest reads as the default and
// isn't changed. A value without a digest is accepted and gets one.
//
// Save waits until all is on the disk, as Preferences::Flush does. Main thread only.

#include <string>
#include <string_view>

namespace Tzor::Trevane {

class EncryptedPlayerPrefs
{
public:
    // The digests depend on the installation's secret. DevicePreferences sets it; without one, digests hold for this
    // run only.
    static void SetSecret(std::string_view secret);

    static void SetString(std::string_view key, std::string_view value);
    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);

    // The default is only for values that were changed from outside. A key that was never written reads as "" or 0,
    // which is stored from then on.
    static std::string GetString(std::string_view key, std::string_view defaultValue = {});
    static int GetInt(std::string_view key, int defaultValue = 0);
    static float GetFloat(std::string_view key, float defaultValue = 0);

    static bool HasKey(std::string_view key);
    static void DeleteKey(std::string_view key);
    static bool Save(); // false if the preferences can't be written now
};

} // namespace Tzor::Trevane
