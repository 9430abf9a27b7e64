#pragma once
// A label that pulses. The pulse is the default clip of the clip player on this object.

#include "canvas/text/Label.h"

namespace Krel::UI {

class PulseTextController : public Engine::Component
{
public:
    std::string Text() const;
    Engine::Color Color() const;
    void SetColor(const Engine::Color& color);

    // With `pulse`, the text changes when one pulse has played.
    void SetText(std::string text, bool pulse = false);
    void ChangeText(); // shows the text that has waited for the end of the pulse

    // Calls back at once if the object is inactive or pulses without end. The callback may be empty.
    void PulseOnce(std::function<void()> callback = {});
    void PulseLoop();
    void Stop();

    // Counts up; see RichTextExtension.
    void Animate(int start, int target, std::function<void()> callback, float seconds, float startDelay = 0);

    template <class F> static void Fields(F& f)
    {
        f("label", &PulseTextController::label);
        f.Method("ChangeText", &PulseTextController::ChangeText);
    }

private:
    Engine::Handle<Engine::Label> label;
    std::string textToSet;
};

// Reads and sets the text and colour of the Label on the same object.
class TextController : public Engine::Component
{
public:
    Engine::Label* TextComponent() const; // null if there is none
    std::string Text() const;
    void SetText(std::string_view text); // shows markup as plain text
    Engine::Color Color() const;
    void SetColor(const Engine::Color& color);
};

} // namespace Krel::UI
