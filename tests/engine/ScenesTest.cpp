/*
 * The components here note their hooks in one string, so that tests can compare the exact order of
 * destruction, creation, load callbacks and start. A resolver installed for the length of each
 * test builds a scene's template from the scene's name alone; Load requests that scene and runs
 * one step. The singleton checks ask which object holds the instance and whether asking for it
 * makes one.
 */
#include "SceneTest.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Singleton.h"
#include "engine/scene/Template.h"

using namespace Engine;

namespace {

std::string* sunEvents = nullptr;

class Sun : public Singleton<Sun>
{
    // A star marks the component that holds the instance, so "extra.create" has none while dusk is
    // there.
    void Note(const char* hook) { *sunEvents += fmt::format("{}.{}{} ", Object().name, hook, IsInstance() ? "*" : ""); }
    void OnCreate() override { Note("create"); }
    void OnStart() override { Note("start"); }
    void OnDestroy() override { Note("destroy"); }
};

class Moon : public LazySingleton<Moon>
{
};

const ComponentClasses<Sun> sunClass;

struct ScenesTest : SceneTest
{
    AssetResolver before = SetAssetResolver([](std::string_view name, std::string_view) -> std::shared_ptr<Asset> {
        if (name == "missing")
            return nullptr;
        return std::make_shared<Template>(Json::ParseText(
            fmt::format(R"({{"children": [{{"name": "{}", "components": [{{"type_name": "Sun"}}]}}]}})", name)));
    });

    // The base declares events before world, so the string still exists if hooks run while the
    // world ends.
    ScenesTest() { sunEvents = &events; }
    ~ScenesTest() override { SetAssetResolver(before); }

    std::string Load(const char* name, SceneMode mode)
    {
        world.scenes.Load(name, mode, [this](bool loaded) { events += loaded ? "done " : "failed "; });
        return Step();
    }
};

TEST_F(ScenesTest, TheOldSceneIsGoneBeforeTheNewOneComes)
{
    SceneObject& kept = world.Create("kept");
    // The listener belongs to this object, which would otherwise go with the first scene that is
    // replaced.
    kept.keptAcrossScenes = true;
    world.scenes.onLoaded.Add(
        {&kept, [this](const std::string& name, SceneMode) { events += "loaded:" + name + " "; }});

    EXPECT_EQ(Load("day", SceneMode::REPLACE), "day.create* loaded:day done day.start* ");
    // Day still counts as the instance inside its own OnDestroy, and has let go of it when dusk is
    // created.
    EXPECT_EQ(Load("dusk", SceneMode::REPLACE), "day.destroy* dusk.create* loaded:dusk done dusk.start* ");
    EXPECT_EQ(Load("extra", SceneMode::ADDITIVE), "extra.create loaded:extra done extra.start ");
    EXPECT_EQ(Load("missing", SceneMode::REPLACE), "failed ");
    EXPECT_EQ(world.scenes.ActiveName(), "dusk");
    // These are kept, dusk and extra; the failed load neither added nor removed a root.
    EXPECT_EQ(world.Roots().size(), 3u);

    world.Find("extra")->Destroy();
    EXPECT_EQ(Sun::Instance().Object().name, "dusk") << "the end of another one doesn't clear the instance";
}

TEST_F(ScenesTest, OnlyALazyInstanceIsMadeOnDemand)
{
    EXPECT_THROW(Sun::Instance(), std::logic_error);
    EXPECT_EQ(Moon::Existing(), nullptr);
    EXPECT_TRUE(world.Roots().empty());

    Moon& first = Moon::Instance();
    EXPECT_EQ(Moon::Existing(), &first);
    first.Object().Destroy();
    EXPECT_EQ(Moon::Existing(), nullptr);
    EXPECT_NE(&Moon::Instance(), &first) << "within the same frame";
}

} // namespace
