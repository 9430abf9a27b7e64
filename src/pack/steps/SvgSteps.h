#pragma once
// Vector art, drawn by resvg through tools/pack/rasterise.js. content/README.md has the attributes that an SVG file may
// carry.

#include "pack/Step.h"

namespace Pack {

void BakeSvgSprite(Job& job);
void BakeSvgTexture(Job& job);
void BakeSymbol(Job& job); // the job's bytes are the name of a symbol from the Phosphor set

inline std::vector<std::string_view> SvgCode()
{
    return {"pack/steps/SvgSteps.cpp", "../tools/pack/"};
}

} // namespace Pack
