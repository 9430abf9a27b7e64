#pragma once
// The system's alerts, and addresses that other programs open.

#include <memory>
#include <string>

namespace Engine {

class Shell
{
public:
    virtual ~Shell() = default;

    virtual void ShowAlert(const std::string& title, const std::string& message, const std::string& button) = 0;
    // Opens the address in the browser, the shop or the mail program. False if none of them answers.
    virtual bool OpenUrl(const std::string& url) = 0;

    // This provider only writes to the log. platform/Window.cpp provides another one while a window is open.
    static std::unique_ptr<Shell> Desktop();
};

} // namespace Engine
