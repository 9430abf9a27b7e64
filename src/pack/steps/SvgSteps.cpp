/*
 * Turns SVG text into PNG pictures with a node script in a child process, and adds them as sprites
 * or textures. For SVG files, the options come from attributes of the root element, found by plain
 * text search, and DrawVariants fills in theme colours before it calls Rasterise. BakeSymbol
 * builds its SVG around an icon's body instead.
 */
#include "pack/steps/SvgSteps.h"

#include "engine/File.h"
#include "pack/language/Theme.h"
#include "pack/steps/CopySteps.h"
#include "json/Json.h"

#include <fmt/format.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <sstream>

namespace Pack {

namespace {

constexpr int SYMBOL_UNITS = 24;

// Draws the SVG, and returns the picture as a PNG.
std::string Rasterise(std::string_view svg, float pixelsPerUnit)
{
    // A socket, since writing to a pipe whose reader has failed would end this process.
    int ends[2];
    // One pair serves both directions: the child reads the SVG from its end and writes the PNG to
    // the same end. The close-on-exec flag keeps the original descriptors out of this child and of
    // others started meanwhile; the copies made by dup2 don't carry the flag.
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0)
        throw std::runtime_error("can't talk to the rasteriser");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    for (const int stream : {STDIN_FILENO, STDOUT_FILENO})
        posix_spawn_file_actions_adddup2(&actions, ends[1], stream);

    std::string node = "node";
    std::string script = (ToolsFolder() / "rasterise.js").string();
    std::string scale = fmt::to_string(pixelsPerUnit);
    char* arguments[] = {node.data(), script.data(), scale.data(), nullptr};
    pid_t child = 0;
    const bool isStarted = posix_spawnp(&child, "node", &actions, nullptr, arguments, environ) == 0;
    posix_spawn_file_actions_destroy(&actions);
    // The child has its own copies by now. As long as this process kept its one open, the read
    // below would never see the end of the answer. If no child started, closing it makes sending
    // fail and reading end at once.
    close(ends[1]);

    // A send may take just part of the text. If it fails, the answer is still read, since it may
    // say why.
    for (ssize_t sent = 0; !svg.empty() && (sent = send(ends[0], svg.data(), svg.size(), MSG_NOSIGNAL)) > 0;)
        svg.remove_prefix(sent);
    // Ends one direction only: the script sees the end of its input, and the answer can still come
    // back.
    shutdown(ends[0], SHUT_WR);
    std::string answer;
    std::array<char, 65536> buffer;
    for (ssize_t size = 0; (size = read(ends[0], buffer.data(), buffer.size())) > 0;)
        answer.append(buffer.data(), size);
    close(ends[0]);

