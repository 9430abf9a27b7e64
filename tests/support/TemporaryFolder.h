#pragma once
// A folder of its own for a test, and functions that read and write whole files.

#include "engine/File.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

namespace Tzor::Trevane {

struct TemporaryFolder
{
    std::filesystem::path path;

    explicit TemporaryFolder(const std::filesystem::path& place = std::filesystem::temp_directory_path())
    {
        std::string name = (place / "vortiglade-XXXXXX").string();
        path = mkdtemp(name.data());
    }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
};

inline std::string ReadFile(const std::filesystem::path& path)
{
    return Engine::ReadFile(path).value_or("");
}

inline void WriteFile(const std::filesystem::path& path, const std::string& bytes)
{
    std::ofstream(path, std::ios::binary) << bytes;
}

} // namespace Tzor::Trevane
