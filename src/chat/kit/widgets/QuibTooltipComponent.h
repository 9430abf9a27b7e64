#pragma once
// A small menu of buttons that opens at a nickname. It is hidden before SetupMenu, and again after a choice. Its owner
// hides it when the player turns to something else.

#include "canvas/text/Label.h"

namespace Quib::UI {

// One button of the menu that a QuibTooltipComponent shows. The button's template binds the tap to OnClick.
class QuibTooltipItem : public Engine::Component
{
public:
    using Callback = std::function<void(const std::string& id)>;

    void Setup(std::string itemId, std::string_view words, Callback onChosen);
    void OnClick();

    template <class F> static void Fields(F& f)
    {
        f("text", &QuibTooltipItem::text);
        f.Method("OnClick", &QuibTooltipItem::OnClick);
    }

private:
    Engine::Handle<Engine::Label> text;
    std::string id;
    Callback clickEvent;
};

class QuibTooltipComponent : public Engine::Component
{
public:
    using Items = std::vector<std::pair<std::string, std::string>>; // the id and the text of each button, from the top

    // Sets the menu's heading, and the height of the thing that was tapped. The menu opens below that thing, or above
    // it if there is no room.
    void SetSubject(std::string richText, float height);

    // Replaces the buttons and shows the menu, moved to fit into its parent. The callback gets the id of the button
    // that was chosen; it isn't called if the menu is hidden without a choice.
    void SetupMenu(const Items& items, QuibTooltipItem::Callback onChosen);
    void Reset(); // removes the buttons and forgets the callback
    void Hide() { Object().SetActive(false); }

    Engine::RectTransform& GetRect() const { return Engine::RectTransform::Of(Object()); }

    template <class F> static void Fields(F& f)
    {
        f("botton", &QuibTooltipComponent::botton);
        f("subject", &QuibTooltipComponent::subject);
    }

private:
    void Choose(const std::string& id);
    void KeepWithinParent() const;

    Engine::Handle<QuibTooltipItem> botton; // an inactive child, which is copied for each button
    Engine::Handle<Engine::Label> subject;  // may be null
    float subjectHeight = 0;
    QuibTooltipItem::Callback callback;
    std::vector<Engine::Handle<Engine::SceneObject>> options;
};

} // namespace Quib::UI
