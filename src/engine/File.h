#pragma once
// Reads and writes whole files. Any thread.

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// Returns nothing if there is no such file, or if it can't be read to its end.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

// Replaces the file's content with these bytes. If that fails, it logs why and changes nothing. Makes the folder if
// need be, and follows links. Only the user who runs the program can read the file.
//
// Waiting for the disk takes some milliseconds. Without the wait, a power cut within the next minute can destroy both
// the old and the new bytes, so skip it only for files that can be made again.
bool ReplaceFile(const std::filesystem::path& path, std::string_view bytes, bool waitsForDisk = true);

} // namespace Engine
