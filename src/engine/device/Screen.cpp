#include "engine/device/Screen.h"

#include <algorithm>

namespace Engine {
namespace {

constexpr glm::ivec2 DEFAULT_SCREEN_SIZE{450, 975};

glm::ivec2 nativeScreenSize = DEFAULT_SCREEN_SIZE;
int screenWidthLimit = 0; // 0: none

} // namespace

glm::ivec2 Screen::Size()
{
    const glm::ivec2 native = nativeScreenSize;
    if (screenWidthLimit == 0 || screenWidthLimit >= native.x)
        return native;
    return {screenWidthLimit, (native.y * screenWidthLimit + native.x - 1) / native.x};
}

glm::ivec2 Screen::NativeSize()
{
    return nativeScreenSize;
}

void Screen::SetNativeSize(glm::ivec2 size)
{
    nativeScreenSize = {std::max(size.x, 1), std::max(size.y, 1)};
}

void Screen::SetResolution(glm::ivec2 size)
{
    screenWidthLimit = std::max(size.x, 0);
}

void Screen::Reset()
{
    nativeScreenSize = DEFAULT_SCREEN_SIZE;
    screenWidthLimit = 0;
    fullScreen = false;
    keepAwake = false;
    dpi = 160;
    targetFrameRate = 60;
}

} // namespace Engine
