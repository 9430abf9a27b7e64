#pragma once
// The instruments of the recipes. Any thread.

#include "synth/Recipe.h"
#include "synth/Samples.h"

#include <random>

namespace Synth {

constexpr std::string_view Vowels = "aeiou";

// Gives the same numbers on every machine, which the standard's distributions don't.
class Dice
{
public:
    explicit Dice(uint32_t seed) : engine(seed) {}
    float Signed() { return static_cast<float>(engine()) / Half - 1; } // -1 to 1
    float Unsigned() { return (Signed() + 1) / 2; }

private:
    static constexpr float Half = static_cast<float>(std::minstd_rand::max()) / 2;

    std::minstd_rand engine;
};

const Timbre* FindTimbre(std::string_view name); // null if there is none

// One note of the layer, so many times as high and as long as written. At their height all notes have the same power,
// so that gains mean the same for every timbre.
Channel PlayNote(const Layer& layer, const Contour& pitch, float transpose, float stretch, Dice& dice);

} // namespace Synth
