#pragma once
// Switches the lens flares of the battle camera, with the camera that draws them. For a game that lets its players
// choose them; here the graphics profile decides (RenderProfile::fxFlare).

namespace SuperCamUtility {

void ToggleLensFlare(bool active); // does nothing if the scene's rig has no flares

} // namespace SuperCamUtility
