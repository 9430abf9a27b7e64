#include "foundation/storage/DevicePreferences.h"

#include "engine/Log.h"
#include "foundation/storage/Digest.h"
#include "foundation/storage/EncryptedPlayerPrefs.h"
#include "foundation/storage/EncryptedStorage.h"

namespace Tzor::Trevane {

namespace {

constexpr size_t SECRET_SIZE = 32;

// Empty if a secret exists but can't be read now, as on a phone that is still locked: a new secret in its place would
// lose the player's account.
std::string ReadOrMakeSecret(const std::filesystem::path& path)
{
    Engine::PreferencesFile file(path);
    std::optional<std::string> secret = file.Read();
    if (secret && secret->size() == SECRET_SIZE)
        return *secret;

    std::error_code error;
    if (!secret && std::filesystem::exists(path, error)) {
        Engine::LogError(
            "the installation's secret can't be read; this run starts without preferences, and keeps none");
        return "";
    }
    if (secret)
        Engine::LogError("the installation's secret is damaged; making a new one");
    secret = RandomBytes(SECRET_SIZE);
    if (!file.Write(*secret))
        Engine::LogError("the installation's secret can't be kept; the next start won't know this one's preferences");
    return *secret;
}

std::unique_ptr<Engine::PreferencesStorage> OpenStorage(const std::filesystem::path& path, const std::string& secret)
{
    if (secret.empty())
        return nullptr;
    return std::make_unique<EncryptedStorage>(std::make_unique<Engine::PreferencesFile>(path),
                                              HmacSha256(secret, "preferences file"));
}

} // namespace

DevicePreferences::DevicePreferences(const std::filesystem::path& folder)
    : DevicePreferences(folder, ReadOrMakeSecret(folder / "secret"))
{
}

DevicePreferences::DevicePreferences(const std::filesystem::path& folder, const std::string& secret)
    : preferences(OpenStorage(folder / "preferences", secret))
{
    if (!secret.empty())
        EncryptedPlayerPrefs::SetSecret(secret);
}

} // namespace Tzor::Trevane
