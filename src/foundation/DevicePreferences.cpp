/*
 * Opens the encrypted preferences of an installation. A random secret is read from the folder or
 * made there, a key derived from it goes to the storage of the preferences file, and
 * EncryptedPlayerPrefs receives the secret itself.
 */
#include "foundation/DevicePreferences.h"

#include "engine/Log.h"
#include "foundation/Digest.h"
#include "foundation/EncryptedPlayerPrefs.h"
#include "foundation/EncryptedStorage.h"

namespace Tzor::Trevane {

namespace {

constexpr size_t SecretSize = 32;

std::string ReadOrMakeSecret(const std::filesystem::path& path)
{
    Engine::PreferencesFile file(path);
    std::optional<std::string> secret = file.Read();
    // Only exactly 32 bytes are accepted: a secret of 31 bytes is logged as damaged and replaced,
    // while an absent one is replaced without that message.
    if (secret && secret->size() == SecretSize)
        return *secret;

    if (secret)
        Engine::LogError("the installation's secret is damaged; making a new one");
    secret = RandomBytes(SecretSize);
    if (!file.Write(*secret))
        Engine::LogError("the installation's secret can't be kept; the next start won't know this one's preferences");
    return *secret;
}

} // namespace

DevicePreferences::DevicePreferences(const std::filesystem::path& folder)
    : DevicePreferences(folder, ReadOrMakeSecret(folder / "secret"))
{
}

// The label makes the file's key differ from the secret, yet the same secret gives the same key at
// every start.
DevicePreferences::DevicePreferences(const std::filesystem::path& folder, const std::string& secret)
    : preferences(std::make_unique<EncryptedStorage>(std::make_unique<Engine::PreferencesFile>(folder / "preferences"),
                                                     HmacSha256(secret, "preferences file")))
{
    EncryptedPlayerPrefs::SetSecret(secret);
}

} // namespace Tzor::Trevane
