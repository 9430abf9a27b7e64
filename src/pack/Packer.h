#pragma once
// Makes the bundles and the built-in resources from content/, whose README says what becomes what: first the steps bake
// their files, then the descriptions are translated, then the symbols that these name are drawn and all sprites are put
// into atlases.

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
    std::vector<std::string> mistakes; // "FILE:LINE: what is wrong", with files counted from content/
    int assets = 0;
    int baked = 0;          // files and atlases that weren't in the cache
    int bundlesWritten = 0; // the others were as they should be
};

// Packs all that it can, whatever mistakes it finds.
Outcome PackContent(const Folders& folders);

// The id, without endings, that follows from a path below content/. Empty if the file lies in no bundle's folder and
// not in resources/.
std::string IdOfFile(std::string_view file);

} // namespace Pack
