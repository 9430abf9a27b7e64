/*
 * Parses shader text line by line: lines that begin with "@" set the shader's properties or pull
 * in an include, and the rest is gathered as GLSL in one string. A library owns the shaders by
 * name behind a mutex and is filled from the built-in files when it is first used. Find, All and
 * Add go through it; their pointers stay valid after the lock is released, since no shader is ever
 * removed. For a draw, ActiveKeywords narrows the keywords to those that parsing has noted as
 * known.
 */
#include "graphics/materials/Shader.h"

#include "graphics/driver/Program.h"
#include "graphics/driver/ShaderFiles.h"
#include "json/Find.h"

#include <fmt/format.h>

#include <map>
#include <mutex>
#include <sstream>

namespace Engine {
namespace {

[[noreturn]] void RejectShaderText(std::string_view what, std::string_view text)
{
    throw std::runtime_error(fmt::format("{} in a shader: {}", what, text));
}

// Reads up to four numbers, or a colour.
glm::vec4 ReadShaderNumbers(std::istream& words)
{
    // Numbers that are left out stay 0: "2 3" gives (2, 3, 0, 0).
    glm::vec4 value(0);
    std::string word;
    for (int index = 0; index < 4 && words >> word; ++index) {
        // A colour stands for all four numbers, so it ends the reading, and numbers before it are
        // dropped.
        if (const auto color = Color::Parse(word))
            return color->Rgba();
        if (!(std::istringstream(word) >> value[index]))
            RejectShaderText("no number", word);
    }
    return value;
}

// The first word is the name, then options follow in any order. "needs=" may be repeated and adds
// up, while a later "queue=" or "layer=" replaces an earlier one.
ShaderPass ReadShaderPass(std::istream& words)
{
    static const std::map<std::string_view, void (*)(ShaderPass&)> options{
        {"blend=alpha", [](ShaderPass& pass) { pass.blend = Blend::ALPHA; }},
        {"blend=add", [](ShaderPass& pass) { pass.blend = Blend::ADD; }},
        {"blend=multiply", [](ShaderPass& pass) { pass.blend = Blend::MULTIPLY; }},
        {"cull=front", [](ShaderPass& pass) { pass.cull = Cull::FRONT; }},
        {"cull=off", [](ShaderPass& pass) { pass.cull = Cull::OFF; }},
        {"depth=read", [](ShaderPass& pass) { pass.writesDepth = false; }},
        {"depth=off", [](ShaderPass& pass) { pass.testsDepth = pass.writesDepth = false; }},
        {"depth=only", [](ShaderPass& pass) { pass.writesColor = false; }},
    };
    ShaderPass pass;
    words >> pass.name;
    for (std::string word; words >> word;) {
        // Without a "=", find gives npos, and npos + 1 wraps to 0, so this is the whole word. It
        // is used only after a prefix with "=" has matched.
        const std::string value = word.substr(word.find('=') + 1);
        if (word.starts_with("queue="))
            pass.queue = std::atoi(value.c_str());
        else if (word.starts_with("layer="))
            pass.layer = std::atoi(value.c_str());
        else if (word.starts_with("needs="))
            pass.needs.Set(value, true);
        else if (const auto option = options.find(word); option != options.end())
            option->second(pass);
        else
            RejectShaderText("an unknown option", word);
    }
    return pass;
}

Keywords ReadShaderKeywords(std::istream& words)
{
    Keywords keywords;
    for (std::string word; words >> word;)
        keywords.Set(word, true);
    return keywords;
}

struct ShaderLibrary
{
    std::mutex mutex;
    std::map<std::string, std::unique_ptr<Shader>, std::less<>> byName;

    // Calls Add on itself and not through Instance, which is still being initialised here. If a
    // file is wrong, the exception leaves Instance, and its next call starts again.
    ShaderLibrary()
    {
        for (const ShaderFile& file : ShaderFiles())
            if (file.path.ends_with(".shader"))
                Add(file.text);
    }

    Shader& Add(std::string_view source)
    {
        // Parsed before the lock is taken, so that a long text doesn't hold up other threads. If
        // the name is taken, this shader is thrown away at the end.
        auto shader = std::make_unique<Shader>(source);
        const std::string name = shader->Name();
        const std::lock_guard lock(mutex);
        return *byName.try_emplace(name, std::move(shader)).first->second;
    }

