/*
 * Works the UI's controls with a finger and a keyboard, on prefabs from the bundle or on labels
 * built from JSON, and checks what they show and whom they call. Touches are aimed at the pixel of
 * an object's position, so Show lets the intro finish first. Time moves by Step, 0.02 seconds a
 * frame, and callbacks land in `calls` in the order in which they run.
 */
#include "WindowScene.h"
#include "animation/ClipPlayer.h"
#include "canvas/CanvasGroup.h"
#include "canvas/Image.h"
#include "data/localisation/LocalizationManager.h"
#include "engine/Port.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Template.h"
#include "foundation/IClientDisplay.h"
#include "foundation/ServiceLocator.h"
#include "graphics/images/Sprite.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/controls/ButtonBaseToggleGroup.h"
#include "ui/framework/controls/MobileKeyboardInputController.h"
#include "ui/framework/controls/SkipAnimation.h"
#include "ui/framework/text/Localization.h"
#include "ui/framework/text/PulseTextController.h"
#include "ui/framework/text/RichTextExtension.h"
#include "ui/framework/text/RichTextLink.h"

namespace {

using namespace Engine;
using testing::ElementsAre;
using Tzor::Trevane::UI::ButtonBaseController;
using Tzor::Trevane::UI::ButtonBaseToggleGroup;
using Tzor::Trevane::UI::ButtonState;

struct Controls : WindowScene
{
    SceneObject& Show(std::string_view sample)
    {
        SceneObject& page = *UIPrefabsManager::Load(sample, Windows::GetLayer(UILayer::SCREEN));
        Settle();
        return page;
    }

    // Makes a label with a clip player. `components` can add more components in JSON, with a comma before each.
    SceneObject& MakeLabel(const std::string& components = "")
    {
        return Template(
                   Json::ParseText(R"({"components": [{"type_name": "Engine::RectTransform", "sizeDelta": [200, 40]},
            {"type_name": "Engine::Label", "hitTarget": true},
            {"type_name": "Engine::ClipPlayer", "clip": "ui_bundle/clips/bump.clip", "autoPlay": false})" +
                                   components + "]}"))
            .Instantiate(Windows::GetLayer(UILayer::SCREEN));
    }

    // Samples the text before each of 100 frames, two seconds in all, and leaves out a text equal
    // to the one before it. The first entry is what the label shows before any time has passed.
    std::vector<std::string> TextsShownBy(const Label& label)
    {
        std::vector<std::string> texts;
        for (int frame = 0; frame < 100; ++frame, Step())
            if (texts.empty() || texts.back() != label.Text())
                texts.push_back(label.Text());
        return texts;
    }
};

TEST_F(Controls, AButtonSinksAndClicksOnlyIfThePressStaysOnIt)
{
    SceneObject& object = Named(Show("Skin/SampleControls"), "Price");
    auto& button = *object.Get<ButtonBaseController>();
    button.onClick.Add({&button, Note("click")});
    const SceneObject& face = *object.Find("Face");
    const float rest = face.Position().y;
    const glm::vec2 pixel = PixelOf(object);

    Touch(InputEvent::POINTER_DOWN, pixel);
    Settle();
    EXPECT_NEAR(face.Position().y, rest - 3, 0.01);
    // Leaving the button gives up the press for good: the finger comes back and lifts on it, yet
    // `calls` is still empty below.
    Touch(InputEvent::POINTER_MOVE, pixel + glm::vec2(0, -200));
    Touch(InputEvent::POINTER_MOVE, pixel);
    Touch(InputEvent::POINTER_UP, pixel);
    Settle();
    EXPECT_NEAR(face.Position().y, rest, 0.01);

    button.SetState(ButtonState::DISABLED);
    EXPECT_EQ(CanvasGroup::Of(object).Grey(), 1);
    // A press that began while the button was disabled must not become a click, even if the button
    // is active when the finger lifts.
    Touch(InputEvent::POINTER_DOWN, pixel);
    button.SetState(ButtonState::ACTIVE);
    Touch(InputEvent::POINTER_UP, pixel);
    EXPECT_EQ(CanvasGroup::Of(object).Grey(), 0);
    EXPECT_TRUE(calls.empty());

    Tap(object);
    // Switched off right after the tap, the button goes to NONE. Once it is on again, its face
    // must be at rest height and not stuck part of the way.
    object.SetActive(false);
    EXPECT_THAT(calls, ElementsAre("click"));
    EXPECT_EQ(button.State(), ButtonState::NONE);
    object.SetActive(true);
    Settle();
    EXPECT_NEAR(face.Position().y, rest, 0.01);
}

