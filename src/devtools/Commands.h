#pragma once
// What vortiglade-sim can do. Reports go to the standard output, complaints to the standard error.

namespace Krel {

// 0: done, and all is well; 1: a check has found something; 2: wrong arguments, or a file that can't be used.
int RunCommand(int count, char** arguments);

} // namespace Krel
