#pragma once
// The panel from which the player picks an emote, or mutes the opponent. It takes input only while it is open.

#include "animation/ClipPlayer.h"
#include "canvas/text/Label.h"
#include "model/gamedata/Chat.h"
#include "ui/framework/widgets/InputLayerController.h"

#include <functional>

namespace Krel::UI {

using Tzor::Client::Gamedata::PvPEmotesData;

// Puts the picture of an icon emote below the parent. Null if its template is missing.
Engine::SceneObject* CreateEmoteIcon(const PvPEmotesData& emote, Engine::SceneObject* parent);

class EmoteButtonController : public Engine::Component
{
public:
    void Init(const PvPEmotesData& emote, std::function<void()> onClicked);
    void OnClick() { onClick(); }

    template <class F> static void Fields(F& f)
    {
        f("label", &EmoteButtonController::text);
        f("iconGroup", &EmoteButtonController::iconGroup);
        f.Method("OnClick", &EmoteButtonController::OnClick);
    }

private:
    Engine::Handle<Engine::Label> text;
    Engine::Handle<Engine::SceneObject> iconGroup;
    std::function<void()> onClick;
};

class EmoteSelectController : public Engine::Component, public InputLayerController::IInputLayerListener
{
public:
    void ShowPanel();
    void OnClickClose();
    void OnClickMute() { SetMuted(true); }
    void OnClickUnmute() { SetMuted(false); }

    // Closes the panel on a press outside it. A click wouldn't do, since a player who drags a card doesn't click.
    void OnLayerPointerDown(Engine::PointerEvent&) override { OnClickClose(); }

    bool IsMuted() const { return isMuted; }

    template <class F> static void Fields(F& f)
    {
        f("outside", &EmoteSelectController::outside);
        f("mute", &EmoteSelectController::muteButton);
        f("unmute", &EmoteSelectController::unmuteButton);
        f("iconsRow", &EmoteSelectController::iconsRow);
        f("textRow1", &EmoteSelectController::textRow1);
        f("textRow2", &EmoteSelectController::textRow2);
        f.Method("OnClickClose", &EmoteSelectController::OnClickClose);
        f.Method("OnClickMute", &EmoteSelectController::OnClickMute);
        f.Method("OnClickUnmute", &EmoteSelectController::OnClickUnmute);
    }

private:
    void OnCreate() override;
    void AddButton(const PvPEmotesData& emote, const char* path, Engine::SceneObject* row);
    void OnClickEmote(const std::string& emoteId);
    void SetMuted(bool muted);
    void TakeInput(bool takes);

    Engine::Handle<InputLayerController> outside; // never null: the template sets it
    Engine::Handle<Engine::SceneObject> muteButton;
    Engine::Handle<Engine::SceneObject> unmuteButton;
    Engine::Handle<Engine::SceneObject> iconsRow;
    Engine::Handle<Engine::SceneObject> textRow1;
    Engine::Handle<Engine::SceneObject> textRow2;

    Engine::RoutineHandle opening;
    bool isMuted = false;
};

} // namespace Krel::UI
