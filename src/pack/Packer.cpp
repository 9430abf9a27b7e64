/*
 * Runs the stages of packing over one shared list, assets, which each stage extends, replaces in
 * part or finally uses up. Their order is fixed, because the translator is given the baked assets,
 * and the atlases need the sprites of files and symbols alike. Within a stage the work runs in
 * parallel, but each thread writes to a slot of its own, and the list itself is changed only
 * between the parallel parts. A failure in one piece of parallel work goes to the report, and the
 * other pieces continue.
 */
#include "pack/Packer.h"

#include "assets/AssetId.h"
#include "assets/AssetLibrary.h"
#include "engine/File.h"
#include "engine/Parallel.h"
#include "pack/language/Translator.h"
#include "pack/output/Atlas.h"
#include "pack/output/BakeCache.h"
#include "pack/output/BundleWriter.h"
#include "pack/output/Digest.h"
#include "pack/steps/SvgSteps.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <functional>

namespace Pack {

namespace {

namespace fs = std::filesystem;

using Groups = std::vector<std::pair<std::string, std::vector<Baked>>>;

// A job with its step, and the line that its mistakes are reported at.
struct Task
{
    const Step* step;
    Job job;
    int line = 0;
};

std::vector<std::string> FilesIn(const fs::path& folder)
{
    std::vector<std::string> files;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file() && !entry.path().filename().string().starts_with('.'))
            files.push_back(entry.path().lexically_relative(folder).generic_string());
    // The order matters later: if two files make the same id, the first one keeps it.
    std::ranges::sort(files);
    return files;
}

// The longest ending wins, so "a.texture.svg" goes to ".texture.svg" and not to ".svg". Null if no
// ending fits. The pointer stays valid because the table of steps is static.
const Step* StepFor(std::string_view file)
{
    const Step* best = nullptr;
    for (const Step& step : Steps())
        if (file.ends_with(step.ending) && (!best || step.ending.size() > best->ending.size()))
            best = &step;
    return best;
}

// Sorts by id and collects in a map, so neither the order of the groups nor that within them
// depends on the input's order. MakeAtlases needs this, since its cache key is built from the
// members in sequence.
Groups GroupBy(std::vector<Baked> assets, const std::function<std::string(const Baked&)>& nameOf)
{
    std::ranges::sort(assets, {}, &Baked::id);
    std::map<std::string, std::vector<Baked>> groups;
    for (Baked& asset : assets)
        groups[nameOf(asset)].push_back(std::move(asset));
    return {std::make_move_iterator(groups.begin()), std::make_move_iterator(groups.end())};
}

class Packer
{
public:
    explicit Packer(const Folders& folders) : folders(folders), cache(folders.cache) {}

    Outcome Run()
    {
        const std::vector<std::string> descriptions = BakeFiles();
        DrawSymbols(Translate(descriptions));
        MakeAtlases();
        // Counted before WriteBundles, which moves the assets out of the list.
        Outcome outcome{.assets = static_cast<int>(assets.size())};
        outcome.bundlesWritten = WriteBundles();
        outcome.baked = cache.BakedCount();
        outcome.mistakes = report.Lines();
        if (outcome.baked > 0)
            cache.Trim();
        return outcome;
    }

private:
    // Returns the files that are left for the translator.
    std::vector<std::string> BakeFiles()
    {
        std::vector<Task> tasks;
        std::vector<std::string> descriptions;
        for (const std::string& file : FilesIn(folders.content)) {
            const std::string id = IdOfFile(file);
            // Steps are asked first, so a ".copy.yaml" file is baked and not taken for a
            // description. A file with an empty id is still baked, under its whole path; if it has
            // no step and isn't YAML, it is passed over silently.
            if (const Step* step = StepFor(file))
                tasks.push_back(
                    {step, Job(folders.content, file, id.empty() ? Engine::NormalId(Engine::WithoutEndings(file)) : id,
                               Engine::ReadFile(folders.content / file).value_or(""))});
            else if (file.ends_with(".yaml"))
                descriptions.push_back(file);
            else if (!id.empty() && !file.ends_with(".md"))
                report.Add(file, 0, "no step packs files with this ending");
        }
        Perform(tasks);
        return descriptions;
    }

    // Bakes each task into its own slot, then merges the slots in the order of the tasks, so the
    // outcome doesn't depend on which thread finishes first. If two tasks make the same id, the
    // earlier one keeps it and the later one is reported. A task that throws leaves its slot
    // empty.
    void Perform(std::vector<Task>& tasks)
    {
        std::vector<std::vector<Baked>> results(tasks.size());
        Engine::InParallel(tasks.size(), [&](size_t i) {
            report.Try(tasks[i].job.File(), tasks[i].line,
                       [&] { results[i] = cache.Bake(*tasks[i].step, tasks[i].job); });
        });

        for (size_t i = 0; i < tasks.size(); ++i)
            for (Baked& asset : results[i]) {
                const auto [first, isNew] = makers.emplace(asset.id, tasks[i].job.File());
                if (isNew)
                    assets.push_back(std::move(asset));
                else
                    report.Add(tasks[i].job.File(), 0, fmt::format("{} makes {} too", first->second, asset.id));
            }
    }

