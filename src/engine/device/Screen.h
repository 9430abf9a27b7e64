#pragma once
// The picture that the game draws: its size, and how often it is renewed. The window reports what the display offers;
// without one, the screen is 450 by 975 pixels until a test says otherwise. Positions are in pixels of this picture,
// from its bottom left corner. Main thread only.

#include <glm/vec2.hpp>

#include <string>

namespace Engine {

class Screen
{
public:
    static glm::ivec2 Size(); // never less than 1 by 1
    static int Width() { return Size().x; }
    static int Height() { return Size().y; }
    static float Aspect() { return static_cast<float>(Width()) / static_cast<float>(Height()); }

    // The size in pixels at which the display shows the picture.
    static glm::ivec2 NativeSize();
    static void SetNativeSize(glm::ivec2 size);

    // Limits the width of the picture, which is then stretched to the display. The height follows from the display's
    // shape, so `size.y` doesn't count. The limit stays when the display's size changes, and has no effect while the
    // display is narrower. A width of 0 removes it.
    static void SetResolution(glm::ivec2 size);

    static inline bool fullScreen = false; // the window follows this switch
    static inline bool keepAwake = false;  // while it is set, no screen saver comes on
    static inline float dpi = 160;
    static inline int targetFrameRate = 60; // 0 or less: the rate of the display

    static inline std::string graphicsDevice; // as the driver names it; empty until there is one

    static void Reset(); // for tests: resets everything but graphicsDevice
};

} // namespace Engine
