// The graphics quality for each kind of device.

#include "model/player/RenderProfile.h"
#include "server/endpoints/Handlers.h"

namespace Tzor::Server {

namespace {

struct DeviceClass
{
    std::vector<std::string_view> gpuWords; // of which its graphics' name has one; none: any
    int leastRamMb;
    std::string_view profile; // what differs from a new profile
};

// The first that fits counts. The client takes the player's level from a word in the id.
const DeviceClass DeviceClasses[] = {
    // Without a graphics chip: coarse meshes and discs for shadows, but all of the light and the outlines.
    {{"llvmpipe", "softpipe", "SwiftShader", "Software", "Basic Render"},
     0,
     R"({"_id": "Medium_Software", "postfx_bloom": false, "postfx_vignette": false, "postfx_distortion": false,
         "character_normalmap": false, "character_reflections": false, "enviro_normalmap": false,
         "fx_particles": "Medium", "system_quality": "Fast", "screen_height": "540", "general_fps_target": "30"})"},
    {{"NVIDIA", "GeForce", "Radeon", "AMD"},
     4096,
     R"({"_id": "Ultra", "postfx_shadows": true, "system_quality": "Ultra2x", "general_fps_target": "60"})"},
    {{}, 3072, R"({"_id": "Highest", "postfx_shadows": true, "screen_height": "1080", "general_fps_target": "60"})"},
    {{},
     1536,
     R"({"_id": "High", "postfx_shadows": true, "postfx_distortion": false, "character_normalmap": false,
         "character_reflections": false, "enviro_detail": "Low", "fx_particles": "Medium", "system_quality": "Good",
         "screen_height": "1080", "general_fps_target": "60"})"},
    {{},
     512,
     R"({"_id": "Low", "postfx_bloom": false, "postfx_distortion": false, "character_normalmap": false,
         "character_reflections": false, "enviro_normalmap": false, "enviro_reflections": false, "enviro_fog": false,
         "enviro_vertex_animation": false, "enviro_detail": "Low", "fx_flare": false, "fx_trails": "Medium",
         "fx_particles": "Low", "system_quality": "Fast", "screen_height": "720", "general_fps_target": "30"})"},
    {{},
     1,
     R"({"_id": "Lowest_Unsupported", "general_lowest": true, "enviro_fog": false, "enviro_vertex_animation": false,
         "enviro_detail": "Low", "fx_trails": "Low", "fx_particles": "Low", "system_quality": "Fastest",
         "screen_height": "720", "general_fps_target": "30"})"},
};

} // namespace

// A device that says nothing of itself gets no profile, and guesses.
Reply GetDeviceProfile(Call& call)
{
    const std::string gpu = call.Text("gpu");
    const auto names = [&](std::string_view word) { return gpu.find(word) != std::string::npos; };
    for (const DeviceClass& kind : DeviceClasses)
        if (call.Number("ram") >= kind.leastRamMb &&
            (kind.gpuWords.empty() || std::ranges::any_of(kind.gpuWords, names)))
            return Json::Parse<Client::Model::RenderProfile>(kind.profile);
    return {};
}

} // namespace Tzor::Server
