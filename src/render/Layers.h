#pragma once
// The layers of scene objects, by which cameras choose what they see. 9 and 10 are the post effects' distortion layers.

namespace Layers {

inline constexpr int Default = 0;
inline constexpr int UI = 5;
inline constexpr int Character = 8;

// No camera draws these two. Objects of Default and Character are moved there to hide them.
inline constexpr int DoNotRender = 11;
inline constexpr int DoNotRenderCharacter = 12;

} // namespace Layers
