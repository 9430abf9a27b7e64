/*
 * Claims a folder with an exclusive flock on the directory itself, so no lock file is needed;
 * closing the descriptor ends the claim.
 */
#include "engine/device/FolderLock.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace Engine {

FolderLock::FolderLock(const std::filesystem::path& folder)
{
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // LOCK_NB makes flock fail at once instead of waiting.
    isHeldByAnother = descriptor >= 0 && flock(descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

FolderLock::~FolderLock()
{
    if (descriptor >= 0)
        close(descriptor);
}

} // namespace Engine
