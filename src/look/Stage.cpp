/*
 * Builds a world around one asset and takes pictures of it at chosen times. The constructor loads
 * the bundles, decides by the asset's id and components how to show it, and applies the graphics
 * profile at the end. The ways of showing share the helpers that set the picture's shape, add a
 * canvas or aim a camera, and they leave the chosen camera in a field, which stays empty if the
 * asset brings its own. PictureAt then moves the clock and the world forward together in short
 * frames.
 */
#include "look/Stage.h"

#include "animation/Animator.h"
#include "animation/ClipPlayer.h"
#include "assets/AssetManager.h"
#include "canvas/Canvas.h"
#include "canvas/Image.h"
#include "canvas/layout/Layout.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/scene/Template.h"
#include "foundation/Setup.h"
#include "graphics/Graphics.h"
#include "graphics/cameras/Camera.h"
#include "graphics/cameras/MeshRenderer.h"
#include "graphics/images/Sprite.h"
#include "look/EffectRehearsal.h"
#include "particles/ParticleSystem.h"
#include "render/profiles/RenderProfileManager.h"

#include <fmt/ranges.h>

namespace Look {

using namespace Engine;

namespace {

constexpr double FRAME_LENGTH = 1.0 / 60;
constexpr glm::vec2 PhoneUnits(337, 730);
constexpr float MARGIN = 12; // canvas units around a subject that doesn't fill the screen
constexpr float FIELD_OF_VIEW = 24;
constexpr float LEVEL_PITCH = 54;
constexpr float LEVEL_DISTANCE = 105;

void SetColors(Graphic& graphic, const char* top, const char* bottom)
{
    Json::ReadInto({{"color", top}, {"bottomColor", bottom}}, &graphic, Json::TypeOf<Graphic>());
}

// Removes all components but those of the engine.
void Strip(SceneObject& original)
{
    for (Component* component : original.GetAllBelow<Component>(Search::ALL))
        if (!component->ClassName().starts_with("Engine::"))
            component->Destroy();
}

// Goes through the whole tree, inactive branches included, and switches every object whose name is
// exactly one of these.
void SetActiveByName(SceneObject& object, const std::vector<std::string>& names, bool active)
{
    if (std::ranges::count(names, object.name) > 0)
        object.SetActive(active);
    for (SceneObject* child : object.Children())
        SetActiveByName(*child, names, active);
}

// Tries three sources in turn: the clips of the clip players, of which the first whose name
// contains the text wins; then the animators; and last a clip loaded from the library. The search
// for a part of a name heeds upper and lower case.
void PlayClip(SceneObject& subject, const std::string& name)
{
    std::vector<std::string> known;
    for (ClipPlayer* player : subject.GetAllBelow<ClipPlayer>())
        for (const ClipState& entry : player->Entries()) {
            if (entry.name.find(name) != std::string::npos) {
                // With the animators off, the chosen clip alone moves the subject.
                for (Animator* animator : subject.GetAllBelow<Animator>())
                    animator->SetEnabled(false);
                player->Replay(entry.name);
                return;
            }
            known.push_back(entry.name);
        }
    for (Animator* animator : subject.GetAllBelow<Animator>())
        if (animator->Play(name))
            return;

    // A clip that the subject doesn't list can still be tried on it.
    const auto clip = AssetLibrary::Instance().Load<Clip>(name);
    if (!clip)
        throw std::runtime_error(fmt::format("it has no clip \"{}\", but: {}", name, fmt::join(known, ", ")));
    auto& player = subject.GetOrAdd<ClipPlayer>();
    player.Replay(player.AddClip(clip).name);
}

} // namespace

Stage::Stage(const std::string& id, const Options& options, const View& view) : options(options), view(view)
{
    Setup::fromMenu = true;            // otherwise the effects of a screen stand still
    ShaderGlobals::Instance().Reset(); // an earlier Stage may have left its light there
    SceneObject& core = world.Create("Core");
    core.keptAcrossScenes = true;
    auto& assets = core.Add<Tzor::AssetManager>();
    for (const auto& file : std::filesystem::directory_iterator(Tzor::AssetManager::GetBundlePath()))
        assets.LoadBundleNow(file.path().filename().string());

    // The phone's shape holds for scenes and for templates that fill the screen; the other ways of
    // showing replace it. A width of 450 gives a height of 975.
    SetShape(PhoneUnits.x / PhoneUnits.y);
    const auto original = AssetLibrary::Instance().Load<Template>(id);
    // This changes the loaded template itself, so it must come before anything is instantiated
    // from it.
    if (original && options.bare)
        Strip(original->Root());

    // The order decides where several tests would fit: an effect with a rectangle at its root is
    // still played as an effect. A template with a camera below its root gets no second one.
    if (!original)
        ShowSprite(id);
    else if (id.ends_with(".scene"))
        ShowScene(*original);
    else if (original->Root().Get<FXBase>())
        ShowEffect(*original);
    else if (original->Root().Get<RectTransform>())
        ShowOnCanvas(*original);
    else if (original->Root().GetBelow<Camera>())
        Prepare(original->Instantiate());
    else
        ShowInSpace(*original);
    // Comes last so that the search for "Alphas" also finds an object that the asset has brought
    // along.
    ApplyProfile();
}

void Stage::ApplyProfile()
{
    // A name's position here is cast to RenderPreset, so the order must be that of the enum.
    // "software" is not in the list and is recognised by the search reaching the end.
    constexpr std::string_view PRESETS[] = {"lowest", "low", "medium", "high", "highest", "ultra", "unsupported"};
    if (view.profile.empty())
        return;
    const auto preset = std::ranges::find(PRESETS, view.profile);
    if (preset == std::end(PRESETS) && view.profile != "software")
        throw std::runtime_error(fmt::format("there is no profile \"{}\"", view.profile));

    static Preferences none; // empty, so that the manager finds no quality chosen by a player
    auto& manager = world.Create("Profile").Add<RenderProfileManager>();
    manager.activeProfile = preset == std::end(PRESETS) ? RenderProfile{Tzor::Client::Model::SoftwareRenderProfile()}
                                                        : RenderProfile::Preset(RenderPreset(preset - PRESETS));
    RenderProfileManager::alphasGeoGroup = world.Find("Alphas");
    manager.ApplyActiveProfile();
}

// A shape from the options wins over the suitable one; 0 means that none was given. Shape 0.75 at
// a width of 450 gives a height of 600.
void Stage::SetShape(float suitable) const
{
    const float shape = view.shape > 0 ? view.shape : suitable;
    Screen::SetNativeSize({options.width, std::lround(static_cast<float>(options.width) / shape)});
}

SceneObject& Stage::AddCanvas(glm::vec2 units)
{
    camera = &world.Create("Camera").Add<Camera>();
    camera.Get()->orthographic = true;

    SceneObject& root = world.Create("Canvas");
    RectTransform::Of(root);
    root.Add<CanvasScaler>().referenceSize = units;
    root.Add<Canvas>().camera = camera;

    // Created before the callers add their subject, so that it lies behind it.
    SceneObject& backdrop = world.Create("Backdrop", &root);
    RectTransform::Of(backdrop).FillParent();
    SetColors(backdrop.Add<Image>(), "#1C1C48", "#174A50");
    return root;
}

void Stage::ShowSprite(const std::string& id)
{
    const auto asset = AssetLibrary::Instance().Load(id);
    const auto texture = std::dynamic_pointer_cast<Texture>(asset);
    const auto sprite = texture ? Sprite::Whole(texture) : std::dynamic_pointer_cast<Sprite>(asset);
    if (!sprite)
        throw std::runtime_error("it is nothing that can be seen");

    // A sprite of 200 by 100 gets a canvas of 220 by 110 and thus a picture twice as wide as high.
    // The clamp keeps very long sprites from giving extreme pictures: a ratio of 10 becomes 4.
    const glm::vec2 units = sprite->Size() * 1.1f;
    SetShape(std::clamp(units.x / units.y, 0.5f, 4.0f));
    SceneObject& object = world.Create("Sprite", &AddCanvas(units));
    RectTransform::Of(object).SetSizeDelta(sprite->Size());
    object.Add<Image>().SetSprite(sprite);
}

void Stage::ShowOnCanvas(const Template& original)
{
    SceneObject& canvas = AddCanvas(CanvasScaler().referenceSize);
    SceneObject& subject = original.Instantiate(&canvas);
    Prepare(subject);

    // A subject that doesn't fill the height of the screen gets a picture that is just large enough.
    RectTransform& rect = *subject.Get<RectTransform>();
    if (view.shape > 0 || rect.Stretches(VERTICAL))
        return;
    // Lets the layout run without time passing, since the size of the rectangle is read next.
    Step(0);
    // A subject of 200 by 100 gets 224 by 148 units, with the margin once at each side and twice
    // above and below. One that stretches sideways keeps the phone's width instead.
    const glm::vec2 units = glm::max(rect.Size(), 40.0f) + glm::vec2(rect.Stretches(HORIZONTAL) ? 0 : 2, 4) * MARGIN;
    // Measured before the canvas changes, because a stretched rectangle would change with it. Once
    // the rectangle is pinned to a single point, this size can be set as it is.
    const glm::vec2 size = rect.Size();
    canvas.Get<CanvasScaler>()->referenceSize = rect.Stretches(HORIZONTAL) ? glm::vec2(PhoneUnits.x, units.y) : units;
    SetShape(canvas.Get<CanvasScaler>()->referenceSize.x / units.y);
    rect.PinTo({0.5f, 0.5f});
    rect.SetAnchoredPosition({0, 0});
    rect.SetSizeDelta(size);
}

void Stage::ShowInSpace(const Template& original)
{
    SetShape(1);
    SceneObject* subject = &original.Instantiate();
    Prepare(*subject);
    for (ParticleSystem* particles : subject->GetAllBelow<ParticleSystem>())
        particles->Play(false);
    AimCamera({&subject, 1});
}

void Stage::ShowEffect(const Template& original)
{
    SetShape(1);
    // The ten seconds bypass Step, so elapsed stays 0 and the moments still count from the start
    // of the effect.
    clock.Advance(10); // material overrides fade in during the clock's first second
    clock.BeginFrame();
    rehearsal = &world.Create("Rehearsal").Add<EffectRehearsal>();
    // The canvas is 337 units wide at zoom 1. Zoom 2 halves that, so the effect appears twice as
    // large.
    if (EffectRehearsal::IsForScreens(original))
        rehearsal.Get()->Play(original, world.Create("Place", &AddCanvas(glm::vec2(PhoneUnits.x) / options.zoom)));
    else
        camera = &rehearsal.Get()->PlayOnLawn(original, options);
}

std::vector<float> Stage::Moments() const
{
    if (!options.times.empty())
        return options.times;
    return rehearsal ? rehearsal.Get()->Moments() : std::vector{1.f};
}

void Stage::ShowScene(const Template& original)
{
    world.scenes.Open(original, original.name, SceneMode::REPLACE);
    for (SceneObject* root : world.Roots()) {
        SetActiveByName(*root, options.shown, true);
        SetActiveByName(*root, options.hidden, false);
    }
    // The scene's own camera is used, and the field stays empty so that PictureAt switches no
    // camera off.
    if (!options.eye && !Camera::All().empty())
        return;
    AimCamera(world.Roots());

    // Levels have no camera of their own, so the stage's camera looks at them about as in a battle.
    if (!options.eye) {
        SceneObject& eye = camera.Get()->Object();
        eye.SetRotation(FromEuler({LEVEL_PITCH, 0, 0}));
        // Steps back from the focus, or the origin, against the direction of view, so the focus is
        // in the middle of the picture.
        eye.SetPosition(options.focus.value_or(glm::vec3(0)) - eye.Rotation() * glm::vec3(0, 0, LEVEL_DISTANCE));
    }
}

void Stage::AimCamera(std::span<SceneObject* const> subjects)
{
    // The limits start the wrong way round, so the first mesh sets both, and low stays above high
    // if there is none.
    glm::vec3 low(INFINITY);
    glm::vec3 high(-INFINITY);
    for (const SceneObject* subject : subjects)
        for (const MeshRenderer* renderer : subject->GetAllBelow<MeshRenderer>()) {
            low = glm::min(low, renderer->WorldBounds().min);
            high = glm::max(high, renderer->WorldBounds().max);
        }
    if (low.x > high.x) // no meshes: frames a space of a few tiles
        std::tie(low, high) = std::pair(glm::vec3(-2, -0.5f, -2), glm::vec3(2, 2.5f, 2));

    const glm::vec3 focus = options.focus.value_or((low + high) / 2.0f);
    // If the picture is higher than wide, its width is the tighter limit: an aspect of 0.5 doubles
    // the radius. A box of 2 by 2 by 2 in a square picture gives about 1.56 and a distance of
    // about 7.3.
    const float radius = glm::length(high - low) * 0.45f / std::min(Screen::Aspect(), 1.0f);
    const float distance = radius / std::tan(glm::radians(FIELD_OF_VIEW / 2));
    // The turn moves the camera around the subject, not the subject itself. With an eye from the
    // options, pitch and turn have no effect.
    const glm::vec3 eye =
        options.eye.value_or(focus + FromEuler({-options.pitch, view.turn, 0}) * glm::vec3(0, 0, distance));

    SceneObject& object = world.Create("Camera");
    object.tag = "MainCamera";
    object.SetPosition(eye);
    object.SetRotation(LookRotation(focus - eye));
    camera = &object.Add<Camera>();
    // Zoom narrows the view and leaves the camera in place, so the perspective stays the same;
    // zoom 2 gives 12 degrees.
    camera.Get()->fieldOfView = FIELD_OF_VIEW / options.zoom;
    camera.Get()->backgroundColor = Json::Read<Color>("#2F6A58");
}

// Hiding follows showing, so a name in both lists ends up hidden. The team is also set on inactive
// renderers, and the clip starts last, when the right objects are on.
void Stage::Prepare(SceneObject& subject) const
{
    subject.SetActive(true);
    SetActiveByName(subject, options.shown, true);
    SetActiveByName(subject, options.hidden, false);
    for (MeshRenderer* renderer : subject.GetAllBelow<MeshRenderer>(Search::ALL))
        renderer->properties.SetFloat("_TeamIndex", static_cast<float>(options.team));
    if (!view.clip.empty())
        PlayClip(subject, view.clip);
}

// The clock goes first, so that the world's step already sees the new time.
void Stage::Step(double seconds)
{
    clock.Advance(seconds);
    world.Step();
    elapsed += seconds;
}

Picture Stage::PictureAt(float seconds)
{
    // At least one step is made, even for time 0, so the world has run before it is drawn. A time
    // of 0.1 takes six frames; the tolerance prevents a tiny seventh caused by rounding. A time
    // already past adds no seconds.
    do
        Step(std::clamp(seconds - elapsed, 0.0, FRAME_LENGTH));
    while (elapsed < seconds - 1e-6);

    // The game's components may have added cameras of their own, such as that of the windows.
    for (Camera* other : std::vector(Camera::All()))
        if (camera && other != camera.Get() && !other->target)
            other->SetEnabled(false);
    return Graphics::TakePicture();
}

} // namespace Look
