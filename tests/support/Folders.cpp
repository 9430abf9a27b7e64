/*
 * Joins relative paths to the folders fixed at compile time, and wraps paths in single quotes for
 * a shell.
 */
#include "support/Folders.h"

#include <boost/algorithm/string/replace.hpp>

std::string SourcePath(std::string_view path)
{
    return std::string(SOURCE_FOLDER "/").append(path);
}

std::string BuildPath(std::string_view path)
{
    return std::string(BUILD_FOLDER "/").append(path);
}

std::string Quoted(std::string path)
{
    // Ends the quotes, adds an escaped quote and opens them again: it's becomes 'it'\''s'.
    boost::replace_all(path, "'", R"('\'')");
    return "'" + path + "'";
}
