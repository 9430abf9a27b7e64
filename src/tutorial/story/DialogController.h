#pragma once
// Plays the lines of a story on the template "UI/DialogContainer", which the DialogManager makes and removes. Each line
// first arranges the portraits and then types its text. A tap completes the line at once, and the next tap goes on to
// the following line.

#include "tutorial/story/DialogManager.h"
#include "tutorial/story/PortraitController.h"

#include <array>

namespace Engine {
class ClipPlayer;
class Image;
class Label;
} // namespace Engine

namespace Krel::UI {
class UIFXController;
}

namespace Dialogs {

// A text for each of the four portraits: left back, left front, right back, right front.
using SlotTexts = std::array<std::string, 4>;

SlotTexts PortraitsOf(const Tzor::Client::Gamedata::DialogueData& line);
SlotTexts TransitionsOf(const Tzor::Client::Gamedata::DialogueData& line); // empty for portraits without a valid one

// Whether the portrait shows the speaker: "ID_SPEAKER_MOSS" is any portrait with "moss" in its id.
bool IsSpeaking(std::string_view speaker, std::string_view portraitId);

class DialogController : public Engine::Component
{
public:
    void Show(DialogManager::Lines lines);
    void FadeOut(std::function<void()> onComplete); // ignores taps from then on
    bool HasBackground() const { return static_cast<bool>(background); }

    void OnTapScreen();
    void OnSkipAll();

    template <class F> static void Fields(F& f)
    {
        using This = DialogController;
        f("animator", &This::animator);
        f("slots", &This::slots);
        f("speakerName", &This::speakerName);
        f("dialog", &This::dialog);
        f("background", &This::background);
        f("bubbleAnimator", &This::bubbleAnimator);
        f("tailAnimator", &This::tailAnimator);
        f("tailImage", &This::tailImage);
        f("activeColor", &This::activeColor);
        f("inactiveColor", &This::inactiveColor);
        f("leftFX", &This::leftFXController);
        f("rightFX", &This::rightFXController);
        f("leftOffScreen", &This::leftOffScreen);
        f("rightOffScreen", &This::rightOffScreen);
        f.Method("OnTapScreen", &This::OnTapScreen);
        f.Method("OnSkipAll", &This::OnSkipAll);
    }

private:
    using Line = Tzor::Client::Gamedata::DialogueData;

    void OnDestroy() override;
    void DisplayLine();
    void ShowBubble(const Line& line);
    void PlayEffect(std::string_view effect);
    void SetSlot(size_t index, const SlotTexts& portraits, std::string_view transition);
    void MoveOrSet(size_t index, const SlotTexts& portraits, std::function<void()> onComplete);
    Engine::Routine Type(std::string text, float secondsPerCharacter);
    void FinishLine();
    void ReportFunnelStep(bool skipped) const;

    Engine::Handle<Engine::ClipPlayer> animator; // plays the clip "Outro"
    std::vector<Engine::Handle<PortraitController>> slots;
    Engine::Handle<Engine::Label> speakerName;
    Engine::Handle<Engine::Label> dialog;
    Engine::Handle<Engine::Image> background;
    Engine::Handle<Engine::ClipPlayer> bubbleAnimator; // plays the clip "Play"
    Engine::Handle<Engine::ClipPlayer> tailAnimator;   // plays the clips "Left" and "Right"
    Engine::Handle<Engine::Image> tailImage;
    Engine::Color activeColor = Engine::Color::White();
    Engine::Color inactiveColor = Engine::Color::White();
    Engine::Handle<Krel::UI::UIFXController> leftFXController;
    Engine::Handle<Krel::UI::UIFXController> rightFXController;
    Engine::Handle<Engine::SceneObject> leftOffScreen;
    Engine::Handle<Engine::SceneObject> rightOffScreen;

    DialogManager::Lines dialogEntries;
    size_t entryIndex = 0;
    std::string speaker;
    int slotsAnimating = 0;
    bool isPrintingDialogue = false;
    bool isOver = false;
};

} // namespace Dialogs
