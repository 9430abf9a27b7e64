#include "foundation/storage/DevicePreferences.h"

#include "foundation/storage/Digest.h"
#include "foundation/storage/EncryptedPlayerPrefs.h"
#include "foundation/storage/EncryptedStorage.h"

namespace Tzor::Trevane {

namespace {

constexpr size_t SECRET_SIZE = 32;

// What the file holds of a secret. Those of earlier versions lack the digest.
std::string WithDigest(std::string_view secret)
{
    return std::string(secret) + Sha256(secret);
}

bool IsSecret(std::string_view stored)
{
    return stored.size() == SECRET_SIZE || stored == WithDigest(stored.substr(0, SECRET_SIZE));
}

// Empty if there is none and none can be kept, or if it can't be read now, as on a phone that is still locked: another
// one in its place would lose the player's account.
std::string ReadOrMakeSecret(const std::filesystem::path& path)
{
    Engine::PreferencesFile file(path, IsSecret);
    const std::optional<std::string> stored = file.Read();
    const std::string secret = stored ? stored->substr(0, SECRET_SIZE) : RandomBytes(SECRET_SIZE);
    const bool isKept = stored == WithDigest(secret) || file.Write(WithDigest(secret));
    return stored || isKept ? secret : "";
}

// For a run without a secret.
struct NoStorage : Engine::PreferencesStorage
{
    std::optional<std::string> Read() override { return std::nullopt; }
    bool Write(std::string_view) override { return false; }
};

std::unique_ptr<Engine::PreferencesStorage> OpenStorage(const std::filesystem::path& path, const std::string& secret)
{
    if (secret.empty())
        return std::make_unique<NoStorage>();
    return std::make_unique<EncryptedStorage>(path, HmacSha256(secret, "preferences file"));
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
