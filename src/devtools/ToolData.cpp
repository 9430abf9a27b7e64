/*
 * Loads the game data from a folder or a single document and looks up card names in its
 * localization table. A folder is first turned into one document, so that both kinds take the same
 * way from there.
 */
#include "devtools/ToolData.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/LoadContent.h"
#include "data/gamedata/TableLookup.h"
#include "engine/File.h"
#include "json/Json.h"

#include <fmt/format.h>

#include <functional>

namespace Krel {

using namespace Tzor::Client::Gamedata;

std::string ReadFile(const std::filesystem::path& path)
{
    if (auto text = Engine::ReadFile(path))
        return *std::move(text);
    throw Json::Error("can't be read");
}

ToolData LoadToolData(const std::filesystem::path& path)
{
    const std::string document = std::filesystem::is_directory(path) ? LoadContent(path).gamedata : ReadFile(path);
    // The version is a hash of the same text that is parsed, written in hexadecimal.
    ToolData data{LoadGamedata(document), fmt::format("{:x}", std::hash<std::string>()(document))};
    // A document can be parsed and still have no cards, which is refused here.
    if (data.gamedata->cards.items.empty())
        throw Json::Error("holds no cards");
    return data;
}

std::string GetLocalizedName(const ToolData& data, const CardModel& card)
{
    const LocalizationData* row = FindByPK(data.gamedata->localization, card.localizationName);
    return row ? row->text : card.localizationName;
}

} // namespace Krel
