/*
 * Steps a test world frame by frame and compares the text its components and listeners write with
 * the order expected. Drummer receives the repeating and delayed calls, Performer the component
 * hooks, and PhaseNote the phases of the frame. They all append to the events string of the
 * fixture, which Step hands over and empties, so each check sees only what came since the last
 * one.
 */
#include "SceneTest.h"

#include <array>

using namespace Engine;

namespace {

class Drummer : public Component
{
public:
    std::string* events = nullptr;
    // Runs inside the beat, so a test can stop or restart the call while it is being delivered.
    std::function<void()> then = [] {};

    void OnBeat()
    {
        *events += "beat ";
        then();
    }
    void OnHalfBeat() { *events += "half "; }
};

struct FrameTest : SceneTest
{
    Drummer& drummer = world.Create("drummer").Add<Drummer>();

    FrameTest() { drummer.events = &events; }
};

TEST_F(FrameTest, RepeatingCallsDeliverEveryInterval)
{
    drummer.Repeat(&Drummer::OnBeat, 0, 0.1);
    drummer.Repeat(&Drummer::OnHalfBeat, 0.05, 0.1);
    // Beats are due at 0, 0.1, 0.2 and so on, half beats at 0.05, 0.15 and 0.25. The steps end at
    // 0.04, 0.24, 0.25 and 0.31.
    EXPECT_EQ(Step(0.04), "beat ");
    EXPECT_EQ(Step(0.2), "half beat half beat ") << "in the order of their times";
    EXPECT_EQ(Step(0.01), "half ");
    drummer.Object().SetActive(false);
    EXPECT_EQ(Step(0.06), "beat ") << "goes on on an inactive object";

    EXPECT_TRUE(drummer.IsRepeating(&Drummer::OnBeat));
    drummer.then = [&] { drummer.StopRepeating(&Drummer::OnBeat); };
    // The step runs from 0.31 to 0.61: half at 0.35, the beat at 0.4 that stops itself, then
    // halves at 0.45 and 0.55.
    EXPECT_EQ(Step(0.3), "half beat half half ");
    EXPECT_FALSE(drummer.IsRepeating(&Drummer::OnBeat));

    drummer.Object().Destroy();
    EXPECT_EQ(Step(0.1), "");
    EXPECT_EQ(Step(0.1), "");
}

TEST_F(FrameTest, ARepeatingCallMayStartItselfAnew)
{
    drummer.then = [&] {
        drummer.StopRepeating(&Drummer::OnBeat);
        drummer.Repeat(&Drummer::OnBeat, 0, 0.2);
    };
    // The new call is due at once, yet it must wait for the next frame. Delivered in the same one,
    // it would start itself again without end.
    drummer.Repeat(&Drummer::OnBeat, 0, 0);
    EXPECT_EQ(Step(0.1), "beat ");
    EXPECT_EQ(Step(0.1), "beat ");
}

TEST_F(FrameTest, LongFramesAreCutShort)
{
    drummer.Repeat(&Drummer::OnBeat, 0.1, 0.1);
    // The frame counts as 1/3 of a second, which leaves room for the beats at 0.1, 0.2 and 0.3
    // only. The real time stays readable as 500.
    EXPECT_EQ(Step(500), "beat beat beat ");
    EXPECT_DOUBLE_EQ(clock.FrameTime(), 1.0 / 3);
    EXPECT_DOUBLE_EQ(clock.RealFrameTime(), 500);
    clock.timeScale.Set("pause", 0);
    EXPECT_EQ(Step(0.3), "");
    EXPECT_EQ(clock.FrameTime(), 0);
}

TEST_F(FrameTest, DelayedCallsComeOnce)
{
    drummer.CallAfter(0.1, &Drummer::OnBeat);
    drummer.CallAfter(0.05, [&] { events += "first "; });
    drummer.CallAfter(0.1, &Drummer::OnHalfBeat);
    // Also drops a delayed call of that method, so no half beat comes.
    drummer.StopRepeating(&Drummer::OnHalfBeat);
    EXPECT_EQ(Step(0.3), "first beat ");
    EXPECT_EQ(Step(0.3), "");
}

TEST_F(FrameTest, TimeScalesMultiplyAndEndApart)
{
    clock.timeScale.Set("replay", 2);
    clock.timeScale.Set("effect", 0.25);
    Step(0.1);
    // 0.1 * 2 * 0.25 = 0.05.
    EXPECT_NEAR(clock.FrameTime(), 0.05, 1e-9);
    clock.timeScale.Set("pause", 0);
    clock.timeScale.Remove("effect");
    // The pause alone makes the product 0, and the replay's 2 is still there once it is removed.
    EXPECT_EQ(clock.timeScale.Value(), 0);
    clock.timeScale.Remove("pause");
    EXPECT_EQ(clock.timeScale.Value(), 2);
}

struct PhaseNote : Tracked
{
    std::string* events = nullptr;
    std::string name;
    void OnPhase() { *events += name + " "; }
};

class Performer : public Component
{
public:
    std::string* events = nullptr;

private:
    void OnStart() override { *events += "start "; }
    void OnFixedUpdate() override { *events += "fixed "; }
    void OnUpdate() override { *events += "update "; }
    void OnLateUpdate() override { *events += "late "; }
};

// Takes everything by value or pointer, because the coroutine goes on long after the call that
// started it has returned.
Routine Wake(std::string* events, Wait wait, std::string text)
{
    co_await std::move(wait);
    *events += text;
}

TEST_F(FrameTest, KeepsItsOrder)
{
    std::array<PhaseNote, static_cast<size_t>(FramePhase::COUNT)> notes;
    // Indexed by the number of the phase, so it needs a name for each phase before COUNT, in the
    // order of the enum.
    constexpr std::array NAMES = {"platform",  "pointer", "queue",   "layout", "animation",
                                  "particles", "globals", "cameras", "gui"};
    for (size_t i = 0; i < notes.size(); i++) {
        notes[i].events = &events;
        notes[i].name = NAMES[i];
        world.At(static_cast<FramePhase>(i)).Add({&notes[i], &PhaseNote::OnPhase});
    }
    world.Create("performer").Add<Performer>().events = &events;
    drummer.Repeat(&Drummer::OnBeat, 0, 1);
    // Started in reverse of the order in which they go on: the place in the frame counts, not the
    // start.
    drummer.StartRoutine(Wake(&events, EndOfFrame(), "end "));
    drummer.StartRoutine(Wake(&events, NextFrame(), "routine "));
    drummer.StartRoutine(Wake(&events, NextFixedStep(), "routine-fixed "));
    // The layout phase comes twice, once after the starts and once after the late updates and
    // particles, so that late changes are laid out before drawing.
    EXPECT_EQ(Step(), "platform pointer queue start layout fixed routine-fixed update beat routine "
                      "animation late particles layout globals cameras gui end ");
}

} // namespace
