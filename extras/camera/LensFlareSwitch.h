#pragma once
// Switches the battle camera's lens flares on or off, with the camera that draws them. For a game whose players may
// choose; here the graphics profile decides (RenderProfile::fxFlare).

namespace SuperCamUtility {

void ToggleLensFlare(bool active); // does nothing if the scene's rig has no flares

} // namespace SuperCamUtility
