#pragma once
// The folder in which this device keeps the content network's files. Each finished file has a sidecar, a second file
// with its entry of the manifest, by which the next start sees whether the file is current. Nothing outside of the
// folder is ever written or deleted. May be used on any thread, but only on one at a time.

#include "model/ManifestInfo.h"

#include <filesystem>

class ContentMirror
{
public:
    using Entry = Tzor::Client::Model::ManifestInfo::ManifestAsset;

    explicit ContentMirror(std::filesystem::path folder) : folder(std::move(folder)) {}

    // Deletes what the manifest doesn't list, and returns the entries that must be fetched. Entries whose names lead
    // out of the folder are logged and left out.
    std::vector<Entry> Validate(const std::vector<Entry>& manifest) const;

    std::filesystem::path Buffer() const { return folder / BUFFER_NAME; } // where a transfer goes first

    // To be called before a transfer: from now on the file doesn't count as current. False if its folder can't be made.
    bool Prepare(const Entry& entry) const;

    // Moves the buffer to the file's path, unpacked if need be, and writes the sidecar. If checksum or length differ
    // from the entry's, returns false and writes no sidecar.
    bool Store(const Entry& entry, uint32_t receivedCrc) const;

private:
    static constexpr char BUFFER_NAME[] = "tempBuffer";

    static bool IsSafe(const Entry& entry);
    std::filesystem::path SidecarOf(const std::filesystem::path& name) const;
    bool IsCurrent(const Entry& entry) const;

    std::filesystem::path folder;
};