    // Stays 1 if the child never started, which then counts as a failure like a bad exit.
    int status = 1;
    if (isStarted)
        waitpid(child, &status, 0);
    if (status != 0) {
        // The parser's messages end with "at LINE:COLUMN".
        const size_t at = answer.rfind(" at ");
        throw Mistake(at == answer.npos ? 0 : std::atoi(answer.c_str() + at + 4),
                      answer.empty() ? "node can't run tools/pack/rasterise.js" : answer);
    }
    return answer;
}

// The words of an attribute of the root element.
std::vector<std::string> RootAttribute(std::string_view svg, std::string_view name)
{
    // Without a root element, find gives npos; the limit turns that into an empty text, in which
    // no attribute is found.
    svg.remove_prefix(std::min(svg.find("<svg"), svg.size()));
    svg = svg.substr(0, svg.find('>'));
    const size_t at = svg.find(fmt::format("{}=\"", name));
    if (at == svg.npos)
        return {};
    // Skips the name, the equals sign and the opening quote: 12 characters for data-scale.
    svg.remove_prefix(at + name.size() + 2);
    std::istringstream words(std::string(svg.substr(0, svg.find('"'))));
    return {std::istream_iterator<std::string>(words), {}};
}

SpriteOptions OptionsOf(std::string_view svg)
{
    const Node place{.line = 1};
    SpriteOptions options;
    // Used as a test for presence: a missing attribute has no words, so the default stays.
    for (const std::string& word : RootAttribute(svg, "data-atlas"))
        options.atlas = word;
    for (const std::string& word : RootAttribute(svg, "data-scale"))
        options.pixelsPerUnit = static_cast<float>(place.Scalar(word).Number());
    for (const std::string& word : RootAttribute(svg, "data-bleed"))
        options.bleed = static_cast<float>(place.Scalar(word).Number());

    const std::vector<std::string> border = RootAttribute(svg, "data-border");
    if (border.size() > 1 && border.size() != 4)
        place.Fail("data-border takes one number or four");
    // A single number serves all four sides, since side % 1 is 0. Without a border the loop ends
    // before it can divide by zero.
    for (size_t side = 0; side < 4 && !border.empty(); ++side)
        options.border[side] = static_cast<float>(place.Scalar(border[side % border.size()]).Number());

    const std::vector<std::string> box = RootAttribute(svg, "viewBox");
    // Sides 0 and 2 share the width, sides 1 and 3 the height. With the viewBox "0 0 24 16", the
    // sums may be at most 24 and 16.
    for (size_t axis = 0; axis < 2 && box.size() == 4; ++axis)
        if (options.border[axis] + options.border[axis + 2] > place.Scalar(box[axis + 2]).Number())
            place.Fail("data-border is larger than the picture");
    return options;
}

std::string WithThemeColors(Job& job, const std::string& variant)
{
    const std::string& svg = job.Bytes();
    // A file without colour names returns before the theme is read, so it doesn't come to depend
    // on the theme.
    if (svg.find('$') == svg.npos)
        return svg;

    const std::string themeFile(Theme::FILE_NAME);
    const Theme theme(ParseYaml(job.Read(themeFile), themeFile));
    std::string result;
    Node place{.line = 1};
    for (auto letter = svg.begin(); letter != svg.end();) {
        if (*letter != '$') {
            // Counts lines so that an unknown colour is reported where it stands.
            place.line += *letter == '\n';
            result += *letter++;
            continue;
        }
        const auto end =
            std::find_if(letter + 1, svg.end(), [](unsigned char c) { return !std::isalnum(c) && c != '_'; });
        std::string name(letter + 1, end);
        // For the variant "red", $each becomes red and $each_dark becomes red_dark, while
        // $eachother stays. The variant "each", used for files without variants, changes nothing.
        if (name == "each" || name.starts_with("each_"))
            name.replace(0, 4, variant);
        result += theme.Color(place.Scalar(name));
        letter = end;
    }
    return result;
}

// Calls back with the id and the PNG of each picture that the file describes.
void DrawVariants(Job& job, float pixelsPerUnit, const std::function<void(const std::string&, std::string)>& add)
{
    const std::vector<std::string> variants = RootAttribute(job.Bytes(), "data-each");
    if (variants.empty())
        add(job.Id(), Rasterise(WithThemeColors(job, "each"), pixelsPerUnit));
    for (const std::string& variant : variants)
        add(job.Id() + '_' + variant, Rasterise(WithThemeColors(job, variant), pixelsPerUnit));
}

} // namespace

void BakeSvgSprite(Job& job)
{
    const SpriteOptions options = OptionsOf(job.Bytes());
    DrawVariants(job, options.pixelsPerUnit,
                 [&](const std::string& id, std::string png) { job.AddSprite(id, std::move(png), options); });
}

void BakeSvgTexture(Job& job)
{
    // Of the options, just the scale matters here, but mistakes in the others are still reported.
    DrawVariants(job, OptionsOf(job.Bytes()).pixelsPerUnit,
                 [&](const std::string& id, std::string png) { job.Add(id + ".png", std::move(png)); });
}

void BakeSymbol(Job& job)
{
    // Parsed by the first symbol job and shared by later ones.
    static const Json::Value set =
        Json::ParseText(Engine::ReadFile(ToolsFolder() / "node_modules/@iconify-json/ph/icons.json").value_or(""));
    const boost::json::object& symbols = set.at("icons").as_object();
    // The lookup takes the bytes as they are, so the file must hold the exact name and no line
    // break.
    const Json::Value* symbol = symbols.if_contains(job.Bytes());
    if (!symbol) {
        std::vector<std::string_view> known;
        for (const auto& entry : symbols)
            known.push_back(entry.key());
        throw Json::UnknownName("symbol", job.Bytes(), known);
    }

    // At 4 pixels per unit, the 24 units of a symbol become 96 pixels a side. The white applies to
    // what the body draws in currentColor.
    const SpriteOptions options{.pixelsPerUnit = 4};
    const std::string svg = fmt::format(
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="{0}" height="{0}" viewBox="0 0 256 256" color="#fff">{1}</svg>)",
        SYMBOL_UNITS, std::string_view(symbol->at("body").as_string()));
    job.AddSprite(job.Id(), Rasterise(svg, options.pixelsPerUnit), options);
}

} // namespace Pack
