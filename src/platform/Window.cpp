/*
 * Opens the game's window with an OpenGL ES 3 context and connects it to the engine. Early in a
 * frame, ReadEvents turns SDL's events into input, with positions converted to the game's screen;
 * EndFrame then shows the picture, applies what the game has asked of the window and waits for the
 * next frame. The portrait frame within the window is the shared measure: it sets the screen's
 * size, the place of the picture and the conversion of the pointer. While the window is minimised,
 * EndFrame holds the game and handles events itself.
 */
#include "platform/Window.h"

#include "engine/Port.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/ports/Shell.h"
#include "engine/scene/World.h"
#include "graphics/Graphics.h"
#include "graphics/driver/Driver.h"
#include "json/Find.h"

#include <SDL.h>

#include <sstream>
#include <thread>
#include <unistd.h>

namespace Engine {
namespace {

constexpr float WIDEST_ASPECT = 3.f / 4;
constexpr float OPENING_ASPECT = 450.f / 975;
constexpr Color SURROUND = Color::Hex(0x0A1C26);

// SDL opens an address by xdg-open, and reports success even if the system has no xdg-open.
bool HasAddressOpener()
{
    // Without a PATH the list of folders is empty and the answer is no.
    const char* path = std::getenv("PATH");
    std::istringstream folders(path ? path : "");
    for (std::string folder; std::getline(folders, folder, ':');)
        if (access((folder + "/xdg-open").c_str(), X_OK) == 0)
            return true;
    return false;
}

// Serves the engine's requests for alerts and addresses. It only borrows the window, so it must be
// withdrawn before the window is destroyed.
class WindowShell final : public Shell
{
public:
    explicit WindowShell(SDL_Window* window) : window(window) {}

    void ShowAlert(const std::string& title, const std::string& message, const std::string& button) override
    {
        const SDL_MessageBoxButtonData only{SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT, 0, button.c_str()};
        const SDL_MessageBoxData box{SDL_MESSAGEBOX_WARNING, window, title.c_str(), message.c_str(), 1, &only, nullptr};
        int pressed = 0;
        // Blocks until the player closes the box. If no box can be shown, the text at least
        // reaches the log.
        if (SDL_ShowMessageBox(&box, &pressed) != 0)
            LogWarning("{}: {}", title, message);
    }

    // Addresses come from the server too, and SDL_OpenURL would open any file or program.
    bool OpenUrl(const std::string& url) override
    {
        // What the game leaves open goes to the browser, which may outlive it. ./run would wait for that before it ends
        // the server.
        close_range(STDERR_FILENO + 1, ~0u, CLOSE_RANGE_CLOEXEC);
        // The comparison is case-sensitive, and any other scheme, such as "file:", is refused.
        const bool harmless = url.starts_with("https://") || url.starts_with("http://") || url.starts_with("mailto:");
        const bool isOpen = harmless && HasAddressOpener() && SDL_OpenURL(url.c_str()) == 0;
        if (!isOpen)
            LogWarning("{} can't be opened", url);
        return isOpen;
    }

private:
    SDL_Window* window;
};

// Takes 92% of the usable height, or less if the width wouldn't fit. On a desktop of 1920 x 1080
// that is 993.6 high and 458.6 wide, rounded to 459 x 994. These bounds also serve if SDL can't
// tell the real ones.
glm::ivec2 OpeningSize()
{
    SDL_Rect desktop{0, 0, 1920, 1080};
    SDL_GetDisplayUsableBounds(0, &desktop);
    const float height = std::min(desktop.h * 0.92f, desktop.w / OPENING_ASPECT);
    return {std::lround(height * OPENING_ASPECT), std::lround(height)};
}

Key ToKey(SDL_Keycode code)
{
    static const std::map<SDL_Keycode, Key> named{
        {SDLK_LEFT, Key::LEFT},      {SDLK_RIGHT, Key::RIGHT},    {SDLK_UP, Key::UP},        {SDLK_DOWN, Key::DOWN},
        {SDLK_HOME, Key::HOME},      {SDLK_END, Key::END},        {SDLK_LSHIFT, Key::SHIFT}, {SDLK_RSHIFT, Key::SHIFT},
        {SDLK_LCTRL, Key::CONTROL},  {SDLK_RCTRL, Key::CONTROL},  {SDLK_LALT, Key::ALT},     {SDLK_RALT, Key::ALT},
        {SDLK_KP_ENTER, Key::ENTER}, {SDLK_AC_BACK, Key::ESCAPE},
    };
    // SDL's codes below 128 are ASCII characters, and Key uses the same numbers, as the test for
    // 'v' in OnKey shows.
    if (code >= 0 && code < 128)
        return Key{code};
    // Relies on both enumerations having F1 to F12 in a row: SDLK_F3 becomes F1 + 2.
    if (code >= SDLK_F1 && code <= SDLK_F12)
        return Key{static_cast<int>(Key::F1) + code - SDLK_F1};
    return Json::ValueOr(named, code, Key::NONE);
}

} // namespace

Window::Window(World& world, const std::string& title, std::optional<glm::ivec2> size) : world(world)
{
    // The click that brings the window to the front also counts as a click in the game.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    // Asks the window manager to keep compositing, which SDL would otherwise have it suspend for
    // this window.
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    if (SDL_Init(SDL_INIT_VIDEO) != 0)
        throw std::runtime_error(fmt::format("there is no display for the game's window: {}", SDL_GetError()));

    // Without a display SDL falls back to a window that nobody can see.
    if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" && !SDL_getenv("SDL_VIDEODRIVER")) {
        // An offscreen window is accepted if SDL_VIDEODRIVER is set. The destructor doesn't run
        // when the constructor throws, so each way out after SDL_Init has to call Close.
        Close();
        throw std::runtime_error("there is no display for the game's window");
    }

