/*
 * Makes the samples of a single note from a layer's timbre, shape, filters and contours. PlayNote
 * works in blocks of TUNING_FRAMES: it tunes an Oscillator and the layer's optional filters for
 * the block, then draws each sample from the Oscillator, filters it and multiplies it by a gain
 * that moves evenly across the block. LevelOut finally brings the whole note to a common loudness.
 * Noise comes from the caller's Dice, which the note draws on as it goes.
 */
#include "synth/Note.h"

#include "synth/Filter.h"
#include "json/Find.h"

#include <array>

namespace Synth {

struct Timbre
{
    enum Kind
    {
        PARTIALS,
        SAW,
        VOICE, // a saw through the resonances of a mouth
        NOISE, // noise around the pitch
    };

    struct Partial
    {
        float ratio;
        float amplitude;
        float damping = 0; // it fades to exp(-damping) over the note, in addition to the note's shape
    };

    std::string_view name;
    Kind kind;
    std::vector<Partial> partials;
};

namespace {

constexpr float PI = std::numbers::pi_v<float>;
constexpr size_t TUNING_FRAMES = 16; // pitches and filters move in steps of this length

// Partials are given as ratio to the pitch, amplitude and damping. The horn's {3, 0.55f, 0.3f}
// sounds at three times the pitch and fades from 0.55 to 0.55 * exp(-0.3), about 0.41, by the end.
const Timbre TIMBRES[] = {
    {"sine", Timbre::PARTIALS, {{1, 1}}},
    {"flute", Timbre::PARTIALS, {{1, 1}, {2, 0.25f}, {3, 0.1f}}},
    {"horn", Timbre::PARTIALS, {{1, 1}, {2, 0.8f}, {3, 0.55f, 0.3f}, {4, 0.3f, 0.6f}, {5, 0.16f, 1}, {6, 0.08f, 1.5f}}},
    {"pluck", Timbre::PARTIALS, {{1, 1}, {2, 0.55f, 2}, {3, 0.35f, 4}, {4, 0.2f, 7}, {5, 0.12f, 10}, {6, 0.07f, 14}}},
    {"marimba", Timbre::PARTIALS, {{1, 1}, {4, 0.3f, 12}, {9.9f, 0.06f, 40}}},
    {"bell", Timbre::PARTIALS, {{1, 1}, {2, 0.4f, 2}, {3, 0.18f, 5}, {4.16f, 0.1f, 9}, {5.43f, 0.05f, 14}}},
    {"glass", Timbre::PARTIALS, {{1, 1}, {2.32f, 0.4f, 3}, {4.25f, 0.18f, 7}, {6.63f, 0.06f, 12}}},
    {"wood", Timbre::PARTIALS, {{1, 1}, {1.72f, 0.35f, 4}, {2.57f, 0.45f, 6}, {4.9f, 0.15f, 14}}},
    {"drum", Timbre::PARTIALS, {{1, 1}, {1.59f, 0.55f, 3}, {2.14f, 0.4f, 5}, {2.92f, 0.3f, 8}, {4.15f, 0.2f, 12}}},
    {"metal", Timbre::PARTIALS, {{1, 1}, {1.48f, 0.7f, 1}, {2.13f, 0.6f, 2}, {2.76f, 0.5f, 3}, {3.9f, 0.3f, 5}}},
    {"saw", Timbre::SAW},
    {"voice", Timbre::VOICE},
    {"noise", Timbre::NOISE},
};

// A row for each of the VOWELS with its three resonances in hertz, and the weights of the three.
constexpr std::array<float, 3> FORMANTS[] = {
    {780, 1200, 2600}, {480, 1900, 2600}, {300, 2300, 3000}, {460, 820, 2600}, {320, 720, 2400}};
constexpr std::array<float, 3> FORMANT_WEIGHTS{1, 0.7f, 0.25f};

// Progress goes from 0 to 1.
float Glide(const Contour& contour, float progress)
{
    // The points are spaced evenly over the note and joined by equal ratios, which the ear takes
    // as even steps. For {200, 400, 100} and progress 0.25, place is 0.5 and the result 200 *
    // 2^0.5, about 283. The contour needs at least one point, and its values must be above 0.
    const float place = progress * static_cast<float>(contour.size() - 1);
    const auto before = static_cast<size_t>(place);
    const float from = contour[before];
    return before + 1 < contour.size() ? from * std::pow(contour[before + 1] / from, place - before) : from;
}

// Every shape ends at 0, and PlayNote fades each note in, so no note clicks.
float Envelope(Shape shape, float progress)
{
    switch (shape) {
    case Shape::DECAY:
        // The second factor brings the exponential, which would stop at about 0.018, down to 0.
        return std::exp(-4 * progress) * (1 - progress * progress);
    case Shape::HOLD:
        return std::sin(PI / 2 * std::min(1.f, (1 - progress) / 0.3f));
    case Shape::SWELL:
        return std::sin(PI * progress);
    case Shape::RISE:
        return progress * progress * std::min(1.f, (1 - progress) / 0.08f);
    }
    return 0;
}

// Makes the raw sound of a timbre, one sample per Next. Tune has to come first, because advance
// starts at 0 and Saw divides by it. The timbre and the dice are held by reference and must
// outlive it.
class Oscillator
{
public:
    // The layer's timbre must not be null, and its vowels must all be in VOWELS. They become the
    // points of three contours, one for each resonance.
    Oscillator(const Layer& layer, float transpose, Dice& dice)
        : timbre(*layer.timbre), q(layer.q), dice(dice), weights(timbre.partials.size())
    {
        // Transposing also moves the resonances, as in a smaller or larger mouth, but less than the pitch.
        for (const char vowel : layer.vowels)
            for (size_t i = 0; i < formants.size(); ++i)
                formants[i].push_back(FORMANTS[VOWELS.find(vowel)][i] * std::sqrt(transpose));
    }

