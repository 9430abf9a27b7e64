#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/ports/Device.h"

#include <fmt/format.h>

#include <sys/utsname.h>
#include <unistd.h>

#include <random>

namespace Engine {

namespace {

class DesktopDevice : public Device
{
public:
    // Made once for each installation, so that several on one machine count as several devices.
    std::string Id() override
    {
        auto& preferences = Preferences::Instance();
        if (std::string id = preferences.GetString(ID_KEY); !id.empty())
            return id;
        std::random_device random;
        preferences.SetString(ID_KEY, fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random()));
        return preferences.GetString(ID_KEY);
    }

    std::string Platform() override { return "android"; } // the servers know no desktops
    std::string Bundle() override { return "com.corrimak.vortiglade"; }
    std::string Model() override { return "desktop"; }
    std::string Processor() override { return System().machine; }
    std::string GraphicsDevice() override { return Screen::graphicsDevice.empty() ? "none" : Screen::graphicsDevice; }
    std::string OperatingSystem() override { return fmt::format("{} {}", System().sysname, System().release); }

    int MemoryMb() override
    {
        return static_cast<int>(::sysconf(_SC_PHYS_PAGES) / 1024 * ::sysconf(_SC_PAGESIZE) / 1024);
    }

private:
    static constexpr char ID_KEY[] = "device_id";

    static utsname System()
    {
        utsname system{};
        ::uname(&system);
        return system;
    }
};

} // namespace

std::unique_ptr<Device> Device::Desktop()
{
    return std::make_unique<DesktopDevice>();
}

} // namespace Engine
