/*
 * Lets the player edit a text through a Keyboard, which exists here only during an edit.
 * BeginEdit() opens it, OnUpdate() copies its text into the field each time, and EndEdit()
 * releases it and raises the events. Text changes go through Store(), which updates the display
 * before it calls the listeners. A keyboard that is hidden because another one opens counts as
 * cancelled, so an edit that should keep its text has to end before that.
 */
#include "canvas/text/TextField.h"

#include "canvas/pointer/EventSystem.h"
#include "canvas/text/Unicode.h"
#include "engine/scene/Codecs.h"
#include "engine/scene/ComponentClass.h"
#include "engine/time/Clock.h"

namespace Engine {

static const ComponentClasses<TextField> textFieldClasses;

namespace {

// One cycle of the blinking, of which the caret is visible for the first 60 per cent.
constexpr double CARET_BLINK_SECONDS = 1;
constexpr float CARET_WIDTH = 1.5f;

} // namespace

void TextField::SetText(std::string_view value)
{
    const std::u16string units = ToUtf16(value);
    std::string accepted = ToUtf8(limit > 0 ? WholeCharacters(units, limit) : units);
    // The keyboard has to get the text too, or the next OnUpdate() would bring the old one back.
    // An equal text is not passed on, since that would move the caret to the end.
    if (keyboard && accepted != keyboard->Text())
        keyboard->SetText(accepted);
    Store(std::move(accepted));
}

void TextField::Store(std::string value)
{
    // OnUpdate() comes here with the same text in most frames; only a real change may raise the
    // event.
    if (value == text)
        return;
    text = std::move(value);
    Show();
    onValueChanged.Call(text);
}

void TextField::SetCharacterLimit(int units)
{
    limit = std::max(units, 0);
    // A keyboard's options are fixed, so a new limit takes a new keyboard. textBeforeEdit stays,
    // and a cancel still restores the text from the start of the edit.
    if (keyboard)
        keyboard = Keyboard::Open(text, {limit, multiline});
    SetText(text);
}

void TextField::Focus()
{
    if (!IsActive() || !IsInteractable())
        return;
    EventSystem::Instance().SetSelected(&Object());
    // Does nothing if the edit has already begun, but reopens the keyboard for a field that stayed
    // selected after Enter.
    BeginEdit();
}

void TextField::Unfocus()
{
    EndEdit();
}

void TextField::OnPointerDown(PointerEvent& event)
{
    Selectable::OnPointerDown(event);
    BeginEdit();
    if (Label* shown = label.Get(); shown && keyboard)
        keyboard->SetCaret(CaretAt(*shown, shown->ToTextSpace(event.position)));
}

// In a box for several lines, a press on the empty lines below the text means its end.
int TextField::CaretAt(Label& shown, glm::vec2 point)
{
    const TextLayout& layout = shown.Arranged();
    const int end = static_cast<int>(layout.Text().characters.size());
    // CaretPosition() gives the baseline, and 0.3 of the font size leaves room for descenders: at
    // size 20, a press counts as below the text from 6 units under the last baseline.
    const float bottom = layout.CaretPosition(end).y + shown.FontSize() * 0.3f;
    return shown.Wraps() && point.y > bottom ? end : layout.CaretIndex(point);
}

void TextField::OnSelect()
{
    BeginEdit();
}

void TextField::OnDeselect()
{
    EndEdit();
}

void TextField::BeginEdit()
{
    // A second start during an edit would overwrite textBeforeEdit with a half-typed text.
    if (keyboard || !IsInteractable())
        return;
    keyboard = Keyboard::Open(text, {limit, multiline});
    textBeforeEdit = text;
    cancelled = false;
    Show();
}

void TextField::EndEdit()
{
    // Cleared first, so that a listener that ends the edit again finds nothing to end.
    const std::shared_ptr<Keyboard> ended = std::exchange(keyboard, nullptr);
    if (!ended)
        return;
    // Read before Hide(), which would mark a keyboard that is still open as cancelled. Enter thus
    // submits, a cancelled keyboard restores the old text, and a mere loss of focus keeps the new
    // text without submitting it.
    cancelled = ended->WasCancelled();
    const bool isSubmitted = ended->IsDone() && !cancelled;
    ended->Hide();

    Store(cancelled ? textBeforeEdit : ended->Text());
    // Store() skips this if the text is unchanged, but the caret and the focus frame must go in
    // any case.
    Show();
    onEndEdit.Call(text);
    if (isSubmitted)
        onSubmit.Call(text);
}

void TextField::OnEnable()
{
    Selectable::OnEnable();
    Show();
}

void TextField::OnUpdate()
{
    if (keyboard)
        Store(keyboard->Text());
    // The keyboard is tested anew at each step, since the listeners called by the step before may
    // have ended the edit. The text is taken first, so the last input before Enter isn't lost.
    if (keyboard && keyboard->IsDone())
        EndEdit();
    if (keyboard)
        ShowCaret();
}

// If the field is disabled together with its window, the player has confirmed nothing, so no event is raised.
void TextField::OnDisable()
{
    Selectable::OnDisable();
    // Releasing the keyboard closes it. The text keeps what was typed so far.
    keyboard = nullptr;
}

void TextField::Show()
{
    if (Label* shown = label.Get()) {
        // Plain text keeps tags as typed, and its character indices equal those of the keyboard's
        // caret.
        shown->SetRich(false);
        shown->SetEvenLines(false); // so that the other lines don't move while the player types
        shown->SetText(text);
        if (!keyboard)
            shown->GetRect().SetAnchoredPosition({0, 0});
    }
    if (Label* hint = placeholder.Get())
        hint->SetEnabled(text.empty());
    if (Graphic* bar = caret.Get())
        bar->SetEnabled(false);
    if (SceneObject* frame = whenFocused.Get())
        frame->SetActive(IsFocused());
    // No caret has this index, so the next ShowCaret() places the bar again. The Delete key, for
    // one, changes the text but not the index.
    shownCaret = -1;
}

void TextField::ShowCaret()
{
    Label* shown = label.Get();
    Graphic* bar = caret.Get();
    if (!shown || !bar)
        return;

    const double now = Clock::Instance().RealTime();
    if (std::exchange(shownCaret, keyboard->Caret()) != keyboard->Caret()) {
        // Restarts the blinking, so the caret is visible while it moves.
        caretMovedAt = now;
        PlaceCaret(*shown, *bar);
    }
    bar->SetEnabled(std::fmod(now - caretMovedAt, CARET_BLINK_SECONDS) < CARET_BLINK_SECONDS * 0.6);
}

void TextField::PlaceCaret(Label& shown, Graphic& bar) const
{
    const TextLayout& layout = shown.Arranged();
    RectTransform& rect = shown.GetRect();
    const glm::vec2 size(CARET_WIDTH, shown.FontSize() * 1.2f), room = rect.Size() - size;
    const auto topLeftAt = [&](int index) {
        glm::vec2 place = layout.CaretPosition(index);
        // From the baseline to the top of the bar, whose middle is then at half the height of a
        // capital letter.
        place.y -= (size.y + shown.FontSize() * TextLayout::CAP_HEIGHT) / 2;
        if (shown.Wraps()) // the blanks at which a line wraps stick out of the label, and a full line leaves no room
            place.x = std::max(std::min(place.x, room.x), 0.f);
        return place;
    };
    const glm::vec2 topLeft = topLeftAt(shownCaret);
    bar.GetRect().PinTo({0, 1});
    bar.GetRect().SetSize(size);
    bar.GetRect().SetAnchoredPosition({topLeft.x, -topLeft.y});

    // The label moves only as far as is needed to show the caret, and never beyond either end of its text.
    const glm::vec2 first = topLeftAt(0), last = topLeftAt(static_cast<int>(layout.Text().characters.size()));
    // Below 0 if the text sticks out on the left, as a centred one may. As `least` is at most 0
    // and `most` at least 0, the clamp has a valid range.
    const glm::vec2 least(std::min({first.x, topLeft.x, 0.f}), 0);
    const glm::vec2 most = glm::max(glm::max(last, topLeft) - room, 0.f);
    const glm::vec2 scrolled = rect.AnchoredPosition() * glm::vec2(-1, 1);
    // With a room of 98.5 and the caret at 120, an unscrolled label scrolls by 21.5, which puts
    // the caret at its right edge. If the caret then goes to 10, the scroll falls to 10 and the
    // caret is at the left edge.
    const glm::vec2 wanted = glm::clamp(glm::min(glm::max(scrolled, topLeft - room), topLeft), least, most);
    rect.SetAnchoredPosition(wanted * glm::vec2(-1, 1));
}

} // namespace Engine
