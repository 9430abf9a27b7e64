#pragma once
// The message list in the middle of the screen, and the open chat of the player "me" behind it.

#include "../../ui/framework/windows/WindowScene.h"
#include "../FakeChatProvider.h"
#include "chat/QuibManager.h"
#include "chat/kit/messages/QuibMessagesView.h"
#include "engine/device/Preferences.h"

// Made before the scene, so that they outlive its chat manager.
struct KitServices
{
    Engine::Preferences preferences;
    Quib::Testing::FakeChat chat;
};

struct KitScene : KitServices, WindowScene
{
    Engine::SceneObject& top = assets.Load<Engine::Template>("ui_bundle/Krel/1.1_QuibChat/SampleMessages.prefab")
                                   ->Instantiate(Windows::GetLayer(UILayer::SCREEN));
    Quib::UI::QuibMessagesView& view = *top.GetBelow<Quib::UI::QuibMessagesView>();

    KitScene() { Krel::QuibManager::Instance(); } // the manager pumps the chat

    // Milliseconds since 1970 of a time by the device's clock on this day of May 2021. Day 32 is 1 June.
    static int64_t LocalMs(int day, int hour, int minute = 0)
    {
        std::tm time{.tm_min = minute, .tm_hour = hour, .tm_mday = day, .tm_mon = 4, .tm_year = 121, .tm_isdst = -1};
        return std::mktime(&time) * 1000;
    }
};
