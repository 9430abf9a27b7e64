#include "foundation/storage/DevicePreferences.h"

#include "engine/File.h"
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

// Somebody may clean the folder away while the program runs. What is written into it then can only be read again if the
// secret is there as well.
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
