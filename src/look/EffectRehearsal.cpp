/*
 * Stages an effect or a whole move in a small scene and notes the moments of its run. PlayOnLawn
 * sets up the lawn, the camera and the figures, then hands over to Play, or to PlayMove if the
 * template's root has a Move. Both append to moments. While the object lives it is registered as
 * the battle that effects run in, and OnUpdate turns frame time into fixed ticks for the move and
 * the listeners in ticks.
 */
#include "look/EffectRehearsal.h"

#include "animation/ClipPlayer.h"
#include "camera/SuperCamManager.h"
#include "engine/Random.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/Setup.h"
#include "fx/FXManager.h"
#include "fx/projectiles/FXProjectileTrack.h"
#include "fx/tracks/FXParticleTrack.h"
#include "particles/LensFlare.h"
#include "render/RenderGlobals.h"
#include "render/materials/MaterialOverrideMixer.h"
#include "render/post/PostEffectsController.h"

namespace Look {

using namespace Engine;
using Tzor::Trevane::Services::ServiceLocator;

namespace {

constexpr float TICK_SECONDS = 1.f / 30;
constexpr float BATTLE_PITCH = 54;
constexpr float BATTLE_DISTANCE = 60;
constexpr float TILES_IN_VIEW = 7;

// Adds the model or the unit's template that has this name. Null if there is none.
SceneObject* AddFigure(const std::string& name, const glm::vec3& place, float turn, int team)
{
    AssetLibrary& library = AssetLibrary::Instance();
    for (const std::string& id : library.List("characters_bundle")) {
        // The leading slash demands the whole file name, so slinger doesn't match
        // acorn_slinger.glb. The first match in the list wins.
        if (!id.ends_with('/' + name + ".glb") && !id.ends_with('/' + name + ".prefab"))
            continue;
        SceneObject& figure = library.Load<Template>(id)->Instantiate();
        figure.SetPosition(place);
        figure.SetEulerAngles({0, turn, 0});
        for (Renderer* renderer : figure.GetAllBelow<Renderer>())
            MaterialOverrideMixer::SetTeam(renderer, team);
        return &figure;
    }
    return nullptr;
}

Camera& AddCloseCamera(const Options& options)
{
    auto& camera = World::Instance().Create("Camera").Add<Camera>();
    camera.Object().tag = "MainCamera";
    camera.Object().SetEulerAngles({BATTLE_PITCH, 0, 0});
    // Steps back from the focus against the view direction, which keeps the focus in the middle.
    // The angles must be set before this, since Forward depends on them.
    camera.Object().SetPosition(options.focus.value_or(glm::vec3(0, 1.2f, 0)) -
                                camera.Object().Forward() * BATTLE_DISTANCE);
    // For so narrow a view, the angle in radians is nearly width over distance: 7 / 60 is about
    // 6.7 degrees at zoom 1, and half that at zoom 2.
    camera.fieldOfView = glm::degrees(TILES_IN_VIEW / options.zoom / BATTLE_DISTANCE);
    camera.backgroundColor = Color::Hex(0x3C8260);
    camera.Object().Add<LensFlareBatch>();
    camera.Object().Add<PostEffectsController>();
    return camera;
}

Camera& AddBattleRig()
{
    World::Instance().Create("Sequencer").Add<SuperCamManager>();
    if (!SuperCamManager::InitializeCamera(nullptr, SuperCamManager::DEFAULT_IDLE_SEQUENCE, true))
        throw std::runtime_error("the battle's camera is missing");
    World::Instance().Step(); // brings the camera into its idle view, from which an effect's sequence blends
    return *SuperCamManager::BattleCamera();
}

} // namespace

void EffectRehearsal::OnCreate()
{
    Setup::fromMenu = true;
    ServiceLocator::Register<IFXBattle>(*this);
    FXManager::Instance().RegisterTickUpdate();
    // A fixed seed makes the random draws start from the same point each time.
    Random::Seed(1);
}

void EffectRehearsal::OnDestroy()
{
    ServiceLocator::Unregister<IFXBattle>(*this);
    Setup::fromMenu = false;
}

void EffectRehearsal::OnUpdate()
{
    // secondsToTick is the time left until the next tick, and what is left over carries into the
    // next frame. With 0.02 left, a frame of 0.1 seconds runs three ticks and leaves 0.02 again.
    for (secondsToTick -= Clock::Instance().FrameTime(); secondsToTick <= 0; secondsToTick += TICK_SECONDS) {
        tickCount++;
        if (move)
            move.Get()->UpdateState(TICK_SECONDS);
        ticks.Call(TICK_SECONDS);
    }
}

// One track that inherits the world scale is enough; an effect without tracks gives false.
bool EffectRehearsal::IsForScreens(const Template& effect)
{
    return std::ranges::any_of(effect.Root().GetAllBelow<FXTrack>(),
                               [](const FXTrack* track) { return track->transformInfo.inheritWorldScale; });
}

void EffectRehearsal::Play(const Template& effect, SceneObject& target)
{
    FX* playing = FXManager::Instance().LoadFX(effect, target);
    if (!playing)
        throw std::runtime_error("it only shows as a part of its move");
    playing->Play();
    // Shares of the effect's length, doubled for a loop so that the later ones fall in its second
    // round: a loop of 1 second gives 0.14 up to 1.64.
    for (const float share : {0.07f, 0.18f, 0.3f, 0.45f, 0.62f, 0.82f})
        moments.push_back(share * playing->length * (playing->loop ? 2 : 1));
}

Camera& EffectRehearsal::PlayOnLawn(const Template& effect, const Options& options)
{
    World& world = World::Instance();
    Resources::Load<Template>("Look/Lawn")->Instantiate();
    Camera& camera = options.rig ? AddBattleRig() : AddCloseCamera(options);

    // A move brings its own two figures. Otherwise the effect plays on the chosen figure, and if
    // no figure has that name, on an empty object between two bystanders.
    if (effect.Root().Get<Move>()) {
        PlayMove(effect, options);
    } else if (SceneObject* figure = AddFigure(options.figure, {0, 0, 0}, 180, options.team)) {
        Play(effect, *figure);
    } else {
        AddFigure("thornguard", {-1.7f, 0, -0.8f}, 180, 1); // bystanders, to show how large the effect is
        AddFigure("acorn_slinger", {1.8f, 0, 0.8f}, 180, 1);
        Play(effect, world.Create("Place"));
    }
    return camera;
}

// The source template only supplies the name and the tracks to inspect; the move that plays is
// loaded by that name.
void EffectRehearsal::PlayMove(const Template& source, const Options& options)
{
    const std::string& id = source.Root().name;
    const auto beams = source.Root().GetAllBelow<FXParticleTrack>();
    const bool shoots = source.Root().GetBelow<FXProjectileTrack>();
    // Half the distance between the two figures: they stand 5 apart for projectiles and scaled
    // beams, otherwise 2.
    const float reach = shoots || std::ranges::any_of(beams, &FXParticleTrack::autoScale) ? 2.5f : 1;

    SceneObject* target = AddFigure(options.figure, {reach, 0, 0}, -110, 1);
    // The unit's name is what follows the first underscore. Without one, npos + 1 wraps to 0 and
    // the whole name is used.
    SceneObject* unit = AddFigure(id.substr(id.find('_') + 1), {-reach, 0, 0}, 100, 0);
    thrower = &World::Instance().Create("Thrower");
    thrower.Get()->SetPosition({-reach, 0, 0});
    if (!target)
        throw std::runtime_error("a move needs a figure to aim at");
    if (auto* player = unit ? unit->Get<ClipPlayer>() : nullptr)
        player->Play("an_chr_ability0_default");

    // If no unit was found, the bare thrower object at the same place performs the move.
    move = FXManager::Instance().LoadMove(id, unit ? *unit : *thrower.Get());
    if (!move)
        throw std::runtime_error("it isn't among the moves");
    move.Get()->SetTargets({{.target = target}});
    move.Get()->Play();
    const auto* launch = move.Get()->Object().GetBelow<FXProjectileTrack>();
    // With a projectile that has events, the moments start 0.1 after the first event: a trigger at
    // 0.5 gives 0.6 to 1.05 in steps of 0.09. Otherwise they start at 0.44.
    const float start = launch && !launch->eventList.empty() ? launch->eventList.front()->TriggerTime + 0.1f : 0.44f;
    for (int i = 0; i < 6; i++)
        moments.push_back(start + static_cast<float>(i) * (shoots ? 0.09f : 0.05f));
}

} // namespace Look
