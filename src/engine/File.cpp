#include "engine/File.h"

#include "engine/Log.h"

#include <cerrno>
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
        bytes.remove_prefix(written);
    }
    return fsync(file) == 0;
}

} // namespace

std::optional<std::string> ReadFile(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    std::string bytes;
    char buffer[65536];
    while (file) {
        file.read(buffer, sizeof buffer);
        bytes.append(buffer, static_cast<size_t>(file.gcount()));
    }
    return file.eof() ? std::optional(std::move(bytes)) : std::nullopt;
}

bool ReplaceFile(const std::filesystem::path& path, std::string_view bytes)
{
    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);

    const std::string temporary = path.string() + ".new";
    unlink(temporary.c_str()); // may be left of an earlier run, with other rights
    const int file = open(temporary.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    bool written = file >= 0 && WriteAll(file, bytes);
    if (file >= 0)
        written = close(file) == 0 && written;
    if (written && rename(temporary.c_str(), path.c_str()) == 0)
        return true;

    LogError("can't write {}: {}", path.string(), std::strerror(errno));
    unlink(temporary.c_str());
    return false;
}

} // namespace Engine
