#pragma once
// For landscape games, which frame a scene by its width.

#include "graphics/cameras/Camera.h"

namespace Tzor::Trevane::CameraExtension {

// The angle that the camera sees from side to side, in degrees.
inline float HorizontalFieldOfView(const Engine::Camera& camera)
{
    return 2 * glm::degrees(std::atan(std::tan(glm::radians(camera.fieldOfView) / 2) * camera.Aspect()));
}

} // namespace Tzor::Trevane::CameraExtension
