/*
 * Cuts a text into statements, resolves `let` and `use`, and gives checked access to a statement's
 * words and options. Split notes the place of each statement, which Fail puts before its message.
 * Expand walks the script in order and follows each `use` into its file, with one set of values
 * for all these texts. Code that reads a statement must take its flags and options first and call
 * ExpectEnd last, so that leftovers are reported.
 */
#include "baker/Statements.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <set>
#include <sstream>

namespace Baker {
namespace {

constexpr int DEEPEST_USE = 8;

// An empty text gives no pieces, and a separator at the end adds none: "1,2," gives two. Between
// two adjacent separators there is an empty piece.
std::vector<std::string> Pieces(const std::string& text, char separator)
{
    std::vector<std::string> pieces;
    std::istringstream stream(text);
    for (std::string piece; std::getline(stream, piece, separator);)
        pieces.push_back(piece);
    return pieces;
}

struct Expansion
{
    const Sources& sources;
    Settings values;
    std::set<std::string> declared;
    Script result;

    // Replaces only a word that begins with `$`, so the list `1,$x` stays as it is. The inserted
    // value isn't searched again.
    void Substitute(const Statement& statement, std::string& word) const
    {
        if (!word.starts_with('$'))
            return;
        const auto found = values.find(word.substr(1));
        if (found == values.end())
            statement.Fail(fmt::format("no `let` gives {} a value", word));
        word = found->second;
    }

    void Use(const Statement& statement, int depth)
    {
        const Sources::File* file = sources.Find(statement.Word(1) + ".rig");
        if (!file)
            file = sources.Find(statement.Word(1) + ".model");
        if (!file)
            statement.Fail(fmt::format("there is no rig or model \"{}\"", statement.Word(1)));
        // The script given to Expand has depth 0 and a file that it uses has depth 1, so a `use`
        // in a file at depth 8 fails. Without this limit, files that use each other would recurse
        // without end.
        if (depth == DEEPEST_USE)
            statement.Fail(fmt::format("\"{}\" uses itself", statement.Word(1)));
        Add(Split(*file), depth + 1);
    }

