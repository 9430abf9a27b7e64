/*
 * Converts colors by dividing the hue circle into six sectors, in each of which one channel is the
 * largest and one the smallest.
 */
#include "extras/foundation/ColorConversion.h"

#include <algorithm>
#include <cmath>

namespace Tzor::Trevane {

void ColorConversion::HSVtoRGB(float h, float s, float v, float& r, float& g, float& b)
{
    // A hue of 0.5 gives sector 3 and f 0; with s and v at 1 the color is (0, 1, 1), cyan.
    const float sector = std::floor(h * 6);
    const float f = h * 6 - sector;
    const float p = v * (1 - s);
    const float q = v * (1 - s * f);
    const float t = v * (1 - s * (1 - f));
    const float sectors[][3] = {{v, t, p}, {q, v, p}, {p, v, t}, {p, q, v}, {t, p, v}, {v, p, q}};

    // A hue of 1 is the end of the last sector.
    const auto& color = sectors[sector >= 0 && sector < 5 ? static_cast<int>(sector) : 5];
    r = color[0];
    g = color[1];
    b = color[2];
}

void ColorConversion::RGBtoHSV(float r, float g, float b, float& h, float& s, float& v)
{
    v = std::max({r, g, b});
    const float d = v - std::min({r, g, b});
    h = s = 0;
    // Greys have no hue. Leaving here also avoids dividing by 0, for black in the line below as
    // well.
    if (d == 0)
        return;

    s = d / v;
    const auto distance = [&](float channel) { return ((v - channel) / 6 + d / 2) / d; };
    if (r == v)
        h = distance(b) - distance(g);
    else if (g == v)
        h = 1.0f / 3 + distance(r) - distance(b);
    else
        h = 2.0f / 3 + distance(g) - distance(r);
    // Magenta (1, 0, 1) gives 1/2 - 2/3 = -1/6, which wraps round to 5/6.
    if (h < 0)
        h += 1;
    else if (h > 1)
        h -= 1;
}

} // namespace Tzor::Trevane
