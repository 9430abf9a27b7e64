#include "foundation/storage/DevicePreferences.h"

#include "engine/File.h"
#include "foundation/storage/Digest.h"
#include "foundation/storage/EncryptedPlayerPrefs.h"
#include "foundation/storage/EncryptedStorage.h"

namespace Tzor::Trevane {

namespace {

constexpr size_t SECRET_SIZE = 32;

// The secret as its file holds it: followed by a digest, which files of earlier versions lack.
std::string WithDigest(std::string_view secret)
{
    return std::string(secret) + Sha256(secret);
}

bool IsSecret(std::string_view stored)
{
    return stored.size() == SECRET_SIZE || stored == WithDigest(stored.substr(0, SECRET_SIZE));
}

// Empty if there is no secret and none can be kept. Also empty if the secret can't be read now, as on a phone that is
// still locked: a new one in its place would lose the player's account.
std::string ReadOrMakeSecret(const std::filesystem::path& path)
{
    Engine::PreferencesFile file(path, IsSecret);
    const std::optional<std::string> stored = file.Read();
    const std::string secret = stored ? stored->substr(0, SECRET_SIZE) : RandomBytes(SECRET_SIZE);
    const bool isKept = stored == WithDigest(secret) || file.Write(WithDigest(secret));
    return stored || isKept ? secret : "";
}

// Used if there is no secret: the preferences start empty and are never stored.
struct NoStorage : Engine::PreferencesStorage
{
    std::optional<std::string> Read() override { return std::nullopt; }
    bool Write(std::string_view) override { return false; }
};

// Somebody may delete the folder while the program runs. Preferences that are written there again can only be read if
// the secret is written again too.
class StorageWithSecret : public EncryptedStorage
{
public:
    StorageWithSecret(const std::filesystem::path& folder, const std::string& secret)
        : EncryptedStorage(folder / "preferences", HmacSha256(secret, "preferences file")),
          secretPath(folder / "secret"), storedSecret(WithDigest(secret))
    {
    }

    bool Write(std::string_view bytes) override
    {
        const bool hasSecret = Engine::ReadFile(secretPath) == storedSecret ||
                               Engine::PreferencesFile(secretPath, IsSecret).Write(storedSecret);
        return hasSecret && EncryptedStorage::Write(bytes);
    }

private:
    const std::filesystem::path secretPath;
    const std::string storedSecret;
};

std::unique_ptr<Engine::PreferencesStorage> OpenStorage(const std::filesystem::path& folder, const std::string& secret)
{
    if (secret.empty())
        return std::make_unique<NoStorage>();
    return std::make_unique<StorageWithSecret>(folder, secret);
}

} // namespace

DevicePreferences::DevicePreferences(const std::filesystem::path& folder)
    : DevicePreferences(folder, ReadOrMakeSecret(folder / "secret"))
{
}

DevicePreferences::DevicePreferences(const std::filesystem::path& folder, const std::string& secret)
    : preferences(OpenStorage(folder, secret))
{
    if (!secret.empty())
        EncryptedPlayerPrefs::SetSecret(secret);
}

} // namespace Tzor::Trevane
