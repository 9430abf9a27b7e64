#include "fx/messages/FXMessageListener.h"

#include "animation/ClipPlayer.h"
#include "engine/scene/ComponentClass.h"
#include "fx/FXGlobals.h"
#include "fx/FXManager.h"

static const Engine::ComponentClasses<FXMessageListener, FXAnimationListener, FXEvoListener, FXRewardChestEventListener>
    messageListenerClasses;

void FXMessageListener::Reset()
{
    FXManager::Instance().RegisterMessageListener(*this);
}

void FXMessageListener::OnDestroy()
{
    if (FXManager* manager = FXManager::Existing())
        manager->UnRegisterMessageListener(*this);
}

void FXAnimationListener::TriggerAnimation(const std::string& clipName)
{
    auto* player = Object().Get<Engine::ClipPlayer>();
    if (!player || FXGlobals::isAuthoring)
        return;
    if (clipName.empty())
        player->Play();
    else
        player->Play(clipName);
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
