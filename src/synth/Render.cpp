/*
 * Mixes the layers of a recipe, then adds reverberation, removes rumble, folds or trims, and last
 * applies a gain that is measured on the result of all that. Performance mixes in its constructor:
 * it follows pieces recursively and hands each layer the placing summed up so far. All random
 * values of a mix come from one Dice, so an additional draw changes the notes after it.
 */
#include "synth/Render.h"

#include "synth/Filter.h"
#include "synth/Note.h"
#include "synth/Score.h"

#include <fmt/format.h>

namespace Synth {

namespace {

// When and how a layer is played. Includes the placing of the piece that contains the layer.
struct Placing
{
    float at = 0;    // seconds
    float gain = 0;  // decibels
    float shift = 0; // semitones
    float stretch = 1;
    float pan = 0; // from -1 (left) to 1
};

// Each step of the loop can be undone, so two variants of one name never get the same seed.
// Unsigned overflow simply wraps.
uint32_t SeedOf(std::string_view name, int variant)
{
    uint32_t seed = 2166136261u + variant;
    for (const unsigned char letter : name)
        seed = (seed ^ letter) * 16777619u;
    return seed;
}

// Lengthens the channel with silence where needed, so sounds can be added in any order.
void AddAt(Channel& into, size_t start, const Channel& added, float gain)
{
    into.resize(std::max(into.size(), start + added.size()));
    for (size_t i = 0; i < added.size(); ++i)
        into[start + i] += gain * added[i];
}

class Performance
{
public:
    Performance(const RecipeBook& book, const Recipe& recipe, int variant, const ScoreReader& readScore)
        : mix(static_cast<size_t>(recipe.channels)), book(book), loop(recipe.loop), readScore(readScore),
          dice(SeedOf(recipe.name, variant))
    {
        Play(recipe.layers, {});
    }

    Samples mix;

private:
    // The recursion ends because a piece can use only pieces that were finished before it.
    void Play(const std::vector<Layer>& layers, const Placing& outer)
    {
        for (const Layer& layer : layers) {
            // A piece or score has no notes but still plays once per repeat. With 3 notes and
            // repeat 2, i runs from 0 to 5: the notes start over, while every, step and fall go on
            // counting.
            const size_t notes = std::max<size_t>(layer.notes.size(), 1);
            for (size_t i = 0; i < notes * static_cast<size_t>(layer.repeat); ++i) {
                const Placing placing = Place(layer, static_cast<float>(i), outer);
                if (layer.timbre)
                    AddNote(
                        PlayNote(layer, layer.notes[i % notes], std::exp2(placing.shift / 12), placing.stretch, dice),
                        placing);
                else if (!layer.piece.empty())
                    Play(book.pieces.at(layer.piece), placing);
                else
                    AddScore(layer, placing);
            }
        }
    }

    Placing Place(const Layer& layer, float index, const Placing& outer)
    {
        // A layer's own stretch doesn't move its start. With outer at 2 and stretch 2, and a layer
        // with at 1 and every 0.5, index 2 starts at 2 + 2 * (1 + 1) = 6 seconds, plus scatter.
        // Braces evaluate from left to right, so the draws keep their order.
        return {.at = outer.at + outer.stretch * (layer.at + index * layer.every + layer.scatter * dice.Unsigned()),
                .gain = outer.gain + layer.gain - index * layer.fall,
                .shift = outer.shift + layer.shift + index * layer.step + layer.spread * dice.Signed(),
                .stretch = outer.stretch * layer.stretch,
                .pan = std::clamp(outer.pan + layer.pan + layer.wide * dice.Signed(), -1.f, 1.f)};
    }

    void AddNote(const Channel& note, const Placing& placing)
    {
        // Mono gets angle 0 and so full gain. In stereo the squares of both gains add up to 1 at
        // every pan; the middle gives each side about 0.71.
        const float angle = mix.size() == 1 ? 0 : (placing.pan + 1) * std::numbers::pi_v<float> / 4;
        for (size_t side = 0; side < mix.size(); ++side)
            AddAt(mix[side], FramesIn(placing.at), note,
                  FromDecibels(placing.gain) * (side == 0 ? std::cos(angle) : std::sin(angle)));
    }

    // Uses only the start and gain of the placing. Needs a readScore that holds a function, since
    // calling an empty one throws std::bad_function_call.
    void AddScore(const Layer& layer, const Placing& placing)
    {
        const std::string text = readScore(layer.score);
        PlayedScore score;
        try {
            score = PlayScore(text);
        } catch (const std::runtime_error& error) {
            throw RecipeError(layer.line, fmt::format("{}: {}", layer.score, error.what()));
        }
        // The mix is folded at the loop's length, so a score of another length would overlap
        // itself or leave a gap.
        if (loop > 0 && std::abs(score.seconds - loop) > 0.1)
            throw RecipeError(layer.line,
                              fmt::format("{} lasts {:.1f} s, but its loop {} s", layer.score, score.seconds, loop));
        // Brings the score's loudest moment to 0 LUFS before the layer's gain counts.
        const float gain = FromDecibels(placing.gain - LoudestMoment(score.samples));
        for (size_t side = 0; side < score.samples.size(); ++side)
            AddAt(mix[side % mix.size()], FramesIn(placing.at), score.samples[side], gain);
    }

