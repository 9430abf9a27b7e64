/*
 * Tests the Animator's state machine: transitions, triggers, clip overrides, clips taken from a
 * model, waiting routines and strict parsing. The fixture gives each test one controller, three
 * clips and a StateNotes behaviour that writes the enters and exits of its state to the shared
 * events string. Run steps by tenths of a second, so the expected poses follow from the clips'
 * keys and the number of steps.
 */
#include "AnimationTest.h"
#include "animation/AnimatorExtension.h"
#include "support/Allocations.h"

using namespace Engine;
using namespace Tzor::Trevane;

namespace {

struct StateNotes : StateBehaviour
{
    std::string label;
    std::string* events = nullptr;

    void OnStateEnter(Animator&, const AnimatorStateInfo&, int) override { *events += label + ".enter "; }
    void OnStateExit(Animator&, const AnimatorStateInfo&, int) override { *events += label + ".exit "; }

    template <class F> static void Fields(F& f) { f("label", &StateNotes::label); }
};

const StateBehaviourClass<StateNotes> stateNotesClass;

struct AnimatorTest : AnimationTest
{
    Animator& animator = object.Add<Animator>();
    // The attack and special states carry a condition of their own, so they can be entered without
    // a transition listed in the current state, and attack even from itself.
    std::shared_ptr<AnimatorController> controller = Read(R"({"states": {
        "idle": {"to": [{"state": "walk", "when": "moving", "fade": 0.2}]},
        "walk": {"to": [{"state": "idle", "when": "!moving"}]},
        "attack": {"when": "attack", "next": "idle", "speedParameter": "haste",
                   "behaviours": [{"type_name": "StateNotes", "label": "attack"}]},
        "special": {"when": "cast, kind == 2", "clipName": "attack"}}})");

    AnimatorTest()
    {
        animator.SetController(controller);
        animator.SetClips({ReadClip(R"({"name": "idle", "wrap": "loop", "length": 1, "position.x": 0})"),
                           ReadClip(R"({"name": "walk", "wrap": "loop", "position.x": 10,
                                        "Child.rotation": {"0": 0, "0.5": 90}})"),
                           ReadClip(R"({"name": "attack", "Child.scale": {"0": 1, "0.4": 5}})")});
        animator.Behaviours<StateNotes>().at(0)->events = &events;
    }
    // Runs before the members and base classes go, so whatever the object still does finds the
    // controller and the events string.
    ~AnimatorTest() override { object.Destroy(); }

    static std::shared_ptr<AnimatorController> Read(const char* text)
    {
        return AnimatorController::FromJson(Json::ParseText(text), {.strict = true});
    }
};

TEST_F(AnimatorTest, FadesFromStateToState)
{
    Run(1);
    animator.SetBool(NameHash("moving"), true);
    EXPECT_TRUE(animator.IsInState("idle")) << "until the next step";
    Run(1);
    EXPECT_TRUE(animator.IsInState("walk"));
    // One step of 0.1 is half of the 0.2 fade, so x is midway between 0 and 10.
    EXPECT_NEAR(object.Position().x, 5, 1e-3);
    Run(5);
    EXPECT_NEAR(object.Position().x, 10, 1e-3);
    EXPECT_NEAR(animator.CurrentState().normalizedTime, 1.2, 1e-3);

    const int64_t allocations = AllocationCount();
    clock.Advance(0.1);
    world.Step();
    EXPECT_EQ(AllocationCount(), allocations);
    // After 0.7 seconds the clip is 0.2 into its second round, and 0.2 / 0.5 * 90 = 36.
    EXPECT_NEAR(child.EulerAngles().z, 36, 1e-2);

    animator.SetBool("moving", false);
    Run(1);
    EXPECT_TRUE(IsNear(child.EulerAngles(), {0, 0, 0})) << "what the new clip doesn't drive goes back";
}

