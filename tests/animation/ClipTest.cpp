/*
 * Tests clips and the ClipPlayer that plays them: sampled values, error messages, offsets, the
 * queue, pausing, events and callbacks. Clips are written as JSON, mostly stepped by tenths of a
 * second, and the pose is compared with values worked out from the keys. Events in a clip name
 * methods of EventNotes, which append to the string that Step and Run return.
 */
#include "AnimationTest.h"
#include "animation/AnimatedProperty.h"
#include "animation/AnimatorExtension.h"
#include "engine/scene/ComponentClass.h"

using namespace Engine;
using namespace Tzor::Trevane;

namespace {

struct Badge : Asset
{
    static constexpr std::string_view KIND = "badge";
};

struct Lamp : Component
{
    Color tint;
    AssetRef<Badge> badge;
};

const ComponentClasses<EventNotes> notesClass;
// Each entry gives a property its name in clips and the setter through which a clip writes it.
const AnimatedProperties<Lamp> animatedLamp = {
    {"tint", &Lamp::tint, [](Lamp& lamp, const Color& value) { lamp.tint = value; }},
    {"badge", &Lamp::badge, [](Lamp& lamp, AssetRef<Badge> value) { lamp.badge = value; }},
};

struct ClipTest : AnimationTest
{
    ClipPlayer& player = object.Add<ClipPlayer>();

    ClipState& Add(const char* name, const std::string& text) { return player.AddClip(ReadClip(text), name); }
    float X() const { return object.Position().x; }
};

TEST_F(ClipTest, DrivesPropertiesWholeAndInParts)
{
    const AssetResolver before = SetAssetResolver([](std::string_view id, std::string_view) {
        auto badge = std::make_shared<Badge>();
        badge->name = id;
        return badge;
    });
    auto& lamp = child.Add<Lamp>();
    object.SetPosition({1, 2, 3});
    child.SetPosition({1, 2, 3});
    const auto clip = ReadClip(R"({
        "position": {"0": [0, 0], "2": "8 4 in"}, "scale": {"0": 1, "1": 3}, "rotation": {"0": 0, "2": 360},
        "Child.position.y": [[0, 0], [2, 10]], "Middle/Child.tint": {"0": "#000000", "2": "#ff000000 linear"},
        "Child.badge": {"0": "one", "1": "two", "1.5": "three"}, "Middle.active": {"0": true, "1.2": false},
        "Absent.scale": 0})");
    EXPECT_EQ(clip->length, 2);
    // Halfway to the keys at 2, the ease "in" has covered a quarter: 8 and 4 give 2 and 1, while
    // z, which has no key, stays 3. A single number scales all axes or turns around z. The badge
    // switches at its key without blending.
    clip->Sample(object, 1);
    EXPECT_TRUE(IsNear(object.Position(), {2, 1, 3}));
    EXPECT_TRUE(IsNear(object.Scale(), {3, 3, 3}));
    EXPECT_TRUE(IsNear(object.EulerAngles(), {0, 0, 180}));
    EXPECT_TRUE(IsNear(child.Position(), {1, 5, 3}));
    EXPECT_EQ(lamp.tint.ToHex(), "#80000080");
    EXPECT_EQ(lamp.badge.Get()->name, "two");
    EXPECT_TRUE(child.IsActive());
    // Past the end the last values hold, and the inactive Middle takes its child with it.
    clip->Sample(object, 5);
    EXPECT_FALSE(child.IsActive());
    SetAssetResolver(before);
}

TEST_F(ClipTest, RefusesWhatItCantRead)
{
    for (const auto& [text, reason] : std::vector<std::pair<const char*, const char*>>{
             {R"({"Panel.scael": 1})", R"(did you mean "scale")"},
             {R"({"scale": {"0": "1 out-bak"}})", R"(scale.0: unknown ease "out-bak")"},
             {R"({"scale": {"0": [1, 2, 3, 4]}})", "4 numbers"},
             {R"({"scale.w": 1})", "no such part"},
             {R"({"scale": {}})", "no keys"},
             {R"({"wrap": "forever"})", "wrap"}}) {
        try {
            ReadClip(text);
            ADD_FAILURE() << text;
        } catch (const Json::Error& error) {
            EXPECT_NE(std::string(error.what()).find(reason), std::string::npos) << error.what();
        }
    }
}

TEST_F(ClipTest, AnOffsetCountsFromWhereTheObjectBelongs)
{
    object.SetPosition({5, 5, 0});
    Add("out", R"({"offset.x": {"0": 0, "0.2": -20}})");
    Add("in", R"({"offset.x": {"0": -20, "0.2": 0}})");
    player.Play("out");
    Run(3);
    EXPECT_NEAR(X(), -15, 1e-4);
    // The offset counts from the resting 5, not from the -15 where the first clip left the object;
    // otherwise x would end at -15.
    player.Play("in");
    Run(1);
    object.SetPosition({X(), 9, 0}); // as a layout would
    Run(2);
    EXPECT_TRUE(IsNear(object.Position(), {5, 9, 0}));
}

