/*
 * Turns the words of the command line into the fields of Options, which keep their defaults where
 * an option is absent. Read describes each option to the parser, lets it fill the fields, and then
 * brings the width and the times into the form that the drawing code needs. Lists, ratios and
 * points go through the small converters first, each built on the one before it; what they throw
 * for a wrong text becomes the parser's own error.
 */
#include "look/Options.h"

#include "foundation/CommandLine.h"
#include "net/client/BuildInfo.h"
#include "simulation/data/SplitText.h"

#include <stdexcept>

namespace Look {

namespace {

// Refuses an empty text, because an empty list of languages or turns, for example, would leave the
// loops that draw with nothing to do.
std::vector<std::string> Split(const std::string& text, std::string_view separator)
{
    if (text.empty())
        throw std::invalid_argument("an empty list");
    const auto parts = Tzor::Simulation::SplitText(text, separator);
    return {parts.begin(), parts.end()};
}

std::vector<std::string> Names(const std::string& text)
{
    return Split(text, ",");
}

// Numbers with commas between them. Each may be a ratio: "3:4".
std::vector<float> Numbers(const std::string& text)
{
    std::vector<float> numbers;
    for (const std::string& part : Names(text)) {
        const std::vector<std::string> sides = Split(part, ":");
        // "3:4" becomes 0.75, and a plain "90" is divided by 1. For a text that is no number
        // std::stof throws a std::logic_error, as addRead expects.
        numbers.push_back(std::stof(sides[0]) / (sides.size() > 1 ? std::stof(sides[1]) : 1));
    }
    return numbers;
}

// Shares the syntax of Numbers, so "0,1:2,3" is the point (0, 0.5, 3).
glm::vec3 Point(const std::string& text)
{
    const std::vector<float> numbers = Numbers(text);
    if (numbers.size() != 3)
        throw std::invalid_argument("a point has three numbers");
    return {numbers[0], numbers[1], numbers[2]};
}

} // namespace

std::optional<int> Options::Read(int count, char** words)
{
    Tzor::Trevane::CommandLine line(
        "vortiglade-look", Tzor::Client::BuildInfo::APP_VERSION,
        "Draws templates, models, effects, scenes and sprites from the bundles, side by side.");
    const auto add = [&](const char* name, const char* value, auto& into, const char* help) {
        line.add_option(name, into, help)->type_name(value);
    };
    // Adds an option whose text is converted by `read`, which throws std::logic_error if the text is wrong.
    const auto addRead = [&](const char* name, const char* value, auto& into, auto read, const char* help) {
        line.add_option_function<std::string>(
                name,
                [&into, read, name](const std::string& text) {
                    try {
                        into = read(text);
                    } catch (const std::logic_error&) {
                        throw CLI::ConversionError(text, name);
                    }
                },
                help)
            ->type_name(value);
    };

    line.add_option("NAME", subjects,
                    "the end of an id, with or without its ending: GlobalPopup, Cards/CharacterCard, 'pf_icon_*', "
                    "MainMenu.scene")
        ->required();
    add("-o", "FILE", output, "look.png");
    add("--width", "PIXELS", width, "450; of each picture");
    add("--columns", "N", columns, "as many as make the sheet about as wide as high");
    add("--content", "FOLDER", content, "content; for the texts and the game data");

    // A group applies to the options that are added after it, so moving an option past one of
    // these calls changes the heading under which the help shows it.
    line.option_defaults()->group("Each of these takes a list, and there is a picture for each of its values");
    addRead("--time", "0.1,0.5", times, Numbers, "1; seconds after it has appeared. For an effect, six moments of it");
    addRead("--clip", "NAME", clips, Names, "played from the start; a part of its name will do");
    addRead("--language", "de,ru", languages, Names, "en");
    addRead("--shape", "9:21,3:4", shapes, Numbers, "a phone's for screens and scenes, else what suits it");
    addRead("--turn", "0,90", turns, Numbers, "25; degrees around a model or an effect");
    addRead("--profile", "low,ultra", profiles, Names,
            "a graphics level: lowest, low, medium, high, highest, ultra, unsupported or software");

    line.option_defaults()->group("For templates");
    addRead("--show", "A,B", shown, Names, "switches the objects of these names on");
    addRead("--hide", "A,B", hidden, Names, "and these off");
    line.add_flag("--bare", bare, "without the game's own components, if they can't do without a login");

    line.option_defaults()->group("For what stands in space");
    add("--pitch", "DEGREES", pitch, "20");
    add("--zoom", "FACTOR", zoom, "1");
    add("--team", "N", team, "1: in the opponent's colour");
    add("--on", "MODEL", figure,
        "thornguard; on whom an effect plays, or none; also a unit's template, for what it holds");
    line.add_flag("--rig", rig, "an effect through the battle's camera, with its shakes and camera moves");
    addRead("--eye", "X,Y,Z", eye, Point, "also in place of a scene's own camera");
    addRead("--focus", "X,Y,Z", focus, Point, "what the eye looks at");

    const std::optional<int> code = line.Read(count, words);
    // A width of 10 becomes 16, and one of 4000 becomes 2048.
    width = std::clamp(width, 16, 2048);
    // A Stage can't go back in time, so "0.5,0.1" must become 0.1, 0.5. An empty list stays empty,
    // which leaves the choice of times to the Stage.
    std::ranges::sort(times);
    return code;
}

} // namespace Look
