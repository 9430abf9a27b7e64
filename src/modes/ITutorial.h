#pragma once
// The tutorial, as the modes and the battle call it. It is built on top of them, so they reach it by
// Neighbour<ITutorial>().InTutorial().

#include <functional>
#include <string_view>

namespace Krel {

class ITutorial
{
public:
    virtual ~ITutorial() = default;

    virtual bool InTutorial() const { return false; }

    // Starts the sequence with this id. With isPrefix, starts the first due sequence whose id begins with it. False if
    // none has started.
    virtual bool CheckAndStartSequence(std::string_view /*id*/, bool /*isPrefix*/) { return false; }

    virtual void EndTutorial() {} // gives up the running sequence, as when the connection ends

    // To be called when the menu is entered. Ends the running sequence, such as a battle's lesson. Until the tutorial
    // is completed, also tells the server the completed steps and waits for its answer. Calls back once.
    virtual void CatchUp(std::function<void()> done) { done(); }
};

} // namespace Krel
