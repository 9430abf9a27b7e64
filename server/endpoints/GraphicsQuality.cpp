// The graphics quality for each kind of device.

#include "model/player/RenderProfile.h"
#include "server/endpoints/Handlers.h"

namespace Tzor::Server {

namespace {

struct DeviceClass
{
    // The device's graphics chip must have one of these in its name; empty: any chip will do.
    std::vector<std::string_view> gpuWords;
    int leastRamMb;
    Client::Model::RenderProfile profile;
};

// A device belongs to the first class that fits. The client takes the quality level from a word in the profile's id.
const DeviceClass DEVICE_CLASSES[] = {
    {{"llvmpipe", "softpipe", "SwiftShader", "Software", "Basic Render"}, 0, Client::Model::SoftwareRenderProfile()},
    {{"NVIDIA", "GeForce", "Radeon", "AMD"},
     4096,
     {.id = "Ultra", .postfxShadows = true, .systemQuality = "Ultra2x", .generalFpsTarget = "60"}},
    {{}, 3072, {.id = "Highest", .postfxShadows = true, .screenWidth = "1080", .generalFpsTarget = "60"}},
    {{},
     1536,
     {.id = "High",
      .characterNormalmap = false,
      .characterReflections = false,
      .enviroDetail = "Low",
      .postfxDistortion = false,
      .postfxShadows = true,
      .fxParticles = "Medium",
      .systemQuality = "Good",
      .screenWidth = "1080",
      .generalFpsTarget = "60"}},
    {{},
     512,
     {.id = "Low",
      .characterNormalmap = false,
      .characterReflections = false,
      .enviroReflections = false,
      .enviroNormalmap = false,
      .enviroFog = false,
      .enviroVertexAnimation = false,
      .enviroDetail = "Low",
      .postfxBloom = false,
      .postfxDistortion = false,
      .fxTrails = "Medium",
      .fxFlare = false,
      .fxParticles = "Low",
      .systemQuality = "Fast",
      .screenWidth = "720",
      .generalFpsTarget = "30"}},
    {{},
     1,
     {.id = "Lowest_Unsupported",
      .enviroFog = false,
      .enviroVertexAnimation = false,
      .enviroDetail = "Low",
      .fxTrails = "Low",
      .fxParticles = "Low",
      .systemQuality = "Fastest",
      .screenWidth = "720",
      .generalFpsTarget = "30",
      .generalLowest = true}},
};

} // namespace

// The reply is empty if the client uses a graphics chip but doesn't tell the size of the device's memory. The client
// then chooses a quality by itself.
Reply GetDeviceProfile(Call& call)
{
    const std::string gpu = call.Text("gpu");
    const int64_t ramMb = call.Number("ram");
    const auto isNamed = [&](std::string_view word) { return gpu.find(word) != std::string::npos; };
    for (const DeviceClass& kind : DEVICE_CLASSES)
        if (ramMb >= kind.leastRamMb && (kind.gpuWords.empty() || std::ranges::any_of(kind.gpuWords, isNamed)))
            return kind.profile;
    return {};
}

} // namespace Tzor::Server
