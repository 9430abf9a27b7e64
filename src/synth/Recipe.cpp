/*
 * Turns recipe text into the pieces and sounds of a RecipeBook. Read cuts each line into words,
 * and the first word makes RecipeReader set defaults, open a recipe, or add a layer to the open
 * one. A recipe enters the book only when the next sound, piece or defaults line, or the end of
 * the text, finishes it. Helpers report a bad word as std::invalid_argument, which Read turns into
 * a RecipeError with the line's number.
 */
#include "synth/Recipe.h"

#include "synth/Note.h"

#include <fmt/format.h>

#include <charconv>
#include <optional>
#include <span>
#include <sstream>

namespace Synth {

namespace {

using Words = std::span<const std::string>;

// Drops empty parts, so "C4>>E4" splits like "C4>E4", and mere separators give an empty list.
// Callers therefore check the count, but can rely on each part having a letter.
std::vector<std::string> SplitAt(const std::string& text, char separator)
{
    std::vector<std::string> parts;
    std::istringstream stream(text);
    for (std::string part; std::getline(stream, part, separator);)
        if (!part.empty())
            parts.push_back(part);
    return parts;
}

[[noreturn]] void Expected(std::string_view what, std::string_view found)
{
    throw std::invalid_argument(fmt::format("expected {}, not \"{}\"", what, found));
}

// The whole word must be a number, so "5s" is refused. The range test is negated to refuse NaN
// too, for which both comparisons are false.
float ReadNumber(std::string_view word, float least, float most)
{
    float number = 0;
    const auto [end, error] = std::from_chars(word.begin(), word.end(), number);
    if (error != std::errc() || end != word.end() || !(number >= least && number <= most))
        Expected(fmt::format("a number from {} to {}", least, most), word);
    return number;
}

// Reads a pitch, which is written in hertz or as a note: "A4", "F#5", "Bb3". Returns hertz.
float ReadPitch(std::string_view word)
{
    // The letter's place in this string is its distance from C in semitones: E is 4, F 5, A 9. The
    // word must not be empty, which SplitAt ensures.
    const size_t key = std::string_view("C D EF G A B").find(word.front());
    if (key == std::string_view::npos || word.size() < 2)
        return ReadNumber(word, 20, 20000);
    const int sign = (word[1] == '#') - (word[1] == 'b');
    const float octave = ReadNumber(word.substr(sign ? 2 : 1), 0, 9);
    // "A4" gives an exponent of 0, so 440 hertz. "Bb3" has key 11 and sign -1, so its exponent is
    // -1 + 1/12, which gives about 233 hertz.
    return 440 * std::exp2(octave - 4 + static_cast<float>(static_cast<int>(key) + sign - 9) / 12);
}

Contour ReadContour(const std::string& word)
{
    Contour contour;
    for (const std::string& pitch : SplitAt(word, '>'))
        contour.push_back(ReadPitch(pitch));
    if (contour.empty())
        Expected("a pitch", word);
    return contour;
}

Wobble ReadWobble(const std::string& word, float deepest)
{
    const auto parts = SplitAt(word, ':');
    if (parts.size() != 2)
        Expected("HERTZ:DEPTH", word);
    return {ReadNumber(parts[0], 0, 500), ReadNumber(parts[1], 0, deepest)};
}

Shape ReadShape(const std::string& word)
{
    static const std::map<std::string, Shape> shapes{
        {"decay", Shape::DECAY}, {"hold", Shape::HOLD}, {"swell", Shape::SWELL}, {"rise", Shape::RISE}};
    if (!shapes.contains(word))
        Expected("decay, hold, swell or rise", word);
    return shapes.at(word);
}

std::pair<std::string, std::string> ReadSetting(const std::string& word)
{
    const auto parts = SplitAt(word, '=');
    if (parts.size() != 2)
        Expected("KEY=VALUE", word);
    return {parts[0], parts[1]};
}

// Ties a key to a float member and its permitted range, both ends included.
template <class Owner> struct NumberSetting
{
    std::string_view key;
    float Owner::*member;
    float least, most;
};

// Render relies on these limits: no start can be negative, and repeat is still at least 1 when its
// fraction is cut off.
constexpr NumberSetting<Layer> LAYER_NUMBERS[] = {
    {"attack", &Layer::attack, 0.001f, 10},
    {"q", &Layer::q, 0.2f, 100},
    {"at", &Layer::at, 0, 300},
    {"gain", &Layer::gain, -60, 20},
    {"shift", &Layer::shift, -48, 48},
    {"stretch", &Layer::stretch, 0.1f, 10},
    {"pan", &Layer::pan, -1, 1},
    {"repeat", &Layer::repeat, 1, 500},
    {"every", &Layer::every, 0, 60},
    {"step", &Layer::step, -24, 24},
    {"fall", &Layer::fall, -20, 20},
    {"scatter", &Layer::scatter, 0, 60},
    {"spread", &Layer::spread, 0, 24},
    {"wide", &Layer::wide, 0, 1},
};

constexpr NumberSetting<Recipe> RECIPE_NUMBERS[] = {
    {"level", &Recipe::level, -60, -6},    {"room", &Recipe::room, 0, 1},         {"loop", &Recipe::loop, 0, 300},
    {"channels", &Recipe::channels, 1, 2}, {"variants", &Recipe::variants, 1, 8},
};

template <class Owner, size_t Count>
bool SetNumber(const NumberSetting<Owner> (&table)[Count], Owner& owner, std::string_view key, std::string_view value)
{
    for (const auto& setting : table)
        if (setting.key == key) {
            owner.*setting.member = ReadNumber(value, setting.least, setting.most);
            return true;
        }
    return false;
}

// Unlike in a layer, an unknown key is no error here but goes to event. If a key comes twice, the
// last value counts.
void SetUp(Recipe& recipe, Words settings)
{
    for (const std::string& setting : settings)
        if (const auto [key, value] = ReadSetting(setting); !SetNumber(RECIPE_NUMBERS, recipe, key, value))
            recipe.event[key] = value;
}

void SetUp(Layer& layer, Words settings)
{
    for (const std::string& setting : settings) {
        const auto [key, value] = ReadSetting(setting);
        if (key == "shape")
            layer.shape = ReadShape(value);
        else if (key == "low" || key == "high")
            (key == "low" ? layer.low : layer.high) = ReadContour(value);
        else if (key == "vibrato")
            layer.vibrato = ReadWobble(value, 24);
        else if (key == "tremolo")
            layer.tremolo = ReadWobble(value, 1);
        else if (key == "vowels" && value.find_first_not_of(VOWELS) == std::string::npos)
            layer.vowels = value;
        else if (!SetNumber(LAYER_NUMBERS, layer, key, value))
            Expected("a setting of a layer", setting);
    }
}

// Needs at least one word. Sets exactly one of piece, score and timbre, by which Render chooses
// how to play the layer. Two fixed words come first for "use" and "score", three for a timbre; the
// rest are settings.
Layer ReadLayer(Words words, const RecipeBook& book)
{
    Layer layer;
    const bool isNamed = words[0] == "use" || words[0] == "score";
    const size_t fixed = isNamed ? 2 : 3;
    if (words.size() < fixed)
        Expected(isNamed ? "a name" : "TIMBRE PITCH LENGTH", words.back());

    if (words[0] == "use") {
        if (!book.pieces.contains(layer.piece = words[1]))
            Expected("a piece that stands above", words[1]);
    } else if (words[0] == "score") {
        layer.score = words[1];
    } else {
        if (!(layer.timbre = FindTimbre(words[0])))
            Expected("a timbre", words[0]);
        for (const std::string& note : SplitAt(words[1], ','))
            layer.notes.push_back(ReadContour(note));
        if (layer.notes.empty())
            Expected("a pitch", words[1]);
        layer.length = ReadNumber(words[2], 0.005f, 60);
    }
    SetUp(layer, words.subspan(fixed));
    return layer;
}

class RecipeReader
{
public:
    explicit RecipeReader(RecipeBook& book) : book(book) {}

