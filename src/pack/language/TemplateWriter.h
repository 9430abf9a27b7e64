#pragma once
// Writes a draft in the form that the engine reads (engine/scene/Template.h). Every value still knows the file and line
// in which it was written.

#include "pack/language/Values.h"

namespace Pack {

// The line of a reference that wasn't written, but guessed from the name of its field. If such a reference doesn't fit,
// no mistake is reported.
inline constexpr int GUESSED_LINE = -1;

Node WriteTemplate(const Draft& root, const Values& values, Report& report);

} // namespace Pack
