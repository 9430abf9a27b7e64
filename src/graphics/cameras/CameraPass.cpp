/*
 * Turns the enabled cameras into driver calls, in each frame or when Camera::Render asks for one
 * camera. Render calls the hooks around the drawing, which passes through image effects and edge
 * smoothing, where they apply, down to DrawScene. There the renderers fill `list`, Sort makes a
 * step of each shader pass that applies, and neighbouring steps that can join are submitted as one
 * draw. The list, the steps and the frame values are shared by all cameras, so one DrawScene must
 * end before the next begins. A skipped frame runs through the same code without a driver, so its
 * draws are still counted.
 */
#include "graphics/cameras/CameraPass.h"

#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/Quality.h"
#include "graphics/driver/Driver.h"

#include <glm/gtc/matrix_access.hpp>

namespace Engine {
namespace {

// Loops by index, since the work may add components.
template <class Interface, class Work> void ForEachEnabled(const SceneObject& object, const Work& work)
{
    for (int index = 0; index < object.ComponentCount(); ++index) {
        Component& component = object.ComponentAt(index);
        if (auto* found = dynamic_cast<Interface*>(&component); found && component.IsActive())
            work(*found);
    }
}

// Gives x, y, width and height. The edges are rounded and not the size, so neighbours still meet:
// 0 to 100.4 and 100.4 to 200 become 0 to 100 and 100 to 200.
glm::ivec4 WholePixels(const Rect& rect)
{
    const glm::ivec2 min = glm::round(rect.Min());
    return {min, glm::max(glm::ivec2(glm::round(rect.Max())) - min, 0)};
}

// A draw's own block replaces the renderer's entirely; the two aren't merged.
const PropertyBlock& PropertiesOf(const Draw& draw, const Renderer& renderer)
{
    return draw.properties ? *draw.properties : renderer.properties;
}

const std::shared_ptr<Texture>* LightmapOf(const Renderer& renderer)
{
    // The cast makes a negative index huge, so one comparison rejects both -1 and numbers past the
    // end.
    const auto index = static_cast<size_t>(renderer.lightmapIndex);
    return index < Graphics::lightmaps.size() ? &Graphics::lightmaps[index] : nullptr;
}

// The keywords of the material, and those that tell a shader whether the draw has a texture, a lightmap and shadows.
Keywords KeywordsOf(const Draw& draw, const Renderer& renderer)
{
    static const ShaderProperty MAIN_TEXTURE("_MainTex");
    static const Keywords TEXTURED{"TEXTURED"}, LIGHTMAPPED{"LIGHTMAP_ON"}, CASTS_SHADOWS{"CASTS_SHADOWS"};

    Keywords keywords = draw.material->keywords;
    if (draw.texture || draw.material->Has(MAIN_TEXTURE) || PropertiesOf(draw, renderer).Has(MAIN_TEXTURE))
        keywords = keywords | TEXTURED;
    if (LightmapOf(renderer))
        keywords = keywords | LIGHTMAPPED;
    return renderer.castsShadows ? keywords | CASTS_SHADOWS : keywords;
}

// Copies only the vertices between the lowest and the highest index of the range, which must not
// be empty. If `to` has 10 vertices and the indices are 4, 5, 6, the shift is 6 and they become
// 10, 11, 12. A shift below zero wraps around as unsigned, and the addition wraps it back.
void AppendDraw(Mesh& to, const Draw& draw)
{
    const auto indices = std::span(draw.mesh->indices).subspan(draw.range.firstIndex, draw.range.indexCount);
    const auto [lowest, highest] = std::ranges::minmax(indices);
    const uint32_t shift = static_cast<uint32_t>(to.vertices.size()) - lowest;
    const auto vertices = draw.mesh->vertices.begin();
    to.vertices.insert(to.vertices.end(), vertices + lowest, vertices + highest + 1);
    for (const uint32_t index : indices)
        to.indices.push_back(index + shift);
}

} // namespace

CameraPass& CameraPass::Instance()
{
    static CameraPass pass;
    return pass;
}

void CameraPass::JoinWorld()
{
    World::Instance().At(FramePhase::CAMERAS).Add({&Instance(), &CameraPass::OnFrame});
}

Driver* CameraPass::ActiveDriver() const
{
    return skipping ? nullptr : Driver::Current();
}

void CameraPass::OnFrame()
{
    // The exchange comes first so that keepsNextFrame is used up by this frame even when frames
    // aren't being skipped.
    skipping = !std::exchange(keepsNextFrame, false) && Graphics::skipsFrames;
    RenderAll();
    // Camera::Render may also be called outside of OnFrame, and must then find the driver again.
    skipping = false;
}

void CameraPass::RenderAll()
{
    counts = {};
    cameras.clear();
    for (Camera* camera : Camera::All()) {
        const auto depthOf = [](const Handle<Camera>& other) { return other.Get()->depth; };
        // upper_bound puts a camera behind those of equal depth, so ties keep the order in which
        // they were enabled: depths 0, -1, 0 are drawn as -1, first 0, second 0.
        cameras.emplace(std::ranges::upper_bound(cameras, camera->depth, {}, depthOf), camera);
    }

    Graphics::Clear(Graphics::ScreenTarget(), Color::Black());
    // Hooks of an earlier camera may destroy or disable a later one, so each is checked again just
    // before its turn.
    for (const Handle<Camera>& handle : cameras)
        if (Camera* camera = handle.Get(); camera && camera->IsActive())
            Render(*camera, nullptr);

    if (Driver* driver = ActiveDriver())
        driver->Bind(Graphics::ScreenTarget()); // for what draws in FramePhase::GUI
}

void CameraPass::Render(Camera& camera, const Shader* replacement)
{
    ForEachEnabled<CameraHooks>(camera.Object(), [](CameraHooks& hooks) { hooks.OnPreRender(); });

    // Read only after OnPreRender, which may set the target. The copy keeps the texture alive even
    // if a hook or an effect replaces it.
    const std::shared_ptr<RenderTexture> ownTarget = camera.target;
    RenderTexture& target = ownTarget ? *ownTarget : Graphics::ScreenTarget();
    int effectCount = 0;
    ForEachEnabled<ImageEffect>(camera.Object(), [&](ImageEffect&) { ++effectCount; });
    if (effectCount > 0)
        DrawWithEffects(camera, target, effectCount, replacement);
    else
        DrawSmoothed(camera, target, replacement);

    ForEachEnabled<CameraHooks>(camera.Object(), [](CameraHooks& hooks) { hooks.OnPostRender(); });
}

void CameraPass::DrawWithEffects(Camera& camera, RenderTexture& target, int effectCount, const Shader* replacement)
{
    const RenderTextureFormat format{.size = target.Size(), .hasDepth = true, .color = target.Format().color};
    std::shared_ptr<RenderTexture> source = RenderTexture::Temporary(format);
    // A camera that doesn't clear to a colour draws over the existing picture, so that picture has
    // to be in the source first.
    if (camera.clear == CameraClear::COLOR)
        Graphics::Clear(*source, camera.backgroundColor);
    else
        Graphics::Blit(target, *source);
    DrawSmoothed(camera, *source, replacement);

    ForEachEnabled<ImageEffect>(camera.Object(), [&](ImageEffect& effect) {
        // The count finds the last effect, which writes to the real target. With three effects,
        // the first two each write a temporary texture that becomes the source of the next.
        if (--effectCount <= 0)
            return effect.OnRenderImage(*source, target);
        std::shared_ptr<RenderTexture> next = RenderTexture::Temporary(format);
        effect.OnRenderImage(*source, *next);
        source = std::move(next);
    });
}

void CameraPass::DrawSmoothed(const Camera& camera, RenderTexture& target, const Shader* replacement)
{
    const bool hasSamples = Quality::samples > 1;
    const bool filtersEdges = Quality::smoothsEdges && !camera.orthographic; // not for canvases: they would be blurred
    // Smoothing replaces the camera's whole area of the target with the raw picture. Without a
    // colour clear, what was there before would be lost.
    if (!(hasSamples || filtersEdges) || !camera.allowMultisampling || camera.clear != CameraClear::COLOR ||
        target.Format().color != ColorFormat::RGBA8)
        return DrawScene(camera, target, replacement);

    static const Material& smoothEdges = *Material::Shared("Engine/Smooth Edges");
    const auto raw = RenderTexture::Temporary({.size = target.Size(), .hasDepth = true, .samples = Quality::samples});
    DrawScene(camera, *raw, replacement);
    // DrawScene creates only the texture that it draws into, which here was `raw`.
    target.Create();
    const glm::vec2 size = target.Size();
    const glm::ivec4 area = WholePixels(Rect::Between(camera.rect.Min() * size, camera.rect.Max() * size));
    // Several samples are merged by the driver; a picture with one sample is filtered by a shader
    // instead.
    if (!hasSamples)
        Graphics::Blit(*raw, target, smoothEdges, 0, area);
    else if (Driver* driver = ActiveDriver())
        driver->Resolve(*raw, target, area);
}

void CameraPass::DrawScene(const Camera& camera, RenderTexture& target, const Shader* replacement)
{
    static const ShaderProperty VIEW("_View"), PROJECTION("_Projection"), VIEW_PROJECTION("_ViewProjection"),
        CAMERA_POSITION("_CameraPosition"), PIXEL_SIZE("_PixelSize"), TIME("_Time");

    target.Create();
    const glm::vec2 size = target.Size();
    const Rect viewport = Rect::Between(camera.rect.Min() * size, camera.rect.Max() * size);
    if (viewport.IsEmpty())
        return;
    // Both run without a driver too, since Submit counts the draws from the sorted steps.
    Collect(camera);
    Sort(replacement);

    if (Driver* driver = ActiveDriver()) {
        // An orthographic camera sees everything from the same direction, as if from far behind.
        const glm::vec3 behind = camera.orthographic ? camera.Object().Forward() * 1000.f : glm::vec3(0);
        const glm::mat4 projection = camera.Projection();
        frameValues.SetMatrix(VIEW, list.view);
        frameValues.SetMatrix(PROJECTION, projection);
        frameValues.SetMatrix(VIEW_PROJECTION, projection * list.view);
        frameValues.SetVector(CAMERA_POSITION, {camera.Object().WorldPosition() - behind, 1});
        // Clip space is 2 high, so this is the height of one pixel in it: 0.002 for a viewport of
        // 1000 pixels.
        frameValues.SetFloat(PIXEL_SIZE, 2 / viewport.height);
        // A float gets coarser as it grows, so the time starts again after 3600: 3601.5 becomes
        // 1.5.
        frameValues.SetFloat(TIME, static_cast<float>(std::fmod(Clock::Instance().GameTime(), 3600)));

        driver->Bind(target, WholePixels(viewport));
        if (camera.clear != CameraClear::NOTHING)
            driver->Clear(camera.clear == CameraClear::COLOR ? std::optional(camera.backgroundColor) : std::nullopt);
    }

    // Only neighbours are joined, since reaching further would break the sorted order: steps A, A,
    // B, A give three draws.
    for (auto first = steps.begin(); first != steps.end();) {
        const auto end = std::find_if(first + 1, steps.end(), [&](const Step& step) { return !CanJoin(*first, step); });
        Submit({first, end}, viewport);
        first = end;
    }
}

void CameraPass::Collect(const Camera& camera)
{
    list.camera = &camera;
    list.view = camera.WorldToCamera();
    // Tells renderers whether costly work such as posing a skinned mesh is needed.
    list.drawn = ActiveDriver() != nullptr;
    list.entries.clear();
    const glm::mat4 toClip = camera.Projection() * list.view;
    // A point is inside if x, y and z each lie between -w and w, so w + x and w - x must not be
    // negative. Sides 0 and 1 are these two for x, 2 and 3 those for y, 4 and 5 those for z.
    for (int side = 0; side < 6; ++side)
        list.planes[side] = glm::row(toClip, 3) + glm::row(toClip, side / 2) * (side % 2 ? -1.f : 1.f);

    for (Renderer* renderer : Renderer::Enabled()) {
        list.renderer = renderer;
        if (renderer->IsSeenBy(camera))
            renderer->Collect(list);
    }
}

void CameraPass::Sort(const Shader* replacement)
{
    steps.clear();
    for (const DrawList::Entry& entry : list.entries) {
        const Material& material = *entry.draw.material;
        const Shader& shader = replacement ? *replacement : material.GetShader();
        const Keywords keywords = shader.ActiveKeywords(KeywordsOf(entry.draw, *entry.renderer));
        for (int index = 0; index < static_cast<int>(shader.Passes().size()); ++index) {
            const ShaderPass& pass = shader.Passes()[index];
            if (!keywords.HasAll(pass.needs))
                continue;
            // Opaque draws go from near to far, so that hidden pixels needn't be shaded.
            const int queue = pass.queue.value_or(material.Queue());
            // Transparent draws blend with what is behind them and so go from far to near:
            // distances 2 and 9 become -2 and -9, and 9 comes first. Their sorting order outweighs
            // the queue; for opaque draws it is ignored.
            const bool transparent = queue > RenderQueue::LAST_OPAQUE;
            const int sortingOrder = transparent ? entry.draw.sortingOrder.value_or(entry.renderer->sortingOrder) : 0;
            const float distance = transparent ? -entry.distance : entry.distance;
            const int sequence = static_cast<int>(steps.size());
            // The step points into list.entries, which must not change until all steps are
            // submitted. The sequence breaks ties in the order of collection, because the sort
            // itself isn't stable.
            steps.push_back({&entry, &shader, index, keywords, {transparent, sortingOrder, queue, distance, sequence}});
        }
    }
    std::ranges::sort(steps, {}, &Step::order);
}

bool CameraPass::CanJoin(const Step& a, const Step& b)
{
    const Draw& first = a.entry->draw;
    const Draw& second = b.entry->draw;
    // Submit takes the material, texture, scissor and matrix from the first step alone, so they
    // must be equal. The shader needs no check: within one Sort, equal materials lead to the same
    // one.
    return first.joinable && second.joinable && first.material == second.material && first.texture == second.texture &&
           a.pass == b.pass && a.keywords == b.keywords && first.scissor == second.scissor &&
           first.toWorld == second.toWorld &&
           PropertiesOf(first, *a.entry->renderer) == PropertiesOf(second, *b.entry->renderer);
}

void CameraPass::Submit(std::span<const Step> run, const Rect& viewport)
{
    static const ShaderProperty TO_WORLD("_ObjectToWorld"), LIGHTMAP("_Lightmap"), LIGHTMAP_PLACE("_Lightmap_ST");

    ++counts.drawCalls;
    for (const Step& step : run)
        counts.triangles += step.entry->draw.range.indexCount / 3;
    Driver* driver = ActiveDriver();
    if (!driver)
        return;

    const Step& step = run.front();
    const Draw& draw = step.entry->draw;
    const Renderer& renderer = *step.entry->renderer;
    // A joinable draw goes through `joined` even when it is alone, so the flag also chooses the
    // mesh and the range below.
    if (draw.joinable) {
        joined.Clear();
        for (const Step& part : run)
            AppendDraw(joined, part.entry->draw);
    }

    const auto* lightmap = LightmapOf(renderer);
    frameValues.SetMatrix(TO_WORLD, draw.toWorld);
    // Set even when null, or the lightmap of the previous draw would remain.
    frameValues.SetTexture(LIGHTMAP, lightmap ? *lightmap : nullptr);
    frameValues.SetVector(LIGHTMAP_PLACE, renderer.lightmapScaleOffset);

    std::optional<glm::ivec4> scissor;
    if (draw.scissor) {
        // The scissor is given in fractions of the viewport. If that runs from 100 to 500, a
        // scissor from 0.25 to 0.5 covers 200 to 300.
        const Rect part = draw.scissor->Intersection({0, 0, 1, 1});
        scissor = WholePixels(Rect::Between(viewport.Min() + part.Min() * viewport.Size(),
                                            viewport.Min() + part.Max() * viewport.Size()));
    }
    // A negative determinant means that the matrix mirrors the mesh, as a scale of (-1, 1, 1)
    // does, which reverses the winding of its triangles.
    driver->Draw({.mesh = draw.joinable ? joined : *draw.mesh,
                  .range = draw.joinable ? joined.All() : draw.range,
                  .shader = *step.shader,
                  .pass = step.pass,
                  .keywords = step.keywords,
                  .values = {&PropertiesOf(draw, renderer), draw.material, &frameValues},
                  .mainTexture = draw.texture,
                  .scissor = scissor,
                  .mirrored = glm::determinant(glm::mat3(draw.toWorld)) < 0});
}

} // namespace Engine