    // SDL reads these attributes when it creates the window and the context, so they must be set
    // before.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0); // the cameras draw into a texture with its own depth
    for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
        SDL_GL_SetAttribute(channel, 8);

    const glm::ivec2 opening = size ? *size : OpeningSize();
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, opening.x, opening.y,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!context) {
        // Read before Close, whose SDL calls could replace the message.
        const std::string reason = SDL_GetError();
        Close();
        throw std::runtime_error(fmt::format("{} ({})", Driver::TOO_OLD, reason));
    }

    SDL_SetWindowMinimumSize(window, 180, 320);
    SDL_GL_SetSwapInterval(1);
    // SDL may begin with text input switched on; FollowWishes turns it on once the game wants
    // text.
    SDL_StopTextInput();
    // Creating the context has also made it current, which the driver needs from here on.
    Driver::Open();
    Measure();
    Port<Shell>::Provide(std::make_unique<WindowShell>(window));
    world.At(FramePhase::PLATFORM_EVENTS).Add({this, &Window::ReadEvents});
}

Window::~Window()
{
    // The reverse of the constructor's order: the shell uses the window, and the driver's
    // resources need a living context.
    Port<Shell>::Provide(nullptr);
    Driver::Close();
    Close();
}

// Skips a context or window that is null, so it also serves a constructor that got only part of
// the way.
void Window::Close()
{
    if (context)
        SDL_GL_DeleteContext(context);
    if (window)
        SDL_DestroyWindow(window);
    SDL_Quit();
}

// The part of the window that shows the game, as x, y, width and height in pixels. It has the full
// height and is at most 3:4 wide: 1920 x 1080 gives a width of 810 at x = 555, while 450 x 975 is
// filled completely. Width and height are at least 1, since ToScreen divides by them.
glm::ivec4 Window::PortraitFrame(glm::ivec2 pixels)
{
    const int width = std::clamp(static_cast<int>(pixels.y * WIDEST_ASPECT), 1, std::max(pixels.x, 1));
    return {(pixels.x - width) / 2, 0, width, std::max(pixels.y, 1)};
}

void Window::Measure()
{
    // Points are the unit of mouse positions, pixels that of drawing; they differ on high-density
    // displays.
    SDL_GetWindowSize(window, &points.x, &points.y);
    SDL_GL_GetDrawableSize(window, &pixels.x, &pixels.y);
    points = glm::max(points, 1);
    const glm::ivec4 frame = PortraitFrame(pixels);
    Screen::SetNativeSize({frame.z, frame.w});

    float dpi = 0;
    // If SDL doesn't know the density, the earlier value stays.
    if (SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window), nullptr, &dpi, nullptr) == 0 && dpi > 0)
        Screen::dpi = dpi;
}

// Flips y, which SDL counts from the top, then goes from points to pixels to the frame's share of
// the screen. In a 1920 x 1080 window with equal units and a screen of 810 x 1080, (960, 270)
// becomes the pixel (960, 810) and then (405, 810). Positions beside the frame aren't clamped, so
// they fall outside of the screen.
glm::vec2 Window::ToScreen(glm::vec2 inWindow) const
{
    const glm::vec4 frame = PortraitFrame(pixels);
    const glm::vec2 pixel = glm::vec2(inWindow.x, points.y - inWindow.y) * glm::vec2(pixels) / glm::vec2(points);
    return (pixel - glm::vec2(frame)) / glm::vec2(frame.z, frame.w) * glm::vec2(Screen::Size());
}

