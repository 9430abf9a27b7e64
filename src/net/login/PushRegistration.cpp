/*
 * Obtains this device's push id, passes it to the server and schedules a local reminder.
 * Initialize asks the phone for the id, which arrives later in registrationId; WaitForPush looks
 * for it there before it calls SetupPushNotifications. CheckPushRegistration starts that only if
 * the player has agreed and the server's record holds another id.
 */
#include "net/login/PushRegistration.h"

#include "engine/Port.h"
#include "engine/ports/Notifications.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/Neighbour.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/IInventory.h"
#include "net/neighbours/ISettings.h"
#include "net/services/UserService.h"

namespace Tzor::Client {

using PhoneNotifications = Engine::Port<Engine::Notifications>;

void PushRegistration::Initialize()
{
    if (!registrationId.empty())
        return;
    // The phone may answer after this object is gone, so the callback holds a handle and drops the
    // id in that case.
    PhoneNotifications::Get().Register([living = Engine::Handle(this)](const std::string& id) {
        if (auto* self = living.Get())
            self->registrationId = id;
    });
    ClearLocalNotification();
}

void PushRegistration::RegisterPush(Done callback)
{
    manager.StartRoutine(WaitForPush(std::move(callback)));
}

void PushRegistration::CheckPushRegistration()
{
    const auto& settings = Neighbour<ISettings>();
    const bool hasAgreed =
        settings.HasCompletedStep("fte_hub_05") || settings.HasCompletedStep("fte_pushnotifications");
    // An id that hasn't arrived yet also differs from a token the server holds; RegisterPush then
    // waits for it.
    if (hasAgreed && manager.User() && manager.User()->pushToken != registrationId)
        RegisterPush({});
}

Engine::Routine PushRegistration::WaitForPush(Done callback)
{
    // The id is checked before each pause, so one that is already there costs no time. Otherwise
    // there are at most MAX_PUSH_ATTEMPTS + 1 pauses of 0.2 s.
    for (int attempt = 0; attempt <= MAX_PUSH_ATTEMPTS && registrationId.empty(); ++attempt)
        co_await Engine::Seconds(0.2);
    // Without an id, SetupPushNotifications answers Aborted.
    manager.Get<UserService>().SetupPushNotifications(std::move(callback));
}

void PushRegistration::ScheduleAllLocalNotifications()
{
    // The reminder is only for players whose push token the server has. Its delay and title come
    // from the game data's constants, so that must be loaded.
    if (!manager.User() || manager.User()->pushToken.empty() || !Gamedata::CurrentGamedata())
        return;
    // Comes before the test for a chest: repeated calls don't pile up reminders, and an old one
    // goes even if no chest is left to open.
    ClearLocalNotification();
    const Gamedata::ConstantWrapper constants;
    if (Neighbour<IInventory>().HasAvailableChest())
        PhoneNotifications::Get().Schedule({.id = 2,
                                            .delay = static_cast<double>(constants.GetPushReminderTime()),
                                            .title = constants.GetPushGameTitle(),
                                            .text = Trevane::Localize("ID_PUSH_FORGOT_TO_OPEN"),
                                            .profile = "game_android_icons"});
}

void PushRegistration::ClearLocalNotification()
{
    PhoneNotifications::Get().CancelAll();
}

} // namespace Tzor::Client
