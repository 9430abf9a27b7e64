/*
 * Builds a menu by copying one button for each item, and leads a tap from the copied button
 * through Choose to the owner's callback. SetSubject has to come before SetupMenu, because the
 * height it stores is used when SetupMenu places the menu.
 */
#include "chat/kit/widgets/QuibTooltipComponent.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"

namespace Quib::UI {

static const Engine::ComponentClasses<QuibTooltipComponent, QuibTooltipItem> quibTooltipClasses;

void QuibTooltipItem::Setup(std::string itemId, std::string_view words, Callback onChosen)
{
    id = std::move(itemId);
    clickEvent = std::move(onChosen);
    if (Engine::Label* label = text.Get())
        label->SetPlainText(words);
}

void QuibTooltipItem::OnClick()
{
    if (clickEvent)
        clickEvent(id);
}

void QuibTooltipComponent::SetSubject(std::string richText, float height)
{
    subjectHeight = height;
    if (subject)
        subject.Get()->SetText(std::move(richText));
}

void QuibTooltipComponent::SetupMenu(const Items& items, QuibTooltipItem::Callback onChosen)
{
    Reset();
    if (!botton)
        return;
    callback = std::move(onChosen);
    for (const auto& [id, words] : items) {
        Engine::SceneObject& option = Engine::World::Instance().Copy(botton.Get()->Object(), &Object());
        option.name = id;
        option.Get<QuibTooltipItem>()->Setup(id, words, [this](const std::string& chosen) { Choose(chosen); });
        option.SetActive(true);
        options.emplace_back(&option);
    }
    Object().SetActive(true);
    KeepWithinParent();
}

// The list is emptied before its objects are destroyed, so options never holds a button that is on
// its way out. A handle whose object has already gone is passed over.
void QuibTooltipComponent::Reset()
{
    callback = nullptr;
    for (const auto& option : std::exchange(options, {}))
        if (option)
            option.Get()->Destroy();
}

// A copy of the callback is called, since the call may replace it or close the window.
void QuibTooltipComponent::Choose(const std::string& id)
{
    if (const QuibTooltipItem::Callback chosen = callback)
        chosen(id);
    if (Listens())
        Hide();
}

void QuibTooltipComponent::KeepWithinParent() const
{
    Engine::RectTransform& rect = GetRect();
    const Engine::RectTransform* parent = rect.ParentRect();
    if (!parent)
        return;
    // The layout has to be worked out first, since the new buttons change the size that is read
    // below.
    Engine::Layout::Force(rect);

    // The tooltip's own scale is left out, since it may be growing into view.
    const glm::vec2 corner = glm::vec2(Object().Position()) + rect.LocalRect().Min();
    const Engine::Rect room = parent->LocalRect();
    glm::vec2 wanted = corner;
    if (corner.y < room.y)
        wanted.y += rect.Size().y + subjectHeight;
    // With the corner at y -20, the room starting at 0, a menu 100 high and a subject of 30,
    // wanted.y is 110 before this line. The lower bound is applied last, so it wins when the menu
    // is larger than the room.
    wanted = glm::max(glm::min(wanted, room.Max() - rect.Size()), room.Min());
    rect.SetAnchoredPosition(rect.AnchoredPosition() + wanted - corner);
}

} // namespace Quib::UI
