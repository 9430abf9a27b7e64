// Measures every sound as the game gets it: out of its bundle, and decoded.

#include "assets/AssetBundle.h"
#include "assets/AssetLibrary.h"
#include "engine/File.h"
#include "sound/AudioClip.h"
#include "support/Folders.h"
#include "synth/Recipe.h"
#include "synth/Samples.h"
#include "json/Json.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <numeric>

using namespace Synth;

namespace {

// The clip's values are interleaved, so value i belongs to channel i % channels: in stereo, 0, 2,
// 4 go to the first channel and 1, 3, 5 to the second. Dividing by 32768 maps 16 bits to -1 up to
// just below 1.
Samples Decode(const Engine::AudioClip& clip)
{
    // The reader must fill the whole buffer. Values it left out would stay 0 and be measured as
    // silence.
    std::vector<int16_t> decoded(clip.Frames() * clip.Channels());
    EXPECT_EQ(Engine::AudioClip::Reader(clip).Read(decoded), decoded.size());
    Samples samples(clip.Channels());
    for (size_t i = 0; i < decoded.size(); ++i)
        samples[i % samples.size()].push_back(decoded[i] / 32768.f);
    return samples;
}

// A click is a bend in the wave that is sharper than all others nearby.
void ExpectNoClickAtTheSeam(const Channel& loop)
{
    // The second difference of three neighbours: 0 on a straight line such as 0.1, 0.2, 0.3, but
    // 0.5 for a jump such as 0, 0, 0.5.
    const auto bend = [&](std::ptrdiff_t at) {
        // Wraps around the loop, so -1 is the last sample and the wave is measured as it sounds
        // when it repeats. The loop must be longer than the 1/20 s that is looked at on each side.
        const auto sample = [&](std::ptrdiff_t i) { return loop[(i + loop.size()) % loop.size()]; };
        return std::abs(sample(at - 1) - 2 * sample(at) + sample(at + 1));
    };
    float nearby = 0;
    // Starts at 2 to keep the seam itself out of the comparison: only bend(-1) and bend(0) use
    // samples from both sides of it.
    for (std::ptrdiff_t at = 2; at < SAMPLE_RATE / 20; ++at)
        nearby = std::max({nearby, bend(at), bend(-at)});
    EXPECT_LE(std::max(bend(-1), bend(0)), 1.5f * nearby);
}

void ExpectAsWritten(const Recipe& recipe, const Samples& samples)
{
    EXPECT_LT(PeakDecibels(samples), -1);
    // A loop is measured by its mean, a sound that plays once by its loudest moment, since silence
    // around a short sound would pull its mean down.
    EXPECT_NEAR(recipe.loop > 0 ? MeanLoudness(samples) : LoudestMoment(samples), recipe.level, 1.5);
    for (const Channel& channel : samples) {
        EXPECT_NEAR(std::accumulate(channel.begin(), channel.end(), 0.0) / channel.size(), 0, 0.002) << "an offset";
        if (recipe.loop > 0) {
            // A loop must have exactly the written length, to the sample, while other sounds have
            // no length to compare with here.
            EXPECT_EQ(channel.size(), FramesIn(recipe.loop));
            ExpectNoClickAtTheSeam(channel);
        } else {
            // A sound that plays once starts from silence and returns to it, so its first and last
            // samples must be close to 0. The start may be ten times as far off as the end.
            EXPECT_LT(std::abs(channel.front()), 0.02f) << "it begins with a click";
            EXPECT_LT(std::abs(channel.back()), 0.002f) << "it ends with a click";
        }
    }
    if (recipe.loop > 0) {
        // The level of a loop is checked only as a mean, which would hide a single loud moment.
        EXPECT_LT(LoudestMoment(samples) - MeanLoudness(samples), 8) << "something sticks out of a loop";
    }
}

} // namespace

