#pragma once
// The id by which requests name this device.

#include "engine/Port.h"
#include "engine/ports/Device.h"

namespace Tzor::Client {

class IDeviceIdentity
{
public:
    virtual ~IDeviceIdentity() = default;

    virtual std::string DeviceID() const { return Engine::Port<Engine::Device>::Get().Id(); }
};

} // namespace Tzor::Client
