#pragma once
// A value between two arrow buttons, which are bound to "PreviousArrowClicked" and "NextArrowClicked". Stepping beyond
// one end leads to the other. The value changes at once; the label follows when the slide clip calls "ChangeValue".

#include "animation/ClipPlayer.h"
#include "canvas/text/Label.h"

namespace Krel::UI {

class ArrowSelectorController : public Engine::Component
{
public:
    static constexpr std::string_view CLIP_IDLE = "ArrowSelectorIdle";
    static constexpr std::string_view CLIP_SLIDE_LEFT = "ArrowSelectorSlideLeft";
    static constexpr std::string_view CLIP_SLIDE_RIGHT = "ArrowSelectorSlideRight";

    void NextArrowClicked() { IncreaseSelection(); }
    void PreviousArrowClicked() { DecreaseSelection(); }
    virtual void IncreaseSelection() { Slide(CLIP_SLIDE_LEFT); }
    virtual void DecreaseSelection() { Slide(CLIP_SLIDE_RIGHT); }

    void UpdateLabel();

    template <class F> static void Fields(F& f)
    {
        f("animator", &ArrowSelectorController::animator);
        f("option", &ArrowSelectorController::optionText);
        f("animateOut", &ArrowSelectorController::animateOut);
        f.Method("NextArrowClicked", &ArrowSelectorController::NextArrowClicked);
        f.Method("PreviousArrowClicked", &ArrowSelectorController::PreviousArrowClicked);
        f.Method("ChangeValue", &ArrowSelectorController::UpdateLabel);
    }

protected:
    void SetOption(std::string text, bool atOnce);

private:
    void OnDisable() override { UpdateLabel(); } // a slide that is cut short never calls "ChangeValue"
    void Slide(std::string_view clip);

    Engine::Handle<Engine::ClipPlayer> animator;
    Engine::Handle<Engine::Label> optionText;
    bool animateOut = true; // whether a change plays the slide clip
    std::optional<std::string> currentOption;
};

// Selects one of a list of texts.
class ArrowListSelectorController : public ArrowSelectorController
{
public:
    void Init(std::vector<std::string> texts, std::string_view selected = {}); // an unknown one selects the first
    int GetCurrentIndex() const { return currentIndex; }

    void IncreaseSelection() override;
    void DecreaseSelection() override;

private:
    void Select(int index, bool atOnce);

    std::vector<std::string> options;
    int currentIndex = 0;
};

// Selects a number, in steps. Without a call of Init it starts at the minimum of its template.
class ArrowNumberSelectorController : public ArrowSelectorController
{
public:
    void Init(int min, int max, int start, std::function<void()> onStep = {});
    void SetSelection(int amount); // unchecked, and without the callback
    int GetCurrentAmount() const { return currentAmount; }

    void IncreaseSelection() override;
    void DecreaseSelection() override;

    template <class F> static void Fields(F& f)
    {
        ArrowSelectorController::Fields(f);
        f("increment", &ArrowNumberSelectorController::incrementAmount);
        f("min", &ArrowNumberSelectorController::minAmount);
        f("max", &ArrowNumberSelectorController::maxAmount);
    }

private:
    void OnStart() override;
    void StepTo(int amount);

    int incrementAmount = 25;
    int minAmount = 0;
    int maxAmount = 250000;
    int currentAmount = 0;
    std::function<void()> onChange;
    bool initialized = false;
};

} // namespace Krel::UI
