#pragma once
// Asks the phone for permissions. The answers go to the callbacks, in a later frame. Whoever sets a callback must clear
// it before the objects that it refers to are gone. The component is made at the first request and stays for the run.

#include "engine/scene/Singleton.h"

#include <functional>
#include <string>

class Phone;

class PermissionGranter : public Engine::Singleton<PermissionGranter>
{
public:
    enum class AndroidPermission
    {
        WRITE_EXTERNAL_STORAGE,
        READ_PHONE_STATE,
    };

    static constexpr char OBJECT_NAME[] = "PermissionGranter";
    static constexpr char PERMISSION_GRANTED[] = "PERMISSION_GRANTED";
    static constexpr char PERMISSION_DENIED[] = "PERMISSION_DENIED";

    static inline std::function<void(bool granted)> PermissionRequestCallback;
    static inline std::function<void(bool ask)> ShouldAskForPermissionCallback;

    static void GrantPermission(AndroidPermission permission);
    static void ShouldAskForPermission(AndroidPermission permission);
    static void OpenAppSettings(); // the system's page about this app

    template <class F> static void Fields(F& f)
    {
        f.Method("permissionRequestCallbackInternal", &PermissionGranter::OnRequestAnswered);
        f.Method("shouldCheckForPermissionCallbackInternal", &PermissionGranter::OnShouldAskAnswered);
    }

private:
    static Phone& Initialize();
    void OnCreate() override;
    void OnRequestAnswered(const std::string& message);
    void OnShouldAskAnswered(const std::string& result);
};
