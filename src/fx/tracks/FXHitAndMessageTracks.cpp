/*
 * Passes the start of an event on as a signal: a hit to the Move that owns the track, or a message
 * with its data to FXManager.
 */
#include "fx/tracks/FXHitAndMessageTracks.h"

#include "engine/scene/ComponentClass.h"
#include "fx/FXManager.h"

static const Engine::ComponentClasses<FXHitTrack, FXMessageTrack> signalTrackClasses;
static const FXEventRegistration<FXHitEvent, FXHitTrack> hitEventClass;
static const FXEventRegistration<FXBroadcastMessageEvent, FXMessageTrack> broadcastEventClass;

void FXHitEvent::StartEvent()
{
    if (auto* move = dynamic_cast<Move*>(parentTrack->parentContainer.Get()))
        move->FireHitEvent();
}

void FXBroadcastMessageEvent::StartEvent()
{
    FXManager::Instance().BroadMessageToAllListeners(messageEventId, messageData);
}
