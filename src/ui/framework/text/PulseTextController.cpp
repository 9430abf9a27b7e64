/*
 * Changes a label's text, either directly or at the end of a pulse clip, and offers a simpler
 * controller for a label on the same object. A new text is first stored in textToSet, and
 * ChangeText later copies it to the label, so the text stored last wins if several arrive during a
 * pulse. The label is a handle that may be empty, while the clip player is looked up on this
 * object. Looping changes the clip's wrap mode, which Stop sets back.
 */
#include "ui/framework/text/PulseTextController.h"

#include "animation/AnimatorExtension.h"
#include "engine/scene/ComponentClass.h"
#include "ui/framework/text/RichTextExtension.h"

namespace Krel::UI {

using ::UI::RichTextExtension;

static const Engine::ComponentClasses<PulseTextController, TextController> pulseTextClasses;

namespace {

// The clip with which the label pulses. Null on an inactive object.
Engine::ClipState* PulseClip(const Engine::SceneObject& object)
{
    const auto* player = object.IsActive() ? object.Get<Engine::ClipPlayer>() : nullptr;
    return player ? player->State({}) : nullptr;
}

} // namespace

std::string PulseTextController::Text() const
{
    return label ? label.Get()->Text() : std::string();
}

Engine::Color PulseTextController::Color() const
{
    return label ? label.Get()->GetColor() : Engine::Color::White();
}

void PulseTextController::SetColor(const Engine::Color& color)
{
    if (label)
        label.Get()->SetColor(color);
}

void PulseTextController::SetText(std::string text, bool pulse)
{
    // Stored before the pulse starts, because ChangeText takes no argument and reads this field.
    textToSet = std::move(text);
    if (pulse)
        PulseOnce([this] { ChangeText(); });
    else
        ChangeText();
}

void PulseTextController::ChangeText()
{
    // Copies the text and keeps it, so that a second call shows the same text again.
    RichTextExtension::Text(label, textToSet);
}

void PulseTextController::PulseOnce(std::function<void()> callback)
{
    // Without a clip to wait for, the callback runs at once; otherwise a text set with a pulse
    // would not appear.
    if (PulseClip(Object()))
        StartRoutine(Tzor::Trevane::AnimatorExtension::PlayWithCallback(Object().Get<Engine::ClipPlayer>(),
                                                                        std::move(callback)));
    else if (callback)
        callback();
}

void PulseTextController::PulseLoop()
{
    if (Engine::ClipState* pulse = PulseClip(Object())) {
        // The mode belongs to the clip state and outlasts this call, until Stop sets it to ONCE.
        pulse->wrap = Engine::WrapMode::LOOP;
        Object().Get<Engine::ClipPlayer>()->Play();
    }
}

void PulseTextController::Stop()
{
    if (Engine::ClipState* pulse = PulseClip(Object())) {
        pulse->wrap = Engine::WrapMode::ONCE;
        Object().Get<Engine::ClipPlayer>()->Stop();
        // Puts the object into the pose at the clip's end, so that it doesn't stay half-way
        // through a pulse.
        pulse->clip->Sample(Object(), pulse->Length());
    }
}

void PulseTextController::Animate(int start, int target, std::function<void()> callback, float seconds,
                                  float startDelay)
{
    textToSet = std::to_string(target); // a pulse that is running shows this text at its end
    RichTextExtension::Animate(label, start, target, std::move(callback), seconds, startDelay);
}

Engine::Label* TextController::TextComponent() const
{
    return Object().Get<Engine::Label>();
}

std::string TextController::Text() const
{
    // Reads ShownText, whereas PulseTextController reads the label's Text.
    return TextComponent() ? TextComponent()->ShownText() : std::string();
}

void TextController::SetText(std::string_view text)
{
    RichTextExtension::PlainText(TextComponent(), text);
}

Engine::Color TextController::Color() const
{
    return TextComponent() ? TextComponent()->GetColor() : Engine::Color::White();
}

void TextController::SetColor(const Engine::Color& color)
{
    if (Engine::Label* label = TextComponent())
        label->SetColor(color);
}

} // namespace Krel::UI
