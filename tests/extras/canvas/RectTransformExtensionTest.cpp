/*
 * Turns a box in canvas units into screen pixels.
 */
#include "extras/canvas/RectTransformExtension.h"

#include "../../canvas/CanvasScene.h"

using namespace Engine;

using ScreenRects = CanvasScene;

TEST_F(ScreenRects, TheScreenRectCountsPixelsDownFromTheTopLeft)
{
    Screen::SetNativeSize({400, 800}); // two pixels for each canvas unit
    const RectTransform& box = Box(root, {40, 20}, {-50, 100});
    Step();
    // The canvas is 200 by 400 units: left (100 - 50 - 20) * 2 = 60, top (200 - 100 - 10) * 2 =
    // 180.
    const Rect pixels = RectTransformExtension::GetScreenRect(box, canvas);
    EXPECT_THAT(pixels.Min(), IsAt(60, 180));
    EXPECT_THAT(pixels.Size(), IsAt(80, 40));
}
