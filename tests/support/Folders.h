#pragma once
// Where tests and benchmarks find the checkout and the build. Only Folders.cpp is compiled with these paths, so that
// ccache can reuse the objects of all other tests in another checkout.

#include <string>
#include <string_view>

// A file or folder of the checkout: SourcePath("content").
std::string SourcePath(std::string_view path);

// A file or folder of the build: BuildPath("bin/vortiglade"), BuildPath("screens").
std::string BuildPath(std::string_view path);
