#pragma once
// One session of typing: the phone's keyboard on the screen, or a desktop's keys. It edits its text at the start of
// each frame, until Enter ends it or the back key cancels it. Only one is open at a time, and it closes when its last
// owner releases it. Main thread only.

#include "engine/scene/Handle.h"

#include <memory>
#include <string>
#include <string_view>

namespace Engine {

enum class Key;

struct KeyboardOptions
{
    int limit = 0;          // in UTF-16 units; 0: none
    bool multiline = false; // Enter begins a new line
};

class Keyboard : public Tracked
{
public:
    // Opens the keyboard, and hides the one that was open.
    static std::shared_ptr<Keyboard> Open(std::string_view text, KeyboardOptions options = {});
    ~Keyboard() override;

    // True from the press of the back key that cancelled a keyboard to the end of the frame in which that key is
    // released. Until then, everything else must ignore the key.
    static bool HasTakenBackKey();

    std::string Text() const;
    void SetText(std::string_view value); // the caret goes to the end
    int Caret() const { return caret; }   // in UTF-16 units
    void SetCaret(int index);

    bool IsDone() const { return done; } // no longer open, for whatever reason
    bool WasCancelled() const { return cancelled; }
    void Hide(); // counts as cancelled unless the edit had already ended

private:
    struct Typing;

    explicit Keyboard(KeyboardOptions options) : options(options) {}
    void Insert(std::string_view typed);
    void Press(Key key);
    void End(bool isCancelled);
    int Step(int direction) const;

    const KeyboardOptions options;
    std::u16string text;
    int caret = 0;
    bool done = false;
    bool cancelled = false;
};

} // namespace Engine
