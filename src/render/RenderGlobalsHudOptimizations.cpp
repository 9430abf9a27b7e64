// How RenderGlobals finds its cameras, and draws less of the scene while the battle's HUD is up.

#include "render/RenderGlobals.h"

#include "engine/device/Screen.h"
#include "engine/scene/World.h"
#include "foundation/ServiceLocator.h"
#include "net/neighbours/IBattle.h"
#include "particles/LensFlare.h"
#include "render/profiles/PerformanceStats.h"
#include "render/profiles/RenderProfileManager.h"

using namespace Engine;

namespace {

constexpr double SECONDS_UNTIL_LOW_PERFORMANCE_WARNING = 5;

// Without a battle service the camera counts as fixed, just as in a battle that isn't being
// watched.
bool IsBattleCameraFixed()
{
    const auto* battle = Tzor::Trevane::Services::ServiceLocator::Get<Tzor::Client::IBattle>();
    return !battle || !battle->IsWatched();
}

void SwitchHudOptimizations(RenderGlobals& globals, bool on)
{
    if (on)
        globals.SetupHudOptimizations();
    else
        globals.RemoveHudOptimizations();
}

// Takes the first camera below `base` whose name contains the marker. A null `base` gives null, so
// the result of FindMainCamera can be passed without a check.
Camera* FindFlareCamera(const Camera* base)
{
    if (base)
        for (Camera* camera : base->Object().GetAllBelow<Camera>())
            if (camera->Object().name.find(RenderGlobals::FLARE_MARKER) != std::string::npos)
                return camera;
    return nullptr;
}

void PointFlaresAt(const Camera& flareCamera, Camera& gameCamera)
{
    if (auto* flares = flareCamera.Object().GetBelow<LensFlareBatch>())
        flares->gameCamera = &gameCamera;
}

// Gathers the values that shape a perspective projection, so that RefreshScissor can tell by one
// comparison whether its fixed projection is out of date.
glm::vec4 LensOf(const Camera& camera)
{
    return {camera.fieldOfView, Screen::Aspect(), camera.nearClip, camera.farClip};
}

} // namespace

Camera* RenderGlobals::FindCameraNamed(std::string_view part)
{
    for (Camera* camera : Camera::All())
        if (camera->Object().name.find(part) != std::string::npos)
            return camera;
    return nullptr;
}

Camera* RenderGlobals::FindMainCamera()
{
    return Camera::Main() ? Camera::Main() : FindCameraNamed("SuperCam");
}

void RenderGlobals::HudIsUp(bool up)
{
    if (RenderGlobals* globals = Existing())
        SwitchHudOptimizations(*globals, up);
    // Stored even if there is no RenderGlobals to switch, since PauseHudOptimizations relies on it
    // later.
    isHudUp = up;
}

// Does nothing while the HUD is down. Otherwise, ending a pause would switch the optimizations on
// without a HUD.
void RenderGlobals::PauseHudOptimizations(bool pause)
{
    if (RenderGlobals* globals = Existing(); globals && isHudUp)
        SwitchHudOptimizations(*globals, !pause);
}

void RenderGlobals::SetupHudOptimizations()
{
    const bool cameraIsFixed = IsBattleCameraFixed();
    CullBottomPercentOfScreen(BottomCullPercentage, cameraIsFixed);
    ShaderGlobals::Instance().keywords.Set("ENV_FOG_OFF", true);
    CallAfter(SECONDS_UNTIL_LOW_PERFORMANCE_WARNING, &RenderGlobals::EnableLowPerformanceWarning);
    if (cameraIsFixed && skyboxObject)
        skyboxObject.Get()->SetActive(false);
}

void RenderGlobals::RemoveHudOptimizations()
{
    const bool cameraIsFixed = IsBattleCameraFixed();
    CullBottomPercentOfScreen(0, cameraIsFixed);
    // Fog goes back to what the active profile wants, not simply to on. Without a profile the
    // keyword stays as it is.
    if (const RenderProfile* profile = RenderProfileManager::GetActiveProfile())
        ShaderGlobals::Instance().keywords.Set("ENV_FOG_OFF", !profile->enviroFog);
    DisableLowPerformanceWarning();
    if (cameraIsFixed && skyboxObject)
        skyboxObject.Get()->SetActive(true);
}

