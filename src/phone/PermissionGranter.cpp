/*
 * Passes permission requests to Phone and its answers to the static callbacks. The phone answers
 * by object name and method name, so Initialize makes sure that the component exists before a
 * request goes out.
 */
#include "phone/PermissionGranter.h"

#include "engine/ports/Device.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "phone/Phone.h"

static const Engine::ComponentClasses<PermissionGranter> permissionGranterClass;

Phone& PermissionGranter::Initialize()
{
    if (!Existing())
        Engine::World::Instance().Create(OBJECT_NAME).Add<PermissionGranter>();
    return Phone::Get();
}

void PermissionGranter::OnCreate()
{
    // Phone::SendMessage finds its receiver by this name and drops the message if there is none.
    Object().name = OBJECT_NAME;
    Object().keptAcrossScenes = true;
}

void PermissionGranter::GrantPermission(AndroidPermission permission)
{
    // The enum's order is the number sent to the phone, 0 for WRITE_EXTERNAL_STORAGE and 1 for
    // READ_PHONE_STATE, so reordering it would change the request.
    Initialize().grantPermission(static_cast<int>(permission));
}

void PermissionGranter::ShouldAskForPermission(AndroidPermission permission)
{
    Initialize().shouldAskForPermission(static_cast<int>(permission));
}

void PermissionGranter::OpenAppSettings()
{
    Phone::Get().StartActivity("android.settings.APPLICATION_DETAILS_SETTINGS",
                               "package:" + Engine::Port<Engine::Device>::Get().Bundle());
}

// OnRequestAnswered and OnShouldAskAnswered call a copy of their callback, since the callback may replace itself.
void PermissionGranter::OnRequestAnswered(const std::string& message)
{
    if (const auto callback = PermissionRequestCallback)
        callback(message == PERMISSION_GRANTED);
}

void PermissionGranter::OnShouldAskAnswered(const std::string& result)
{
    if (const auto callback = ShouldAskForPermissionCallback)
        callback(result == "1");
}
