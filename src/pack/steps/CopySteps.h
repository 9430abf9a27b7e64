#pragma once
// Files that are assets as they are.

#include "pack/Step.h"

namespace Pack {

// Where the build has installed tools/pack with its npm packages.
std::filesystem::path ToolsFolder();

void CopyFile(Job& job);         // only if it lies in a bundle's folder or in resources/
void CopyFromPackages(Job& job); // a map from ids, counted from the file's folder, to files of the npm packages

} // namespace Pack
