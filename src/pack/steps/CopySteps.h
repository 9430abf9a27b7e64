#pragma once
// Steps for files that become assets as they are.

#include "pack/Step.h"

namespace Pack {

// The folder in which the build has installed tools/pack with its npm packages.
std::filesystem::path ToolsFolder();

void CopyFile(Job& job);         // ignores files that lie neither in a bundle's folder nor in resources/
void CopyFromPackages(Job& job); // the job's file says which file of an npm package becomes which asset in its folder

} // namespace Pack
