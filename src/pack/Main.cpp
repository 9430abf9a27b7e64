// Packs the content into bundles: vortiglade-pack CONTENT_FOLDER [OUTPUT_FOLDER]

#include "assets/AssetLibrary.h"
#include "engine/scene/World.h"
#include "foundation/CommandLine.h"
#include "net/client/BuildInfo.h"
#include "pack/Packer.h"
#include "pack/output/BakeCache.h"

// Reads the two folders from the command line, packs the content, and prints the mistakes to
// stderr and a summary to stdout.
int main(int count, char** arguments)
{
    std::string content;
    std::string output = Engine::AssetLibrary::InstalledFolder();
    Tzor::Trevane::CommandLine line("vortiglade-pack", Tzor::Client::BuildInfo::APP_VERSION,
                                    "Packs the content into bundles.");
    line.add_option("CONTENT_FOLDER", content, "what is packed")->required()->check(CLI::ExistingDirectory);
    line.add_option("OUTPUT_FOLDER", output, "where the other programs look for the bundles, unless it is given");
    // A value means that the program ends here with that exit code, before anything is packed.
    if (const std::optional<int> code = line.Read(count, arguments))
        return *code;

    const Engine::World world; // the components of templates may need one
    const Pack::Outcome outcome =
        Pack::PackContent({.content = content, .output = output, .cache = Pack::BakeCache::UsersFolder()});

    // A mistake begins with a path below content/, so "ui_bundle/a.yaml:3: ..." becomes
    // "content/ui_bundle/a.yaml:3: ...".
    for (const std::string& mistake : outcome.mistakes)
        fmt::print(stderr, "{}\n", (std::filesystem::path(content) / mistake).string());
    // Silent if no bundle has changed, even if files were baked.
    if (outcome.bundlesWritten > 0)
        fmt::print("{} assets; baked {} files and atlases, wrote {} bundles\n", outcome.assets, outcome.baked,
                   outcome.bundlesWritten);
    // A single mistake gives exit code 1, although everything that could be packed has been
    // written by now.
    return outcome.mistakes.empty() ? 0 : 1;
}
