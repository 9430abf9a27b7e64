/*
 * Turns emote messages into bubbles and keeps count of them for each side. OnEmote receives the
 * player's and the opponent's emotes through the same event, looks up the emote's data and hands
 * it to that side's UserEmoteController, whose routine plays the bubble. The player's count is
 * checked when the panel is opened, the opponent's when a message arrives.
 */
#include "ui/battle/emotes/EmoteDisplayController.h"

#include "animation/AnimatorExtension.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "model/match/MatchMessage.h"
#include "net/match/KrelPVPService.h"
#include "ui/common/callouts/GlobalCalloutsController.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using Tzor::Trevane::GameEventsManager;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<EmoteDisplayController, UserEmoteController> emoteDisplayClasses;

void UserEmoteController::StopAnim()
{
    StopRoutines();
    SafeSetActive(textAnim, false);
    SafeSetActive(iconAnim, false);
}

void UserEmoteController::ShowEmote(const PvPEmotesData& emote)
{
    // Stopping the earlier routine keeps its ending from hiding the new bubble too soon.
    StopAnim();
    // An emote with a text is shown as a phrase, even if it also names a prefab.
    if (!emote.emoteLocId.empty()) {
        ::UI::RichTextExtension::Text(text, Localize(emote.emoteLocId));
        StartRoutine(Display(textAnim, "EmotesText", emote.emoteTime));
    } else if (!emote.emotePrefab.empty()) {
        // The icon of the previous emote is still in the group, as hiding the bubble doesn't
        // remove it.
        Tzor::Trevane::UI::UIUtility::ClearChildren(iconGroup.Get());
        CreateEmoteIcon(emote, iconGroup.Get());
        StartRoutine(Display(iconAnim, "EmotesAnim", emote.emoteTime));
    }
}

Engine::Routine UserEmoteController::Display(Engine::Handle<Engine::ClipPlayer> bubble, std::string clips,
                                             float seconds)
{
    SafeSetActive(bubble, true);
    // The clip names are put together: "EmotesText" plays "EmotesTextIntro" and later
    // "EmotesTextOutro". The intro isn't awaited, so its length is part of the given seconds.
    bubble.Get()->Play(clips + "Intro");
    co_await Engine::Seconds(seconds);
    co_await Tzor::Trevane::AnimatorExtension::PlayWithCallback(bubble, clips + "Outro");
    SafeSetActive(bubble, false);
}

void EmoteDisplayController::OnCreate()
{
    emoteLimit = Tzor::Client::Gamedata::ConstantWrapper().GetEmoteLimitPerMatch();
    GameEventsManager::Instance().RegisterListener(
        Tzor::Client::KrelPVPService::EMOTE_MESSAGE,
        GameEventsManager::PayloadListener(this, &EmoteDisplayController::OnEmote));
}

void EmoteDisplayController::ShowPanel()
{
    if (playerEmoteCount >= emoteLimit)
        return GlobalCalloutsController::ShowMessage(Localize("ID_EMOTE_LIMIT_PER_MATCH_MET"));
    if (auto* message = GlobalCalloutsController::CurrentCallout(); message && !message->allowMultiple)
        message->ForceComplete(); // the message covers the place where the panel opens
    if (emotePanel)
        emotePanel.Get()->ShowPanel();
}

void EmoteDisplayController::OnEmote(const std::any& payload)
{
    // The pointer form of any_cast gives null for a payload of another type, instead of throwing.
    const auto* info = std::any_cast<Tzor::Client::Model::EmoteInfo>(&payload);
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    const PvPEmotesData* emote = info && gamedata ? FindByPK(gamedata->pvpEmotesData, info->emoteId) : nullptr;
    // An unknown emote, or one that arrives while this layer is inactive, is neither shown nor
    // counted.
    if (!emote || !IsActive())
        return;
    if (info->isPlayer) {
        playerEmote.Get()->ShowEmote(*emote);
        // With a limit of 3, the third emote brings the count to 3, and ShowPanel then shows the
        // message instead of the panel.
        ++playerEmoteCount;
    } else if (opponentEmoteCount >= emoteLimit) {
        return;
    } else if (emotePanel && emotePanel.Get()->IsMuted()) {
        // Muting also hides a bubble that is still showing. Muted emotes don't use up the
        // opponent's limit.
        opponentEmote.Get()->StopAnim();
    } else {
        opponentEmote.Get()->ShowEmote(*emote);
        ++opponentEmoteCount;
    }
}

} // namespace Krel::UI
