/*
 * Provides the device's identity, a check of free space and message popups. Initialize makes the
 * single AndroidHelper, whose OnCreate registers it as IDeviceIdentity; the space check in the
 * base class relies on AndroidHelper for the number and the popup.
 */
#include "phone/PlatformHelper.h"

#include "data/localisation/LocalizationManager.h"
#include "engine/ports/Shell.h"
#include "engine/scene/World.h"
#include "foundation/ServiceLocator.h"
#include "foundation/storage/Digest.h"
#include "foundation/text/Text.h"
#include "phone/Phone.h"

#include <boost/uuid/random_generator.hpp>
#include <boost/uuid/uuid_io.hpp>

using Krel::LocalizationManager;
using Tzor::Trevane::Services::ServiceLocator;

void PlatformHelper::Initialize()
{
    if (!Existing()) {
        Engine::SceneObject* object = Engine::World::Instance().Find("PlatformHelper");
        (object ? *object : Engine::World::Instance().Create("PlatformHelper")).Add<AndroidHelper>();
    }
    // Replaces the id set in OnCreate with a new random UUID, at each call, even if the component
    // already existed.
    Instance().deviceID = to_string(boost::uuids::random_generator()());
}

void PlatformHelper::OnCreate()
{
    Object().keptAcrossScenes = true;
    deviceID = IDeviceIdentity::DeviceID();
    ServiceLocator::Register<IDeviceIdentity>(*this);
}

void PlatformHelper::OnDestroy()
{
    ServiceLocator::Unregister<IDeviceIdentity>(*this);
}

// Compares whole MiB, rounded down, after adding the spare bytes. A need of 100,000,000 becomes
// 120,000,000, or 114 MiB; with 50 MiB free, the popup names 64. An exception from
// Phone::FreeBytes passes through to the caller.
bool PlatformHelper::DoWeHaveEnoughDiskSpace(uint64_t bytesRequired)
{
    constexpr uint64_t SPARE = 20'000'000;
    const uint64_t freeMiB = GetFreeDiskspace() >> 20;
    // The min keeps the sum from wrapping round to a small number when the request is huge.
    const uint64_t neededMiB = (std::min(bytesRequired, UINT64_MAX - SPARE) + SPARE) >> 20;
    if (neededMiB <= freeMiB)
        return true;

    const LocalizationManager& texts = LocalizationManager::Instance();
    const std::string body = texts.Localize("ID_BOOT_INSUFFICENT_STORAGE_DESC");
    ShowMessagePopup(texts.Localize("ID_BOOT_INSUFFICIENT_STORAGE_TITLE"),
                     Tzor::Trevane::FormatText(body, {std::to_string(neededMiB - freeMiB)}).value_or(body));
    return false;
}

uint64_t AndroidHelper::GetFreeDiskspace()
{
    return Phone::Get().FreeBytes(Phone::persistentDataPath);
}

void AndroidHelper::ShowMessagePopup(const std::string& header, const std::string& body)
{
    Engine::Port<Engine::Shell>::Get().ShowAlert(header, body,
                                                 LocalizationManager::Instance().Localize("ID_BUTTON_OKAY"));
}

int AndroidHelper::getSDKInt()
{
    return Phone::Get().SdkLevel();
}

std::string AndroidHelper::generateDeviceUniqueIdentifier(bool oldBehavior)
{
    // The old behaviour skips ANDROID_ID and goes straight to the network address, which otherwise
    // serves only when ANDROID_ID is empty.
    std::string id = oldBehavior ? "" : Phone::Get().SecureSetting("ANDROID_ID");
    if (id.empty()) {
        id = Phone::Get().ReadSystemFile("/sys/class/net/wlan0/address").value_or(std::string(32, '0'));
        // Cuts at the first line break, or keeps the whole text if there is none. "a1:b2:c3" and a
        // line break become "a1b2c3" before hashing, so a change here would change the ids.
        id = id.substr(0, id.find('\n'));
        std::erase(id, ':');
    }
    return getMd5Hash(id);
}

std::string AndroidHelper::getMd5Hash(std::string_view text)
{
    // Empty text gives an empty result, not the hash of nothing.
    return text.empty() ? "" : Tzor::Trevane::Md5(text);
}
