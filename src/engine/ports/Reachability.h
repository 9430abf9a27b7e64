#pragma once
// Whether the phone has any network at all. A desktop always says yes: there the sockets notice a missing network.

#include <memory>

namespace Engine {

class Reachability
{
public:
    virtual ~Reachability() = default;

    virtual bool IsReachable() = 0; // must be quick: it is asked many times a second

    static std::unique_ptr<Reachability> Desktop();
};

} // namespace Engine
