#pragma once
// Turns a draft into the form that the engine reads (engine/scene/Template.h). Every value keeps the file and line from
// which it comes, so that the engine's errors can be reported there.

#include "pack/language/Values.h"

namespace Pack {

// The line number of a reference that nobody wrote: it was guessed from the name of its field. If it doesn't fit, no
// mistake is reported.
inline constexpr int GUESSED_LINE = -1;

Node WriteTemplate(const Draft& root, const Values& values, Report& report);

} // namespace Pack
