#pragma once
// Turns the text of a model into meshes with a skeleton and clips; content/README.md has the grammar.
//
//     const Recipe recipe = ReadRecipe("mossback", sources);
//     const std::string file = WriteGlb(Bake(recipe, Level::BATTLE));
//
// Nothing is shared between calls, so models may be baked on several threads. The same text gives the same bytes.
// Everything throws Baker::Error, whose text names the file and the line.

#include "baker/Model.h"
#include "baker/Recipe.h"

namespace Baker {

Model Bake(const Recipe& recipe, Level level);

// Makes a model for each of the levels, in their order. This is quicker than baking them one by one.
std::vector<Model> Bake(const Recipe& recipe, const std::vector<Level>& levels);

// Writes a binary glTF 2 file with one mesh. COLOR_0 holds the colour and, as alpha, Vertex::openness; _SURFACE holds
// the team mask, glow, gloss and the width of the outline. A clip's extras say whether it loops ("loop") and at which
// second its blow lands ("hit").
std::string WriteGlb(const Model& model);

} // namespace Baker
