#include "tutorial/FteDialogController.h"

#include "animation/AnimatorExtension.h"
#include "animation/ClipPlayer.h"
#include "audio/AudioManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "model/gamedata/Tutorial.h"
#include "ui/common/hub/MainHub.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Tzor::FTE {

static const Engine::ComponentClasses<FteDialogController> tutorialDialogClass;

static void PoseAtEndOf(const Engine::Handle<Engine::ClipPlayer>& player, std::string_view clip)
{
    if (const Engine::ClipState* state = player ? player.Get()->State(clip) : nullptr) {
        player.Get()->Stop();
        Trevane::AnimatorExtension::SampleAtTime(player.Get(), clip, state->Length());
    }
}

void FteDialogController::OnCreate()
{
    Trevane::AnimatorExtension::SampleAtTime(presenterAnim.Get(), ANIM_PRESENTER_IN, 0);
    Trevane::AnimatorExtension::SampleAtTime(dialogAnim.Get(), ANIM_DIALOG_IN, 0);
    if (!Krel::UI::IMainHub::Find())
        Trevane::AnimatorExtension::SampleAtTime(stageAnim.Get(), ANIM_IN_BATTLE, 0);
}

void FteDialogController::Init(const Client::Gamedata::FTEData& step, std::function<void()> continued)
{
    onContinue = std::move(continued);
    ::UI::RichTextExtension::Text(title, Trevane::Localize(step.speakerId));
    ::UI::RichTextExtension::Text(message, Trevane::Localize(step.dialogueId));
    if (presenterAnim && (step.portraitId.empty() || step.portraitId != currentSpeaker))
        presenterAnim.Get()->Replay(ANIM_PRESENTER_IN);
    currentSpeaker = step.portraitId;
    if (dialogAnim)
        dialogAnim.Get()->Replay(ANIM_DIALOG_IN);
    hasDialog = true;
}

void FteDialogController::EndDialog()
{
    PoseAtEndOf(presenterAnim, ANIM_PRESENTER_OUT);
    PoseAtEndOf(dialogAnim, ANIM_DIALOG_OUT);
    currentSpeaker.clear();
    hasDialog = false;
}

void FteDialogController::ToggleHitBox(bool on)
{
    SafeSetActive(hitBox, on);
}

void FteDialogController::OnClick()
{
    if (const auto continued = onContinue) { // a copy, since the next step replaces it
        AudioManager::PlayIdFromAudioBank("ui_click");
        continued();
    }
}

} // namespace Tzor::FTE
