/*
 * Edits a UTF-16 text and its caret from the frame's input events. Typing, a system of the world,
 * holds a handle to the open keyboard and passes text to Insert() and keys to Press(), until End()
 * closes it. End() takes effect once, so whichever of Enter, the back key, Hide() or the
 * destructor comes first settles whether the edit was cancelled.
 */
#include "canvas/text/Keyboard.h"

#include "canvas/text/Unicode.h"
#include "engine/device/Input.h"
#include "engine/scene/World.h"

namespace Engine {

// Passes the frame's keys to the keyboard that is open.
struct Keyboard::Typing : Tracked
{
    Typing() { World::Instance().At(FramePhase::POINTER_EVENTS).Add({this, &Typing::Update}); }

    void Update()
    {
        // Keeps the flag up to and including the frame of the key's release. This runs before the
        // events, so that a press in this frame can still set it below.
        hasBackKey &= Input::IsKeyDown(Key::ESCAPE) || Input::WasKeyReleased(Key::ESCAPE);
        for (const InputEvent& event : Input::Events()) {
            Keyboard* keyboard = open.Get();
            // Checked for each event, because the one before it may have ended the edit. Whatever
            // follows an Enter in the same frame is dropped.
            if (!keyboard || keyboard->done)
                return;
            if (event.kind == InputEvent::TEXT)
                keyboard->Insert(event.text);
            else if (event.kind == InputEvent::KEY_DOWN)
                keyboard->Press(event.key);
            hasBackKey |= keyboard->cancelled;
        }
    }

    Handle<Keyboard> open;
    bool hasBackKey = false;
};

std::shared_ptr<Keyboard> Keyboard::Open(std::string_view text, KeyboardOptions options)
{
    Typing& typing = World::Instance().System<Typing>();
    if (Keyboard* earlier = typing.open.Get())
        earlier->Hide();

    const std::shared_ptr<Keyboard> keyboard(new Keyboard(options));
    keyboard->SetText(text);
    typing.open = keyboard.get();
    // Has to come after the Hide() above, which clears it.
    Input::wantsText = true;
    return keyboard;
}

Keyboard::~Keyboard()
{
    Hide();
}

bool Keyboard::HasTakenBackKey()
{
    return World::Instance().System<Typing>().hasBackKey;
}

std::string Keyboard::Text() const
{
    return ToUtf8(text);
}

void Keyboard::SetText(std::string_view value)
{
    text = ToUtf16(value);
    caret = static_cast<int>(text.size());
}

void Keyboard::SetCaret(int index)
{
    caret = static_cast<int>(WholeCharacters(text, index).size());
}

void Keyboard::Hide()
{
    End(true);
}

void Keyboard::End(bool isCancelled)
{
    // A keyboard that is released after another one was opened returns here, so it can't clear the
    // new one's wantsText.
    if (std::exchange(done, true))
        return;
    cancelled = isCancelled;
    Input::wantsText = false;
}

// Leaves out characters that can't be typed, since a pasted text may contain anything.
void Keyboard::Insert(std::string_view typed)
{
    std::u16string added = ToUtf16(typed);
    std::ranges::replace(added, u'\t', u' ');
    if (!options.multiline)
        std::ranges::replace(added, u'\n', u' ');
    // Runs after the replacements, or a tab would vanish and join two words. On a single line,
    // "a\r\nb" becomes "a b".
    std::erase_if(added, [](char16_t unit) { return (unit < u' ' && unit != u'\n') || unit == 0x7F; });
    // Cuts the end of the addition, not the text that is already there: with a limit of 10 and 8
    // units in use, "abc" is inserted as "ab".
    if (options.limit > 0)
        added.resize(WholeCharacters(added, options.limit - static_cast<int>(text.size())).size());
    text.insert(caret, added);
    caret += static_cast<int>(added.size());
}

// The caret's index after a step of one character to the left or right.
int Keyboard::Step(int direction) const
{
    if (direction < 0)
        return static_cast<int>(WholeCharacters(text, caret - 1).size());
    // If an emoji of two units stands between "a" and "b", the characters start at 0, 1 and 3.
    // From 1 the caret steps to 3, and from 3 to the end at 4.
    const std::vector<int> starts = CharacterStarts(text);
    const auto next = std::ranges::upper_bound(starts, caret);
    return next == starts.end() ? static_cast<int>(text.size()) : *next;
}

void Keyboard::Press(Key key)
{
    switch (key) {
    case Key::ENTER:
        return options.multiline ? Insert("\n") : End(false);
    case Key::ESCAPE:
        return End(true);
    case Key::BACKSPACE: {
        // Step() still sees the old caret, since its result is computed before the exchange. What
        // lies between the two positions is erased.
        const int end = std::exchange(caret, Step(-1));
        text.erase(caret, end - caret);
        return;
    }
    case Key::DELETE:
        text.erase(caret, Step(1) - caret);
        return;
    case Key::LEFT:
        return SetCaret(Step(-1));
    case Key::RIGHT:
        return SetCaret(Step(1));
    case Key::HOME:
        return SetCaret(0);
    case Key::END:
        return SetCaret(static_cast<int>(text.size()));
    default:
        return;
    }
}

} // namespace Engine
