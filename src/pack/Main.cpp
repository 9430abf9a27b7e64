// vortiglade-pack CONTENT_FOLDER [OUTPUT_FOLDER]
//
// Packs the content into bundles, by default where the other programs look for them.

#include "assets/AssetLibrary.h"
#include "engine/scene/World.h"
#include "pack/Packer.h"
#include "pack/output/BakeCache.h"

int main(int count, char** arguments)
{
    if (count < 2 || count > 3 || !std::filesystem::is_directory(arguments[1])) {
        fmt::print(stderr, "usage: vortiglade-pack CONTENT_FOLDER [OUTPUT_FOLDER]\n");
        return 2;
    }

    const Engine::World world; // the components of templates may look for one
    const Pack::Outcome outcome =
        Pack::PackContent({.content = arguments[1],
                           .output = count == 3 ? arguments[2] : Engine::AssetLibrary::InstalledFolder(),
                           .cache = Pack::BakeCache::UsersFolder()});

    for (const std::string& mistake : outcome.mistakes)
        fmt::print(stderr, "{}\n", (std::filesystem::path(arguments[1]) / mistake).string());
    if (outcome.bundlesWritten > 0)
        fmt::print("{} assets; baked {} files and atlases, wrote {} bundles\n", outcome.assets, outcome.baked,
                   outcome.bundlesWritten);
    return outcome.mistakes.empty() ? 0 : 1;
}
