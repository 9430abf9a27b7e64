#pragma once
// Plays single notes of a recipe (Recipe.h). Any thread.

#include "synth/Recipe.h"
#include "synth/Samples.h"

#include <random>

namespace Synth {

constexpr std::string_view VOWELS = "aeiou";

// Gives the same random numbers on every machine. The distributions of the standard library don't.
class Dice
{
public:
    explicit Dice(uint32_t seed) : engine(seed) {}
    float Signed() { return static_cast<float>(engine()) / HALF - 1; } // between -1 and 1
    float Unsigned() { return (Signed() + 1) / 2; }

private:
    static constexpr float HALF = static_cast<float>(std::minstd_rand::max()) / 2;

    std::minstd_rand engine;
};

const Timbre* FindTimbre(std::string_view name); // null if no timbre has this name

// Plays one note of the layer, with its pitch multiplied by `transpose` and its length by `stretch`. Before gains are
// applied, all notes have the same power, so that a gain means the same for every timbre.
Channel PlayNote(const Layer& layer, const Contour& pitch, float transpose, float stretch, Dice& dice);

} // namespace Synth
