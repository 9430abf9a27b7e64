#pragma once
// Reads a glTF 2 file (".glb", or ".gltf" with its data embedded) into a template: a root with an object for each node,
// renderers for the meshes, and the animations as clips of the same names in a ClipPlayer on the root, which plays none
// by itself. An animation's extras may say "loop", and when its blow lands ("hit").
//
// glTF is right-handed and the engine is left-handed, so x is mirrored: a model looks the same, and its front stays at
// +z. COLOR_0 holds display colours, and in alpha how open a vertex is to the light. _SURFACE is Vertex::surface. A
// material's name or its extras' "shader" names its shader, and the extras may hold all else that a ".mat" file does;
// if neither names a shader, the material is drawn as a character.

#include "engine/scene/Template.h"

#include <memory>
#include <string_view>

namespace Engine {

inline constexpr const char* MODEL_HIT_EVENT = "OnClipHit"; // the clip event at the time of "hit"

// The second file, if any, has the same nodes with coarser meshes. Throws std::runtime_error for a file that is
// damaged.
std::shared_ptr<Template> LoadModel(std::string_view name, std::string_view bytes,
                                    std::string_view lowDetailBytes = {});

} // namespace Engine
