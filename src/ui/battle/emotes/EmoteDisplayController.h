#pragma once
// The layer of a battle's emotes: a bubble for each side and, for a player who fights, the panel to pick from. It stays
// while the result is shown. Each side may show only a limited number of emotes in a match.

#include "ui/battle/emotes/EmoteSelectController.h"

#include <any>

namespace Krel::UI {

// A side's bubble, which has one form for phrases and one for icons.
class UserEmoteController : public Engine::Component
{
public:
    void ShowEmote(const PvPEmotesData& emote); // plays the emote once, in place of any that the side still shows
    void StopAnim();                            // hides the bubble at once

    template <class F> static void Fields(F& f)
    {
        f("textBubble", &UserEmoteController::textAnim);
        f("iconBubble", &UserEmoteController::iconAnim);
        f("phrase", &UserEmoteController::text);
        f("iconGroup", &UserEmoteController::iconGroup);
    }

private:
    Engine::Routine Display(Engine::Handle<Engine::ClipPlayer> bubble, std::string clips, float seconds);

    Engine::Handle<Engine::ClipPlayer> textAnim;
    Engine::Handle<Engine::ClipPlayer> iconAnim;
    Engine::Handle<Engine::Label> text;
    Engine::Handle<Engine::SceneObject> iconGroup;
};

class EmoteDisplayController : public Engine::Component
{
public:
    void ShowPanel(); // opens the panel, or tells the player that they have used all their emotes

    template <class F> static void Fields(F& f)
    {
        f("emotePanel", &EmoteDisplayController::emotePanel);
        f("playerEmote", &EmoteDisplayController::playerEmote);
        f("opponentEmote", &EmoteDisplayController::opponentEmote);
        f.Method("ShowPanel", &EmoteDisplayController::ShowPanel);
    }

private:
    void OnCreate() override;
    void OnEmote(const std::any& payload);

    Engine::Handle<EmoteSelectController> emotePanel; // null for players who only watch
    Engine::Handle<UserEmoteController> playerEmote;
    Engine::Handle<UserEmoteController> opponentEmote;

    int emoteLimit = 0;
    int playerEmoteCount = 0;
    int opponentEmoteCount = 0;
};

} // namespace Krel::UI
