#pragma once
// Converts between RGB and HSV, with all values from 0 to 1. For our other games. Any thread.

namespace Tzor::Trevane {

struct ColorConversion
{
    static void HSVtoRGB(float h, float s, float v, float& r, float& g, float& b);
    static void RGBtoHSV(float r, float g, float b, float& h, float& s, float& v);
};

} // namespace Tzor::Trevane
