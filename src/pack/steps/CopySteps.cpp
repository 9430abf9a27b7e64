/*
 * Adds files to the job's output with their bytes unchanged. One step copies the job's own file,
 * the other reads a YAML map from asset names to files of npm packages.
 */
#include "pack/steps/CopySteps.h"

#include "assets/AssetId.h"
#include "assets/AssetLibrary.h"
#include "engine/File.h"
#include "pack/Packer.h"
#include "pack/language/Yaml.h"

#include <fmt/format.h>

namespace Pack {

std::filesystem::path ToolsFolder()
{
    return Engine::AssetLibrary::InstalledFolder().parent_path() / "pack-tools";
}

void CopyFile(Job& job)
{
    // The part that WithoutEndings cuts off is put back behind the id.
    if (!IdOfFile(job.File()).empty())
        job.Add(job.Id() + job.File().substr(Engine::WithoutEndings(job.File()).size()), job.Bytes());
}

void CopyFromPackages(Job& job)
{
    const Node document = ParseYaml(job.Bytes(), job.File());
    for (const Node& entry : document.Entries()) {
        std::optional<std::string> bytes = Engine::ReadFile(ToolsFolder() / "node_modules" / entry.Text());
        if (!bytes)
            entry.Fail(fmt::format("the packages of tools/pack have no file {}", entry.text));
        // With the id "a/list" and the key "b.js", the asset is "a/b.js".
        job.Add(job.Id().substr(0, job.Id().rfind('/') + 1) + entry.key, std::move(*bytes));
    }
}

} // namespace Pack
