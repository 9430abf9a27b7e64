/*
 * Answers a chat panel's questions about phrases and stickers from the built-in resource. The
 * recent ones are kept in two places: phrases as one text in the device's preferences, stickers
 * through the game data. Callers start at Current, which chooses between the lists that the game
 * provides and these. The class has no fields, so its methods read their source anew in each call.
 */
#include "extras/chat/kit/PredefinedInputLists.h"

#include "data/gamedata/GuildAndChat.h"
#include "engine/device/Preferences.h"
#include "simulation/data/SplitText.h"
#include "json/Find.h"

#include <fmt/ranges.h>

namespace Quib::UI {

namespace Gamedata = Tzor::Client::Gamedata;

namespace {

constexpr char RECENT_PHRASES[] = "quib_cached_recent_phrases";

template <class Item> IPredefinedInputLists::Ids IdsWithTag(const std::vector<Item>& items, std::string_view tag)
{
    IPredefinedInputLists::Ids ids;
    for (const Item& item : items)
        if (item.tag == tag)
            ids.push_back(item.id);
    return ids;
}

} // namespace

IPredefinedInputLists& IPredefinedInputLists::Current()
{
    static PredefinedInputLists ofResource;
    // A provider may implement only the smaller interface, without these lists; the cast then
    // gives null and the built-in ones serve. The port is asked in each call, so a provider that
    // is set later still counts.
    auto* provided = dynamic_cast<IPredefinedInputLists*>(&Engine::Port<IQuibPredefinedInputDataProvider>::Get());
    return provided ? *provided : ofResource;
}

std::vector<std::string> PredefinedInputLists::GetAllTags() const
{
    std::vector<std::string> tags;
    const auto note = [&tags](const QuibPredefinedDataItem& item) {
        // A tag is added where it first appears, so the order of the resource is kept.
        if (std::ranges::find(tags, item.tag) == tags.end())
            tags.push_back(item.tag);
    };
    const auto data = QuibStaticPredefinedInputData::Instance();
    std::ranges::for_each(data->phrases, note);
    std::ranges::for_each(data->stickers, note);
    return tags;
}

PredefinedInputLists::Ids PredefinedInputLists::GetAllPhrases(std::string_view tag) const
{
    return IdsWithTag(QuibStaticPredefinedInputData::Instance()->phrases, tag);
}

PredefinedInputLists::Ids PredefinedInputLists::GetAllStickers(std::string_view tag) const
{
    return IdsWithTag(QuibStaticPredefinedInputData::Instance()->stickers, tag);
}

std::optional<QuibPredefinedPhraseDataItem> PredefinedInputLists::GetPhrase(std::string_view id) const
{
    return QuibStaticPredefinedInputDataProvider().GetPhrase(id);
}

std::optional<QuibPredefinedStickerDataItem> PredefinedInputLists::GetSticker(std::string_view id) const
{
    const auto data = QuibStaticPredefinedInputData::Instance();
    const auto* found = Json::FindRow(data->stickers, id, &QuibPredefinedStickerDataItem::id);
    return found ? std::optional(*found) : std::nullopt;
}

PredefinedInputLists::Ids PredefinedInputLists::GetRecentPhrases() const
{
    const std::string stored = Engine::Preferences::Instance().GetString(RECENT_PHRASES);
    const auto parts = Tzor::Simulation::SplitText(stored, ";");
    Ids ids(parts.begin(), parts.end());
    // The first phrase is stored with a separator after it, as "a;", which may leave an empty
    // part. It must not be returned as an id.
    std::erase(ids, "");
    return ids;
}

PredefinedInputLists::Ids PredefinedInputLists::GetRecentStickers() const
{
    return Gamedata::GetRecentStickers();
}

void PredefinedInputLists::AddPhraseToRecent(std::string_view id)
{
    const Ids ids = GetRecentPhrases();
    if (std::ranges::find(ids, id) != ids.end())
        return;
    // Puts the new id in front: adding b to "a" stores "b;a". An id must not contain a semicolon,
    // or it would be read back as two.
    Engine::Preferences::Instance().SetString(RECENT_PHRASES, fmt::format("{};{}", id, fmt::join(ids, ";")));
}

void PredefinedInputLists::AddStickerToRecent(std::string_view id)
{
    Gamedata::AddStickerToRecent(id);
}

} // namespace Quib::UI
