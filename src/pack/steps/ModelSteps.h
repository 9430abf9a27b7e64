#pragma once
// The steps for the files that src/baker reads. They find models and rigs by name anywhere below content/models/.

#include "pack/Step.h"

namespace Pack {

// In a bundle's folder, NAME.model becomes NAME.glb and NAME.low.glb. Elsewhere it is a part for other models, so it is
// only checked.
void BakeModel(Job& job);

// Each picture of a ".pictures" file becomes a sprite with the picture's name, in the file's folder.
void BakePictures(Job& job);

} // namespace Pack
