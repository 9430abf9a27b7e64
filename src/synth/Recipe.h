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
    int line; // from 1
};

// Frequencies in hertz, evenly spread over a note's length, between which it glides.
using Contour = std::vector<float>;

enum class Shape
{
    DECAY, // struck
    HOLD,  // blown
    SWELL, // rises and falls; two that overlap by half are as loud as one at its height
    RISE,  // grows up to its end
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

    std::vector<Contour> notes; // one after the other
    float length = 0;
    Shape shape = Shape::DECAY;
    float attack = 0.004f;
    Contour low;  // filters off what is higher
    Contour high; // filters off what is lower
    float q = 1;  // the narrowness of noise
    std::string vowels = "a";
    Wobble vibrato; // depth in semitones
    Wobble tremolo; // depth from 0 to 1

    float at = 0;
    float gain = 0;
    float shift = 0;
    float stretch = 1;
    float pan = 0;

    float repeat = 1;
    float every = 0.1f;
    float step = 0; // of the pitch, with each note
    float fall = 0; // of the gain, with each note

    // By chance, for each note: up to so much later, higher or lower, and to either side.
    float scatter = 0;
    float spread = 0;
    float wide = 0;
};

struct Recipe
{
    int line = 0;
    std::string name;
    float level = -22; // LUFS: a loop's mean, any other sound's loudest moment
    float room = 0;    // the share of reverberation
    float loop = 0;    // its length; what rings on beyond it is heard at the start
    float channels = 1;
    float variants = 1;                       // clips, which differ in what is left to chance
    std::map<std::string, std::string> event; // all other settings, which are the audio event's
    std::vector<Layer> layers;
};

struct RecipeBook
{
    std::map<std::string, std::vector<Layer>> pieces; // sounds are among them
    std::vector<Recipe> sounds;

    // Adds a file's recipes, which may use all that came before. Throws RecipeError.
    void Read(std::string_view text);
};

} // namespace Synth