TEST(PackedSoundsTest, AreAsLoudAsWrittenAndNeitherClipNorClick)
{
    Engine::AssetLibrary assets;
    const std::filesystem::path content = SourcePath("content");
    int measured = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(content)) {
        // The shared pieces are read into each book below, so their file isn't measured by itself.
        if (file.path().extension() != ".sounds" || file.path().filename() == "common.sounds")
            continue;
        const std::filesystem::path folder = file.path().parent_path().lexically_relative(content);
        // A new book for each file, with the shared pieces first: a recipe can use only what
        // stands above it.
        RecipeBook book;
        book.Read(Engine::ReadFile(content / "pieces/common.sounds").value());
        book.Read(Engine::ReadFile(file.path()).value());
        for (const Recipe& recipe : book.sounds)
            for (int variant = 1; variant <= recipe.variants; ++variant, ++measured) {
                // The first variant has the plain name and later ones a number: hit.ogg,
                // hit-2.ogg, hit-3.ogg.
                const std::string name = recipe.name + (variant > 1 ? fmt::format("-{}", variant) : "") + ".ogg";
                // Sounds in the resources folder are loaded by their bare name, all others by
                // their folder within content.
                const std::string id = folder == "resources" ? name : std::string(folder / name);
                SCOPED_TRACE(id);
                const auto clip = assets.Load<Engine::AudioClip>(id);
                ASSERT_TRUE(clip);
                ExpectAsWritten(recipe, Decode(*clip));
            }
    }
    // Without this, the test would pass if the search found no recipes at all.
    EXPECT_GT(measured, 0);
}

// The client finds the sounds of a unit's arrival and death by the unit's id. But the sounds of its blows and hits are
// heard only if an effect names them.
TEST(PackedSoundsTest, OfBlowsAreAllPlayedByAnEffect)
{
    Engine::AssetLibrary assets;
    // The text of all prefabs in one string, since it doesn't matter which effect names a sound.
    std::string effects;
    const auto bundle = assets.OpenBundle("fx_bundle");
    for (const std::string& entry : bundle->Names())
        if (entry.ends_with(".prefab"))
            effects += bundle->Read(entry).value();

    RecipeBook book;
    book.Read(Engine::ReadFile(SourcePath("content/pieces/common.sounds")).value());
    for (const char* kind : {"troops", "spells", "buildings"})
        book.Read(
            Engine::ReadFile(SourcePath(fmt::format("content/audio_bundle/Events/General/Characters/{}.sounds", kind)))
                .value());
    int blows = 0;
    for (const Recipe& sound : book.sounds)
        if (sound.name.ends_with("_attack") || sound.name.ends_with("_hit")) {
            // The closing quote makes the whole name match: a sound x_hit isn't found in
            // AudioEvent_x_hit_big".
            EXPECT_NE(effects.find(fmt::format("AudioEvent_{}\"", sound.name)), effects.npos) << sound.name;
            ++blows;
        }
    EXPECT_GT(blows, 20);
}

// Music that is too short starts again before its time is over; music that is too long never reaches its end.
TEST(PackedSoundsTest, FillTheTimeThatTheBattlesClockGivesThem)
{
    Engine::AssetLibrary assets;
    // A clip that can't be loaded counts as 0 seconds, so it fails the comparisons below instead
    // of crashing.
    const auto secondsOf = [&](const char* music) {
        const auto clip = assets.Load<Engine::AudioClip>(fmt::format("audiostream_bundle/Music/{}.ogg", music));
        return clip ? clip->Length() : 0;
    };
    const Json::Value modes =
        Json::ParseText(Engine::ReadFile(SourcePath("content/gamedata/battlemodes.json")).value());
    for (const Json::Value& mode : modes.at("items").as_array()) {
        const std::string_view id = mode.at("id").as_string();
        if (id.starts_with("TESTING"))
            continue;
        SCOPED_TRACE(id);
        const double lastMinute = mode.at("et").to_number<double>();
        // If rt were 180 and et 60, this music would have to last at least 120 s. It may be
        // longer, unlike the others, which must match to 0.01 s.
        EXPECT_GE(secondsOf("battle") + 0.01, mode.at("rt").to_number<double>() - lastMinute) << "it repeats itself";
        // The two pieces share the time et equally: with et at 60, each lasts 30 s, whatever its
        // name says.
        EXPECT_NEAR(secondsOf("60_seconds"), lastMinute / 2, 0.01);
        EXPECT_NEAR(secondsOf("30_seconds"), lastMinute / 2, 0.01);
        EXPECT_NEAR(secondsOf("sudden_death"), mode.at("ol").to_number<double>(), 0.01);
    }
}
