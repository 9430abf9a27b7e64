#pragma once
// Writes a draft in the form that the engine reads (engine/scene/Template.h), with every value still knowing where it
// came from.

#include "pack/language/Values.h"

namespace Pack {

// A reference that was left out and has been guessed from its field's name has this line. If it doesn't fit, that is
// nobody's mistake.
inline constexpr int GuessedLine = -1;

Node WriteTemplate(const Draft& root, const Values& values, Report& report);

} // namespace Pack
