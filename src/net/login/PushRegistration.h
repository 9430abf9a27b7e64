#pragma once
// Messages that reach the player outside the game: the server's, for which it needs this device's registration id, and
// a reminder that the device shows by itself. Lives as long as ClientManager.

#include "engine/scene/Handle.h"
#include "engine/time/Routine.h"
#include "net/requests/Answer.h"

#include <string>

namespace Tzor::Client {

class ClientManager;

class PushRegistration : public Engine::Tracked
{
public:
    explicit PushRegistration(ClientManager& manager) : manager(manager) {}

    void Initialize(); // asks for the registration id, unless there is one

    const std::string& DeviceToken() const { return registrationId; } // empty until there is one

    // Tells the server the registration id, as soon as there is one. If there is still none after a few seconds, the
    // callback gets Aborted.
    void RegisterPush(Done callback);

    // To be called after a login. Registers again if the player has agreed to messages and the server doesn't know this
    // device's id.
    void CheckPushRegistration();

    // To be called when the player leaves the game: schedules a reminder of a chest that they could open.
    void ScheduleAllLocalNotifications();
    void ClearLocalNotification();

private:
    static constexpr int MAX_PUSH_ATTEMPTS = 15;

    Engine::Routine WaitForPush(Done callback);

    ClientManager& manager;
    std::string registrationId;
};

} // namespace Tzor::Client