    const RecipeBook& book;
    float loop;
    const ScoreReader& readScore;
    Dice dice;
};

// Adds reverberation: damped delay lines side by side, then two all-pass filters that blur their sum.
void Reverberate(Channel& channel, float share, size_t side)
{
    constexpr float DECAY_SECONDS = 1.1f;
    channel.resize(channel.size() + FramesIn(DECAY_SECONDS));
    Channel wet(channel.size());
    for (size_t delay : {1013, 1193, 1327, 1481, 1657, 1867}) {
        // Longer delays on the second side make the two sides differ.
        delay += side * 38;
        // Makes each line lose 60 dB in 1.1 s whatever its length: with 1013 frames, about 1.25 dB
        // a round.
        const float feedback = FromDecibels(-60.f * delay / SAMPLE_RATE / DECAY_SECONDS);
        Channel line(delay);
        Filter damping(4500);
        for (size_t i = 0; i < channel.size(); ++i) {
            float& slot = line[i % delay];
            wet[i] += slot;
            slot = damping.Step(channel[i] + feedback * slot).low;
        }
    }
    for (const size_t delay : {347, 113}) {
        Channel line(delay);
        for (size_t i = 0; i < wet.size(); ++i) {
            // The filter is all-pass only while both factors are equal.
            const float delayed = line[i % delay];
            line[i % delay] = wet[i] + 0.6f * delayed;
            wet[i] = delayed - 0.6f * line[i % delay];
        }
    }
    AddAt(channel, 0, wet, share * 0.25f);
}

void RemoveRumble(Channel& channel)
{
    Filter filter(45);
    // Gives the filter time to ring out, and leaves no channel empty for the later steps.
    channel.resize(channel.size() + FramesIn(0.05));
    for (float& sample : channel)
        sample = filter.Step(sample).high;
}

// With 10 frames, frame 23 is added to frame 3. A shorter channel is filled up with silence. The
// length must not be 0, which Render ensures.
void Fold(Samples& samples, size_t frames)
{
    for (Channel& channel : samples) {
        for (size_t i = frames; i < channel.size(); ++i)
            channel[i % frames] += channel[i];
        channel.resize(frames);
    }
}

// Ends the sound where it can no longer be heard, so that its voice is free again. Encoding smears a sharp attack over
// a few milliseconds; a moment of silence at both ends keeps that from becoming a click.
void Trim(Samples& samples)
{
    const float faint = FromDecibels(PeakDecibels(samples) - 50);
    // Shared by both sides, so that their lengths stay equal. For silence it stays 0, which leaves
    // just the fade and the margins.
    size_t end = 0;
    for (const Channel& channel : samples)
        for (size_t i = end; i < channel.size(); ++i)
            if (std::abs(channel[i]) > faint)
                end = i;

    const size_t fade = FramesIn(0.01), margin = FramesIn(0.006);
    for (Channel& channel : samples) {
        channel.resize(end + fade);
        for (size_t i = 0; i < fade; ++i)
            channel[end + i] *= static_cast<float>(fade - 1 - i) / fade;
        channel.insert(channel.begin(), margin, 0);
        channel.insert(channel.end(), margin, 0);
    }
}

} // namespace

Samples Render(const RecipeBook& book, const Recipe& recipe, int variant, const ScoreReader& readScore)
{
    Samples samples = std::move(Performance(book, recipe, variant, readScore).mix);
    for (size_t side = 0; side < samples.size(); ++side) {
        if (recipe.room > 0)
            Reverberate(samples[side], recipe.room, side);
        RemoveRumble(samples[side]);
    }
    // Trimming a loop would change its length and put silence at its seam.
    if (recipe.loop > 0)
        Fold(samples, std::max<size_t>(FramesIn(recipe.loop), 1));
    else
        Trim(samples);

    const float loudness = recipe.loop > 0 ? MeanLoudness(samples) : LoudestMoment(samples);
    // With level -22, loudness -30 and a peak of -6 dB, the level asks for +8 dB but the peak
    // allows +4, so the gain is 4 dB. One gain for both sides keeps their balance.
    const float gain = FromDecibels(std::min(recipe.level - loudness, HIGHEST_PEAK - PeakDecibels(samples)));
    for (Channel& channel : samples)
        for (float& sample : channel)
            sample *= gain;
    return samples;
}

} // namespace Synth
