#pragma once
// Texts that pop up on the DIALOGUE layer, play once and remove themselves:
//
//     GlobalCalloutsController::ShowMessage(Localize("ID_MESSAGE_SENT"));
//     GlobalCalloutsController::ShowCallout("+30", {.color = gold, .worldPosition = chest.WorldPosition()});
//
// Texts may contain markup. The completion runs when the clip has ended, when the next callout cuts it short, or at
// once if the template is missing; it may outlive the caller, so it must capture a Handle.

#include "animation/ClipPlayer.h"
#include "canvas/text/Label.h"

namespace Krel::UI {

// The component on the root of a callout's template, which also has a clip player. The callout lasts as long as the
// default clip.
class BaseCalloutController : public Engine::Component
{
public:
    bool allowMultiple = false; // whether this callout stays when another one opens

    std::string Text() const;
    Engine::Color TextColor() const; // white if the template has no label
    void SetText(std::string text);
    void SetTextColor(const Engine::Color& color);
    Engine::RectTransform& RectTransform() const { return Engine::RectTransform::Of(Object()); }

    virtual void PlayAndClose(std::function<void()> onComplete = {});
    void ForceComplete(); // destroys the callout, then calls back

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

    static constexpr char HUD_TEXT[] = "Krel/0.0_Global/HudTextCallout";      // for sentences
    static constexpr char CURRENCY[] = "Krel/0.0_Global/CurrencyTextCallout"; // for amounts; several can show at once

    static glm::vec2 GetPresetPosition(PresetPosition preset);
    static BaseCalloutController* CurrentCallout(); // the newest callout; null once that is over

    // The options of a callout; its template decides the rest. A callout that would stick out of the view is
    // moved inside.
    struct Look
    {
        std::optional<Engine::Color> color{};
        std::optional<glm::vec2> uiPosition{}; // in canvas units from the middle of the canvas
        std::optional<glm::vec3> worldPosition{};
        Path path = HUD_TEXT;
        Callback onComplete{};
        std::function<bool()> whileTrue{}; // called in every frame; the callout ends early once this returns false
    };

    static void ShowCallout(std::string text, const Look& look);
    static void ShowCallout(BaseCalloutController* callout, Callback onComplete = {}); // plays one from OpenCallout
    static void ShowMessage(std::string text);                                         // in the middle of the screen

    // Opens a callout that the caller then fills and plays. Null if the template is missing or is no callout.
    static BaseCalloutController* OpenCallout(Path path);
};

} // namespace Krel::UI
