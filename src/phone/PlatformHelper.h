#pragma once
// Free storage, the system's own alert, and the id by which requests name this device. Start-up calls Initialize once,
// and the helper stays for the run. The base class reports unlimited storage and shows no alert.

#include "engine/scene/Singleton.h"
#include "net/neighbours/IDeviceIdentity.h"

#include <cstdint>
#include <string>

class PlatformHelper : public Engine::Singleton<PlatformHelper>, public Tzor::Client::IDeviceIdentity
{
public:
    static void Initialize();

    std::string DeviceID() const override { return deviceID; } // random in every run until UpdateDeviceUniqueId

    virtual uint64_t GetFreeDiskspace() { return UINT64_MAX; } // bytes; throws if the system can't tell

    // For notices after which start-up can't go on. The texts must already be in the player's language.
    virtual void ShowMessagePopup(const std::string& /*header*/, const std::string& /*body*/) {}

    // Replaces the id by one that is derived from the device, on platforms that allow sending such an id.
    virtual void UpdateDeviceUniqueId() {}

    // Whether this many bytes and another 20 MB are free. If not, tells the player how much is missing.
    bool DoWeHaveEnoughDiskSpace(uint64_t bytesRequired);

protected:
    std::string deviceID;

private:
    void OnCreate() override;
    void OnDestroy() override;
};

class AndroidHelper : public PlatformHelper
{
public:
    uint64_t GetFreeDiskspace() override;
    void ShowMessagePopup(const std::string& header, const std::string& body) override;
    void UpdateDeviceUniqueId() override { deviceID = generateDeviceUniqueIdentifier(true); }

    static int getSDKInt();

    // The device's id: a digest of the id that the system gives or, with oldBehavior, of the network address.
    static std::string generateDeviceUniqueIdentifier(bool oldBehavior);
    static std::string getMd5Hash(std::string_view text); // empty for an empty text
};
