#pragma once
// What the game server is told about the device.

#include <memory>
#include <string>

namespace Engine {

class Device
{
public:
    virtual ~Device() = default;

    virtual std::string Id() = 0;       // the same in every run of this installation
    virtual std::string Platform() = 0; // "android" or "ios"
    virtual std::string Bundle() = 0;   // names the application on its platform
    virtual std::string Model() = 0;
    virtual std::string OperatingSystem() = 0;
    virtual std::string Processor() = 0;
    virtual std::string GraphicsDevice() = 0;
    virtual int MemoryMb() = 0;

    static std::unique_ptr<Device> Desktop();
};

} // namespace Engine