    static ShaderLibrary& Instance()
    {
        static ShaderLibrary library;
        return library;
    }
};

} // namespace

Shader::Shader(std::string_view source) : variants(std::make_unique<ShaderVariants>())
{
    ReadSource(source, 0);
    if (name.empty() || passes.empty())
        RejectShaderText("no name or no pass", name);
}

// Defined here because ShaderVariants is incomplete in the header, and the unique_ptr needs the
// whole type to delete it.
Shader::~Shader() = default;

void Shader::ReadSource(std::string_view source, int depth)
{
    std::istringstream lines{std::string(source)};
    for (std::string line; std::getline(lines, line);) {
        if (line.starts_with('@'))
            ReadLine(std::string_view(line).substr(0, line.find("//")), depth);
        else
            code.append(line).append("\n");
    }
}

void Shader::ReadLine(std::string_view line, int depth)
{
    // Stops a file that includes itself. The shader's own text has depth 0, so includes may nest
    // eight deep.
    constexpr int DEEPEST_INCLUDE = 8;
    std::istringstream words{std::string(line)};
    std::string command, word;
    words >> command;

    if (command == "@name") {
        std::getline(words >> std::ws, name);
    } else if (command == "@queue") {
        words >> queue;
    } else if (command == "@value" || command == "@global") {
        std::string type;
        words >> type >> word;
        // The line also declares the uniform: "@value vec2 _Flow 1 0" adds "uniform vec2 _Flow;"
        // and the default (1, 0, 0, 0).
        code += fmt::format("uniform {} {};\n", type, word);
        (command == "@value" ? defaults : globalDefaults).SetVector(word, ReadShaderNumbers(words));
    } else if (command == "@keywords") {
        known = known | ReadShaderKeywords(words);
    } else if (command == "@on") {
        defaultKeywords = defaultKeywords | ReadShaderKeywords(words);
        known = known | defaultKeywords;
    } else if (command == "@pass") {
        // What a pass needs must be known, or ActiveKeywords would mask it out and the pass would
        // never be drawn.
        known = known | passes.emplace_back(ReadShaderPass(words)).needs;
    } else if (command == "@include") {
        words >> word;
        const auto files = ShaderFiles();
        const auto file = std::ranges::find(files, "include/" + word, &ShaderFile::path);
        if (file == files.end() || depth == DEEPEST_INCLUDE)
            RejectShaderText("a file that can't be included", word);
        ReadSource(file->text, depth + 1);
    } else {
        RejectShaderText("an unknown line", line);
    }
}

Keywords Shader::ActiveKeywords(const Keywords& ofMaterial) const
{
    // Highest first, since the first level within the limit wins. A limit of 700 fails 1400 and
    // 1000 and takes 600: regular and shadows. Below 200, no level adds anything.
    static const std::pair<int, Keywords> levels[] = {
        {1400, {"LOD_REGULAR", "LOD_SHADOWS", "LOD_OUTLINE"}},
        {1000, {"LOD_REGULAR", "LOD_OUTLINE"}},
        {600, {"LOD_REGULAR", "LOD_SHADOWS"}},
        {200, {"LOD_REGULAR"}},
    };
    const ShaderGlobals& globals = ShaderGlobals::Instance();
    const Keywords keywords = ofMaterial | globals.keywords;
    for (const auto& [level, ofLevel] : levels)
        if (std::min(maximumLod, globals.maximumLod) >= level)
            return (keywords | ofLevel) & known;
    return keywords & known;
}

Shader* Shader::Find(std::string_view name)
{
    ShaderLibrary& library = ShaderLibrary::Instance();
    const std::lock_guard lock(library.mutex);
    const auto* found = Json::FindValue(library.byName, name);
    return found ? found->get() : nullptr;
}

std::vector<Shader*> Shader::All()
{
    ShaderLibrary& library = ShaderLibrary::Instance();
    const std::lock_guard lock(library.mutex);
    std::vector<Shader*> shaders;
    for (const auto& [name, shader] : library.byName)
        shaders.push_back(shader.get());
    return shaders;
}

Shader& Shader::Add(std::string_view source)
{
    return ShaderLibrary::Instance().Add(source);
}

} // namespace Engine
