/*
 * Implements the desktop's answers to the phone's services, and the message queue through which
 * answers come back. Permission requests are answered through SendMessage like a real phone's, so
 * callers meet the same delay.
 */
#include "phone/Phone.h"

#include "assets/AssetLibrary.h"
#include "engine/ports/Device.h"
#include "engine/scene/World.h"
#include "foundation/events/MainThreadManager.h"
#include "net/client/BuildInfo.h"
#include "phone/PermissionGranter.h"

using Engine::AssetLibrary;

void Phone::SendMessage(std::string objectName, std::string method, std::string text)
{
    // The strings are captured by copy, as the call is over when the event runs. The receiver is
    // looked up only then, and a message to a missing object is dropped.
    Tzor::Trevane::MainThreadManager::Instance().QueueEvent([=] {
        if (Engine::SceneObject* receiver = Engine::World::Instance().Find(objectName))
            receiver->SendMessage(method, text);
    });
}

void Phone::grantPermission(int)
{
    SendMessage(PermissionGranter::OBJECT_NAME, "permissionRequestCallbackInternal",
                PermissionGranter::PERMISSION_GRANTED);
}

void Phone::shouldAskForPermission(int)
{
    SendMessage(PermissionGranter::OBJECT_NAME, "shouldCheckForPermissionCallbackInternal", "0");
}

std::optional<Phone::Path> Phone::ExpansionFolder()
{
    return AssetLibrary::Existing() ? AssetLibrary::Instance().Folder() : AssetLibrary::InstalledFolder();
}

std::optional<Phone::Path> Phone::MainExpansionFile()
{
    const auto folder = ExpansionFolder();
    // With the error code, a folder that can't be read counts as having no file, instead of
    // throwing.
    std::error_code unreadable;
    if (folder && std::filesystem::exists(*folder / AssetLibrary::BUNDLE_FOLDER, unreadable))
        return *folder / AssetLibrary::BUNDLE_FOLDER;
    return std::nullopt;
}

std::string Phone::MainExpansionName()
{
    // With CL 1234 and bundle com.example.game, this gives main.1234.com.example.game.obb.
    return fmt::format("main.{}.{}.obb", Tzor::Client::BuildInfo::CL, Engine::Port<Engine::Device>::Get().Bundle());
}

uint64_t Phone::FreeBytes(const Path& folder)
{
    // The folder may not exist yet, so its nearest existing parent is measured. Starting from an
    // absolute path lets the climb end at the root; a relative one could shrink to an empty path
    // and loop forever.
    Path existing = std::filesystem::current_path() / folder;
    while (!std::filesystem::exists(existing))
        existing = existing.parent_path();
    return std::filesystem::space(existing).available;
}
