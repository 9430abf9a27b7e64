/*
 * Collects input events and derives from them the state that the queries read. Feed only queues;
 * BeginFrame turns the queue into the frame's events and applies them in order. An event fed
 * during a frame therefore shows in the next one. Held keys, fingers and the pointer's position
 * last across frames, while pressed and released keys are cleared as each begins.
 */
#include "engine/device/Input.h"

#include <algorithm>
#include <bitset>
#include <vector>

namespace Engine {
namespace {

using KeySet = std::bitset<static_cast<size_t>(Key::COUNT)>;

struct InputState
{
    std::vector<InputEvent> waiting;
    std::vector<InputEvent> events;
    std::vector<int> fingers;
    glm::vec2 position{0, 0};
    KeySet held;
    KeySet pressed;
    KeySet released;
} inputState;

// Keys out of range share slot 0 with NONE, which keeps the unchecked bitset access within bounds.
size_t KeyIndex(Key key)
{
    return key > Key::NONE && key < Key::COUNT ? static_cast<size_t>(key) : 0;
}

bool FrameHasEvent(InputEvent::Kind kind)
{
    return std::ranges::any_of(inputState.events, [kind](const InputEvent& event) { return event.kind == kind; });
}

void ApplyInputEvent(const InputEvent& event)
{
    InputState& state = inputState;
    const size_t key = KeyIndex(event.key);
    switch (event.kind) {
    case InputEvent::POINTER_DOWN:
    case InputEvent::POINTER_UP:
        // Erased for a press too, so that a finger reported down twice counts once.
        std::erase(state.fingers, event.finger);
        if (event.kind == InputEvent::POINTER_DOWN)
            state.fingers.push_back(event.finger);
        [[fallthrough]];
    case InputEvent::POINTER_MOVE:
        state.position = event.position;
        break;
    case InputEvent::KEY_DOWN:
        // Down, down, up within one frame leaves the key pressed and released, but not held.
        if (!state.held[key])
            state.pressed[key] = true;
        state.held[key] = true;
        break;
    case InputEvent::KEY_UP:
        state.released[key] = true;
        state.held[key] = false;
        break;
    case InputEvent::WHEEL:
    case InputEvent::TEXT:
        break;
    }
}

} // namespace

void Input::Feed(InputEvent event)
{
    inputState.waiting.push_back(std::move(event));
}

void Input::BeginFrame()
{
    // Swapping lets both vectors keep their memory. A span from Events() must not be used beyond
    // this point.
    inputState.events.swap(inputState.waiting);
    inputState.waiting.clear();
    inputState.pressed.reset();
    inputState.released.reset();
    for (const InputEvent& event : inputState.events)
        ApplyInputEvent(event);
}

void Input::Reset()
{
    inputState = {};
    wantsText = false;
}

std::span<const InputEvent> Input::Events()
{
    return inputState.events;
}

glm::vec2 Input::PointerPosition()
{
    return inputState.position;
}

int Input::TouchCount()
{
    return static_cast<int>(inputState.fingers.size());
}

bool Input::WasPointerPressed()
{
    return FrameHasEvent(InputEvent::POINTER_DOWN);
}

bool Input::WasPointerReleased()
{
    return FrameHasEvent(InputEvent::POINTER_UP);
}

glm::vec2 Input::Wheel()
{
    glm::vec2 sum{0, 0};
    for (const InputEvent& event : inputState.events)
        sum += event.wheel;
    return sum;
}

bool Input::IsKeyDown(Key key)
{
    return inputState.held[KeyIndex(key)];
}

bool Input::WasKeyPressed(Key key)
{
    return inputState.pressed[KeyIndex(key)];
}

bool Input::WasKeyReleased(Key key)
{
    return inputState.released[KeyIndex(key)];
}

std::string Input::TypedText()
{
    std::string text;
    for (const InputEvent& event : inputState.events)
        text += event.text;
    return text;
}

} // namespace Engine
