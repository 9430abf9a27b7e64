/*
 * Sets up the world in which effects are tested and takes it down again. The constructor replaces
 * the log sink and the asset resolver, registers the battle and loads the packed effects; the
 * destructor puts the global state back, so only one such world may exist at a time. In between, a
 * test defines templates as JSON, plays them on an object and moves time with Frames or Ticks.
 */
#include "EffectWorld.h"

#include "assets/AssetId.h"
#include "engine/Random.h"
#include "engine/scene/ComponentClass.h"

using namespace Engine;
using Tzor::Trevane::Services::ServiceLocator;

// Makes EffectEars known as a component class by its mere construction; nothing reads the
// variable.
static const ComponentClasses<EffectEars> earsClass;

EffectWorld::EffectWorld()
{
    // Every level but INFO counts as an error. The sink refers to this object, so it must be
    // replaced before the object goes.
    previousSink = SetLogSink([this](LogLevel level, std::string_view text) {
        if (level != LogLevel::INFO)
            errors.emplace_back(text);
    });
    // A template from the test wins over a packed one with the same id. Other ids go to the
    // previous resolver, which the assignment stores in packedAssets.
    packedAssets = SetAssetResolver([this](std::string_view id, std::string_view kind) -> std::shared_ptr<Asset> {
        const auto found = defined.find(id);
        return found != defined.end() ? found->second : packedAssets(id, kind);
    });
    Setup::fromMenu = true;
    // A fixed seed gives the same random numbers in each run.
    Random::Seed(7);
    ServiceLocator::Register<IFXBattle>(battle);

    SceneObject& core = world.Create("Core");
    core.keptAcrossScenes = true;
    core.Add<Tzor::AssetManager>().LoadBundleNow(FXManager::BUNDLE);
    FXManager::Instance().RegisterTickUpdate();
    Frames(1, 10);
}

EffectWorld::~EffectWorld()
{
    // The scene is left first, while the sink and the battle are still in place, so that errors
    // from the teardown are also caught by the check.
    world.LeaveScene();
    EXPECT_EQ(errors, Texts());
    ServiceLocator::Unregister<IFXBattle>(battle);
    Setup::fromMenu = false;
    SetAssetResolver(packedAssets);
    SetLogSink(previousSink);
}

void EffectWorld::Define(const std::string& path, std::string_view components, std::string_view children)
{
    // The components and children are put into the JSON as they are: lists separated by commas,
    // without the outer brackets.
    const auto made = std::make_shared<Template>(Json::ParseText(fmt::format(
        R"({{"name": "{}", "components": [{}], "children": [{}]}})", NameOfId(path), components, children)));
    // The template is known by two names: "EC/ec_blast" for the resolver and
    // "fx_bundle/EC/ec_blast.prefab" for the AssetManager.
    defined[path] = made;
    Tzor::AssetManager::Instance().RegisterAsset(Tzor::AssetStorage::PERMANENT, made, "fx_bundle/" + path + ".prefab");
}

void EffectWorld::DefineEffect(const std::string& id, float length, std::string_view tracks, bool loop)
{
    // The comma is added only when tracks follow, as JSON allows none before the closing bracket.
    Define("EC/" + id, fmt::format(R"({{"type_name": "FX", "length": {}, "loop": {}}}{}{})", length, loop,
                                   tracks.empty() ? "" : ",", tracks));
}

void EffectWorld::DefineMove(const std::string& id, std::string_view tracks)
{
    Define("Moves/" + id, fmt::format(R"({{"type_name": "Move", "targetAnim": {{"length": 1}}}}, {})", tracks));
}

// Plays on unit if there is no target. The reference is good only while the effect lives; a test
// that outlasts it needs a Handle.
FX& EffectWorld::Play(std::string_view id, SceneObject* target)
{
    FX* effect = FXManager::Instance().LoadFX(id, target ? *target : unit);
    if (!effect)
        throw std::runtime_error(fmt::format("{} doesn't load", id));
    effect->Play();
    return *effect;
}

SceneObject& EffectWorld::AddObject(std::string name, const glm::vec3& position, SceneObject* parent)
{
    SceneObject& object = world.Create(std::move(name), parent);
    // The position is relative to the parent, if there is one.
    object.SetPosition(position);
    return object;
}

void EffectWorld::Frames(int count, double seconds)
{
    for (int i = 0; i < count; i++) {
        // Time moves before the step, so the step sees the new time. With 0 seconds the world
        // steps while time stands still.
        clock.Advance(seconds);
        world.Step();
    }
}

void EffectWorld::Ticks(int count)
{
    for (int i = 0; i < count; i++) {
        // Raised first, so that handlers that ask for TotalTicks get the number of the tick they
        // are in.
        battle.tickCount++;
        battle.ticks.Call(TICK_SECONDS);
        Frames(1, TICK_SECONDS);
    }
}

int EffectWorld::CountActive(std::string_view name) const
{
    // Names match by their beginning: "prop_a" would also count "prop_ab".
    return static_cast<int>(std::ranges::count_if(
        world.Roots(), [name](const SceneObject* root) { return root->IsActive() && root->name.starts_with(name); }));
}

testing::AssertionResult EffectWorld::IsNear(const glm::vec3& actual, const glm::vec3& expected)
{
    // The text with the actual position appears when an expectation fails.
    return testing::AssertionResult(glm::distance(actual, expected) < 0.002f)
           << fmt::format("it is ({}, {}, {})", actual.x, actual.y, actual.z);
}
