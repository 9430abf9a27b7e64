#pragma once
// The controls of a graphics profile, drawn with Dear ImGui into whatever window is open. A change is put into effect
// at once. For developers who compare profiles on a device: they add a call of Draw to an overlay.

#include "render/profiles/RenderProfile.h"

#include <span>

namespace RenderProfilePanel {

void Draw(RenderProfile& profile, bool inRows = true);

// Controls that the panel itself doesn't show. The pickers return whether the value changed.
void DrawAntiAliasing();
bool DrawCyclingPicker(const char* label, float& value, std::span<const float> choices);
bool DrawRowPicker(const char* label, float& value, std::span<const float> choices);

} // namespace RenderProfilePanel
