#include "ui/framework/controls/ButtonBaseController.h"

#include "animation/ClipPlayer.h"
#include "audio/AudioManager.h"
#include "canvas/CanvasGroup.h"
#include "engine/scene/ComponentClass.h"

namespace Tzor::Trevane::UI {

namespace {

const Engine::ComponentClasses<ButtonBaseController> buttonClasses;

// Null if the button has no clip for this state.
const Engine::ClipState* ClipOf(const Engine::ClipPlayer* player, ButtonBaseController::AnimIndex index)
{
    constexpr std::string_view NAMES[] = {"Idle", "Down", "Up", "Disabled", "Selected"};
    return player ? player->State(NAMES[static_cast<size_t>(index)]) : nullptr;
}

} // namespace

void ButtonBaseController::SetState(ButtonState newState, bool setMaterial)
{
    if (std::exchange(state, newState) == newState)
        return;
    if (setMaterial)
        SetTextMaterial(MaterialPresetAnimation::StateToStyle(state));
    if (state == ButtonState::NONE)
        return;
    interactable = state != ButtonState::DISABLED;
    PlayAnim(!interactable ? AnimIndex::DISABLED : state == ButtonState::SELECTED ? AnimIndex::GLOW : AnimIndex::IDLE);
}

bool ButtonBaseController::IsLocked() const
{
    return !Engine::CanvasGroup::AllowsInteraction(Object());
}

void ButtonBaseController::SetText(std::string text)
{
    if (Engine::Label* label = buttonText.Get())
        label->SetText(std::move(text));
}

void ButtonBaseController::SetColor(const Engine::Color& color)
{
    if (Engine::Label* label = buttonText.Get())
        label->SetColor(color);
}

void ButtonBaseController::SetTextMaterial(MaterialPresetAnimation::MaterialStyles style)
{
    for (const auto& handle : presetAnimators)
        if (MaterialPresetAnimation* preset = handle.Get())
            preset->SetTextMaterial(style);
}

void ButtonBaseController::PlayAnim(AnimIndex index)
{
    auto* player = Object().Get<Engine::ClipPlayer>();
    const Engine::ClipState* entry = ClipOf(player, index);
    if (!entry)
        return;
    if (transitions && player->IsPlaying() && index != AnimIndex::IDLE && index != AnimIndex::GLOW)
        return player->Queue(entry->name);
    if (!transitions)
        player->Stop();
    player->Play(entry->name);
}

void ButtonBaseController::PlayAudio()
{
    if (!sound.empty())
        AudioManager::PlayIdFromAudioBank(sound);
}

void ButtonBaseController::OnPointerDown(Engine::PointerEvent&)
{
    if (!interactable || IsLocked())
        return;
    pointerIn = wasPressed = true;
    PlayAnim(AnimIndex::DOWN);
}

// Ends the press if a list has taken over the drag. OnPointerExit doesn't do so while a mouse stays on the button.
void ButtonBaseController::OnPointerUp(Engine::PointerEvent& event)
{
    if (!event.eligibleForClick)
        Release();
}

void ButtonBaseController::OnPointerExit(Engine::PointerEvent&)
{
    Release();
}

void ButtonBaseController::OnPointerClick(Engine::PointerEvent&)
{
    if (!Release() || !interactable || IsLocked())
        return;
    PlayAudio();
    onClick.Call();
}

// Returns whether the button was pressed.
bool ButtonBaseController::Release()
{
    if (!std::exchange(pointerIn, false))
        return false;
    PlayAnim(AnimIndex::UP);
    return true;
}

// A click may hide its own button before the clip "Up" has ended. The button mustn't look pressed when it is next
// shown.
void ButtonBaseController::OnDisable()
{
    const Engine::ClipState* up = ClipOf(Object().Get<Engine::ClipPlayer>(), AnimIndex::UP);
    if (std::exchange(wasPressed, false) && up)
        up->clip->Sample(Object(), up->Length());
    pointerIn = false;
    state = ButtonState::NONE;
}

} // namespace Tzor::Trevane::UI
