#pragma once
// A finger and keys for tests. Each event takes effect in the world's next frame.

#include "engine/device/Input.h"

namespace InputEvents {

inline void Pointer(Engine::InputEvent::Kind kind, glm::vec2 pixel)
{
    Engine::Input::Feed({.kind = kind, .position = pixel, .text = {}});
}

inline void Text(std::string text)
{
    Engine::Input::Feed({.kind = Engine::InputEvent::TEXT, .text = std::move(text)});
}

inline void Key(Engine::Key key, bool isDown)
{
    Engine::Input::Feed(
        {.kind = isDown ? Engine::InputEvent::KEY_DOWN : Engine::InputEvent::KEY_UP, .key = key, .text = {}});
}

// A base for a test's Scene that can type. The scene steps one frame after each event.
template <class Scene> struct Typist
{
    void Type(std::string text)
    {
        Text(std::move(text));
        static_cast<Scene*>(this)->Step();
    }

    void Hit(Engine::Key key)
    {
        for (const bool isDown : {true, false}) {
            Key(key, isDown);
            static_cast<Scene*>(this)->Step();
        }
    }
};

} // namespace InputEvents
