#pragma once
// The steps for what src/baker reads. Both find models and rigs by name anywhere below content/models/.

#include "pack/Step.h"

namespace Pack {

// NAME.model in a bundle's folder becomes NAME.glb and NAME.low.glb. Elsewhere it is only checked, and serves others.
void BakeModel(Job& job);

// Each picture of a ".pictures" file becomes a sprite of its name, in the file's folder.
void BakePictures(Job& job);

} // namespace Pack