TEST_F(AnimatorTest, ATriggerHoldsUntilItIsUsed)
{
    // Stays set, since kind isn't 2 yet, and is used up further down once it is.
    animator.SetTrigger("cast");
    animator.SetTrigger("attack");
    animator.SetFloat("haste", 2);
    EXPECT_EQ(Run(1), "attack.enter ");
    // Haste doubles the speed: 0.2 of the 0.4 seconds have passed, halfway from 1 to 5.
    EXPECT_NEAR(child.Scale().x, 3, 1e-3);
    animator.SetTrigger("attack");
    EXPECT_EQ(Run(2), "attack.exit attack.enter ");
    // The step before reached the end of the clip; the exit to idle takes one more.
    EXPECT_EQ(Run(1), "attack.exit ");
    EXPECT_TRUE(animator.IsInState("idle"));
    EXPECT_EQ(child.Scale().x, 1);

    animator.SetInt("kind", 2);
    Run(1);
    EXPECT_TRUE(animator.IsInState("special"));
    EXPECT_FALSE(animator.GetBool("cast"));
    object.SetActive(false);
    object.SetActive(true);
    Run(1);
    EXPECT_TRUE(animator.IsInState("idle"));
    EXPECT_EQ(child.Scale().x, 1);
}

TEST_F(AnimatorTest, AnOverrideReplacesClipsAndKeepsTheBehaviours)
{
    StateNotes* behaviour = animator.Behaviours<StateNotes>().at(0);
    auto variant = std::make_shared<AnimatorController>();
    variant->base = controller;
    variant->overrides = {{"attack", ReadClip(R"({"Child.scale": {"0": 0, "2": 8}})")}};
    animator.SetController(variant);
    EXPECT_EQ(animator.Behaviours<StateNotes>().at(0), behaviour);
    EXPECT_EQ((*animator.ClipsInUse().Find("attack"))->length, 2);

    animator.speed = 0;
    EXPECT_TRUE(animator.Play("attack", 0.25f));
    Run(2);
    // A quarter of the 2 seconds is 0.5, where the scale from 0 to 8 stands at 2. With speed 0 the
    // steps don't move it.
    EXPECT_NEAR(child.Scale().x, 2, 1e-3);
}

TEST_F(AnimatorTest, TakesOverTheClipsOfAModel)
{
    // The player sits on Middle, below the animator's object, and its clips name their targets
    // from there. Left without clips of its own, the animator uses the model's idle, which wins
    // over the clip that the model was playing.
    auto& model = child.Parent()->Add<ClipPlayer>();
    model.AddClip(ReadClip(R"({"name": "idle", "Child.position.x": 4})"));
    model.AddClip(ReadClip(R"({"name": "other", "wrap": "loop", "Child.position.x": 9})"));
    model.Play("other");
    animator.SetClips({});
    Run(3);
    EXPECT_EQ(child.Position().x, 4);
}

TEST_F(AnimatorTest, RoutinesWaitForStates)
{
    notes.StartRoutine(AnimatorExtension::TriggerWithCallback(&animator, "attack", Noting("done")));
    // Four steps play the 0.4 seconds, the fifth leaves the state, and the callback comes one step
    // later.
    EXPECT_EQ(Run(5), "attack.enter attack.exit ");
    EXPECT_EQ(Run(1), "done ");

    notes.StartRoutine(AnimatorExtension::TriggerWithCallback(&animator, "never", Noting("done")));
    animator.Destroy();
    EXPECT_EQ(Run(1), "done ");
}

TEST_F(AnimatorTest, RefusesWhatItCantRead)
{
    // In order: two references to unknown states, two badly written conditions, an unknown
    // behaviour and a misspelt field.
    for (const char* text : {R"({"states": {"a": {"next": "b"}}})", R"({"states": {"a": {"to": [{"state": "b"}]}}})",
                             R"({"states": {"a": {"when": "kind==2"}}})", R"({"states": {"a": {"when": "kind = 2"}}})",
                             R"({"states": {"a": {"behaviours": [{"type_name": "Unknown"}]}}})",
                             R"({"states": {"a": {"behaviours": [{"type_name": "StateNotes", "lable": ""}]}}})"})
        EXPECT_THROW(Read(text), Json::Error) << text;
}

} // namespace