    void Tune(float hertz, float progress)
    {
        // Turns per sample; the cap stays under 0.5, the highest frequency that samples can hold.
        advance = std::min(hertz / SAMPLE_RATE, 0.45f);
        for (size_t i = 0; i < weights.size(); ++i) {
            const Timbre::Partial& partial = timbre.partials[i];
            // Partials near that limit are silenced, as higher ones would fold back to wrong
            // pitches. With an advance of 0.15, ratio 2 gives 0.3 and sounds, while ratio 3 gives
            // 0.45 and doesn't.
            weights[i] = advance * partial.ratio < 0.4f ? partial.amplitude * std::exp(-partial.damping * progress) : 0;
        }
        if (timbre.kind == Timbre::NOISE)
            filters[0].Tune(hertz, q), filters[1].Tune(hertz, q);
        // The resonances glide through the vowels and don't follow the pitch contour. The layer's
        // q is for noise only.
        if (timbre.kind == Timbre::VOICE)
            for (size_t i = 0; i < filters.size(); ++i)
                filters[i].Tune(Glide(formants[i], progress), 5);
    }

    float Next()
    {
        turns += advance;
        // Two band filters in a row narrow the noise around the pitch more than one would.
        if (timbre.kind == Timbre::NOISE)
            return filters[1].Step(filters[0].Step(dice.Signed()).band).band;
        if (timbre.kind == Timbre::SAW)
            return Saw();

        float sum = 0;
        if (timbre.kind == Timbre::VOICE) {
            const float breathed = Saw() + 0.15f * dice.Signed();
            for (size_t i = 0; i < filters.size(); ++i)
                sum += FORMANT_WEIGHTS[i] * filters[i].Step(breathed).band;
        }
        // turns isn't wrapped at 1, since a ratio such as 1.59 would then jump in phase. It is a
        // double so that its fraction stays fine enough as it grows.
        for (size_t i = 0; i < weights.size(); ++i)
            sum += weights[i] * std::sin(2 * PI * Fraction(turns * timbre.partials[i].ratio));
        return sum;
    }

private:
    static float Fraction(double value) { return static_cast<float>(value - static_cast<int64_t>(value)); }

