/*
 * Checks the life of scene objects and their components: the order of hooks, destruction, search,
 * the tree and its transforms. A Witness writes each hook as "label.hook" into the events of the
 * fixture and then runs a function of the test, which can change the world in the middle of that
 * hook. Prepare adds the witness to an inactive object, so that even its first hooks are heard,
 * and Make then switches the object on. TakeEvents and Step hand over the text and empty it.
 */
#include "SceneTest.h"

#include <stdexcept>

using namespace Engine;

namespace {

// No Component itself, so tests can look components up by an interface they merely share.
struct Named
{
    virtual ~Named() = default;
    std::string* events = nullptr;
    std::string label;
};

// Writes down each call of its hooks, and then calls `then`.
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
        // Before Watch there is nowhere to write, so a witness added directly to an active object
        // runs its first hooks unheard.
        if (events)
            *events += label + "." + hook + " ";
        // Comes after the entry, so whatever it sets off is written behind the hook that caused
        // it.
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

// Lets the tests tell a search by base class from one by exact type.
class SpecialWitness : public Witness
{
};

struct SceneObjectTest : SceneTest
{
    // Makes a witness on an inactive object, so that none of its hooks has run yet.
    Witness& Prepare(const std::string& label, SceneObject* parent = nullptr)
    {
        SceneObject& object = world.Create(label, parent);
        // Has to come before Add, which would otherwise run the create and enable hooks before
        // Watch has set the label.
        object.SetActive(false);
        auto& witness = object.Add<Witness>();
        witness.Watch(events, label);
        return witness;
    }

