#pragma once
// Looks along its object's +z, with +y up and +x to the right. In every frame the enabled cameras draw in the order of
// their depth. Each calls the pre-render hooks on its object, draws the renderers, applies its image effects and calls
// the post-render hooks.
//
// Screen points are pixels from the bottom left of the target, viewport points run from 0 to 1 over the camera's
// rectangle; the z of both is the distance in front of the camera.

#include "engine/Math.h"
#include "engine/scene/Component.h"
#include "graphics/images/RenderTexture.h"
#include "json/Fields.h"

#include <optional>
#include <vector>

namespace Engine {

class Shader;

// For components on a camera's object. The hooks are called while the component is enabled. If OnPreRender sets the
// camera's target, this render already uses it.
class CameraHooks
{
public:
    virtual ~CameraHooks() = default;
    virtual void OnPreRender() {}
    virtual void OnPostRender() {}
};

// For components on a camera's object. While one is enabled, the camera draws into a separate texture, from which the
// effect must fill the destination.
class ImageEffect
{
public:
    virtual ~ImageEffect() = default;
    virtual void OnRenderImage(RenderTexture& source, RenderTexture& destination) = 0;
};

enum class CameraClear
{
    COLOR, // clears depth too
    DEPTH,
    NOTHING,
};
JSON_ENUM(CameraClear, COLOR, DEPTH, NOTHING)

struct CameraSettings
{
    float depth = 0;
    CameraClear clear = CameraClear::COLOR;
    Color backgroundColor{0, 0, 0, 1};
    int cullingMask = -1; // which layers it draws: one bit for each
    bool orthographic = false;
    float orthographicSize = 5; // half of the height that it sees
    float fieldOfView = 60;     // from bottom to top, in degrees
    float nearClip = 0.3f;
    float farClip = 1000;
    Rect rect{0, 0, 1, 1}; // the part of the target that it fills, from the bottom left
    // Uses as many samples as Quality says, but only if the camera clears to a colour.
    bool allowMultisampling = true;
    std::shared_ptr<RenderTexture> target;  // null: the screen
    std::optional<glm::mat4> ownProjection; // replaces the projection that the values above give
};

class Camera : public Component, public CameraSettings
{
public:
    ~Camera() override;

    static const std::vector<Camera*>& All(); // only enabled cameras, in the order in which they were enabled
    static Camera* Main();                    // the first enabled camera with the tag "MainCamera", or null

    void CopyFrom(const Camera& other); // copies all settings, the position and the rotation

    Rect PixelRect() const;
    float Aspect() const;
    bool SeesLayer(int layer) const { return layer >= 0 && layer < 32 && (cullingMask >> layer & 1); }

    // These matrices use a camera space in which the camera looks along -z.
    glm::mat4 WorldToCamera() const;
    glm::mat4 CameraToWorld() const;
    glm::mat4 Projection() const;
    void SetProjection(const glm::mat4& matrix) { ownProjection = matrix; }
    void ResetProjection() { ownProjection.reset(); }

    glm::vec3 WorldToViewportPoint(const glm::vec3& point) const;
    glm::vec3 ViewportToWorldPoint(const glm::vec3& point) const;
    glm::vec3 ScreenToViewportPoint(const glm::vec3& point) const;
    glm::vec3 ViewportToScreenPoint(const glm::vec3& point) const;
    glm::vec3 WorldToScreenPoint(const glm::vec3& point) const;
    glm::vec3 ScreenToWorldPoint(const glm::vec3& point) const;
    Ray ScreenPointToRay(const glm::vec2& point) const; // starts on the near plane

    // Draws now, even if the camera is disabled. If `replacement` is set, it is used in place of all materials'
    // shaders.
    void Render(const Shader* replacement = nullptr);

    template <class F> static void Fields(F& f)
    {
        f("depth", &Camera::depth);
        f("clear", &Camera::clear);
        f("backgroundColor", &Camera::backgroundColor);
        f("cullingMask", &Camera::cullingMask);
        f("orthographic", &Camera::orthographic);
        f("orthographicSize", &Camera::orthographicSize);
        f("fieldOfView", &Camera::fieldOfView);
        f("nearClip", &Camera::nearClip);
        f("farClip", &Camera::farClip);
        f("rect", &Camera::rect);
        f("allowMultisampling", &Camera::allowMultisampling);
    }

private:
    void OnEnable() override;
    void OnDisable() override;

    bool isListed = false;
};

} // namespace Engine