    void Add(const Script& script, int depth)
    {
        for (Statement statement : script) {
            // Words are replaced before the command is looked at, so `use $kind` works, and `let b
            // $a` stores the value of a. That value must come from a setting or an earlier `let`.
            for (std::string& word : statement.words)
                Substitute(statement, word);
            for (auto& [name, value] : statement.options)
                Substitute(statement, value);

            if (statement.Word(0) == "let") {
                statement.ExpectEnd(3);
                // The values start as the settings, so a setting beats any `let`, and a `let`
                // before a `use` beats the one in the used file.
                values.emplace(statement.Word(1), statement.Word(2)); // keeps a value that the name already has
                declared.insert(statement.Word(1));
            } else if (statement.Word(0) == "use") {
                statement.ExpectEnd(2);
                Use(statement, depth);
            } else {
                result.push_back(std::move(statement));
            }
        }
    }
};

} // namespace

void Statement::Fail(std::string_view reason) const
{
    throw Error(fmt::format("{}: {}", place, reason));
}

const std::string& Statement::Word(size_t index) const
{
    if (index >= words.size())
        Fail(fmt::format("\"{}\" is incomplete", fmt::join(words, " ")));
    return words[index];
}

std::vector<float> Statement::Numbers(size_t from) const
{
    std::vector<float> numbers;
    for (size_t i = from; i < words.size(); ++i)
        numbers.push_back(Number(i));
    return numbers;
}

// Removes every occurrence. The words behind it move down, so an index, or a reference from Word,
// can mean another word afterwards.
bool Statement::TakeFlag(std::string_view flag)
{
    return std::erase(words, flag) > 0;
}

std::string Statement::TakeText(const std::string& name, std::string fallback)
{
    const auto option = options.extract(name);
    return option ? option.mapped() : fallback;
}

float Statement::TakeNumber(const std::string& name, float fallback)
{
    return TakeNumbers(name, {fallback})[0];
}

std::vector<float> Statement::TakeNumbers(const std::string& name, std::vector<float> fallback)
{
    const auto option = options.extract(name);
    if (!option)
        return fallback;
    const std::vector<std::string> pieces = Pieces(option.mapped(), ',');
    if (pieces.size() != fallback.size() && pieces.size() != 1)
        Fail(fmt::format("{}= takes {} numbers", name, fallback.size()));
    // A single piece is repeated: with three fallbacks, "2" gives 2, 2, 2. An empty option has no
    // pieces and has already failed above.
    for (size_t i = 0; i < fallback.size(); ++i)
        fallback[i] = ToNumber(pieces[i % pieces.size()]);
    return fallback;
}

void Statement::ExpectEnd(size_t wordCount) const
{
    if (words.size() > wordCount)
        Fail(fmt::format("unexpected \"{}\"", words[wordCount]));
    if (!options.empty())
        Fail(fmt::format("unknown option \"{}\"", options.begin()->first));
}

float Statement::ToNumber(std::string_view text) const
{
    float number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be used up, so "1.5x" fails. from_chars accepts "inf" and "nan", which
    // isfinite then refuses.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number))
        Fail(fmt::format("\"{}\" is no number", text));
    return number;
}

glm::vec3 Statement::ToColour(std::string_view hex) const
{
    unsigned rgb = 0;
    if (hex.size() != 6 || std::from_chars(hex.data(), hex.data() + 6, rgb, 16).ptr != hex.data() + 6)
        Fail(fmt::format("\"{}\" is no colour", hex));
    // The shifts bind tighter than `&`. For "ff8000" the channels are 255, 128 and 0, which gives
    // about (1, .5, 0).
    return glm::vec3(rgb >> 16, rgb >> 8 & 255, rgb & 255) / 255.f;
}

Sources::Sources(const std::vector<std::string>& paths, Reader read) : read(std::move(read))
{
    // No file is read yet. A path without a slash is its own name, since rfind then returns npos
    // and adding 1 wraps to 0.
    for (const std::string& path : paths)
        if (const auto [entry, added] = files.emplace(path.substr(path.rfind('/') + 1), File{path}); !added)
            throw Error(fmt::format("{}:1: {} has the same name", path, entry->second.path));
}

// Reads the text on the first request and keeps it. The pointer stays valid as long as these
// Sources, because a map doesn't move its entries.
const Sources::File* Sources::Find(const std::string& fileName) const
{
    const auto found = files.find(fileName);
    if (found == files.end())
        return nullptr;
    File& file = found->second;
    if (!file.text)
        file.text = read(file.path);
    return &file;
}

Script Split(const Sources::File& file)
{
    Script script;
    int number = 0;
    for (const std::string& line : Pieces(file.text.value(), '\n')) {
        ++number;
        // The comment is cut off before the line is divided, so a `;` inside a comment begins no
        // statement.
        for (const std::string& text : Pieces(line.substr(0, line.find('#')), ';')) {
            Statement statement{fmt::format("{}:{}", file.path, number)};
            std::istringstream stream(text);
            for (std::string word; stream >> word;) {
                if (const size_t equals = word.find('='); equals != std::string::npos)
                    statement.options[word.substr(0, equals)] = word.substr(equals + 1);
                else
                    statement.words.push_back(word);
            }
            // Each statement in a script has at least one word, so Word(0) can't fail on it. Blank
            // pieces are dropped, but options without a command are an error.
            if (!statement.words.empty())
                script.push_back(std::move(statement));
            else
                statement.ExpectEnd(0);
        }
    }
    return script;
}

Script Expand(const Script& script, const Sources& sources, const Settings& settings)
{
    Expansion expansion{sources, settings};
    expansion.Add(script, 0);
    for (const auto& [name, value] : settings)
        if (!expansion.declared.contains(name))
            throw Error(fmt::format("unknown option \"{}\"", name));
    return std::move(expansion.result);
}

} // namespace Baker
