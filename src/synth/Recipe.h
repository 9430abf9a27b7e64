#pragma once
// Sounds written as text; content/README.md has the language. Times are in seconds, gains in decibels, and intervals in
// semitones. Any thread.

#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Synth {

struct Timbre;

struct RecipeError : std::runtime_error
{
    RecipeError(int line, const std::string& text) : std::runtime_error(text), line(line) {}
    int line; // counted from 1
};

// A frequency that may change during a note: it glides through these values, in hertz, which are spread evenly over the
// note's length.
using Contour = std::vector<float>;

enum class Shape
{
    DECAY, // like something that is struck
    HOLD,  // like something that is blown
    SWELL, // rises and falls; notes that overlap by half add up to an even loudness
    RISE,  // grows until its end
};

struct Wobble
{
    float hertz = 0;
    float depth = 0;
};

// A line of a recipe: notes of one timbre, another piece, or a score.
struct Layer
{
    int line = 0;
    const Timbre* timbre = nullptr;
    std::string piece;
    std::string score;

    std::vector<Contour> notes; // the notes of the layer, one after the other
    float length = 0;
    Shape shape = Shape::DECAY;
    float attack = 0.004f;
    Contour low;  // removes everything above this frequency
    Contour high; // removes everything below this frequency
    float q = 1;  // for noise: how narrow its band is
    std::string vowels = "a";
    Wobble vibrato; // its depth is in semitones
    Wobble tremolo; // its depth is from 0 to 1

    float at = 0;
    float gain = 0;
    float shift = 0;
    float stretch = 1;
    float pan = 0;

    float repeat = 1;
    float every = 0.1f;
    float step = 0; // semitones by which the pitch changes with each note
    float fall = 0; // decibels by which each note is softer than the one before

    // How far each note may differ at random: in its start, its pitch, and its position between left and right.
    float scatter = 0;
    float spread = 0;
    float wide = 0;
};

struct Recipe
{
    int line = 0;
    std::string name;
    float level = -22; // the loudness in LUFS: the mean of a loop, or the loudest moment of any other sound
    float room = 0;    // how much reverberation is mixed in
    float loop = 0;    // seconds after which the sound repeats; what still sounds then is mixed into the start
    float channels = 1;
    float variants = 1;                       // how many clips are made, each with other random values
    std::map<std::string, std::string> event; // all other settings; they go to the audio event
    std::vector<Layer> layers;
};

struct RecipeBook
{
    std::map<std::string, std::vector<Layer>> pieces; // the layers of each piece, by its name; sounds are pieces too
    std::vector<Recipe> sounds;

    // Adds the recipes of a file, which may use all earlier ones. Throws RecipeError.
    void Read(std::string_view text);
};

} // namespace Synth
