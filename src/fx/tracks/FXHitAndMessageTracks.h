#pragma once
// Tracks that show nothing, but send events: hits to a move's listener, and messages to the scene.

#include "fx/effects/FXTrack.h"

class FXHitTrack final : public FXPlainTrack
{
};

// Fires the next hit of its move; in another kind of effect it does nothing.
class FXHitEvent final : public FXEvent
{
public:
    float hitPercentage = 0; // not used by the game, only by tools

    void StartEvent() override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("hitPercentage", &FXHitEvent::hitPercentage);
    }
};

class FXMessageTrack final : public FXPlainTrack
{
};

// Sends a message to every FXMessageListener.
class FXBroadcastMessageEvent final : public FXEvent
{
public:
    std::string messageEventId = "OnTestMessage";
    std::string messageData;

    void StartEvent() override;

    template <class F> static void Fields(F& f)
    {
        FXEvent::Fields(f);
        f("messageEventId", &FXBroadcastMessageEvent::messageEventId);
        f("messageData", &FXBroadcastMessageEvent::messageData);
    }
};
