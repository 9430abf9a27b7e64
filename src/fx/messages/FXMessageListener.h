#pragma once
// Receives the messages that the tracks of all effects broadcast. The resource DB/fxEventDB maps the id of a message to
// a method, which is then called on every component of this object that lists the method.

#include "engine/scene/Component.h"

#include <string>

class FXMessageListener : public Engine::Component
{
public:
    void Reset(); // registers this listener with FXManager, unless it already is

protected:
    void OnCreate() override { Reset(); }
    void OnDestroy() override;
};

// Calls OnChestOpened of the chest on the same object for the message "OpenChest", and OnChestFall for "SpawnChest".
class FXRewardChestEventListener final : public FXMessageListener
{
public:
    void TriggerChestOpened();
    void TriggerChestFall();

    template <class F> static void Fields(F& f)
    {
        f.Method("TriggerChestOpened", &FXRewardChestEventListener::TriggerChestOpened);
        f.Method("TriggerChestFall", &FXRewardChestEventListener::TriggerChestFall);
    }
};
