#pragma once
// Claims a folder for this process as long as the object lives, so that two programs don't share one installation. The
// system gives the claim up when the process dies, however that happens.

#include <filesystem>

namespace Engine {

class FolderLock
{
public:
    explicit FolderLock(const std::filesystem::path& folder); // makes the folder if need be
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    // False also for a folder that can't be opened, since the code that writes there will report that.
    bool IsHeldByAnother() const { return isHeldByAnother; }

private:
    int descriptor = -1;
    bool isHeldByAnother = false;
};

} // namespace Engine
