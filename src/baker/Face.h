#pragma once
// Eyes, brows, mouths and spots: small meshes on a part's front. They are built separately for each level and never
// simplified, so a face stays whole however coarse the head under it is.

#include "baker/Model.h"
#include "baker/Recipe.h"

namespace Baker {

// Makes the mesh of one of the part's marks, in the part's own space. `bounds` are those of the part. Later marks lie
// on top of earlier ones. Throws Error if the mark misses the part.
Mesh MakeMark(const Part& part, const Bounds& bounds, size_t index, Level level);

} // namespace Baker
