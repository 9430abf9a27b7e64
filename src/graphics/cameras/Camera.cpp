/*
 * Keeps the list of enabled cameras and converts points between world, viewport and screen. World
 * to viewport goes through the view and projection matrices, viewport to screen only scales by the
 * pixel rectangle, and the longer conversions chain the two. The z of a point stays its distance
 * in front of the camera, which is what makes the way back possible. Drawing is left to the shared
 * CameraPass.
 */
#include "graphics/cameras/Camera.h"

#include "engine/device/Screen.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "graphics/cameras/CameraPass.h"

#include <glm/ext/matrix_clip_space.hpp>

namespace Engine {
namespace {

const ComponentClasses<Camera> cameraClasses;

std::vector<Camera*>& EnabledCameras()
{
    static std::vector<Camera*> cameras;
    return cameras;
}

} // namespace

Camera::~Camera()
{
    // Without this, a camera destroyed while enabled would leave a dangling pointer in the list.
    if (isListed)
        std::erase(EnabledCameras(), this);
}

void Camera::OnEnable()
{
    if (!std::exchange(isListed, true))
        EnabledCameras().push_back(this);
    CameraPass::JoinWorld();
}

void Camera::OnDisable()
{
    if (std::exchange(isListed, false))
        std::erase(EnabledCameras(), this);
}

const std::vector<Camera*>& Camera::All()
{
    return EnabledCameras();
}

Camera* Camera::Main()
{
    for (Camera* camera : All())
        if (camera->Object().tag == "MainCamera")
            return camera;
    return nullptr;
}

void Camera::CopyFrom(const Camera& other)
{
    // Assigns only the settings, so this camera keeps its own object and its place in the list.
    // Both cameras then share one target texture.
    static_cast<CameraSettings&>(*this) = other;
    Object().SetWorldPosition(other.Object().WorldPosition());
    Object().SetWorldRotation(other.Object().WorldRotation());
}

Rect Camera::PixelRect() const
{
    const glm::vec2 size = target ? target->Size() : Screen::Size();
    return Rect::Between(rect.Min() * size, rect.Max() * size);
}

float Camera::Aspect() const
{
    const Rect pixels = PixelRect();
    return pixels.IsEmpty() ? 1 : pixels.width / pixels.height;
}

glm::mat4 Camera::CameraToWorld() const
{
    // The object looks along +z and camera space along -z, hence the mirrored z.
    return Compose(Object().WorldPosition(), Object().WorldRotation(), {1, 1, -1});
}

glm::mat4 Camera::WorldToCamera() const
{
    const glm::mat4 toWorld = CameraToWorld();
    // This part only turns and mirrors, without scale, so its transpose is its inverse.
    const glm::mat3 turn = glm::transpose(glm::mat3(toWorld));
    glm::mat4 matrix(turn);
    matrix[3] = glm::vec4(turn * -glm::vec3(toWorld[3]), 1);
    return matrix;
}

glm::mat4 Camera::Projection() const
{
    if (ownProjection)
        return *ownProjection;
    if (!orthographic)
        return glm::perspectiveRH_NO(glm::radians(fieldOfView), Aspect(), nearClip, farClip);
    const float halfWidth = orthographicSize * Aspect();
    return glm::orthoRH_NO(-halfWidth, halfWidth, -orthographicSize, orthographicSize, nearClip, farClip);
}

glm::vec3 Camera::WorldToViewportPoint(const glm::vec3& point) const
{
    const glm::vec4 seen = WorldToCamera() * glm::vec4(point, 1);
    const glm::vec4 clip = Projection() * seen;
    // In a perspective view, w is 0 for points level with the camera, which have no place in the
    // picture.
    if (clip.w == 0)
        return {0, 0, 0};
    return {glm::vec2(clip) / clip.w * 0.5f + 0.5f, -seen.z};
}

glm::vec3 Camera::ViewportToWorldPoint(const glm::vec3& point) const
{
    const glm::mat4 projection = Projection();
    // A point on the axis at the wanted depth gives the w and the offset there; the 2x2 part is
    // then inverted for x and y. With an orthographic size of 5, viewport y = 1 becomes clip 1 and
    // then 5 units up.
    const glm::vec4 onAxis = projection * glm::vec4(0, 0, -point.z, 1);
    const glm::vec2 clip = (glm::vec2(point) * 2.f - 1.f) * onAxis.w;
    const glm::vec2 seen = glm::inverse(glm::mat2(projection)) * (clip - glm::vec2(onAxis));
    return CameraToWorld() * glm::vec4(seen, -point.z, 1);
}

glm::vec3 Camera::ScreenToViewportPoint(const glm::vec3& point) const
{
    const Rect pixels = PixelRect();
    // The minimum of 1 avoids a division by zero for an empty rectangle.
    return {(glm::vec2(point) - pixels.Min()) / glm::max(pixels.Size(), 1.f), point.z};
}

glm::vec3 Camera::ViewportToScreenPoint(const glm::vec3& point) const
{
    const Rect pixels = PixelRect();
    return {pixels.Min() + glm::vec2(point) * pixels.Size(), point.z};
}

glm::vec3 Camera::WorldToScreenPoint(const glm::vec3& point) const
{
    return ViewportToScreenPoint(WorldToViewportPoint(point));
}

glm::vec3 Camera::ScreenToWorldPoint(const glm::vec3& point) const
{
    return ViewportToWorldPoint(ScreenToViewportPoint(point));
}

Ray Camera::ScreenPointToRay(const glm::vec2& point) const
{
    const glm::vec3 near = ScreenToWorldPoint({point, nearClip});
    return {near, Normalized(ScreenToWorldPoint({point, farClip}) - near)};
}

void Camera::Render(const Shader* replacement)
{
    CameraPass::Instance().Render(*this, replacement);
}

} // namespace Engine
