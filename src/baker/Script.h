#pragma once
// The text of a model, rig or picture, cut into statements. content/README.md has the grammar. Everything here throws
// Baker::Error, whose text begins with the file and the line.

#include <glm/vec3.hpp>

#include <functional>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Baker {

struct Error : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

// Values for a text's `let` names, given by whoever places its model.
using Settings = std::map<std::string, std::string>;

// One command: bare words in order, and options written as name=value.
struct Statement
{
    std::string place; // "file:line"
    std::vector<std::string> words;
    Settings options;

    [[noreturn]] void Fail(std::string_view reason) const;

    const std::string& Word(size_t index) const;
    float Number(size_t index) const { return ToNumber(Word(index)); }
    glm::vec3 Vector(size_t index) const { return {Number(index), Number(index + 1), Number(index + 2)}; }
    std::vector<float> Numbers(size_t from) const;

    // Removes the bare word and says whether it was there.
    bool TakeFlag(std::string_view flag);
    // These remove the option, so that ExpectEnd can tell what nobody understood.
    std::string TakeText(const std::string& name, std::string fallback = {});
    float TakeNumber(const std::string& name, float fallback);
    std::vector<float> TakeNumbers(const std::string& name, std::vector<float> fallback); // "1,2", as many as fallback
    // Fails if an option is left, or there are more bare words than this.
    void ExpectEnd(size_t wordCount) const;

    float ToNumber(std::string_view text) const;
    glm::vec3 ToColour(std::string_view hex) const;
};

using Script = std::vector<Statement>;

// The texts that models are made of, by file name without folder: "mossback.model", "biped.rig". A file is read when it
// is first asked for, so each thread needs its own Sources.
class Sources
{
public:
    struct File
    {
        std::string path;
        std::optional<std::string> text;
    };
    using Reader = std::function<std::string(const std::string& path)>;

    // Two files of one name are an error.
    Sources(const std::vector<std::string>& paths, Reader read);

    const File* Find(const std::string& fileName) const; // null if there is none, else with its text

private:
    Reader read;
    mutable std::map<std::string, File> files;
};

// Cuts a text into statements, without comments and as it stands.
Script Split(const Sources::File& file);

// Puts the files that `use` names in its place, and the values of `let` in place of $names. A setting that no `let`
// declares is an error.
Script Expand(const Script& script, const Sources& sources, const Settings& settings = {});

} // namespace Baker
