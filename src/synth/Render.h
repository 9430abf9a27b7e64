#pragma once
// Makes a recipe's sound. Any thread.

#include "synth/Recipe.h"
#include "synth/Samples.h"

#include <functional>

namespace Synth {

// Leaves room for what encoding adds. A sound whose peak would pass it comes out softer than its level.
constexpr float HighestPeak = -2; // decibels

// Gives the text of the score that a layer names.
using ScoreReader = std::function<std::string(const std::string& name)>;

// Variants count from 0; each comes out the same every time. Throws RecipeError for a score that can't be played.
Samples Render(const RecipeBook& book, const Recipe& recipe, int variant = 0, const ScoreReader& readScore = {});

} // namespace Synth
