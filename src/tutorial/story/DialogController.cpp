#include "tutorial/story/DialogController.h"

#include "animation/AnimatorExtension.h"
#include "animation/ClipPlayer.h"
#include "audio/AudioManager.h"
#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "data/player/AnalyticsManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "simulation/data/SplitText.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/effects/UIFXController.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/widgets/CountUp.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace Dialogs {

using Tzor::Simulation::SplitText;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<DialogController> storyClass;

SlotTexts PortraitsOf(const Tzor::Client::Gamedata::DialogueData& line)
{
    return {line.portraitLeftBack, line.portraitLeftFront, line.portraitRightBack, line.portraitRightFront};
}

SlotTexts TransitionsOf(const Tzor::Client::Gamedata::DialogueData& line)
{
    SlotTexts transitions;
    for (const std::string& item : line.slideTransitions)
        if (const auto parts = SplitText(item, ":"); parts.size() == 2)
            for (size_t slot = 0; slot < transitions.size(); ++slot)
                if (parts[0] == std::to_string(slot))
                    transitions[slot] = parts[1];
    return transitions;
}

bool IsSpeaking(std::string_view speaker, std::string_view portraitId)
{
    const auto parts = SplitText(speaker, "_");
    return parts.size() >= 3 && !portraitId.empty() &&
           portraitId.find(boost::to_lower_copy(std::string(parts[2]))) != std::string_view::npos;
}

void DialogController::OnDestroy()
{
    DialogManager::Instance().OnContainerGone();
}

void DialogController::Show(DialogManager::Lines lines)
{
    std::erase_if(slots, [](const auto& slot) { return !slot; });
    slots.resize(std::min(slots.size(), SlotTexts().size()));
    for (const auto& slot : slots) {
        slot.Get()->StopAnimations();
        slot.Get()->activeColor = activeColor;
        slot.Get()->inactiveColor = inactiveColor;
    }
    StopRoutines();
    dialogEntries = std::move(lines);
    entryIndex = 0;
    isOver = false;
    DisplayLine();
}

void DialogController::DisplayLine()
{
    const Line* line = entryIndex < dialogEntries.size() ? &dialogEntries[entryIndex] : nullptr;
    if (!line || line->speaker.empty() || line->dialogue.empty()) {
        isOver = true;
        return DialogManager::Instance().HideDialogs();
    }
    if (std::exchange(speaker, line->speaker) != line->speaker)
        AudioManager::PlayIdFromAudioBank("ui_speech_bubble");
    if (background && !line->background.empty())
        if (const auto sprite =
                UIPrefabsManager::LoadSprite("Dialog_Bundle/Backgrounds/" + line->background, {.absolutePath = true}))
            background.Get()->SetSprite(sprite);

    const SlotTexts portraits = PortraitsOf(*line), transitions = TransitionsOf(*line);
    slotsAnimating = static_cast<int>(slots.size());
    for (size_t index = 0; index < slots.size(); ++index)
        SetSlot(index, portraits, transitions[index]);
    ShowBubble(*line);
    PlayEffect(line->effect);
}

void DialogController::ShowBubble(const Line& line)
{
    const SlotTexts portraits = PortraitsOf(line);
    ::UI::RichTextExtension::Text(speakerName, Localize(line.overrideName.empty() ? line.speaker : line.overrideName));
    if (dialog)
        StartRoutine(Type(Localize(line.dialogue), line.lineSpeed));
    if (tailImage)
        tailImage.Get()->SetEnabled(portraits != SlotTexts());
    if (bubbleAnimator)
        bubbleAnimator.Get()->Replay("Play");
    if (tailAnimator)
        tailAnimator.Get()->Play(IsSpeaking(speaker, portraits[0]) || IsSpeaking(speaker, portraits[1]) ? "Left"
                                                                                                        : "Right");
}

void DialogController::PlayEffect(std::string_view effect)
{
    const auto parts = SplitText(effect, ":");
    for (const auto& [side, player] : {std::pair("left", leftFXController), {"right", rightFXController}}) {
        if (!player)
            continue;
        player.Get()->StopEC();
        if (parts.size() == 2 && parts[0] == side) {
            player.Get()->ecString = parts[1];
            player.Get()->PlayEC();
        }
    }
}

