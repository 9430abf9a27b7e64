/*
 * Keeps listeners registered with FXManager until they are destroyed, and passes chest triggers on
 * by method name, except while authoring.
 */
#include "fx/messages/FXMessageListener.h"

#include "engine/scene/ComponentClass.h"
#include "fx/FXGlobals.h"
#include "fx/FXManager.h"

static const Engine::ComponentClasses<FXMessageListener, FXRewardChestEventListener> messageListenerClasses;

void FXMessageListener::Reset()
{
    FXManager::Instance().RegisterMessageListener(*this);
}

void FXMessageListener::OnDestroy()
{
    // Existing may return null, and then there is no list left to leave.
    if (FXManager* manager = FXManager::Existing())
        manager->UnRegisterMessageListener(*this);
}

void FXRewardChestEventListener::TriggerChestOpened()
{
    if (!FXGlobals::isAuthoring)
        Object().SendMessage("OnChestOpened");
}

void FXRewardChestEventListener::TriggerChestFall()
{
    if (!FXGlobals::isAuthoring)
        Object().SendMessage("OnChestFall");
}
