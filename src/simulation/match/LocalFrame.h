#pragma once
// The arena as the local player sees it: their own side is team 0, at small y. The match itself is always in the frame
// of slot 0, so for a player in slot 1 everything that leaves the simulation is turned, and positions that come in are
// turned back. All turning happens here.

#include "simulation/agents/AIDamageOrder.h"
#include "simulation/agents/AIRegisters.h"
#include "simulation/match/AIWorld.h"
#include "simulation/maths/IntVector2.h"

#include <functional>
#include <type_traits>

namespace Tzor::Simulation {

// Lists are returned by reference, all else by value.
template <RegisterKind kind>
using RegisterResult =
    std::conditional_t<kind == RegisterKind::AGENTS, const AgentIndexList&, typename RegisterType<kind>::Type>;

class LocalFrame
{
public:
    explicit LocalFrame(int localPriority = 0) : localPriority(localPriority) {}

    int SlotToTeam(int slot) const { return slot == localPriority ? 0 : 1; }
    int TeamToSlot(int team) const { return team == 0 ? localPriority : 1 - localPriority; }

    // These turn values both ways, to the local player's side and back.
    template <RegisterKind kind> RegisterResult<kind> Turn(const typename RegisterType<kind>::Type& value) const;
    IntVector2 Turn(IntVector2 position) const;
    IntVector2 TurnCell(IntVector2 cell) const;
    AIDamageOrder Turn(AIDamageOrder order) const;
    // Calls the receiver with the turned event, whose argument is valid only during that call.
    void Turn(const AIEvent& event, const std::function<void(const AIEvent&)>& receiver) const;

private:
    void TurnInPlace(int& x, int& y) const;

    int localPriority;
};

template <RegisterKind kind> RegisterResult<kind> LocalFrame::Turn(const typename RegisterType<kind>::Type& value) const
{
    if constexpr (kind == RegisterKind::X)
        return localPriority == 0 ? value : AIWorld::SIM_WIDTH - value;
    else if constexpr (kind == RegisterKind::Y)
        return localPriority == 0 ? value : AIWorld::SIM_HEIGHT - value;
    else if constexpr (kind == RegisterKind::X_OR_NONE)
        return localPriority == 0 || value == 0 ? value : AIWorld::SIM_WIDTH - value;
    else if constexpr (kind == RegisterKind::Y_OR_NONE)
        return localPriority == 0 || value == 0 ? value : AIWorld::SIM_HEIGHT - value;
    else if constexpr (kind == RegisterKind::STEP)
        return localPriority == 0 ? value : -value;
    else
        return value;
}

} // namespace Tzor::Simulation
