#pragma once
// The commands of vortiglade-sim. Reports go to the standard output, errors to the standard error.

namespace Krel {

// Runs the program. Returns 0 if all is well, 1 if a check has found something, and 2 if the arguments are wrong or a
// file can't be used.
int RunCommand(int count, char** arguments);

} // namespace Krel