// Turns down index 2 but still hears of it: the group reports a refused click through
// OnButtonSelected and leaves the selection where it was.
struct RefusesTheThird : Component, Tzor::Trevane::UI::IButtonBaseToggleGroupDelegate
{
    std::vector<int> heard;

    bool ValidateSelection(int index, ButtonBaseController&) override { return index != 2; }
    void OnButtonSelected(int index, ButtonBaseController&) override { heard.push_back(index); }
};

TEST_F(Controls, AToggleGroupReportsEveryClickOnce)
{
    SceneObject& tabs = Named(Show("Skin/SamplePage"), "Tabs");
    auto& group = *tabs.Get<ButtonBaseToggleGroup>();
    auto& delegate = tabs.Add<RefusesTheThird>();
    group.Init(&delegate);
    // The second Init reports index 0 again but must not connect the buttons twice. With taps on
    // Tab2, Tab2 and Tab3 that makes 0, 0, 1, 1, 2; a doubled connection would report each tap
    // twice.
    group.Init(&delegate);
    for (const char* tab : {"Tab2", "Tab2", "Tab3"})
        Tap(*tabs.Find(tab));
    group.ClickButton(7);
    Settle();

    EXPECT_THAT(delegate.heard, ElementsAre(0, 0, 1, 1, 2));
    EXPECT_EQ(group.SelectedButton(), 1);
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(tabs.Child(i).Find("Face")->Get<Image>()->GetSprite().Get()->name,
                  i == 1 ? "face_medium_amber" : "face_medium_teal");
}

TEST_F(Controls, TheChatsKeyboardStaysBelowItsLimitAndSubmitsOnlyByEnter)
{
    SceneObject& entry = MakeLabel(R"(, {"type_name": "MobileKeyboardInputController", "label": "."})");
    auto& input = *entry.Get<MobileKeyboardInputController>();
    input.RegisterOnSubmit([&](const std::string& text) { calls.push_back(text); });
    Step();
    Tap(entry);
    // The text has 254 characters, 4 for the tag and 250 letters, and is taken whole, while the b
    // after it is dropped. The tag is submitted as it was typed.
    const std::string longest = "<br>" + std::string(250, 'a');
    Type(longest);
    Type("b");
    Hit(Key::ESCAPE);
    EXPECT_TRUE(calls.empty());
    EXPECT_LT(entry.Get<Label>()->GetRect().AnchoredPosition().x, 0) << "the end of a long line is seen";
    input.OpenKeyboard();
    Hit(Key::ENTER);
    EXPECT_THAT(calls, ElementsAre(longest));
    EXPECT_EQ(entry.Get<Label>()->Text(), "");
}

TEST_F(Controls, ATapHurriesAClipUntilItEnds)
{
    SceneObject& object = MakeLabel();
    auto& player = *object.Get<ClipPlayer>();
    object.Add<SkippableAnimation>();
    auto& controller = object.Add<SkipAnimationController>();
    // The tap and the two steps make four frames, 0.08 seconds: enough for a hurried clip to end,
    // but not for one at its own pace. The speed must be back at 1 afterwards, as the same player
    // runs again.
    for (const bool enabled : {true, false}) {
        controller.skipEnabled = enabled;
        player.Play();
        Tap(object);
        Step(2);
        EXPECT_EQ(player.IsPlaying(), !enabled);
        EXPECT_EQ(player.State({})->speed, 1);
    }
}

