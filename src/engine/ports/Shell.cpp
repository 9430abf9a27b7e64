/*
 * Stands in for the system's dialogs and browser by writing to the log: an alert's button text is
 * dropped, and OpenUrl returns false since nothing was opened.
 */
#include "engine/ports/Shell.h"

#include "engine/Log.h"

namespace Engine {
namespace {

class LoggingShell final : public Shell
{
    void ShowAlert(const std::string& title, const std::string& message, const std::string&) override
    {
        LogWarning("{}: {}", title, message);
    }
    bool OpenUrl(const std::string& url) override
    {
        LogInfo("there is no browser for {}", url);
        return false;
    }
};

} // namespace

std::unique_ptr<Shell> Shell::Desktop()
{
    return std::make_unique<LoggingShell>();
}

} // namespace Engine
