/*
 * Gives a step its input and collects its assets, noting in filesRead the other files that it
 * read, since a change to one of them means baking again.
 */
#include "assets/AssetId.h"
#include "engine/File.h"
#include "pack/Step.h"

#include <fmt/format.h>

#include <algorithm>

namespace Pack {

Job::Job(std::filesystem::path contentFolder, std::string file, std::string id, std::string bytes)
    : contentFolder(std::move(contentFolder)), file(std::move(file)), id(std::move(id)), bytes(std::move(bytes))
{
}

std::string Job::Name() const
{
    // Without a slash, rfind gives npos, and npos + 1 is 0, so the whole id is the name.
    return id.substr(id.rfind('/') + 1);
}

std::string Job::Read(const std::string& otherFile)
{
    std::optional<std::string> other = Engine::ReadFile(contentFolder / otherFile);
    if (!other)
        throw Mistake(0, fmt::format("there is no file {}", otherFile));
    if (std::ranges::count(filesRead, otherFile) == 0)
        filesRead.push_back(otherFile);
    return std::move(*other);
}

std::vector<std::string> Job::FilesIn(const std::string& folder) const
{
    std::vector<std::string> files;
    std::error_code missing;
    // Appending "" ends the folder with a separator, so cutting at this length leaves no leading
    // slash.
    const size_t start = (contentFolder / "").string().size();
    // With the error code, a missing folder gives an empty list instead of an exception.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(contentFolder / folder, missing))
        if (entry.is_regular_file())
            files.push_back(entry.path().generic_string().substr(start));
    // Directory order is unspecified, but a step must give the same bytes each time.
    std::ranges::sort(files);
    return files;
}

void Job::Add(std::string_view assetId, std::string assetBytes)
{
    results.push_back({Engine::NormalId(assetId), std::move(assetBytes)});
}

void Job::AddSprite(std::string_view idWithoutEnding, std::string png, SpriteOptions options)
{
    results.push_back({Engine::NormalId(idWithoutEnding) + ".sprite", std::move(png), true, std::move(options)});
}

} // namespace Pack