// `percent` is a fraction from 0 to 1, and 0 restores the whole view. Either camera may be
// missing.
void RenderGlobals::CullBottomPercentOfScreen(float percent, bool cameraIsFixed)
{
    if (!mainCamera)
        mainCamera = FindMainCamera();
    if (!flareCamera)
        flareCamera = FindFlareCamera(FindMainCamera());

    // A fixed camera loses the whole strip at the bottom, any other loses half of it at each end.
    // With 0.2, the drawn part begins at 0.2 or at 0.1, and is 0.8 high in both cases.
    const Rect drawn{0, cameraIsFixed ? percent : percent * 0.5f, 1, 1 - percent};
    ShaderGlobals::Instance().SetVector("_ScissorRect", {drawn.x, drawn.y, drawn.width, drawn.height});
    if (percent != 0) {
        // Must come before RefreshScissor, which narrows the main camera: the copy made here has
        // to see the whole screen.
        PointFlaresAtWholeView();
        scissorRect = drawn;
        // Forgets the last lens, so that RefreshScissor applies the new rectangle even if the
        // camera hasn't changed.
        scissoredLens = {};
        return RefreshScissor();
    }

    // Cleared first, so that a later RefreshScissor doesn't narrow the camera again.
    scissorRect.reset();
    RemoveScissorRectForCamera(mainCamera.Get());
    RemoveScissorRectForCamera(flareCamera.Get());
    if (mainCamera && flareCamera)
        PointFlaresAt(*flareCamera.Get(), *mainCamera.Get());
}

// Takes the positions of flares from a camera that sees the whole screen: a copy of the main camera that never draws.
void RenderGlobals::PointFlaresAtWholeView()
{
    SceneObject* holder = mainCamera && flareCamera ? flareCamera.Get()->Object().Parent() : nullptr;
    if (!holder || holder->Get<Camera>())
        return;
    Camera& copy = holder->Add<Camera>();
    copy.CopyFrom(*mainCamera.Get());
    copy.SetEnabled(false);
    holder->SetPosition({0, 0, 0});
    holder->SetRotation(NO_ROTATION);
    holder->SetScale({1, 1, 1});
    PointFlaresAt(*flareCamera.Get(), copy);
}

// SetScissorRectForCamera sets a fixed projection, which must be set again when the window is resized or the camera
// zooms.
void RenderGlobals::RefreshScissor()
{
    Camera* camera = mainCamera.Get();
    // The exchange stores the present lens and yields the former one. It comes last in the
    // condition, so a lens is only recorded when the projection is then set for it.
    if (camera && scissorRect && std::exchange(scissoredLens, LensOf(*camera)) != LensOf(*camera))
        SetScissorRectForCamera(*scissorRect, camera);
}

void RenderGlobals::SetScissorRectForCamera(Rect rect, Camera* camera)
{
    if (!camera)
        return;
    rect = rect.Intersection({0, 0, 1, 1});
    // Projection() must give the unnarrowed matrix below, or repeated calls would stretch the
    // picture more and more.
    RemoveScissorRectForCamera(camera);
    const glm::mat4 whole = camera->Projection();
    camera->rect = rect;
    // An orthographic camera only gets the rectangle. An empty rectangle stops here too, as its
    // size would be a divisor.
    if (camera->orthographic || rect.IsEmpty())
        return;
    // Enlarges the drawn part to fill the smaller viewport, which would otherwise show the whole
    // view squeezed. For a rectangle from y = 0.2 with height 0.8, stretch is 1.25 and shift is
    // -0.25: the lower edge, at -0.6 in the whole view, lands on -1, and the upper edge stays at
    // 1.
    const glm::vec2 stretch = 1.f / rect.Size();
    const glm::vec2 shift = stretch - 1.f - 2.f * rect.Min() * stretch;
    camera->SetProjection(Compose({shift, 0}, NO_ROTATION, {stretch, 1}) * whole);
}

void RenderGlobals::RemoveScissorRectForCamera(Camera* camera)
{
    if (camera) {
        camera->rect = {0, 0, 1, 1};
        camera->ResetProjection();
    }
}

void RenderGlobals::EnableLowPerformanceWarning()
{
    if (PerformanceStats* stats = PerformanceStats::Existing())
        stats->SetAllowTelemetry(true);
}

void RenderGlobals::DisableLowPerformanceWarning()
{
    if (PerformanceStats* stats = PerformanceStats::Existing())
        stats->SetAllowTelemetry(false);
}
