#include "look/Options.h"

#include "simulation/data/SplitText.h"

#include <stdexcept>

namespace Look {

const char* const Usage = R"(usage: vortiglade-look NAME... [options]
Draws templates, models, effects, scenes and sprites from the bundles, side by side. A name is the end of
an id, with or without its ending: GlobalPopup, Cards/CharacterCard, 'pf_icon_*', MainMenu.scene.
  -o FILE             look.png
  --width PIXELS      450; of each picture
  --columns N
  --content FOLDER    content; for the texts and the game data
Each of these takes a list, and there is a picture for each of its values:
  --time 0.1,0.5      1; seconds after it has appeared. For an effect, six moments of it
  --clip NAME         played from the start; a part of its name will do
  --language de,ru    en
  --shape 9:21,3:4    a phone's for screens and scenes, else what suits it
  --turn 0,90         25; degrees around a model or an effect
  --profile low,ultra a graphics level: lowest, low, medium, high, highest, ultra, unsupported or software
For templates:
  --show A,B  --hide A,B    switches the objects of these names on or off
  --bare              without the game's own components, if they can't do without a login
For what stands in space:
  --pitch DEGREES     20
  --zoom FACTOR
  --team 1            in the opponent's colour
  --on MODEL          thornguard; on whom an effect plays, or none; also a unit's template, for what it holds
  --rig               an effect through the battle's camera, with its shakes and camera moves
  --eye X,Y,Z  --focus X,Y,Z    also in place of a scene's own camera
)";

namespace {

std::vector<std::string> Split(const std::string& text, std::string_view separator = ",")
{
    if (text.empty())
        throw std::invalid_argument("an empty list");
    const auto parts = Tzor::Simulation::SplitText(text, separator);
    return {parts.begin(), parts.end()};
}

// Each may be a ratio: "3:4".
std::vector<float> Numbers(const std::string& text)
{
    std::vector<float> numbers;
    for (const std::string& part : Split(text)) {
        const std::vector<std::string> sides = Split(part, ":");
        numbers.push_back(std::stof(sides[0]) / (sides.size() > 1 ? std::stof(sides[1]) : 1));
    }
    return numbers;
}

glm::vec3 Point(const std::string& text)
{
    const std::vector<float> numbers = Numbers(text);
    if (numbers.size() != 3)
        throw std::invalid_argument("a point has three numbers");
    return {numbers[0], numbers[1], numbers[2]};
}

} // namespace

Options Options::Parse(const std::vector<std::string>& words)
{
    Options options;
    const std::map<std::string, std::function<void(const std::string&)>> setters = {
        {"-o", [&](auto& value) { options.output = value; }},
        {"--content", [&](auto& value) { options.content = value; }},
        {"--width", [&](auto& value) { options.width = std::clamp(std::stoi(value), 16, 2048); }},
        {"--columns", [&](auto& value) { options.columns = std::stoi(value); }},
        {"--time", [&](auto& value) { options.times = Numbers(value); }},
        {"--profile", [&](auto& value) { options.profiles = Split(value); }},
        {"--clip", [&](auto& value) { options.clips = Split(value); }},
        {"--language", [&](auto& value) { options.languages = Split(value); }},
        {"--shape", [&](auto& value) { options.shapes = Numbers(value); }},
        {"--turn", [&](auto& value) { options.turns = Numbers(value); }},
        {"--show", [&](auto& value) { options.shown = Split(value); }},
        {"--hide", [&](auto& value) { options.hidden = Split(value); }},
        {"--pitch", [&](auto& value) { options.pitch = std::stof(value); }},
        {"--zoom", [&](auto& value) { options.zoom = std::stof(value); }},
        {"--team", [&](auto& value) { options.team = std::stoi(value); }},
        {"--on", [&](auto& value) { options.figure = value; }},
        {"--eye", [&](auto& value) { options.eye = Point(value); }},
        {"--focus", [&](auto& value) { options.focus = Point(value); }},
    };
    for (auto word = words.begin(); word != words.end(); ++word) {
        if (*word == "--bare")
            options.bare = true;
        else if (*word == "--rig")
            options.rig = true;
        else if (!word->starts_with('-'))
            options.subjects.push_back(*word);
        else if (const auto setter = setters.find(*word); setter != setters.end() && word + 1 != words.end())
            setter->second(*++word);
        else
            throw std::invalid_argument(*word);
    }
    if (options.subjects.empty())
        throw std::invalid_argument("nothing to look at");
    std::ranges::sort(options.times);
    return options;
}

} // namespace Look
