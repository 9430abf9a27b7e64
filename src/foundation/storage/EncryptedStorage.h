#pragma once
// Keeps preferences in an encrypted file, so that neither a backup nor another program can read the player's login
// tokens or change them unnoticed. A file that isn't ours, was changed, or has another key counts as damaged.

#include "engine/device/Preferences.h"

namespace Tzor::Trevane {

class EncryptedStorage : public Engine::PreferencesStorage
{
public:
    // The key has 32 bytes.
    EncryptedStorage(const std::filesystem::path& path, std::string key);

    std::optional<std::string> Read() override;
    bool Write(std::string_view bytes) override;

private:
    std::optional<std::string> Decipher(std::string_view stored) const; // none if it is damaged

    const std::string key;
    Engine::PreferencesFile file;
};

} // namespace Tzor::Trevane