TEST_F(Controls, TextsCountFromWhatTheyShow)
{
    Label& label = *MakeLabel().Get<Label>();
    // Counting starts from the number in the label and ends with the given text, so 3 to +6 shows
    // a plain 6 before +6. Going down from 3, the first sample is already 2. What can't be counted
    // is replaced at once, in some cases with an error.
    for (const auto& [from, to, shown, isError] :
         std::vector<std::tuple<const char*, const char*, std::vector<std::string>, bool>>{
             {" 3", "+6", {"3", "4", "5", "6", "+6"}, false},
             {"3/10", "5/10", {"3/10", "4/10", "5/10"}, false},
             {"3", "0", {"2", "1", "0"}, false},
             {"5", "MAX", {"MAX"}, false},
             {"a/b", "1/2", {"1/2"}, false},
             {"3/10", "MAX", {"MAX"}, true},
             {"word", "5", {"5"}, true},
         }) {
        label.SetText(from);
        UI::RichTextExtension::Animate(&label, to, 1.f);
        EXPECT_EQ(TextsShownBy(label), shown) << from;
        // Takes the errors out, so that the next row starts with none and the fixture's destructor
        // finds none.
        EXPECT_EQ(std::exchange(errors, {}).size(), size_t(isError)) << from;
    }
}

TEST_F(Controls, ANewCountReplacesTheRunningOne)
{
    Label& label = *MakeLabel().Get<Label>();
    UI::RichTextExtension::Animate(&label, 0, 100, Note("first"), 1);
    Step(5);
    // The first count is a tenth of a second old here and is dropped without its callback. A count
    // from 7 to 7 still calls back.
    UI::RichTextExtension::Animate(&label, 7, 7, Note("equal"), 1);
    EXPECT_THAT(TextsShownBy(label), ElementsAre("7"));
    // The old 7 is still the first sample, so this count doesn't write its 1 before its delay is
    // over.
    UI::RichTextExtension::Animate(&label, 1, 3, Note("last"), 0.5f, 0.5f);
    EXPECT_THAT(TextsShownBy(label), ElementsAre("7", "1", "2", "3"));
    EXPECT_THAT(calls, ElementsAre("equal", "last"));
}

TEST_F(Controls, APulseChangesTheTextAtItsEnd)
{
    SceneObject& object = MakeLabel(R"(, {"type_name": "Krel::UI::PulseTextController", "label": "."})");
    auto& pulse = *object.Get<Krel::UI::PulseTextController>();
    pulse.SetText("1", true);
    EXPECT_THAT(TextsShownBy(*object.Get<Label>()), ElementsAre("", "1"));

    pulse.PulseLoop();
    // Text() gives the new text at once, before the pulse has brought it to the label. Stopping
    // after four frames must put the scale back to 1.
    pulse.SetText("2", true);
    EXPECT_EQ(pulse.Text(), "2");
    Step(4);
    pulse.Stop();
    EXPECT_EQ(object.Scale(), glm::vec3(1));
}

TEST_F(Controls, OnlyLinksToTheWebAndTheGameAreOpened)
{
    using Tzor::Client::IClientDisplay;
    struct Browser : IClientDisplay
    {
        void OpenUrl(const std::string& url) override { opened.push_back(url); }
        std::vector<std::string> opened;
    } browser;
    Tzor::Trevane::Services::ServiceLocator::Register<IClientDisplay>(browser);
    SceneObject& object = MakeLabel();
    object.Add<UI::RichTextLink>();
    for (const char* url :
         {"https://example.org/terms", "file:///etc/passwd", "-x", "http://a b", "vortiglade://store"}) {
        object.Get<Label>()->SetText(fmt::format("<link=\"{}\">terms</link>", url));
        Step();
        Tap(object);
    }
    // The browser ends with this test's scope, so the locator must let go of it before that.
    Tzor::Trevane::Services::ServiceLocator::Unregister<IClientDisplay>(browser);
    EXPECT_THAT(browser.opened, ElementsAre("https://example.org/terms", "vortiglade://store"));
}

TEST_F(Controls, LabelsOnScreenTakeNewTextsWhenTheyAreRefreshed)
{
    Krel::LocalizationManager language({"en"}, {}, {});
    const Label& authored = *Named(Show("Skin/SamplePage"), "Title").Get<Label>();
    // The key is just a part of this id: the 2 after it is kept.
    SceneObject& keyed = MakeLabel(R"(, {"type_name": "Krel::Localization", "locId": "ID_GLOBAL_INBOX_TITLE 2"})");
    Step();
    EXPECT_EQ(authored.Text(), "ID_GLOBAL_INBOX_TITLE");

    language.AddEntry("ID_GLOBAL_INBOX_TITLE", "Post");
    Krel::Localization::RefreshAll();
    EXPECT_EQ(authored.Text(), "Post");
    EXPECT_EQ(keyed.Get<Label>()->Text(), "Post 2");
}

} // namespace
