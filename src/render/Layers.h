#pragma once
// The layers of scene objects, by which cameras choose what they see. 9 and 10 are the post effects' distortion layers.

namespace Layers {

inline constexpr int Default = 0;
inline constexpr int UI = 5;
inline constexpr int Character = 8;

// No camera sees these two. What is hidden there can be put back on Default and Character.
inline constexpr int DoNotRender = 11;
inline constexpr int DoNotRenderCharacter = 12;

} // namespace Layers
