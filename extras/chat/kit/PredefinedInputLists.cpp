#include "extras/chat/kit/PredefinedInputLists.h"

#include "engine/device/Preferences.h"
#include "simulation/data/SplitText.h"
#include "json/Find.h"

namespace Quib::UI::PredefinedInputLists {

namespace {

constexpr char RECENT_PHRASES[] = "quib_cached_recent_phrases";

template <class Item> Ids IdsWithTag(const std::vector<Item>& items, std::string_view tag)
{
    Ids ids;
    for (const Item& item : items)
        if (item.tag == tag)
            ids.push_back(item.id);
    return ids;
}

} // namespace

std::vector<std::string> GetAllTags()
{
    std::vector<std::string> tags;
    const auto note = [&tags](const QuibPredefinedDataItem& item) {
        if (std::ranges::find(tags, item.tag) == tags.end())
            tags.push_back(item.tag);
    };
    const auto data = QuibStaticPredefinedInputData::Instance();
    std::ranges::for_each(data->phrases, note);
    std::ranges::for_each(data->stickers, note);
    return tags;
}

Ids GetAllPhrases(std::string_view tag)
{
    return IdsWithTag(QuibStaticPredefinedInputData::Instance()->phrases, tag);
}

Ids GetAllStickers(std::string_view tag)
{
    return IdsWithTag(QuibStaticPredefinedInputData::Instance()->stickers, tag);
}

std::optional<QuibPredefinedStickerDataItem> GetSticker(std::string_view id)
{
    const auto data = QuibStaticPredefinedInputData::Instance();
    const auto* found = Json::FindRow(data->stickers, id, &QuibPredefinedStickerDataItem::id);
    return found ? std::optional(*found) : std::nullopt;
}

Ids GetRecentPhrases()
{
    const std::string stored = Engine::Preferences::Instance().GetString(RECENT_PHRASES);
    const auto parts = Tzor::Simulation::SplitText(stored, ";");
    Ids ids(parts.begin(), parts.end());
    std::erase(ids, "");
    return ids;
}

void AddPhraseToRecent(std::string_view id)
{
    const Ids ids = GetRecentPhrases();
    if (std::ranges::find(ids, id) != ids.end())
        return;
    Engine::Preferences::Instance().SetString(RECENT_PHRASES, fmt::format("{};{}", id, fmt::join(ids, ";")));
}

} // namespace Quib::UI::PredefinedInputLists
