/*
 * Carries out drawing that needs no camera of its own, and hands the drawing of cameras to the one
 * CameraPass. Blit and Clear ask that pass for its active driver and send no commands if there is
 * none. Targets are still created and blits still counted then, so the counts don't depend on a
 * driver.
 */
#include "graphics/Graphics.h"

#include "engine/device/Screen.h"
#include "graphics/cameras/CameraPass.h"
#include "graphics/driver/Driver.h"

namespace Engine {

bool Graphics::HasContext()
{
    return Driver::Current() != nullptr;
}

std::string Graphics::DeviceName()
{
    return HasContext() ? Driver::Current()->DeviceName() : "";
}

bool Graphics::SupportsHalfFloat()
{
    // Without a context the answer is true.
    return !HasContext() || Driver::Current()->SupportsHalfFloat();
}

RenderTexture& Graphics::ScreenTarget()
{
    static std::optional<RenderTexture> screen;
    // Made on first use and again whenever the Screen's size differs, say after a change from
    // 800x600 to 1024x768. The old picture is lost then.
    if (!screen || screen->Size() != Screen::Size())
        screen.emplace(RenderTextureFormat{.size = Screen::Size(), .hasDepth = true});
    return *screen;
}

void Graphics::RenderCameras()
{
    CameraPass::Instance().RenderAll();
}

Picture Graphics::TakePicture()
{
    // Drawn first, so that the picture shows the scene as it is now and not the last frame.
    RenderCameras();
    return ScreenTarget().Read();
}

void Graphics::Blit(const Texture& source, RenderTexture& target)
{
    static const Material& copy = *Material::Shared("Engine/Copy");
    Blit(source, target, copy);
}

void Graphics::Blit(const Texture& source, RenderTexture& target, const Material& material, int pass,
                    std::optional<glm::ivec4> area)
{
    const Shader& shader = material.GetShader();
    // Passes count from 0, so a shader with 2 passes refuses pass 2. This happens before the
    // target is created or anything is counted.
    if (pass < 0 || pass >= static_cast<int>(shader.Passes().size()))
        return LogError("the shader {} has no pass {}", shader.Name(), pass);

    target.Create();
    CameraPass& cameraPass = CameraPass::Instance();
    ++cameraPass.counts.drawCalls;
    // The quad consists of two triangles.
    cameraPass.counts.triangles += 2;
    if (Driver* driver = cameraPass.ActiveDriver()) {
        driver->Bind(target, area);
        driver->Draw({.mesh = *Mesh::Quad(),
                      .range = Mesh::Quad()->All(),
                      .shader = shader,
                      .pass = pass,
                      .keywords = shader.ActiveKeywords(material.keywords),
                      .values = {&material},
                      .mainTexture = &source});
    }
}

void Graphics::Clear(RenderTexture& target, const Color& color)
{
    target.Create();
    if (Driver* driver = CameraPass::Instance().ActiveDriver()) {
        driver->Bind(target);
        // Clear takes no target: it works on the one bound just before.
        driver->Clear(color);
    }
}

void Graphics::Finish()
{
    if (HasContext())
        Driver::Finish();
}

void Graphics::KeepNextFrame()
{
    CameraPass::Instance().keepsNextFrame = true;
}

DrawCounts Graphics::Counts()
{
    return CameraPass::Instance().counts;
}

} // namespace Engine
