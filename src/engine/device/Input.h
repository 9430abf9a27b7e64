#pragma once
// The player's input since the last frame. The window or a test feeds events at any time; the world takes them over as
// a frame begins, and they are valid during that frame:
//
//     Input::Feed({.kind = InputEvent::POINTER_DOWN, .position = {40, 80}});
//     world.Step();   // within it, Input::WasPointerPressed() is true
//
// Where the order within a frame matters, as for a quick tap or for typing, read Events(). The mouse is finger 0. Main
// thread only.

#include <glm/vec2.hpp>

#include <span>
#include <string>

namespace Engine {

// Letters, digits and signs are their lower-case ASCII codes: Key{'a'}, Key{'1'}.
enum class Key
{
    NONE = 0,
    BACKSPACE = 8,
    TAB = 9,
    ENTER = 13,
    ESCAPE = 27, // also a phone's back key
    SPACE = 32,
    DELETE = 127,
    LEFT = 256,
    RIGHT,
    UP,
    DOWN,
    HOME,
    END,
    SHIFT,
    CONTROL,
    ALT,
    F1, // F2 to F12 follow
    COUNT = F1 + 12,
};

struct InputEvent
{
    enum Kind
    {
        POINTER_DOWN,
        POINTER_MOVE, // also of a mouse whose button is up
        POINTER_UP,
        WHEEL,
        KEY_DOWN, // comes again and again while the key is held
        KEY_UP,
        TEXT,
    };

    Kind kind = POINTER_MOVE;
    glm::vec2 position{0, 0}; // of pointer events, in pixels of the Screen
    int finger = 0;
    glm::vec2 wheel{0, 0}; // notches; y is positive away from the player
    Key key = Key::NONE;
    std::string text; // UTF-8, typed or pasted
};

class Input
{
public:
    static void Feed(InputEvent event);

    static std::span<const InputEvent> Events(); // of this frame, oldest first

    static glm::vec2 PointerPosition(); // where a pointer was last seen
    static int TouchCount();            // fingers that are down
    static bool IsPointerDown() { return TouchCount() > 0; }
    static bool WasPointerPressed();
    static bool WasPointerReleased();
    static glm::vec2 Wheel();

    static bool IsKeyDown(Key key);
    static bool WasKeyPressed(Key key); // ignores the repeats of a held key
    static bool WasKeyReleased(Key key);
    static std::string TypedText();

    // Set while a text field has the focus: the platform then brings up its keyboard or input method.
    static inline bool wantsText = false;

    static void BeginFrame(); // called by the world, after the platform's events
    static void Reset();      // for tests: releases all keys and fingers, and drops all events
};

} // namespace Engine