    void ReadLine(Words words, int line)
    {
        if (words[0] == "defaults") {
            // Closes the open recipe, so no layer can follow directly. The new defaults replace
            // the old ones entirely.
            Finish();
            defaults = {};
            SetUp(defaults, words.subspan(1));
        } else if (words[0] == "sound" || words[0] == "piece") {
            // Finishing first puts the previous name into the book, so that the check below also
            // finds a name used twice in a row.
            Finish();
            if (words.size() < 2 || book.pieces.contains(words[1]))
                Expected("a new name", words.back());
            isSound = words[0] == "sound";
            open = defaults;
            open->name = words[1];
            open->line = line;
            SetUp(*open, words.subspan(2));
        } else if (open) {
            open->layers.push_back(ReadLayer(words, book));
            open->layers.back().line = line;
        } else {
            Expected("sound, piece or defaults", words[0]);
        }
    }

    // No recipe can be used before it is finished, so none can contain itself.
    void Finish()
    {
        if (!open)
            return;
        // This shows only at a later line, so the error carries the line that opened the recipe.
        // The handler in Read lets it pass, as RecipeError isn't a std::invalid_argument.
        if (open->layers.empty())
            throw RecipeError(open->line, open->name + " has no layers");
        // Only the layers can be reused; settings such as room and level don't come along with
        // "use".
        book.pieces[open->name] = open->layers;
        if (isSound)
            book.sounds.push_back(*open);
        open.reset();
    }

private:
    RecipeBook& book;
    Recipe defaults;
    std::optional<Recipe> open;
    bool isSound = false;
};

} // namespace

// Defaults end with the text, since the reader lives for one call. If this throws, recipes
// finished before the error stay in the book.
void RecipeBook::Read(std::string_view text)
{
    RecipeReader reader(*this);
    std::istringstream lines{std::string(text)};
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        ++number;
        std::vector<std::string> words;
        std::istringstream stream(line);
        // A '#' starts a comment only at the start of a word, so "F#5" stays whole.
        for (std::string word; stream >> word && !word.starts_with('#');)
            words.push_back(word);
        try {
            if (!words.empty())
                reader.ReadLine(words, number);
        } catch (const std::invalid_argument& error) {
            throw RecipeError(number, error.what());
        }
    }
    reader.Finish();
}

} // namespace Synth
