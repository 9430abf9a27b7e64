#pragma once

#include "engine/Port.h"
#include "engine/ports/Notifications.h"
#include "engine/ports/Shell.h"

#include <vector>

namespace Journeys {

// Stands in for a service of the device until the test ends.
template <class Service, class Fake> struct Provided
{
    Fake* fake = new Fake;
    Provided() { Engine::Port<Service>::Provide(std::unique_ptr<Service>(fake)); }
    ~Provided() { Engine::Port<Service>::Provide(nullptr); }
    Fake* operator->() const { return fake; }
};

struct NotingShell : Engine::Shell
{
    std::vector<std::string> shown;
    bool hasBrowser = true;
    void ShowAlert(const std::string&, const std::string& message, const std::string&) override
    {
        shown.push_back(message);
    }
    bool OpenUrl(const std::string& url) override
    {
        shown.push_back(url);
        return hasBrowser;
    }
};

struct ReachableDevice : Engine::Notifications
{
    void Register(std::function<void(std::string)> done) override { done("device-1"); }
    void Schedule(const Engine::LocalNotification&) override {}
    void CancelAll() override {}
};

} // namespace Journeys