TEST_F(ClipTest, PlaysQueuesAndKeepsTheLastPose)
{
    Add("a", R"({"position.x": {"0": 10, "0.3": 13}})");
    ClipState& b = Add("b", R"({"position.x": {"0": 20, "1": 30}})");
    EXPECT_FALSE(player.Play("c"));
    player.Play("a");
    player.Queue("b");
    EXPECT_EQ(X(), 10) << "at once";
    Run(2);
    EXPECT_NEAR(X(), 12, 1e-4);
    Run(1);
    EXPECT_TRUE(player.IsPlaying("b"));
    b.speed = 5;
    // At speed 5 a step covers 0.5 seconds, so two steps finish the clip and the other three show
    // that its last pose stays.
    Run(5);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_EQ(X(), 30);

    b.speed = -5;
    player.Play("b");
    player.Queue("b");
    Run(1);
    EXPECT_NEAR(X(), 25, 1e-4) << "backward from its end";
    player.Play("a");
    Run(9);
    EXPECT_EQ(X(), 13) << "cutting in forgets the queue";
}

TEST_F(ClipTest, PausesWithItsComponentAndStartsAnewWithItsObject)
{
    player.clips = {nullptr, ReadClip(R"({"name": "idle", "position.x": {"0": 0, "1": 10}})")};
    player.clip = player.clips[1];
    // Play is never called in this test: the copy starts its clip by itself.
    auto& copy = *world.Copy(object).Get<ClipPlayer>();
    EXPECT_EQ(copy.Count(), 2);
    Run(2);
    copy.SetEnabled(false);
    Run(2);
    copy.SetEnabled(true);
    Run(1);
    EXPECT_NEAR(copy.Object().Position().x, 3, 1e-4);
    copy.Object().SetActive(false);
    Run(1);
    copy.Object().SetActive(true);
    Run(1);
    EXPECT_NEAR(copy.Object().Position().x, 1, 1e-4);
}

TEST_F(ClipTest, SendsEveryEventOnceARound)
{
    // The last event sets the length to 0.125, and the two steps reach 0.32. A loop is then 0.07
    // into its third round. Ping-pong runs back from 0.125 to 0.25 with the events reversed, sends
    // those at the turning points once, and is then 0.07 into its third pass.
    for (const auto& [wrap, expected] : {std::pair{"once", "ping 3 open end "},
                                         {"clamp", "ping 3 open end "},
                                         {"loop", "ping 3 open end ping 3 open end ping 3 open "},
                                         {"ping-pong", "ping 3 open end open 3 ping 3 open "}}) {
        Add("clip", fmt::format(R"({{"wrap": "{}", "events": {{"0": "Ping", "0.05": ["Count 2", "Say open"],
                                                             "0.125": "Say end"}}}})",
                                wrap));
        player.Play("clip");
        EXPECT_EQ(Step(0.02) + "|", "ping |");
        EXPECT_EQ("ping " + Step(0.3), expected) << wrap;
    }
}

TEST_F(ClipTest, AnEventMayPlayAgainOrDestroyTheObject)
{
    Add("clip", R"({"position.x": {"0": 0, "0.2": 2}, "events": {"0.2": ["Ping", "Say after"]}})");
    // Played again from within its own event, the clip still sends the rest of that key's list.
    // Two steps make a round, so four give two.
    notes.then = [&] { player.Play("clip"); };
    player.Play("clip");
    EXPECT_EQ(Run(4), "ping after ping after ");
    notes.then = [&] { object.Destroy(); };
    EXPECT_EQ(Run(4), "ping ");
}

TEST_F(ClipTest, CallsBackAfterClipsThatEnd)
{
    Add("once", R"({"position.x": {"0": 0, "0.2": 2}})");
    Add("loop", R"({"wrap": "loop", "position.x": {"0": 7, "1": 8}})");
    // A looping clip never ends and an absent one never starts, so the callback comes at once,
    // without a step, and nothing is left playing.
    for (const char* name : {"loop", "absent", ""}) {
        notes.StartRoutine(AnimatorExtension::PlayWithCallback(&player, name, Noting("done")));
        EXPECT_EQ(TakeEvents(), "done ") << name;
        EXPECT_FALSE(player.IsPlaying());
    }
    notes.StartRoutine(AnimatorExtension::PlayWithCallback(&player, "once", Noting("done")));
    // Two steps reach the end of the clip, but the callback waits for the third.
    EXPECT_EQ(Run(2), "");
    EXPECT_EQ(Run(1), "done ");

    AnimatorExtension::SampleAtTime(&player, "once", 0.05f);
    // The step shows that sampling doesn't start playback, which would have moved x past 0.5.
    Run(1);
    EXPECT_NEAR(X(), 0.5, 1e-4);
}

} // namespace
