#pragma once
// Where tests and benchmarks find the checkout and the build. Only Folders.cpp is compiled with these paths, so that
// ccache can reuse the objects of all other tests in another checkout.

#include <string>
#include <string_view>

// A file or folder of the checkout: SourcePath("content").
std::string SourcePath(std::string_view path);

// A file or folder of the build: BuildPath("bin/vortiglade"), BuildPath("screens").
std::string BuildPath(std::string_view path);

// The path as one word of a shell command, since folders may have names like "it's my game".
std::string Quoted(std::string path);
