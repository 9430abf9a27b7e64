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

// Values by name. `let` in a model's text gives the defaults; a text that places the model can set other values.
using Settings = std::map<std::string, std::string>;

// One command of a text: words in their order, and options written as name=value.
struct Statement
{
    std::string place; // where it was read, as "file:line"
    std::vector<std::string> words;
    Settings options;

    [[noreturn]] void Fail(std::string_view reason) const;

    const std::string& Word(size_t index) const;
    float Number(size_t index) const { return ToNumber(Word(index)); }
    glm::vec3 Vector(size_t index) const { return {Number(index), Number(index + 1), Number(index + 2)}; }
    std::vector<float> Numbers(size_t from) const;

    // Removes the word `flag` from the statement, and returns whether it was there.
    bool TakeFlag(std::string_view flag);
    // These remove the option that they read, so that ExpectEnd can report options that nothing has read.
    std::string TakeText(const std::string& name, std::string fallback = {});
    float TakeNumber(const std::string& name, float fallback);
    // Takes as many numbers as `fallback` has, such as "1,2", or one number that stands for all of them.
    std::vector<float> TakeNumbers(const std::string& name, std::vector<float> fallback);
    // Throws if an option is left that nothing has read, or if there are more than `wordCount` words.
    void ExpectEnd(size_t wordCount) const;

    float ToNumber(std::string_view text) const;
    glm::vec3 ToColour(std::string_view hex) const;
};

using Script = std::vector<Statement>;

// The texts from which models are made, by their file names without folders: "mossback.model", "biped.rig". A file is
// only read when it is needed, so each thread needs Sources of its own.
class Sources
{
public:
    struct File
    {
        std::string path;
        std::optional<std::string> text;
    };
    using Reader = std::function<std::string(const std::string& path)>;

    // Throws if two files have the same name.
    Sources(const std::vector<std::string>& paths, Reader read);

    const File* Find(const std::string& fileName) const; // the file with its text; null if there is none

private:
    Reader read;
    mutable std::map<std::string, File> files;
};

// Cuts a text into statements. Comments are left out; `use` and `let` stay as they are.
Script Split(const Sources::File& file);

// Replaces each `use` by the contents of the file that it names, and each $name by its value from `let` or from the
// settings. Throws if a setting isn't declared by any `let`.
Script Expand(const Script& script, const Sources& sources, const Settings& settings = {});

} // namespace Baker
