#pragma once
// The game's window on a desktop, with the graphics context. It gives the Screen its size, feeds Input, provides the
// Shell, and pauses and quits the world, which must outlive it. A window that is wider than 3 to 4 shows the game in
// its middle.
//
//     Window window(world, "Vortiglade");
//     while (!world.IsQuitting()) {
//         world.Step();
//         window.EndFrame();
//     }

#include "engine/Math.h"
#include "engine/scene/Handle.h"

#include <chrono>
#include <optional>
#include <string>

struct SDL_Window;
union SDL_Event;

namespace Engine {

class World;

class Window : public Tracked
{
public:
    // Without a size the window fits the desktop. Throws std::runtime_error with one clear line if there is no display,
    // or if the graphics driver is too old.
    Window(World& world, const std::string& title, std::optional<glm::ivec2> size = {});
    ~Window() override;
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Shows what the cameras drew, and waits for the next frame's turn. While the window is minimised, the world is
    // paused and this call doesn't return.
    void EndFrame();

    // The part of a window with this size that shows the game: x, y, width and height in pixels.
    static glm::ivec4 PortraitFrame(glm::ivec2 pixels);

private:
    void Close();
    void ReadEvents();
    void OnEvent(const SDL_Event& event);
    void OnKey(const SDL_Event& event);
    void Measure();
    void FollowWishes();
    glm::vec2 ToScreen(glm::vec2 inWindow) const;

    World& world;
    SDL_Window* window = nullptr;
    void* context = nullptr;
    glm::ivec2 points{1, 1}; // the window's size in the units in which the desktop reports the mouse
    glm::ivec2 pixels{1, 1};
    bool minimised = false;
    bool fullScreen = false;
    std::chrono::steady_clock::time_point nextFrame;
};

} // namespace Engine
