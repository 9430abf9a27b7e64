#include "devtools/ToolData.h"

#include "data/gamedata/Gamedata.h"
#include "data/gamedata/LoadContent.h"
#include "data/gamedata/Tables.h"
#include "json/Json.h"

#include <fmt/format.h>

#include <fstream>
#include <functional>
#include <iterator>

namespace Krel {

using namespace Tzor::Client::Gamedata;

std::string ReadFile(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    std::string text{std::istreambuf_iterator<char>(file), {}};
    if (!file || std::filesystem::is_directory(path))
        throw Json::Error("can't be read");
    return text;
}

ToolData LoadToolData(const std::filesystem::path& path)
{
    const std::string document = std::filesystem::is_directory(path) ? LoadContent(path).gamedata : ReadFile(path);
    ToolData data{LoadGamedata(document), fmt::format("{:x}", std::hash<std::string>()(document))};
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
