/*
 * Renders short recipes and scores written in the tests themselves, and measures the samples or
 * the error that comes out. Most tests go through one helper that reads a text into a new book and
 * renders its last sound, so no files are needed and no test depends on another. Pitch is measured
 * by counting waves, loudness with the same functions that check the packed sounds.
 */
#include "synth/Render.h"

#include <gmock/gmock.h>

#include <numbers>

using namespace Synth;

namespace {

Samples RenderText(const std::string& text, int variant = 0, const std::string& score = {})
{
    RecipeBook book;
    book.Read(text);
    // Every score that the recipe asks for gets the same text, whatever its name, so "score x"
    // works without a file.
    return Render(book, book.sounds.back(), variant, [&](const std::string&) { return score; });
}

// Counts the waves that begin within a quarter of a second: 220 rises make 880 Hz. Results are
// multiples of 4, hence the tolerance of 5 in the tests. A sound that ends too early makes at()
// throw.
double HertzAt(const Channel& samples, double from)
{
    int rises = 0;
    for (size_t i = FramesIn(from); i < FramesIn(from + 0.25); ++i)
        rises += samples.at(i) < 0 && samples.at(i + 1) >= 0;
    return rises * 4;
}

} // namespace

TEST(RecipeTest, MeasuresTheStandardsReferenceTone)
{
    Channel tone(SAMPLE_RATE);
    for (int i = 0; i < SAMPLE_RATE; ++i)
        tone[i] = static_cast<float>(std::sin(2 * std::numbers::pi * 997 * i / SAMPLE_RATE));
    // A full-scale sine at 997 Hz in one channel measures -3.01. The same tone in two channels has
    // twice the power, which adds 3 dB and gives about 0.
    EXPECT_NEAR(MeanLoudness({tone}), -3.01, 0.15);
    EXPECT_NEAR(LoudestMoment({tone, tone}), 0, 0.15);
}

TEST(RecipeTest, PlacesAndTransposesNotesThroughPieces)
{
    const Samples sound = RenderText("piece two\n sine A4,F#5 .2 every=.25 shape=hold # a comment\n"
                                     "sound s level=-18\n use two at=.5 shift=12 stretch=2\n");
    // The piece starts at 0.5 s. Its stretch of 2 turns the step of 0.25 s into 0.5 and the length
    // of 0.2 s into 0.4, so the notes sound from 0.5 to 0.9 and from 1.0 to 1.4. Twelve semitones
    // double A4 from 440 to 880 Hz and F#5 from 740 to 1480.
    EXPECT_EQ(HertzAt(sound[0], 0.2), 0);
    EXPECT_NEAR(HertzAt(sound[0], 0.55), 880, 5);
    EXPECT_NEAR(HertzAt(sound[0], 1.05), 1480, 5);
    EXPECT_NEAR(sound[0].size(), FramesIn(1.4), FramesIn(0.03));
    EXPECT_NEAR(LoudestMoment(sound), -18, 0.01);
}

TEST(RecipeTest, GivesEachVariantTheSameBytesEveryTime)
{
    // Noise and scatter both depend on chance, so this recipe would show a random source that
    // isn't seeded by the variant alone.
    const std::string text = "sound s\n noise 900 .1 repeat=3 scatter=.1\n";
    EXPECT_EQ(EncodeOgg(RenderText(text)), EncodeOgg(RenderText(text)));
    EXPECT_NE(RenderText(text), RenderText(text, 1));
}

// If the flute (program 73) were transposed too, rendering would fail: it can't play an octave lower.
TEST(RecipeTest, TransposesOnlyTheVoiceOfAScoreThatSaysSo)
{
    EXPECT_NO_THROW(RenderText("sound s\n score x", 0,
                               "X:1\nM:4/4\nL:1/4\nQ:1/4=120\nK:C\n"
                               "V:1\n%%MIDI program 60\n%%MIDI transpose -12\nCDEF|\n"
                               "V:2\n%%MIDI program 73\nCDEF|\n"));
}

TEST(RecipeTest, NamesTheLineOfAMistake)
{
    const std::string head = "X:1\nM:4/4\nL:1/4\nQ:1/4=120\nK:C\n";
    // Recipe, score, expected line and a part of the message. Lines count from 1 and include empty
    // ones. A mistake in a score is reported at the recipe's line that plays it. In the case with
    // loop=5, eight quarter notes at 120 a minute last 4.0 s, which doesn't fill the loop.
    const std::vector<std::tuple<std::string, std::string, int, std::string>> cases{
        {"sine 440 1", "", 1, "sound, piece or defaults"},
        {"sound a\n\n kazoo 440 1", "", 3, "a timbre"},
        {"sound a\n sine H4 1", "", 2, "H4"},
        {"sound a\n sine 440", "", 2, "TIMBRE PITCH LENGTH"},
        {"sound a\n sine 440 1 gian=3", "", 2, "gian=3"},
        {"sound a\n sine 440 1 repeat=1e9", "", 2, "from 1 to 500"},
        {"sound a\n use a", "", 2, "stands above"},
        {"sound a\n sine 440 1\nsound a", "", 3, "a new name"},
        {"sound a\nsound b\n sine 440 1", "", 1, "no layers"},
        {"sound a\n score x", head + "CDEF|CDE|CDEF|\n", 2, "time units"},
        {"sound a loop=5\n score x", head + "CDEF|CDEF|\n", 2, "lasts 4.0 s"},
        {"sound a\n score x", head + "%%MIDI program 73\nCDEF|B,CDE|\n", 2, "B3 is beyond the flute"},
        {"sound a\n score x", head + "%%MIDI program 125\nCDEF|\n", 2, "program 125"},
    };
    for (const auto& [text, score, line, hint] : cases)
        try {
            RenderText(text, 0, score);
            // Reached only if nothing was thrown, so a mistake that goes unnoticed fails too.
            ADD_FAILURE() << text;
        } catch (const RecipeError& error) {
            EXPECT_EQ(error.line, line) << text;
            EXPECT_THAT(error.what(), testing::HasSubstr(hint));
        }
}
