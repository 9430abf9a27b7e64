/*
 * Reads whole files, and replaces a file by writing a temporary one beside it and renaming that
 * over the target. Whoever opens the target thus finds the old content or the new, not a
 * half-written mix. Failures are returned, not thrown, and failed replacements are also logged.
 */
#include "engine/File.h"

#include "engine/Log.h"

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <unistd.h>

namespace Engine {

namespace {

bool WriteAll(int file, std::string_view bytes)
{
    while (!bytes.empty()) {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR)
            continue;
        if (written <= 0)
            return false;
        // A write may take only part of the bytes; the loop goes on with the rest.
        bytes.remove_prefix(written);
    }
    return true;
}

// Returns the file that the path leads to. If the user has made a link there, the link's target must be replaced, not
// the link.
std::filesystem::path FollowLinks(std::filesystem::path path)
{
    // Ends the search when links lead in a circle.
    constexpr int MAX_LINKS = 40;
    std::error_code error;
    // A relative target counts from the link's folder: /a/b with the target c gives /a/c. An
    // absolute target replaces the whole path.
    for (int i = 0; i < MAX_LINKS && std::filesystem::is_symlink(path, error); ++i)
        path = path.parent_path() / std::filesystem::read_symlink(path, error);
    return path;
}

} // namespace

std::optional<std::string> ReadFile(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    std::string bytes;
    char buffer[65536];
    while (file) {
        // The last read usually falls short and sets the fail state, but gcount still tells how
        // many bytes arrived.
        file.read(buffer, sizeof buffer);
        bytes.append(buffer, static_cast<size_t>(file.gcount()));
    }
    // A file that can't be opened never reaches its end and gives no value, whereas an empty file
    // gives an empty string.
    return file.eof() ? std::optional(std::move(bytes)) : std::nullopt;
}

bool ReplaceFile(const std::filesystem::path& link, std::string_view bytes, bool waitsForDisk)
{
    const std::filesystem::path path = FollowLinks(link);
    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);

    // In the target's folder, as rename can't cross file systems. mkostemp writes the final name
    // over the X's.
    std::string temporary = path.string() + ".XXXXXX"; // another program may be replacing the same file
    const int file = mkostemp(temporary.data(), O_CLOEXEC);
    bool written = file >= 0 && WriteAll(file, bytes) && (!waitsForDisk || fsync(file) == 0);
    // The close comes first in the condition so that it also happens after a failed write.
    if (file >= 0)
        written = close(file) == 0 && written;
    if (written && rename(temporary.c_str(), path.c_str()) == 0)
        return true;

    LogError("can't write {}: {}", path.string(), std::strerror(errno));
    unlink(temporary.c_str());
    return false;
}

} // namespace Engine