    // The jump of the saw is smoothed over a sample on either side, or it would alias.
    float Saw() const
    {
        // With an advance of 0.1 and a phase of 0.05, after is 0.5 and lifts the raw -0.9 to
        // -0.65. At the jump itself both sides meet at 0.
        const float phase = Fraction(turns);
        const float after = std::max(0.f, 1 - phase / advance);
        const float before = std::max(0.f, 1 - (1 - phase) / advance);
        return 2 * phase - 1 + after * after - before * before;
    }

    const Timbre& timbre;
    float q;
    Dice& dice;
    std::vector<float> weights;
    std::array<Contour, 3> formants;
    std::array<Filter, 3> filters;
    double turns = 0;
    float advance = 0;
};

void LevelOut(Channel& note)
{
    // The loudest 20 ms are brought to a mean square of 1. energy is a running sum: each step adds
    // the newest square and drops the one that leaves the window. With a window of 800 frames and
    // a highest sum of 200, the scale is sqrt(800 / 200) = 2. Single samples may end up beyond 1.
    const size_t window = std::min(FramesIn(0.02), note.size());
    // The tiny start of most keeps a silent note from causing a division by 0.
    double energy = 0, most = 1e-20;
    for (size_t i = 0; i < note.size(); ++i) {
        energy += note[i] * note[i] - (i < window ? 0 : note[i - window] * note[i - window]);
        most = std::max(most, energy);
    }
    const auto scale = static_cast<float>(std::sqrt(static_cast<double>(window) / most));
    for (float& sample : note)
        sample *= scale;
}

} // namespace

const Timbre* FindTimbre(std::string_view name)
{
    return Json::FindRow(TIMBRES, name, &Timbre::name);
}

Channel PlayNote(const Layer& layer, const Contour& pitch, float transpose, float stretch, Dice& dice)
{
    // The extra frame keeps the note from being empty even at length 0, as its size is a divisor
    // below.
    Channel note(FramesIn(layer.length * stretch) + 1);
    // This is also called with frame equal to the size, where the envelope is 0. A tremolo depth
    // of 0.4 swings the gain between 1 and 0.6. The attack is in seconds and isn't stretched with
    // the note.
    const auto gainAt = [&](size_t frame) {
        const float seconds = static_cast<float>(frame) / SAMPLE_RATE;
        const float tremolo = layer.tremolo.depth * (1 - std::cos(2 * PI * layer.tremolo.hertz * seconds)) / 2;
        return Envelope(layer.shape, static_cast<float>(frame) / note.size()) * (1 - tremolo) *
               std::sin(PI / 2 * std::min(1.f, seconds / layer.attack));
    };

    Oscillator oscillator(layer, transpose, dice);
    Filter low, high;
    for (size_t from = 0; from < note.size(); from += TUNING_FRAMES) {
        const float progress = static_cast<float>(from) / note.size();
        // The depth is in semitones: 0.5 moves the pitch by up to 2^(0.5 / 12), about 3%.
        const float vibrato = layer.vibrato.depth * std::sin(2 * PI * layer.vibrato.hertz * from / SAMPLE_RATE);
        oscillator.Tune(Glide(pitch, progress) * transpose * std::exp2(vibrato / 12), progress);
        if (!layer.low.empty())
            low.Tune(Glide(layer.low, progress) * transpose);
        if (!layer.high.empty())
            high.Tune(Glide(layer.high, progress) * transpose);

        const size_t to = std::min(from + TUNING_FRAMES, note.size());
        // The gain is worked out at both ends of the block and blended between them, as a step at
        // each block would be heard.
        const float gainFrom = gainAt(from), gainTo = gainAt(to);
        for (size_t i = from; i < to; ++i) {
            float sample = oscillator.Next();
            if (!layer.low.empty())
                sample = low.Step(sample).low;
            if (!layer.high.empty())
                sample = high.Step(sample).high;
            note[i] = sample * std::lerp(gainFrom, gainTo, static_cast<float>(i - from) / (to - from));
        }
    }
    // This comes last, because filters, resonances and shape all change how loud the note is.
    LevelOut(note);
    return note;
}

} // namespace Synth
