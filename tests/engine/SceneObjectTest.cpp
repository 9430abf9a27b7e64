#include "SceneTest.h"

#include <stdexcept>

using namespace Engine;

namespace {

struct Named
{
    virtual ~Named() = default;
    std::string* events = nullptr;
    std::string label;
};

// Notes each of its hooks, and then does what a test asks for.
class Witness : public Component, public Named
{
public:
    std::function<void(const std::string& hook)> then = [](const std::string&) {};

    void Watch(std::string& into, std::string name)
    {
        events = &into;
        label = std::move(name);
    }

protected:
    void Note(const std::string& hook)
    {
        if (events)
            *events += label + "." + hook + " ";
        then(hook);
    }
    void OnCreate() override { Note("create"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnFixedUpdate() override { Note("fixed"); }
    void OnUpdate() override { Note("update"); }
    void OnLateUpdate() override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }
    void OnPause(bool paused) override { Note(paused ? "pause" : "resume"); }
    void OnQuit() override { Note("quit"); }
};

class SpecialWitness : public Witness
{
};

struct SceneObjectTest : SceneTest
{
    // On an inactive object, so that nothing has happened yet.
    Witness& Prepare(const std::string& label, SceneObject* parent = nullptr)
    {
        SceneObject& object = world.Create(label, parent);
        object.SetActive(false);
        auto& witness = object.Add<Witness>();
        witness.Watch(events, label);
        return witness;
    }

