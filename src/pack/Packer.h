#pragma once
// Makes the bundles and the built-in resources from content/, whose README says which files become which assets. First
// the files that have a Step are baked, then the descriptions (YAML) are translated. Then the symbols that the
// descriptions name are drawn, and all sprites are put into atlases.

#include <filesystem>
#include <string>
#include <vector>

namespace Pack {

struct Folders
{
    std::filesystem::path content;
    std::filesystem::path output;
    std::filesystem::path cache;
};

struct Outcome
{
    std::vector<std::string> mistakes; // "FILE:LINE: what is wrong", with the path below content/
    int assets = 0;
    int baked = 0;          // how many files and atlases weren't in the cache
    int bundlesWritten = 0; // how many bundles have changed
};

// Packs as much as it can, even if it finds mistakes.
Outcome PackContent(const Folders& folders);

// The id, without endings, of a file below content/. Empty if the file lies neither in a bundle's folder nor in
// resources/.
std::string IdOfFile(std::string_view file);

} // namespace Pack
