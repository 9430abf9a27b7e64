/*
 * Checks when routines go on, how they end and who gets their failures. The coroutines write to
 * the events of the fixture before and after their waits, and a Guard adds "~ " when its
 * coroutine's locals are destroyed, so the text shows both progress and cleanup. Tests start them
 * on an Actor, step the world and compare. A stopped routine shows its "~ " without the text that
 * would follow the wait.
 */
#include "SceneTest.h"
#include "engine/time/Awaited.h"

#include <stdexcept>

using namespace Engine;

namespace {

class Actor : public Component
{
};

// A local variable that notes when its routine ends.
struct Guard
{
    std::string& events;
    explicit Guard(std::string& events) : events(events) {}
    ~Guard() { events += "~ "; }
};

// The text alone marks the start, the text with "!" the end of the wait, and "~" the end of the
// routine. A lone "~" therefore means that it was stopped or has failed.
Routine Note(std::string* events, std::string text, Wait wait)
{
    Guard guard(*events);
    *events += text + " ";
    co_await std::move(wait);
    *events += text + "! ";
}

// Nests depth + 1 routines, of which only the innermost waits for a frame.
Routine Outer(std::string* events, int depth)
{
    Guard guard(*events);
    if (depth > 0)
        co_await Outer(events, depth - 1);
    else
        co_await NextFrame();
    *events += std::to_string(depth) + " ";
}

Routine Failing(std::string* events, bool inTheFirstStep)
{
    Guard guard(*events);
    if (!inTheFirstStep)
        co_await NextFrame();
    throw std::runtime_error("no");
}

Routine Catching(std::string* events)
{
    try {
        co_await Failing(events, false);
    } catch (const std::runtime_error& error) {
        *events += error.what();
    }
}

Routine After(std::string* events, RoutineHandle other, Engine::Awaited<> operation)
{
    co_await other;
    *events += "other ";
    co_await operation;
    *events += "operation ";
}

// Awaits routines that end without waiting. If each one resumed its caller on top of the last, so
// many would use up the stack.
Routine ManyAwaits(int* count)
{
    for (int i = 0; i < 100'000; i++)
        co_await [](int* counter) -> Routine {
            ++*counter;
            co_return;
        }(count);
}

struct RoutineTest : SceneTest
{
    Actor& actor = world.Create("actor").Add<Actor>();
};

TEST_F(RoutineTest, WaitsEndInTheOrderInWhichTheyWereStarted)
{
    bool ready = false;
    actor.StartRoutine(Note(&events, "seconds", Seconds(0.1)));
    actor.StartRoutine(Note(&events, "end", EndOfFrame()));
    actor.StartRoutine(Note(&events, "until", Until([&] { return ready; })));
    actor.StartRoutine(Note(&events, "frame", NextFrame()));
    actor.StartRoutine(Note(&events, "fixed", NextFixedStep()));
    EXPECT_EQ(TakeEvents(), "seconds end until frame fixed ") << "at once up to the first wait";

    // 0.01 is too short for a fixed step. The second step brings the time to 0.02, and the first
    // one is due.
    EXPECT_EQ(Step(0.01), "frame! ~ end! ~ ") << "no fixed step yet";
    EXPECT_EQ(Step(0.01), "fixed! ~ ");
    ready = true;
    // 0.1 seconds have now passed and the condition holds as well. Both end in one frame, in the
    // order of their starts.
    EXPECT_EQ(Step(0.08), "seconds! ~ until! ~ ");
}

TEST_F(RoutineTest, SecondsFollowTheTimeScale)
{
    clock.timeScale.Set("slow", 0.5);
    actor.StartRoutine(Note(&events, "a", Seconds(1)));
    for (int i = 0; i < 19; i++)
        Step(0.1);
    // 19 * 0.1 * 0.5 = 0.95 seconds, still short of 1. The "a " of the start went with the first
    // Step.
    EXPECT_EQ(events, "");
    EXPECT_EQ(Step(0.1), "a! ~ ");
}

TEST_F(RoutineTest, AwaitedRoutinesArePartOfTheirs)
{
    const RoutineHandle routine = actor.StartRoutine(Outer(&events, 2));
    EXPECT_TRUE(routine.IsRunning());
    // One frame is enough for the whole chain, as each end resumes the caller within the same
    // step.
    EXPECT_EQ(Step(), "0 ~ 1 ~ 2 ~ ");
    EXPECT_FALSE(routine.IsRunning());

    const RoutineHandle stopped = actor.StartRoutine(Outer(&events, 2));
    stopped.Stop();
    stopped.Stop();
    // Stopping the outer one destroys all three from the wait on, so no depth is written. The
    // second Stop finds nothing left.
    EXPECT_EQ(TakeEvents(), "~ ~ ~ ") << "each once";
    EXPECT_EQ(Step(), "");

    int count = 0;
    actor.StartRoutine(ManyAwaits(&count));
    EXPECT_EQ(count, 100'000);
}

TEST_F(RoutineTest, FailuresReachWhoAwaitsOrTheLog)
{
    std::string log;
    const LogSink sink = SetLogSink([&](LogLevel, std::string_view text) { log += text; });
    actor.StartRoutine(Catching(&events));
    // The locals of the failing routine are gone before its caller catches the error, and what is
    // caught isn't logged.
    EXPECT_EQ(Step(), "~ no");
    EXPECT_EQ(log, "");
    // Nobody awaits this one, so the error goes to the log, and StartRoutine returns normally with
    // a handle that is already over.
    EXPECT_FALSE(actor.StartRoutine(Failing(&events, true)).IsRunning());
    EXPECT_EQ(log, "a routine failed: no");

    const auto failing = Until([]() -> bool { throw std::runtime_error("unknown"); });
    actor.StartRoutine(Note(&events, "a", failing));
    actor.StartRoutine(Note(&events, "b", NextFrame()));
    TakeEvents();
    // The condition throws, which ends "a" without its "a!", and "b" still gets its turn.
    EXPECT_EQ(Step(), "~ b! ~ ");
    SetLogSink(sink);
}

TEST_F(RoutineTest, WaitsForOthersAlsoIfTheyAreStopped)
{
    const RoutineHandle other = actor.StartRoutine(Note(&events, "a", Seconds(100)));
    // The routine gets a copy. Calling this one ends the wait there because copies share their
    // state.
    const Engine::Awaited<> operation;
    actor.StartRoutine(After(&events, other, operation));
    TakeEvents();
    EXPECT_EQ(Step(), "");
    other.Stop();
    // Stopping counts as an end for those who wait, though they go on only in the next step.
    EXPECT_EQ(Step(), "~ other ");
    operation();
    EXPECT_EQ(Step(), "operation ");
    actor.StartRoutine(After(&events, other, operation));
    EXPECT_EQ(TakeEvents(), "other operation ") << "what is over isn't waited for";
}

TEST_F(RoutineTest, EndWithTheirObject)
{
    const auto start = [&](Actor& owner, const char* name) {
        return owner.StartRoutine(Note(&events, name, NextFrame()));
    };
    Actor& child = world.Create("child", &actor.Object()).Add<Actor>();
    Actor& free = world.Create("free").Add<Actor>();
    start(actor, "a");
    start(child, "b");
    start(free, "c");
    TakeEvents();
    actor.SetEnabled(false);
    // No "~" appears, so the routines are still running.
    EXPECT_EQ(TakeEvents(), "") << "disabling the component alone changes nothing";
    actor.Object().SetActive(false);
    // The routine of the child ends too, since its object is inactive along with its parent.
    EXPECT_EQ(TakeEvents(), "~ ~ ");
    EXPECT_EQ(Step(), "c! ~ ");

    const LogSink sink = SetLogSink([](LogLevel, std::string_view) {});
    EXPECT_FALSE(start(actor, "a").IsRunning()) << "not on an inactive object";
    SetLogSink(sink);
    actor.Object().SetActive(true);
    TakeEvents();

    start(actor, "a");
    start(child, "b");
    const RoutineHandle other = start(free, "c");
    child.StopRoutines();
    EXPECT_EQ(TakeEvents(), "a b c ~ ");
    actor.Object().Destroy();
    // Destroying the component alone ends its routines as well.
    free.Destroy();
    EXPECT_FALSE(other.IsRunning());
    EXPECT_EQ(TakeEvents(), "~ ~ ");
    EXPECT_EQ(Step(), "");
}

Routine StopItself(std::string* events, Actor* owner)
{
    Guard guard(*events);
    co_await NextFrame();
    // Stops the routine that is running at this moment. Its frame can't be freed under it, so it
    // goes on to its next wait and ends there.
    owner->StopRoutines();
    owner->Object().SetActive(false);
    *events += "still here ";
    co_await NextFrame();
    *events += "never ";
}

TEST_F(RoutineTest, MayStopThemselves)
{
    actor.StartRoutine(StopItself(&events, &actor));
    EXPECT_EQ(Step(), "still here ~ ");
    actor.Object().SetActive(true);
    // Switching the object on again doesn't bring its routines back.
    EXPECT_EQ(Step(), "");

    // A condition that stops its own routine.
    actor.StartRoutine(Note(&events, "a", Until([this] {
        // The routine is stopped while its own condition is being asked, so the true that follows
        // must not resume it.
        actor.StopRoutines();
        return true;
    })));
    EXPECT_EQ(Step(), "a ~ ");
}

} // namespace