    Witness& Make(const std::string& label, SceneObject* parent = nullptr)
    {
        Witness& witness = Prepare(label, parent);
        witness.Object().SetActive(true);
        return witness;
    }
};

TEST_F(SceneObjectTest, HooksRunInOrder)
{
    Witness& a = Prepare("a");
    EXPECT_EQ(TakeEvents(), "");
    a.Object().SetActive(true);
    EXPECT_EQ(TakeEvents(), "a.create a.enable ") << "within the call";
    EXPECT_EQ(Step(0.04), "a.start a.fixed a.fixed a.update a.late ");

    a.SetEnabled(false);
    EXPECT_EQ(TakeEvents(), "a.disable ");
    EXPECT_EQ(Step(), "");
    a.Object().SetActive(false);
    a.SetEnabled(true);
    EXPECT_EQ(TakeEvents(), "") << "still inactive";
    a.Object().SetActive(true);
    EXPECT_EQ(Step(), "a.enable a.fixed a.update a.late ") << "created and started only once";

    world.SetPaused(true);
    world.SetPaused(false);
    world.Quit();
    world.Quit();
    EXPECT_EQ(TakeEvents(), "a.pause a.resume a.quit ");
    EXPECT_TRUE(world.IsQuitting());

    a.Object().Destroy();
    EXPECT_EQ(Step(), "a.disable a.destroy ");
}

TEST_F(SceneObjectTest, WhatUpdatesCreateStartsInTheSameFrame)
{
    Witness& a = Make("a");
    a.then = [&](const std::string& hook) {
        if (hook == "update" && !world.Find("b"))
            Make("b");
    };
    TakeEvents();
    EXPECT_EQ(Step(), "a.start a.fixed a.update b.create b.enable b.start a.late b.late ");
}

TEST_F(SceneObjectTest, ActivityComesFromAbove)
{
    SceneObject& parent = world.Create("parent");
    parent.SetActive(false);
    Witness& a = Make("a", &parent);
    EXPECT_TRUE(a.Object().IsActiveSelf());
    EXPECT_FALSE(a.Object().IsActive());
    EXPECT_EQ(TakeEvents(), "");
    a.Object().SetParent(nullptr);
    EXPECT_EQ(TakeEvents(), "a.create a.enable ");
    a.Object().SetParent(&parent);
    EXPECT_EQ(TakeEvents(), "a.disable ");
    parent.SetActive(true);
    EXPECT_EQ(TakeEvents(), "a.enable ");
}

TEST_F(SceneObjectTest, DestroyingTakesEffectAtTheEndOfTheFrame)
{
    Witness& parent = Make("p");
    Witness& child = Make("c", &parent.Object());
    Witness& rescued = Make("r", &parent.Object());
    Witness& last = Make("z");
    Step();

    const Handle<Witness> handle = &child;
    const Handle<SceneObject> objectHandle = &parent.Object();
    Listeners<> listeners;
    listeners.Add({&child, &Witness::StopRoutines});
    parent.then = [&](const std::string& hook) {
        if (hook != "update")
            return;
        parent.Object().Destroy();
        parent.Object().Destroy();
        EXPECT_EQ(handle.Get(), &child) << "can still be read";
        EXPECT_EQ(child.Object().Parent(), &parent.Object());
        EXPECT_TRUE(listeners.IsEmpty()) << "but isn't called any more";
        rescued.Object().SetParent(nullptr);
    };
    // The hooks of what is being destroyed may destroy more.
    child.then = [&](const std::string& hook) {
        if (hook == "destroy")
            last.Object().Destroy();
    };
    EXPECT_EQ(Step(), "p.fixed c.fixed r.fixed z.fixed p.update r.update z.update r.late z.late "
                      "p.disable c.disable p.destroy c.destroy z.disable z.destroy ");
    EXPECT_FALSE(handle);
    EXPECT_FALSE(objectHandle);
    EXPECT_EQ(world.Find("p"), nullptr);
    EXPECT_EQ(Step(), "r.fixed r.update r.late ");
}

TEST_F(SceneObjectTest, LastHooksMayMoveOthersOutAndIn)
{
    Witness& pool = Make("p");
    Witness& owner = Make("o");
    Witness& lent = Make("l", &owner.Object());
    Step();
    const Handle<Witness> handle = &lent;

    for (const char* const returnedAt : {"disable", "destroy"}) {
        Witness& user = Make("u");
        lent.Object().SetParent(&user.Object());
        user.then = [&](const std::string& hook) {
            if (hook == returnedAt)
                lent.Object().SetParent(&pool.Object());
        };
        user.Object().Destroy();
        Step();
        ASSERT_TRUE(handle) << returnedAt;
        EXPECT_TRUE(lent.IsActive());
        EXPECT_EQ(Step(), "p.fixed o.fixed l.fixed p.update o.update l.update p.late o.late l.late ") << returnedAt;
    }

    lent.Object().SetParent(&owner.Object());
    pool.then = [&](const std::string& hook) {
        if (hook == "destroy")
            lent.Object().SetParent(&pool.Object());
    };
    pool.Object().Destroy();
    Step();
    EXPECT_FALSE(handle) << "gone with the pool";
    EXPECT_EQ(Step(), "o.fixed o.update o.late ");
}

TEST_F(SceneObjectTest, AnUpdateMaySwitchItsObjectOffAndOn)
{
    Witness& a = Make("a");
    Step();
    a.then = [&](const std::string& hook) {
        if (hook != "update")
            return;
        a.Object().SetActive(false);
        a.Object().SetActive(true);
    };
    EXPECT_EQ(Step(), "a.fixed a.update a.disable a.enable a.late ");
}

TEST_F(SceneObjectTest, AComponentCanBeDestroyedAlone)
{
    Witness& a = Make("a");
    auto& b = a.Object().Add<SpecialWitness>();
    b.Watch(events, "b");
    Step();
    b.Destroy();
    EXPECT_EQ(a.Object().Get<SpecialWitness>(), &b);
    EXPECT_EQ(Step(), "a.fixed a.update a.late b.disable b.destroy ");
    EXPECT_EQ(a.Object().Get<SpecialWitness>(), nullptr);
    EXPECT_EQ(a.Object().Get<Witness>(), &a);
}

TEST_F(SceneObjectTest, AFailingComponentStopsNobodyElse)
{
    Witness& a = Make("a");
    Make("b");
    Step();
    a.then = [](const std::string& hook) { throw std::runtime_error("no " + hook); };
    std::string log;
    const LogSink sink = SetLogSink([&](LogLevel, std::string_view text) { log += std::string(text) + "\n"; });
    EXPECT_EQ(Step(), "a.fixed b.fixed a.update b.update a.late b.late ");
    SetLogSink(sink);
    a.then = [](const std::string&) {};
    EXPECT_NE(log.find("Witness of a failed: no update"), std::string::npos) << log;
}

TEST_F(SceneObjectTest, IsFoundByPathAndType)
{
    SceneObject& hud = world.Create("Hud");
    SceneObject& hidden = world.Create("Clock", &hud);
    hidden.SetActive(false);
    SceneObject& clockFace = world.Create("Clock", &world.Create("Panel", &hud));
    world.Create("a/b", &hud);
    for (const auto& [path, expected] :
         std::vector<std::pair<const char*, SceneObject*>>{{"Hud", &hud},
                                                           {"Clock", &clockFace},
                                                           {"Panel/Clock", &clockFace},
                                                           {"/Hud", &hud},
                                                           {"/Clock", nullptr},
                                                           {"Hud/Clock", nullptr}, // inactive
                                                           {"ock", nullptr},
                                                           {"Hud/a/b", hud.Find("a/b")}})
        EXPECT_EQ(world.Find(path), expected) << path;
    EXPECT_EQ(hud.Find("Clock"), &hidden);
    EXPECT_EQ(hud.Find("Panel/Clock"), &clockFace);

    auto& inHidden = hidden.Add<Witness>();
    auto& special = clockFace.Add<SpecialWitness>();
    auto& plain = clockFace.Add<Witness>();
    EXPECT_EQ(hud.GetAllBelow<Named>(), (std::vector<Named*>{&special, &plain})) << "by interface";
    EXPECT_EQ(hud.GetAllBelow<Witness>(Search::ALL), (std::vector<Witness*>{&inHidden, &special, &plain}));
    EXPECT_EQ(hud.GetBelow<Witness>(), &special) << "by base class";
    EXPECT_EQ(clockFace.GetExact<Witness>(), &plain);
    EXPECT_EQ(clockFace.GetAll<Witness>().size(), 2u);
    EXPECT_EQ(clockFace.GetAbove<Witness>(), &special);
    EXPECT_EQ(hud.Get<Witness>(), nullptr);
}

TEST_F(SceneObjectTest, MovesInTheTree)
{
    SceneObject& list = world.Create("list");
    SceneObject& a = world.Create("a", &list);
    SceneObject& b = world.Create("b", &list);
    SceneObject& c = world.Create("c", &list);
    a.SetSiblingIndex(99);
    c.SetSiblingIndex(0);
    EXPECT_EQ(list.Children(), (std::vector<SceneObject*>{&c, &b, &a}));
    EXPECT_EQ(b.SiblingIndex(), 1);

    const LogSink sink = SetLogSink([](LogLevel, std::string_view) {});
    list.SetParent(&b);
    SetLogSink(sink);
    EXPECT_EQ(list.Parent(), nullptr) << "not below itself";

    for (SceneObject* child : list.Children())
        child->Destroy();
    list.DetachChildren();
    EXPECT_TRUE(list.Children().empty()) << "at once";
    EXPECT_EQ(a.Parent(), nullptr);
    Step();
    EXPECT_EQ(world.Roots(), std::vector<SceneObject*>{&list});
}

TEST_F(SceneObjectTest, KeepsItsPlacementWhenMoved)
{
    SceneObject& parent = world.Create("parent");
    parent.position = {10, 0, 0};
    parent.rotation = {0.70710678f, 0, 0, 0.70710678f}; // a quarter turn from x to y
    parent.scale = {2, 2, 2};
    SceneObject& child = world.Create("child");
    child.position = {10, 4, 0};

    child.SetParent(&parent);
    EXPECT_NEAR(child.position.x, 2, 1e-5);
    EXPECT_NEAR(child.position.y, 0, 1e-5);
    EXPECT_NEAR(child.scale.x, 0.5, 1e-5);
    EXPECT_NEAR(child.WorldPosition().y, 4, 1e-5);
    EXPECT_NEAR(child.WorldRotation().w, 1, 1e-5);

    child.SetParent(nullptr, Placement::LOCAL);
    EXPECT_NEAR(child.WorldPosition().x, 2, 1e-5);
    EXPECT_NEAR(child.WorldScale().x, 0.5, 1e-5);
}

TEST_F(SceneObjectTest, LeavingTheSceneKeepsWhatIsMarked)
{
    Make("gone");
    Witness& kept = Make("kept");
    kept.Object().keptAcrossScenes = true;
    const int lastId = Make("child", &kept.Object()).Object().Id();
    world.LeaveScene();
    Step();
    EXPECT_EQ(world.Find("gone"), nullptr);
    EXPECT_NE(world.Find("kept/child"), nullptr);
    EXPECT_GT(world.Create("new").Id(), lastId);
}

} // namespace
