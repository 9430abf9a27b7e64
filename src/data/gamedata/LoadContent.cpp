/*
 * Builds the documents that clients receive from a folder of editable JSON files. LoadContent
 * collects the tables in one object, turns certain members into text, adds the English texts as a
 * further table, and only then serializes the whole. ReadObject does the parsing for tables, texts
 * and products alike and puts the path into its errors.
 */
#include "data/gamedata/LoadContent.h"

#include "engine/File.h"
#include "json/Json.h"

#include <algorithm>
#include <vector>

namespace Tzor::Client::Gamedata {

namespace {

std::vector<std::filesystem::path> ListFiles(const std::filesystem::path& folder)
{
    std::vector<std::filesystem::path> files;
    // With an error code, a folder that can't be opened gives an empty list instead of an
    // exception; LoadContent decides whether that matters.
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error))
        if (entry.path().extension() == ".json")
            files.push_back(entry.path());
    std::ranges::sort(files); // so that the document is the same on every machine
    return files;
}

boost::json::object ReadObject(const std::filesystem::path& path)
{
    try {
        // A file that can't be read becomes an empty text, so it ends in one of the errors below
        // rather than passing for an empty object.
        Json::Value json = Json::ParseText(Engine::ReadFile(path).value_or(""));
        if (boost::json::object* object = json.if_object())
            return std::move(*object);
    } catch (const Json::Error& error) {
        throw Json::Error(path.string() + ": " + error.what());
    }
    // Stands outside the try block, so that the path isn't added to the message twice.
    throw Json::Error(path.string() + " holds no object");
}

// Some members are sent as a text that holds JSON. Turns such a member into that text, in all rows.
void Embed(boost::json::object& table, std::string_view member)
{
    boost::json::array* rows = table["items"].if_array();
    if (!rows)
        return;
    // Stats such as {"hp": 5} become a string with that JSON in it. A member that is already a
    // string is skipped, or it would be quoted a second time.
    for (Json::Value& row : *rows)
        if (boost::json::object* object = row.if_object())
            if (Json::Value* value = object->if_contains(member); value && !value->is_string())
                *value = Json::ToText(*value);
}

// Joins the files of one language.
boost::json::object MakeTextTable(const std::filesystem::path& folder)
{
    boost::json::array rows;
    // A key that occurs in two files gives two rows, in the order of the sorted files.
    for (const auto& path : ListFiles(folder))
        for (const auto& [key, text] : ReadObject(path))
            rows.push_back({{"id", key}, {"desc", text}});
    return {{"pk", "id"}, {"items", std::move(rows)}};
}

} // namespace

Content LoadContent(const std::filesystem::path& folder)
{
    Content content;
    boost::json::object tables;
    for (const auto& path : ListFiles(folder / "gamedata"))
        tables[path.stem().string()] = ReadObject(path);
    if (tables.empty())
        throw Json::Error("no game data in " + folder.string());
    // Has to happen before the tables are serialized below. ReadObject has made sure that each
    // table is an object, which get_object relies on.
    for (const auto& [table, member] : {std::pair("units", "stats"), {"constant", "value"}})
        if (Json::Value* found = tables.if_contains(table))
            Embed(found->get_object(), member);

    std::error_code error;
    // The folder may be missing; then there are no languages. The order of the entries doesn't
    // matter, as the map sorts them by name.
    for (const auto& entry : std::filesystem::directory_iterator(folder / "localisation", error)) {
        const std::string language = entry.path().filename().string();
        const boost::json::object texts = MakeTextTable(entry.path());
        content.languages[language] = Json::ToText(texts);
        // Replaces a table of this name that came from the gamedata folder.
        if (language == "en")
            tables["localization"] = texts;
    }
    content.gamedata = Json::ToText(tables);
    // The products are optional: without the file, the text stays empty.
    if (const auto products = folder / "store" / "products.json"; std::filesystem::exists(products))
        content.products = Json::ToText(ReadObject(products));
    return content;
}

} // namespace Tzor::Client::Gamedata
