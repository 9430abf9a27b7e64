#include "support/Folders.h"

std::string SourcePath(std::string_view path)
{
    return std::string(SOURCE_FOLDER "/").append(path);
}

std::string BuildPath(std::string_view path)
{
    return std::string(BUILD_FOLDER "/").append(path);
}