    Witness& Make(const std::string& label, SceneObject* parent = nullptr)
    {
        Witness& witness = Prepare(label, parent);
        // Switches on only the object itself. Below an inactive parent it stays inactive, and no
        // hook runs.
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
    // Two fixed steps fit into 0.04, but there is one update and one late update. The start comes
    // before the first of them.
    EXPECT_EQ(Step(0.04), "a.start a.fixed a.fixed a.update a.late ");

    a.SetEnabled(false);
    EXPECT_EQ(TakeEvents(), "a.disable ");
    EXPECT_EQ(Step(), "");
    a.Object().SetActive(false);
    // Enabling alone isn't enough; the hook waits until the object is active too.
    a.SetEnabled(true);
    EXPECT_EQ(TakeEvents(), "") << "still inactive";
    a.Object().SetActive(true);
    EXPECT_EQ(Step(), "a.enable a.fixed a.update a.late ") << "created and started only once";

    world.SetPaused(true);
    world.SetPaused(false);
    world.Quit();
    // The second call adds nothing: a.quit appears once.
    world.Quit();
    EXPECT_EQ(TakeEvents(), "a.pause a.resume a.quit ");
    EXPECT_TRUE(world.IsQuitting());

    a.Object().Destroy();
    EXPECT_EQ(TakeEvents(), "a.disable a.destroy ");
    EXPECT_EQ(Step(), "");
}

TEST_F(SceneObjectTest, WhatUpdatesCreateStartsInTheSameFrame)
{
    Witness& a = Make("a");
    a.then = [&](const std::string& hook) {
        // Without the search each update would make another "b".
        if (hook == "update" && !world.Find("b"))
            Make("b");
    };
    TakeEvents();
    // Made in the middle of the updates, "b" has missed this frame's fixed step and update, but
    // starts in time for the late updates.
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
    // Leaving the inactive parent makes the object active for the first time, so the create hook
    // that had been held back runs now.
    a.Object().SetParent(nullptr);
    EXPECT_EQ(TakeEvents(), "a.create a.enable ");
    a.Object().SetParent(&parent);
    EXPECT_EQ(TakeEvents(), "a.disable ");
    parent.SetActive(true);
    // Enabled, but not created a second time.
    EXPECT_EQ(TakeEvents(), "a.enable ");
}

TEST_F(SceneObjectTest, WhatLateUpdatesCreateStartsBeforeItIsDrawn)
{
    Witness& a = Make("a");
    Step();
    a.then = [&](const std::string& hook) {
        if (hook == "late")
            Make("b");
    };
    world.At(FramePhase::RENDER_GLOBALS).Add({&a, [&] { events += "draw "; }});
    // "b" comes too late for a late update in this frame, yet it has started before the drawing
    // begins.
    EXPECT_EQ(Step(), "a.fixed a.update a.late b.create b.enable b.start draw ");
}

TEST_F(SceneObjectTest, EnablingAgainKeepsThePlaceInTheOrder)
{
    Witness& a = Make("a");
    Make("b");
    a.SetEnabled(false);
    // "a" was switched off before its start, so only "b" starts here.
    Step();
    a.SetEnabled(true);
    // "a" gets its start now and still comes before "b", as in the order they were made.
    EXPECT_EQ(Step(), "a.enable a.start a.fixed b.fixed a.update b.update a.late b.late ");
}

TEST_F(SceneObjectTest, DestroyingTakesEffectAtOnce)
{
    SceneObject& list = world.Create("list");
    Witness& parent = Make("p", &list);
    Witness& child = Make("c", &parent.Object());
    Witness& last = Make("z");
    Step();

    const Handle<Witness> handle = &child;
    // The cast leads to a different base of the same object. A handle made from it must notice the
    // end of the component all the same.
    const Handle<Named> byInterface = static_cast<Named*>(&child);
    Listeners<> listeners;
    listeners.Add({&child, &Witness::StopRoutines});
    ASSERT_TRUE(byInterface);
    parent.then = [&](const std::string& hook) {
        // The destroy hooks run before Destroy returns, and handles work until they are done. Back
        // in the update below, the same handles are empty.
        if (hook == "destroy") {
            EXPECT_EQ(handle.Get(), &child) << "the last hooks still find one another";
        }
        // Destroy runs this function again for the last hooks. Returning here keeps those calls
        // from destroying once more.
        if (hook != "update")
            return;
        parent.Object().Destroy();
        // A second call does nothing; each last hook appears once in the text below.
        parent.Object().Destroy();
        EXPECT_FALSE(handle);
        EXPECT_FALSE(byInterface);
        // Peek shows the address even though the handle counts as empty. The memory has to last as
        // long as this update is running, since the function itself belongs to the parent.
        EXPECT_EQ(handle.Peek(), &child) << "not freed yet";
        EXPECT_EQ(world.Find("p"), nullptr);
        EXPECT_EQ(list.ChildCount(), 0);
        EXPECT_EQ(list.GetBelow<Witness>(Search::ALL), nullptr);
        EXPECT_TRUE(listeners.IsEmpty());
        // Nothing may be added to what is dying, or it would stay in the world without a living
        // parent.
        EXPECT_FALSE(Handle(&world.Create("late", &child.Object()))) << "what is put below it is gone too";
    };
    child.then = [&](const std::string& hook) {
        if (hook == "destroy")
            last.Object().Destroy();
    };
    // All disable hooks of the branch come before its destroy hooks, parents first. The end of "z"
    // is set off by the destroy hook of "c", so it comes last, and "z" gets no update.
    EXPECT_EQ(Step(), "p.fixed c.fixed z.fixed p.update p.disable c.disable p.destroy c.destroy z.disable z.destroy ");
    EXPECT_EQ(handle.Peek(), nullptr);
    EXPECT_EQ(Step(), "");
}

TEST_F(SceneObjectTest, ALastHookMayDestroyWhatIsAboveIt)
{
    // Destroying the child object or just its component must give the same result.
    for (const bool onlyTheComponent : {false, true}) {
        Witness& parent = Make("p");
        Witness& child = Make("c", &parent.Object());
        child.then = [&](const std::string& hook) {
            if (hook == "disable")
                parent.Object().Destroy();
        };
        TakeEvents();
        if (onlyTheComponent)
            child.Destroy();
        else
            child.Object().Destroy();
        // The parent is destroyed inside the disable hook of "c", which then isn't disabled a
        // second time. Its destroy hook waits until the parent's has run.
        EXPECT_EQ(Step(), "c.disable p.disable p.destroy c.destroy ");
        EXPECT_TRUE(world.Roots().empty());
    }
}

TEST_F(SceneObjectTest, LastHooksMayMoveOthersOutAndIn)
{
    Witness& pool = Make("p");
    Witness& owner = Make("o");
    Witness& lent = Make("l", &owner.Object());
    Step();
    const Handle<Witness> handle = &lent;

    // One round for each hook in which the dying user can still give back what it has borrowed.
    for (const char* const returnedAt : {"disable", "destroy"}) {
        Witness& user = Make("u");
        // Now below the user, it would be destroyed with it if the hook didn't move it to the
        // pool.
        lent.Object().SetParent(&user.Object());
        user.then = [&](const std::string& hook) {
            if (hook == returnedAt)
                lent.Object().SetParent(&pool.Object());
        };
        user.Object().Destroy();
        Step();
        ASSERT_TRUE(handle) << returnedAt;
        EXPECT_TRUE(lent.IsActive());
        // Despite the moves it still comes third, as in the order the witnesses were made.
        EXPECT_EQ(Step(), "p.fixed o.fixed l.fixed p.update o.update l.update p.late o.late l.late ") << returnedAt;
    }

    lent.Object().SetParent(&owner.Object());
    pool.then = [&](const std::string& hook) {
        // The other way round: the pool takes an object in while it is dying, and that object dies
        // with it.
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
    // Being switched off and on within the update brings neither a second start nor a second
    // update, and the late update still comes.
    EXPECT_EQ(Step(), "a.fixed a.update a.disable a.enable a.late ");
}

TEST_F(SceneObjectTest, AComponentCanBeDestroyedAlone)
{
    Witness& a = Make("a");
    auto& b = a.Object().Add<SpecialWitness>();
    // The object is already active, so the create and enable hooks of this one went unheard.
    b.Watch(events, "b");
    Step();
    b.Destroy();
    EXPECT_EQ(a.Object().Get<SpecialWitness>(), nullptr);
    // The destroyed one no longer counts, so a new one is added. Nobody calls Watch on it, and
    // that is why its hooks are missing below.
    auto& again = a.Object().GetOrAdd<SpecialWitness>();
    EXPECT_EQ(Step(), "b.disable b.destroy a.fixed a.update a.late ");
    EXPECT_EQ(a.Object().Get<SpecialWitness>(), &again) << "removed and added in one frame";
    EXPECT_EQ(a.Object().Get<Witness>(), &a);
}

TEST_F(SceneObjectTest, AFailingComponentStopsNobodyElse)
{
    Witness& a = Make("a");
    Make("b");
    Step();
    // Thrown after the entry is written, so a failing hook still shows in the text.
    a.then = [](const std::string& hook) { throw std::runtime_error("no " + hook); };
    std::string log;
    const LogSink sink = SetLogSink([&](LogLevel, std::string_view text) { log += std::string(text) + "\n"; });
    EXPECT_EQ(Step(), "a.fixed b.fixed a.update b.update a.late b.late ");
    SetLogSink(sink);
    a.then = [](const std::string&) {};
    // The log names the class, the object and the error, which tells one failure from the others
    // in the frame.
    EXPECT_NE(log.find("Witness of a failed: no update"), std::string::npos) << log;
}

TEST_F(SceneObjectTest, IsFoundByPathAndType)
{
    SceneObject& hud = world.Create("Hud");
    SceneObject& hidden = world.Create("Clock", &hud);
    hidden.SetActive(false);
    SceneObject& clockFace = world.Create("Clock", &world.Create("Panel", &hud));
    world.Create("a/b", &hud);
    // A path may begin at any depth, as "Panel/Clock" does, but a leading slash ties it to the
    // roots, so "/Clock" finds nothing. Names must match whole: "ock" isn't "Clock". Inactive
    // objects are passed over, which leaves the clock in the panel.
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
    // Unlike the search of the world, one from an object also finds what is inactive.
    EXPECT_EQ(hud.Find("Clock"), &hidden);
    EXPECT_EQ(hud.Find("Panel/Clock"), &clockFace);

    auto& inHidden = hidden.Add<Witness>();
    auto& special = clockFace.Add<SpecialWitness>();
    auto& plain = clockFace.Add<Witness>();
    EXPECT_EQ(hud.GetAllBelow<Named>(), (std::vector<Named*>{&special, &plain})) << "by interface";
    // Search::ALL adds those on inactive objects. Without it, as above, the hidden one is left
    // out.
    EXPECT_EQ(hud.GetAllBelow<Witness>(Search::ALL), (std::vector<Witness*>{&inHidden, &special, &plain}));
    EXPECT_EQ(hud.GetBelow<Witness>(), &special) << "by base class";
    // The special one comes first and is a Witness too, but its class isn't exactly the one asked
    // for.
    EXPECT_EQ(clockFace.GetExact<Witness>(), &plain);
    EXPECT_EQ(clockFace.GetAll<Witness>().size(), 2u);
    // The search upwards begins with the object itself.
    EXPECT_EQ(clockFace.GetAbove<Witness>(), &special);
    EXPECT_EQ(hud.Get<Witness>(), nullptr);
}

TEST_F(SceneObjectTest, MovesInTheTree)
{
    SceneObject& list = world.Create("list");
    SceneObject& a = world.Create("a", &list);
    SceneObject& b = world.Create("b", &list);
    SceneObject& c = world.Create("c", &list);
    // An index past the end means the last place: a, b, c becomes b, c, a, and the next call makes
    // it c, b, a.
    a.SetSiblingIndex(99);
    c.SetSiblingIndex(0);
    EXPECT_EQ(list.Children(), (std::vector<SceneObject*>{&c, &b, &a}));
    EXPECT_EQ(b.SiblingIndex(), 1);

    const LogSink sink = SetLogSink([](LogLevel, std::string_view) {});
    // "b" is below the list, so this would close a circle. It is refused with a message, which the
    // sink swallows.
    list.SetParent(&b);
    SetLogSink(sink);
    EXPECT_EQ(list.Parent(), nullptr) << "not below itself";

    // Moved out first, so it survives DestroyChildren and needs its own Destroy.
    a.SetParent(nullptr);
    list.DestroyChildren();
    EXPECT_TRUE(list.Children().empty());
    a.Destroy();
    EXPECT_EQ(world.Roots(), std::vector<SceneObject*>{&list});
}

TEST_F(SceneObjectTest, KeepsItsPlacementWhenMoved)
{
    SceneObject& parent = world.Create("parent");
    parent.SetPosition({10, 0, 0});
    parent.SetRotation({0.70710678f, 0, 0, 0.70710678f}); // a quarter turn from x to y
    parent.SetScale({2, 2, 2});
    SceneObject& child = world.Create("child");
    child.SetPosition({10, 4, 0});

    child.SetParent(&parent);
    // The child is 4 above the parent along y. Undoing the quarter turn makes that 4 along x, and
    // undoing the scale of 2 makes it 2.
    EXPECT_NEAR(child.Position().x, 2, 1e-5);
    EXPECT_NEAR(child.Position().y, 0, 1e-5);
    EXPECT_NEAR(child.Scale().x, 0.5, 1e-5);
    EXPECT_NEAR(child.WorldPosition().y, 4, 1e-5);
    EXPECT_NEAR(child.WorldRotation().w, 1, 1e-5);

    // LOCAL keeps the numbers relative to the parent instead of the place in the world, so the
    // child jumps to x = 2 and stays at half size.
    child.SetParent(nullptr, Placement::LOCAL);
    EXPECT_NEAR(child.WorldPosition().x, 2, 1e-5);
    EXPECT_NEAR(child.WorldScale().x, 0.5, 1e-5);
}

TEST_F(SceneObjectTest, TheWorldMatrixFollowsEveryChangeAbove)
{
    SceneObject& top = world.Create("top");
    SceneObject& leaf = world.Create("leaf", &world.Create("middle", &top));
    leaf.SetPosition({0, 0, 1});
    const uint32_t version = leaf.WorldVersion();
    // The same position as before, so the version must not move, or whoever compares versions
    // would work for nothing.
    top.SetPosition({0, 0, 0});
    EXPECT_EQ(leaf.WorldVersion(), version) << "nothing has changed";

    top.SetEulerAngles({0, 90, 0});
    top.SetScale({1, 1, 3});
    top.SetPosition({1, 2, 3});
    EXPECT_NE(leaf.WorldVersion(), version);
    // The leaf's (0, 0, 1) is scaled to (0, 0, 3), turned about Y to (3, 0, 0), and moved by (1,
    // 2, 3) to (4, 2, 3).
    EXPECT_LT(glm::distance(leaf.WorldPosition(), {4, 2, 3}), 1e-5);
    EXPECT_LT(glm::distance(glm::vec3(leaf.WorldToLocalMatrix() * glm::vec4(leaf.ToWorld({1, 2, 3}), 1)), {1, 2, 3}),
              1e-5);
    leaf.SetParent(nullptr, Placement::LOCAL);
    EXPECT_EQ(leaf.WorldPosition(), glm::vec3(0, 0, 1));
}

struct TreeWitness : Witness
{
    void OnTransformChanged(TransformPart part) override { Note(part == TransformPart::POSITION ? "moved" : "other"); }
    void OnParentChanged() override { Note("parent"); }
    void OnChildrenChanged() override { Note("children"); }
};

TEST_F(SceneObjectTest, ComponentsHearOfChangesAlsoWhileInactive)
{
    SceneObject& holder = world.Create("holder");
    // With everything below it inactive, no create or enable hook mixes with the notes on changes.
    holder.SetActive(false);
    SceneObject& a = world.Create("a", &holder);
    SceneObject& b = world.Create("b", &holder);
    SceneObject& leaf = world.Create("leaf", &b);
    for (SceneObject* object : {&a, &b, &leaf})
        object->Add<TreeWitness>().Watch(events, object->name);

    // The changes build on one another, so their order matters. The second sets the world position
    // "b" already has, and nobody is told. A new parent is reported to the whole branch that
    // moves, to "leaf" as well as "b". Switching a child off or giving it another index counts as
    // a change of the parent's children. "holder" and "c" have no witness and write nothing.
    for (const auto& [change, expected] : std::vector<std::pair<std::function<void()>, const char*>>{
             {[&] {
                  b.SetPosition({1, 0, 0});
              },
              "b.moved "},
             {[&] {
                  b.SetWorldPosition({1, 0, 0});
              },
              ""},
             {[&] {
                  b.SetScale({2, 2, 2});
              },
              "b.other "},
             {[&] { b.SetParent(&a, Placement::LOCAL); }, "b.parent leaf.parent a.children "},
             {[&] { world.Create("c", &a); }, "a.children "},
             {[&] { b.SetSiblingIndex(1); }, "a.children "},
             {[&] { leaf.SetActive(false); }, "b.children "},
             {[&] { b.Destroy(); }, "a.children "}}) {
        change();
        EXPECT_EQ(TakeEvents(), expected);
    }
}

TEST_F(SceneObjectTest, LeavingTheSceneKeepsWhatIsMarked)
{
    Make("gone");
    Witness& kept = Make("kept");
    kept.Object().keptAcrossScenes = true;
    // Not marked itself; it stays because its parent does.
    const int lastId = Make("child", &kept.Object()).Object().Id();
    world.LeaveScene();
    Step();
    EXPECT_EQ(world.Find("gone"), nullptr);
    EXPECT_NE(world.Find("kept/child"), nullptr);
    // Ids go on counting in the next scene, so a new object can't share one with an object that
    // was kept.
    EXPECT_GT(world.Create("new").Id(), lastId);
}

} // namespace
