/*
 * Fills the emote panel with buttons from the game data and sends off the emote that the player
 * picks. The panel takes input only between the end of its opening clip and the moment it is
 * closed. A click on an emote closes it and then leads, through the server or directly, to the
 * EMOTE_MESSAGE event that the display layer listens to.
 */
#include "ui/battle/emotes/EmoteSelectController.h"

#include "animation/AnimatorExtension.h"
#include "battle/game/KrelGame.h"
#include "battle/game/MatchService.h"
#include "canvas/CanvasGroup.h"
#include "data/gamedata/Gamedata.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/events/GameEventsManager.h"
#include "foundation/text/Text.h"
#include "model/match/MatchMessage.h"
#include "tutorial/FtueManager.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

static const Engine::ComponentClasses<EmoteSelectController, EmoteButtonController> emoteSelectClasses;

// Used for the buttons here and for the bubbles of UserEmoteController, so both show the same
// prefab.
Engine::SceneObject* CreateEmoteIcon(const PvPEmotesData& emote, Engine::SceneObject* parent)
{
    return UIPrefabsManager::Load("Krel/1.0_Battle/Emotes/" + emote.emotePrefab, parent);
}

void EmoteButtonController::Init(const PvPEmotesData& emote, std::function<void()> onClicked)
{
    onClick = std::move(onClicked);
    Object().name = emote.id;
    if (!emote.emoteLocId.empty())
        ::UI::RichTextExtension::Text(text, Tzor::Trevane::Localize(emote.emoteLocId));
    else if (Engine::SceneObject* icon = CreateEmoteIcon(emote, iconGroup.Get()))
        if (auto* motion = icon->Get<Engine::ClipPlayer>())
            motion->SetEnabled(false);
}

void EmoteSelectController::OnCreate()
{
    // The panel starts closed and must not catch taps meant for the battle below.
    TakeInput(false);
    outside.Get()->AddListener(this);
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    if (!gamedata)
        return;
    // Phrases are collected first, because their total decides how they are split between the
    // rows.
    std::vector<const PvPEmotesData*> phrases;
    for (const PvPEmotesData& emote : gamedata->pvpEmotesData.items)
        if (!emote.emoteLocId.empty())
            phrases.push_back(&emote);
        else if (!emote.emotePrefab.empty())
            AddButton(emote, "Krel/1.0_Battle/Emotes/BtnEmoteIcon", iconsRow.Get());
    // The first half, rounded down, goes to the first row: of 5 phrases, 2 go to textRow1 and 3 to
    // textRow2. A single phrase lands in textRow2.
    for (size_t i = 0; i < phrases.size(); ++i)
        AddButton(*phrases[i], "Krel/1.0_Battle/Emotes/BtnEmoteText",
                  (i < phrases.size() / 2 ? textRow1 : textRow2).Get());
}

void EmoteSelectController::AddButton(const PvPEmotesData& emote, const char* path, Engine::SceneObject* row)
{
    if (auto* button = UIPrefabsManager::Load<EmoteButtonController>(path, row))
        button->Init(emote, [this, id = emote.id] { OnClickEmote(id); });
}

void EmoteSelectController::TakeInput(bool takes)
{
    Engine::CanvasGroup::Of(Object()).blocksHits = takes;
}

void EmoteSelectController::ShowPanel()
{
    Tzor::FTE::FtueManager::StepAside(true);
    // An opening that is still running is stopped, so that only the latest one turns the input on.
    opening.Stop();
    opening = StartRoutine(Tzor::Trevane::AnimatorExtension::PlayWithCallback(
        Object().Get<Engine::ClipPlayer>(), "EmoteTabIn", [this] { TakeInput(true); }));
}

void EmoteSelectController::OnClickClose()
{
    // Without this, closing the panel during its opening clip would let the callback turn the
    // input on again for a closed panel.
    opening.Stop();
    TakeInput(false);
    Object().Get<Engine::ClipPlayer>()->Play("EmoteTabOut");
    Tzor::FTE::FtueManager::StepAside(false);
}

// Against another player, the emote is shown when the server sends it back.
void EmoteSelectController::OnClickEmote(const std::string& emoteId)
{
    OnClickClose();
    // Outside PVP no server answers, so the same event is raised here, marked as the player's own.
    // EmoteDisplayController then shows and counts it in the same way.
    if (KrelGame::Instance().GameType() == Tzor::Client::Model::GameTypes::PVP)
        MatchService().SendEmote(emoteId);
    else
        Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
            Tzor::Client::KrelPVPService::EMOTE_MESSAGE,
            Tzor::Client::Model::EmoteInfo{.emoteId = emoteId, .isPlayer = true});
}

void EmoteSelectController::SetMuted(bool muted)
{
    OnClickClose();
    isMuted = muted;
    // Just one of the two buttons shows at a time, the one that reverses the current state.
    SafeSetActive(muteButton, !muted);
    SafeSetActive(unmuteButton, muted);
}

} // namespace Krel::UI
