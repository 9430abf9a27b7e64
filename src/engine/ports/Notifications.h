#pragma once
// Messages that the phone shows while the game isn't in front. A desktop has none.

#include <functional>
#include <memory>
#include <string>

namespace Engine {

struct LocalNotification
{
    int id = 0;       // a new notification replaces an older one with the same id
    double delay = 0; // seconds
    std::string title;
    std::string text;
    std::string profile; // names the icons and sound among the program's resources
};

class Notifications
{
public:
    virtual ~Notifications() = default;

    // Asks for the id under which a server reaches this device; empty if there is none.
    virtual void Register(std::function<void(std::string registrationId)> done) = 0;

    virtual void Schedule(const LocalNotification& notification) = 0;
    virtual void CancelAll() = 0;

    static std::unique_ptr<Notifications> Desktop();
};

} // namespace Engine
