/*
 * Answers queries about the chat's predefined phrases and stickers, and remembers which were used
 * lately. Lists and single items are read from the resource on each call and returned as copies.
 * Recent phrases are kept as one text in the device's preferences, while recent stickers are left
 * to the game data.
 */
#include "chat/kit/input/QuibPredefinedInputData.h"

#include "assets/AssetKind.h"
#include "assets/AssetLibrary.h"
#include "chat/kit/Registry.h"
#include "data/gamedata/GuildAndChat.h"
#include "engine/device/Preferences.h"
#include "simulation/data/SplitText.h"

namespace Quib::UI {

namespace {

using InputData = QuibStaticPredefinedInputData;
using ItemIds = IQuibPredefinedInputDataProvider::Ids;

const Engine::AssetLoader<InputData> inputDataLoader(".chatinput");

constexpr char RECENT_PHRASES[] = "quib_cached_recent_phrases";

// The tag must match exactly. The ids keep the order of the resource, and the list is empty if no
// item has the tag.
template <class Item> ItemIds IdsWithTag(const std::vector<Item>& items, std::string_view tag)
{
    ItemIds ids;
    for (const Item& item : items)
        if (item.tag == tag)
            ids.push_back(item.id);
    return ids;
}

// Compares ids one by one and copies the first match, so of two items with the same id the later
// one is never found.
template <class Item> std::optional<Item> ItemWithId(const std::vector<Item>& items, std::string_view id)
{
    const auto found = std::ranges::find(items, id, &Item::id);
    return found == items.end() ? std::nullopt : std::optional(*found);
}

} // namespace

std::shared_ptr<IQuibPredefinedInputDataProvider>& Registry::PredefinedInputDataProvider()
{
    // Created at the first call. The accessor returns a reference to the pointer itself, so
    // assigning to it replaces the provider for later callers.
    static std::shared_ptr<IQuibPredefinedInputDataProvider> provider =
        std::make_shared<QuibStaticPredefinedInputDataProvider>();
    return provider;
}

std::string QuibPredefinedPhraseDataItem::GetLocalizedContent(const std::string& language) const
{
    if (const std::string* content = localizedPhrases.Find(language))
        return *content;
    // The order of the list matters: its first language is the fallback for those that are
    // missing.
    return localizedPhrases.empty() ? std::string() : localizedPhrases.front().second;
}

std::shared_ptr<const InputData> InputData::Instance()
{
    if (auto loaded = Engine::Resources::Load<InputData>("QuibPredefinedInputData"))
        return loaded;
    Engine::LogError("Unable to find QuibStaticPredefinedInputData. It should be placed under Resource directory.");
    return std::make_shared<InputData>();
}

std::vector<std::string> QuibStaticPredefinedInputDataProvider::GetAllTags() const
{
    std::vector<std::string> tags;
    // Adds a tag only at its first appearance. Phrases tagged "a", "b", "a" and a sticker tagged
    // "b" give "a", "b".
    const auto note = [&tags](const QuibPredefinedDataItem& item) {
        if (std::ranges::find(tags, item.tag) == tags.end())
            tags.push_back(item.tag);
    };
    const auto data = InputData::Instance();
    std::ranges::for_each(data->phrases, note);
    std::ranges::for_each(data->stickers, note);
    return tags;
}

ItemIds QuibStaticPredefinedInputDataProvider::GetAllPhrases(std::string_view tag) const
{
    // The temporary pointer holds the data until the end of this statement, which is enough
    // because the ids are copied.
    return IdsWithTag(InputData::Instance()->phrases, tag);
}

ItemIds QuibStaticPredefinedInputDataProvider::GetAllStickers(std::string_view tag) const
{
    return IdsWithTag(InputData::Instance()->stickers, tag);
}

std::optional<QuibPredefinedPhraseDataItem> QuibStaticPredefinedInputDataProvider::GetPhrase(std::string_view id) const
{
    return ItemWithId(InputData::Instance()->phrases, id);
}

std::optional<QuibPredefinedStickerDataItem>
QuibStaticPredefinedInputDataProvider::GetSticker(std::string_view id) const
{
    return ItemWithId(InputData::Instance()->stickers, id);
}

ItemIds QuibStaticPredefinedInputDataProvider::GetRecentPhrases() const
{
    const std::string stored = Engine::Preferences::Instance().GetString(RECENT_PHRASES);
    const auto parts = Tzor::Simulation::SplitText(stored, ";");
    Ids ids(parts.begin(), parts.end());
    // Drops empty parts, such as the one after the separator in "a;", which is what
    // AddPhraseToRecent stores for the first phrase.
    std::erase(ids, "");
    return ids;
}

ItemIds QuibStaticPredefinedInputDataProvider::GetRecentStickers() const
{
    return Tzor::Client::Gamedata::GetRecentStickers();
}

void QuibStaticPredefinedInputDataProvider::AddPhraseToRecent(std::string_view id)
{
    const Ids ids = GetRecentPhrases();
    // A known phrase is neither moved nor stored twice.
    if (std::ranges::find(ids, id) != ids.end())
        return;
    // Puts the new id in front: "c" added to "b;a" gives "c;b;a". An id must not contain a
    // semicolon, or it would be read back as two.
    Engine::Preferences::Instance().SetString(RECENT_PHRASES, fmt::format("{};{}", id, fmt::join(ids, ";")));
    Engine::Preferences::Instance().Flush();
}

void QuibStaticPredefinedInputDataProvider::AddStickerToRecent(std::string_view id)
{
    Tzor::Client::Gamedata::AddStickerToRecent(id);
}

} // namespace Quib::UI