void Window::ReadEvents()
{
    for (SDL_Event event; SDL_PollEvent(&event);)
        OnEvent(event);
}

// Touch events aren't needed: SDL reports the first finger on a touch screen as the mouse.
void Window::OnEvent(const SDL_Event& event)
{
    switch (event.type) {
    case SDL_QUIT:
        return world.Quit();
    case SDL_WINDOWEVENT:
        // Asked anew at each window event, so restoring the window clears the flag and ends the
        // wait in EndFrame.
        minimised = SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED;
        return Measure();
    case SDL_MOUSEMOTION:
        return Input::Feed({.kind = InputEvent::POINTER_MOVE, .position = ToScreen({event.motion.x, event.motion.y})});
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
            Input::Feed({.kind = event.button.state == SDL_PRESSED ? InputEvent::POINTER_DOWN : InputEvent::POINTER_UP,
                         .position = ToScreen({event.button.x, event.button.y})});
        return;
    case SDL_MOUSEWHEEL:
        return Input::Feed({.kind = InputEvent::WHEEL,
                            .position = ToScreen({event.wheel.mouseX, event.wheel.mouseY}),
                            .wheel = {event.wheel.preciseX, event.wheel.preciseY}});
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        return OnKey(event);
    case SDL_TEXTINPUT:
        return Input::Feed({.kind = InputEvent::TEXT, .text = event.text.text});
    }
}

void Window::OnKey(const SDL_Event& event)
{
    const bool down = event.type == SDL_KEYDOWN;
    const Key key = ToKey(event.key.keysym.sym);
    // Pasting takes the place of the key press, so a text field gets the clipboard's text and no
    // 'v'. SDL allocated the text, so SDL_free must release it, and only after Feed has used it.
    if (down && Input::wantsText && key == Key{'v'} && (event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI))) {
        char* pasted = SDL_GetClipboardText();
        Input::Feed({.kind = InputEvent::TEXT, .text = pasted ? pasted : ""});
        SDL_free(pasted);
    } else if (key != Key::NONE) {
        Input::Feed({.kind = down ? InputEvent::KEY_DOWN : InputEvent::KEY_UP, .key = key});
    }
}

void Window::FollowWishes()
{
    // SDL's own state is compared with the wish, so that SDL is called only when the two differ.
    const bool takesText = SDL_IsTextInputActive();
    if (Input::wantsText && !takesText)
        SDL_StartTextInput();
    else if (!Input::wantsText && takesText)
        SDL_StopTextInput();
    const bool staysAwake = !SDL_IsScreenSaverEnabled();
    if (Screen::keepAwake && !staysAwake)
        SDL_DisableScreenSaver();
    else if (!Screen::keepAwake && staysAwake)
        SDL_EnableScreenSaver();
    // Stores the new wish and compares the old one with it, so the window switches just once per
    // change.
    if (std::exchange(fullScreen, Screen::fullScreen) != Screen::fullScreen)
        SDL_SetWindowFullscreen(window, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void Window::EndFrame()
{
    Driver::Current()->Present(Graphics::ScreenTarget(), PortraitFrame(pixels), SURROUND);
    SDL_GL_SwapWindow(window);
    FollowWishes();

    if (minimised) {
        // The world's frames stand still here, so events go to OnEvent directly. SDL_WaitEvent
        // sleeps until one comes, and thus a minimised game uses hardly any processor time.
        world.SetPaused(true);
        for (SDL_Event event; minimised && !world.IsQuitting() && SDL_WaitEvent(&event);)
            OnEvent(event);
        // After a quit the world stays paused instead of waking for its last moments.
        if (!world.IsQuitting())
            world.SetPaused(false);
    }

    // Not every display makes the swap wait, so frames are limited here too. After a late frame, the next one isn't
    // shortened.
    SDL_DisplayMode display{};
    if (Screen::targetFrameRate <= 0)
        SDL_GetWindowDisplayMode(window, &display);
    // A target of 30 gives frames of 33333 microseconds. Without a target the display's rate
    // counts, but at least 60, which also covers a display that reports 0 and so prevents a
    // division by zero.
    const int rate = Screen::targetFrameRate > 0 ? Screen::targetFrameRate : std::max(display.refresh_rate, 60);
    // If the next frame was due at 100 ms and it is already 130 ms, the schedule moves to 130 and
    // the sleep returns at once.
    nextFrame = std::max(nextFrame + std::chrono::microseconds(1'000'000 / rate), std::chrono::steady_clock::now());
    std::this_thread::sleep_until(nextFrame);
}

} // namespace Engine
