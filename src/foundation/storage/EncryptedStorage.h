#pragma once
// Keeps preferences encrypted in another storage, so that neither a backup nor another program can read the player's
// login tokens or change them unnoticed.
//
// What isn't ours, was changed, or was written with another key counts as nothing stored, and is logged.

#include "engine/device/Preferences.h"

namespace Tzor::Trevane {

class EncryptedStorage : public Engine::PreferencesStorage
{
public:
    // The key has 32 bytes.
    EncryptedStorage(std::unique_ptr<Engine::PreferencesStorage> inner, std::string key);

    std::optional<std::string> Read() override;
    bool Write(std::string_view bytes) override;

private:
    std::unique_ptr<Engine::PreferencesStorage> inner;
    std::string key;
};

} // namespace Tzor::Trevane
