#pragma once
// Whole files at once. Any thread.

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// None if there is no such file, or if it can't be read to its end.
std::optional<std::string> ReadFile(const std::filesystem::path& path);

// Puts all of the bytes in the place of what the file held or, when that fails, logs why and changes nothing. Makes the
// folder if need be, and follows links. Only the user who runs the program can read the file.
//
// Unless it waits for the disk, which takes some milliseconds, a power cut within the next minute can cost the old
// bytes and the new ones: for what can be had again.
bool ReplaceFile(const std::filesystem::path& path, std::string_view bytes, bool waitsForDisk = true);

} // namespace Engine
