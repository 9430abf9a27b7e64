#pragma once
// Turns the YAML descriptions of content/ into the engine's JSON, and has the engine read each result, so that what is
// packed can be loaded. What is wrong in a description is reported and left out; the rest of it is still packed. Main
// thread only, since it makes scene objects.

#include "engine/scene/Codecs.h"
#include "pack/language/Drafter.h"
#include "pack/language/Values.h"

#include <deque>

namespace Pack {

class Translator
{
public:
    // `baked` are the assets that descriptions may refer to, besides each other.
    Translator(const std::filesystem::path& contentFolder, const std::vector<Baked>& baked, Report& report);

    // `file` is the description's path below content/, `id` what IdOfFile returns for it.
    void AddFile(const std::string& file, const std::string& id);

    // To be called once, after all files have been added.
    std::vector<Baked> Translate();

    const std::map<std::string, Node>& Symbols() const { return catalogue.Symbols(); }

private:
    struct Source
    {
        std::string id;
        std::string name; // the last part of the id, but in upper and lower case as the file has it
        const Engine::AssetKind* kind;
        Described description;
    };

    struct Result
    {
        const Engine::AssetKind* kind;
        Node document;
        bool isChecked = false;
    };

    void Declare(const Node& document, const std::string& id);
    void AddSource(Source source);
    Node Describe(const Source& source);
    Node Inline(const Node& description, const Engine::AssetKind& kind);
    Baked ThemeResource();

    void Check(const std::string& id, Result& result);
    void Read(const std::string& id, const Result& result, std::vector<Engine::AssetUse>& uses);
    std::shared_ptr<Engine::Asset> Load(std::string_view name, std::string_view kind);

    std::filesystem::path contentFolder;
    Report& report;
    std::map<std::string, const Baked*> bakedById;
    Catalogue catalogue;
    Pieces pieces;
    Theme theme;
    Node words;
    Drafter drafter{pieces, theme, words, report};
    Values values;

    std::vector<std::pair<Node, std::string>> documents; // each document with its id
    std::deque<Source> sources;
    const Source* current = nullptr;
    int inlineCount = 0; // numbers the assets that are described within the current source
    std::map<std::string, Result> results;
    std::map<std::string, std::shared_ptr<Engine::Asset>> loaded;
};

} // namespace Pack