// The callbacks may capture `this`, since the slots are below this object and are destroyed with it.
void DialogController::SetSlot(size_t index, const SlotTexts& portraits, std::string_view transition)
{
    PortraitController& slot = *slots[index].Get();
    const bool active = IsSpeaking(speaker, portraits[index]);
    const auto& edge = index < 2 ? leftOffScreen : rightOffScreen;
    const glm::vec3 place = slot.Object().WorldPosition();
    const glm::vec3 outside(edge ? edge.Get()->WorldPosition().x : place.x, place.y, place.z);
    const auto count = [this] { --slotsAnimating; };

    if (transition.empty()) {
        MoveOrSet(index, portraits, count);
    } else if (transition == "in") {
        slot.SetPortrait(portraits[index], active, true);
        slot.Move(outside, place, count);
    } else if (transition == "out") {
        MoveOrSet(index, portraits, [&slot, outside, count] {
            slot.SetSlideOffScreen(true, outside);
            count();
        });
    } else {
        slot.SetPortrait(portraits[index], active, false, count);
    }
}

// Gives the slot its new portrait. If the character of the old portrait now appears in another slot, the old portrait
// first moves there.
void DialogController::MoveOrSet(size_t index, const SlotTexts& portraits, std::function<void()> onComplete)
{
    PortraitController& slot = *slots[index].Get();
    const std::string& portrait = portraits[index];
    const bool active = IsSpeaking(speaker, portrait);
    const std::string_view present = CharacterOf(slot.CharacterName());
    const auto target = static_cast<size_t>(
        std::ranges::find(portraits, present, [](const std::string& id) { return CharacterOf(id); }) -
        portraits.begin());
    if (present.empty() || target == index || target >= slots.size())
        return slot.SetPortrait(portrait, active, false, std::move(onComplete));
    slot.Move(slot.Object().WorldPosition(), slots[target].Get()->Object().WorldPosition(),
              [&slot, portrait, active, onComplete] { slot.SetPortrait(portrait, active, true, onComplete); });
}

Engine::Routine DialogController::Type(std::string text, float secondsPerCharacter)
{
    isPrintingDialogue = true;
    Engine::Label& label = *dialog.Get();
    label.SetText(std::move(text));
    label.SetVisibleCharacters(0);
    co_await Engine::Wait::IfNot([this] { return slotsAnimating <= 0; });
    const int length = label.CharacterCount();
    for (::UI::CountUp count(secondsPerCharacter * length); count.Advance(); co_await Engine::NextFrame())
        label.SetVisibleCharacters(count.Between(0, length));
    isPrintingDialogue = false;
}

void DialogController::FinishLine()
{
    StopRoutines();
    const SlotTexts portraits = PortraitsOf(dialogEntries[entryIndex]);
    for (size_t index = 0; index < slots.size(); ++index) {
        slots[index].Get()->StopAnimations();
        slots[index].Get()->SetPortrait(portraits[index], IsSpeaking(speaker, portraits[index]), true);
    }
    dialog.Get()->SetVisibleCharacters(dialog.Get()->CharacterCount());
    isPrintingDialogue = false;
}

void DialogController::OnTapScreen()
{
    if (isOver)
        return;
    if (isPrintingDialogue)
        return FinishLine();
    ReportFunnelStep(false);
    ++entryIndex;
    DisplayLine();
}

void DialogController::OnSkipAll()
{
    if (std::exchange(isOver, true))
        return;
    ReportFunnelStep(true);
    DialogManager::Instance().HideDialogs();
}

void DialogController::ReportFunnelStep(bool skipped) const
{
    const std::string& id = dialogEntries[entryIndex].id;
    if (const auto* analytics = Krel::AnalyticsManager::Existing(); analytics && id.find("DIALOGUE_CH0") != id.npos)
        analytics->ReportFunnelEvent("fte", fmt::format("{}_{}", id, entryIndex), skipped);
}

void DialogController::FadeOut(std::function<void()> onComplete)
{
    isOver = true;
    StartRoutine(Tzor::Trevane::AnimatorExtension::PlayWithCallback(animator, "Outro", std::move(onComplete)));
}

} // namespace Dialogs
