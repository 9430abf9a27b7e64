#pragma once
// This client's version and build number, as the server and stored records know them.

namespace Tzor::Client {

struct BuildInfo
{
    static constexpr char APP_VERSION[] = "v3.0.1";
    static constexpr char Info[] = "local";
    static constexpr int CL = 34186; // the number of the build
    static constexpr int SimVersion = 0;
};

} // namespace Tzor::Client