    // Returns the symbols that the descriptions name.
    std::map<std::string, Node> Translate(const std::vector<std::string>& files)
    {
        // The translator is given what has been baked so far, so this must come after BakeFiles.
        // All descriptions are added before the translation starts.
        Translator translator(folders.content, assets, report);
        for (const std::string& file : files)
            translator.AddFile(file, IdOfFile(file));
        std::ranges::move(translator.Translate(), std::back_inserter(assets));
        return translator.Symbols();
    }

    // A symbol has no file of its own, so its name serves as the job's bytes: "gear" becomes the
    // id "ui_bundle/symbols/gear" with the bytes "gear". The job's file and line are those of the
    // description that names it, so mistakes point there. The tasks point to the local step, which
    // therefore has to outlive Perform.
    void DrawSymbols(const std::map<std::string, Node>& symbols)
    {
        const Step step{"symbol", BakeSymbol, SvgCode()};
        std::vector<Task> tasks;
        for (const auto& [name, place] : symbols)
            tasks.push_back({&step,
                             Job(folders.content, *place.file, std::string(Catalogue::SYMBOL_FOLDER) + name, name),
                             place.line});
        Perform(tasks);
    }

    void MakeAtlases()
    {
        // Gathers the sprites at the end of the list, from where they are moved out. This may
        // change their order, but GroupBy sorts them again.
        const auto sprites = std::partition(assets.begin(), assets.end(), std::not_fn(&Baked::isSprite));
        Groups atlases = GroupBy({std::make_move_iterator(sprites), std::make_move_iterator(assets.end())}, AtlasOf);
        assets.erase(sprites, assets.end());

        Engine::InParallel(atlases.size(), [&](size_t i) {
            const std::string& name = atlases[i].first;
            std::vector<Baked>& members = atlases[i].second;
            // The key has to cover whatever shapes the atlas: its code, its name and each sprite's
            // id, bytes and options. Anything left out could change and still get the old atlas
            // from the cache.
            Digest key;
            key.AddCode("pack/output/Atlas.cpp").AddCode("graphics/images/AtlasPage.cpp").Add(name);
            for (const Baked& sprite : members)
                key.Add(sprite.id)
                    .Add(sprite.bytes)
                    .Add(fmt::format("{} {} {}", sprite.sprite.pixelsPerUnit, sprite.sprite.bleed,
                                     fmt::join(sprite.sprite.border, " ")));
            // If packing fails, the members are still loose pictures, so they are dropped rather
            // than passed on to the bundles.
            if (!report.Try(name, 0,
                            [&] { members = cache.Remember(key.Finish(), [&] { return PackAtlas(name, members); }); }))
                members.clear();
        });
        for (auto& [name, members] : atlases)
            std::ranges::move(members, std::back_inserter(assets));
    }

    int WriteBundles()
    {
        const fs::path bundleFolder = folders.output / Engine::AssetLibrary::BUNDLE_FOLDER;
        const Groups bundles =
            GroupBy(std::move(assets), [](const Baked& asset) { return Engine::BundleOfId(asset.id); });
        std::atomic<int> written = 0;
        Engine::InParallel(bundles.size(), [&](size_t i) {
            const std::string& name = bundles[i].first;
            // Assets without a bundle have the empty name and go into the built-in resources.
            const fs::path file =
                name.empty() ? folders.output / Engine::AssetLibrary::RESOURCES_FILE : bundleFolder / name;
            report.Try(file.string(), 0, [&] { written += WriteBundle(file, bundles[i].second); });
        });

        // Bundles whose folder is gone are removed.
        std::error_code ignored;
        // The list holds the bundles that got an asset in this run, so one whose writing failed
        // isn't removed here. If the folder is missing, the loop does nothing.
        for (const fs::directory_entry& entry : fs::directory_iterator(bundleFolder, ignored))
            if (const std::string name = entry.path().filename();
                name.ends_with("_bundle") && std::ranges::count(bundles, name, &Groups::value_type::first) == 0)
                fs::remove(entry.path(), ignored);
        return written;
    }

    // Only a reference, so the caller's Folders must live until Run returns. It stands before the
    // report, whose initializer reads it.
    const Folders& folders;
    BakeCache cache;
    Report report{folders.content};
    std::vector<Baked> assets;
    std::map<std::string, std::string> makers; // the file that each baked id comes from
};

} // namespace

std::string IdOfFile(std::string_view file)
{
    constexpr std::string_view RESOURCES = "resources/";
    const std::string path = Engine::NormalId(Engine::WithoutEndings(file));
    // The id starts with the name of the bundle's folder. In "art/ui_bundle/skin/panel",
    // "_bundle/" is found at 6 and the slash before it at 3, so the id is "ui_bundle/skin/panel".
    // Without an earlier slash, npos + 1 is 0 and the whole path is kept.
    if (const size_t end = path.find("_bundle/"); end != path.npos)
        return path.substr(path.rfind('/', end) + 1);
    return path.starts_with(RESOURCES) ? path.substr(RESOURCES.size()) : "";
}

Outcome PackContent(const Folders& folders)
{
    return Packer(folders).Run();
}

} // namespace Pack
