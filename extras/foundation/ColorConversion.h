#pragma once
// Converts between red, green and blue and hue, saturation and value, all from 0 to 1. For other games of the house.
// Any thread.

namespace Tzor::Trevane {

struct ColorConversion
{
    static void HSVtoRGB(float h, float s, float v, float& r, float& g, float& b);
    static void RGBtoHSV(float r, float g, float b, float& h, float& s, float& v);
};

} // namespace Tzor::Trevane
