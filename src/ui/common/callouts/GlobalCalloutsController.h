#pragma once
// Texts that pop up on the DIALOGUE layer, play once and remove themselves:
//
//     GlobalCalloutsController::ShowMessage(Localize("ID_MESSAGE_SENT"));
//     GlobalCalloutsController::ShowCallout("+30", gold, chest.WorldPosition(), GlobalCalloutsController::CURRENCY);
//
// A vec2 is in canvas units from the middle of the canvas, a vec3 a point of the world; both are kept in view. Texts
// are rich. The completion runs when the clip has ended, when the next callout cuts it short, or at once if the
// template is missing; it may outlive the caller, so it captures a Handle.

#include "animation/ClipPlayer.h"
#include "canvas/text/Label.h"

namespace Krel::UI {

// On the root of a callout's template, beside a clip player whose default clip is its whole life.
class BaseCalloutController : public Engine::Component
{
public:
    bool allowMultiple = false; // it stays when another callout opens

    std::string Text() const;
    void SetText(std::string text);
    Engine::Color TextColor() const; // white without a label
    void SetTextColor(const Engine::Color& color);
    Engine::RectTransform& RectTransform() const { return Engine::RectTransform::Of(Object()); }

    virtual void PlayAndClose(std::function<void()> onComplete = {});
    void ForceComplete(); // destroys it, then calls back

    template <class F> static void Fields(F& f)
    {
        f("allowMultiple", &BaseCalloutController::allowMultiple);
        f("label", &BaseCalloutController::label);
    }

private:
    Engine::Handle<Engine::Label> label;
    std::function<void()> completion;
};

class GlobalCalloutsController
{
public:
    using Callback = std::function<void()>;
    using Path = std::string_view;

    enum class PresetPosition
    {
        TOP,
        MIDDLE,
        BOTTOM,
    };

    static constexpr char HUD_TEXT[] = "Krel/0.0_Global/HudTextCallout";      // sentences
    static constexpr char CURRENCY[] = "Krel/0.0_Global/CurrencyTextCallout"; // amounts; several can show at once

    static glm::vec2 GetPresetPosition(PresetPosition preset);
    static BaseCalloutController* CurrentCallout(); // the newest; null once that is over

    // For a caller who fills and plays it himself. Null if the template is missing or is no callout.
    static BaseCalloutController* OpenCallout(Path path);
    template <class T> static T* OpenCallout(Path path) { return dynamic_cast<T*>(OpenCallout(path)); }

    static void ShowMessage(std::string text); // HUD_TEXT in the middle of the screen

    static void ShowCallout(std::string text, Path path, Callback onComplete = {});
    static void ShowCallout(std::string text, glm::vec2 uiPosition, Path path, Callback onComplete = {});
    static void ShowCallout(std::string text, glm::vec3 worldPosition, Path path, Callback onComplete = {});
    static void ShowCallout(std::string text, Engine::Color color, Path path, Callback onComplete = {});
    static void ShowCallout(std::string text, Engine::Color color, glm::vec2 uiPosition, Path path,
                            Callback onComplete = {});
    static void ShowCallout(std::string text, Engine::Color color, glm::vec3 worldPosition, Path path,
                            Callback onComplete = {});
    static void ShowCallout(BaseCalloutController* callout, Callback onComplete = {}); // made and placed by the caller
};

} // namespace Krel::UI

namespace UI {

// The plainer callout: on the OVERLAY layer, and strictly one at a time.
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
    static TextCalloutWidgetController* OpenCallout(std::string_view path); // may be null

    void PlayAndClose(std::string text, Callback onComplete);
    void CompleteCallout(); // calls back, then destroys it

    template <class F> static void Fields(F& f) { f("label", &TextCalloutWidgetController::label); }

private:
    static void Play(TextCalloutWidgetController* callout, std::string text, Callback onComplete);

    Engine::Handle<Engine::Label> label;
    Callback completion;
};

} // namespace UI
