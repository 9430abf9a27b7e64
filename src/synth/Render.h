#pragma once
// Makes a recipe's sound. Any thread.

#include "synth/Recipe.h"
#include "synth/Samples.h"

#include <functional>

namespace Synth {

// The highest peak, which leaves room for errors of the encoding. A sound that would exceed it is made softer.
constexpr float HIGHEST_PEAK = -2; // decibels

// Returns the text of the score that a layer names.
using ScoreReader = std::function<std::string(const std::string& name)>;

// Makes one variant of the sound, counted from 0; it is the same every time. Throws RecipeError if a score can't be
// played.
Samples Render(const RecipeBook& book, const Recipe& recipe, int variant = 0, const ScoreReader& readScore = {});

} // namespace Synth
