#pragma once
// An older and plainer callout than those of GlobalCalloutsController: on the OVERLAY layer, and strictly one at a
// time. No screen of this game shows one; it stays for callers that were written for it. Its template is
// "Krel/0.0_Global/TextCalloutWidget". The completion may be empty, and also runs if the template is missing.

#include "canvas/text/Label.h"

namespace UI {

class TextCalloutWidgetController : public Engine::Component
{
public:
    using Callback = std::function<void()>;

    static constexpr char TEMPLATE[] = "Krel/0.0_Global/TextCalloutWidget";

    static void ShowTextCallout(std::string text, Callback onComplete = {}, std::string_view path = TEMPLATE);
    static void ShowTextCallout(std::string text, glm::vec3 worldPosition, Callback onComplete = {},
                                std::string_view path = TEMPLATE);
    static void ShowTextCallout(std::string text, Engine::Color color, Callback onComplete = {},
                                std::string_view path = TEMPLATE);
    static TextCalloutWidgetController* OpenCallout(std::string_view path); // null if there is no such template

    void PlayAndClose(std::string text, Callback onComplete);
    void CompleteCallout(); // calls back, then destroys the callout

    template <class F> static void Fields(F& f) { f("label", &TextCalloutWidgetController::label); }

private:
    static void Play(TextCalloutWidgetController* callout, std::string text, Callback onComplete);

    Engine::Handle<Engine::Label> label;
    Callback completion;
};

} // namespace UI
