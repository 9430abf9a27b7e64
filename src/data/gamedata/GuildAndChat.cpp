/*
 * Answers questions about guild levels, donations, chat rooms and stickers by searching the tables
 * of the game data passed in, so those functions hold no state of their own. The recent stickers
 * are the exception: they live in the device's preferences as one text, which AddStickerToRecent
 * rewrites as a whole and GetRecentStickers splits again. Pointers in the results lead into the
 * tables and are valid as long as the game data is.
 */
#include "data/gamedata/GuildAndChat.h"

#include "data/gamedata/TableLookup.h"
#include "engine/device/Preferences.h"
#include "simulation/data/SplitText.h"

#include <fmt/ranges.h>

namespace Tzor::Client::Gamedata {

namespace {

// The preference that holds the stickers' ids, separated by ';'.
constexpr std::string_view RECENT_STICKERS = "quib_cached_recent_stickers";
constexpr size_t OLDER_STICKERS = 10; // kept besides the newest

// Stickers without a pack share one fixed name. GetStickerPacks and GetAllStickers both group by
// this name, so a pack name from the first can be passed to the second.
std::string PackOf(const ChatStickersData& sticker)
{
    return sticker.locPackId.empty() ? "D3FA07T" : sticker.locPackId;
}

} // namespace

const GuildExperienceData* FindGuildLevel(const GamedataWrapper& gamedata, int level)
{
    return FindFirst(gamedata.guildExperience, [&](const auto& row) { return row.level == level; });
}

const GuildPerksData* FindGuildPerks(const GamedataWrapper& gamedata, int level)
{
    return FindFirst(gamedata.guildPerks, [&](const auto& row) { return row.level == level; });
}

int GetXpRewardForRarity(const GamedataWrapper& gamedata, int rarity)
{
    // Looks the rarity up as the table's key; a rarity without a row earns 0.
    const DonationRewardsData* row = FindByPK(gamedata.donationRewards, rarity);
    return row ? row->donationXP : 0;
}

int GetCurrencyRewardForRarity(const GamedataWrapper& gamedata, int rarity)
{
    const DonationRewardsData* row = FindByPK(gamedata.donationRewards, rarity);
    return row ? row->donationEssence : 0;
}

std::string GetRoomId(const ChatRoomsData& room, std::string_view userId)
{
    return room.isPrivate == PLAYER_ROOM ? fmt::format("{}_{}", room.id, userId) : room.id;
}

const ChatRoomsData* FindRoom(const GamedataWrapper& gamedata, std::string_view roomId, std::string_view userId)
{
    // Compares finished ids, not the ids of the rows: for user 7, a PLAYER_ROOM with the id p is
    // found as p_7 but not as p.
    return FindFirst(gamedata.chatRooms, [&](const auto& room) { return GetRoomId(room, userId) == roomId; });
}

const ChatRoomsData* FindRoomByType(const GamedataWrapper& gamedata, int type)
{
    return FindFirst(gamedata.chatRooms, [&](const auto& room) { return room.isPrivate == type; });
}

// `moderatorIds` has no fixed separator: an id ends at whatever can't be part of one.
bool IsModerator(const ChatRoomsData& room, std::string_view userId)
{
    const std::string_view list = room.moderatorIds;
    // The cast is needed because std::isalnum is undefined for negative values, which a plain char
    // can have.
    const auto continuesId = [&](size_t at) {
        return at < list.size() &&
               (std::isalnum(static_cast<unsigned char>(list[at])) || list[at] == '_' || list[at] == '-');
    };
    // Tries each occurrence until one stands alone. In "u12;u1", u1 is found at 0, where the 2
    // continues it, and then at 4, where it matches. An empty userId has to be ruled out, since
    // find would report it at position 0.
    for (size_t at = list.find(userId); !userId.empty() && at != list.npos; at = list.find(userId, at + 1))
        if ((at == 0 || !continuesId(at - 1)) && !continuesId(at + userId.size()))
            return true;
    return false;
}

StickerPacks GetStickerPacks(const GamedataWrapper& gamedata)
{
    StickerPacks packs;
    for (const ChatStickersData& sticker : gamedata.chatStickers.items) {
        const std::string name = PackOf(sticker);
        // A linear search keeps the packs in table order; a new pack is appended at the end.
        auto pack = std::ranges::find(packs, name, &StickerPacks::value_type::first);
        if (pack == packs.end())
            pack = packs.insert(packs.end(), {name, {}});
        pack->second.push_back(&sticker);
    }
    return packs;
}

std::vector<std::string> GetAllStickers(const GamedataWrapper& gamedata, std::string_view pack)
{
    std::vector<std::string> ids;
    for (const ChatStickersData& sticker : gamedata.chatStickers.items)
        if (PackOf(sticker) == pack)
            ids.push_back(sticker.id);
    return ids;
}

std::vector<std::string> GetRecentStickers()
{
    const std::string stored = Engine::Preferences::Instance().GetString(RECENT_STICKERS);
    std::vector<std::string> ids;
    for (std::string_view id : Simulation::SplitText(stored, ";"))
        if (!id.empty())
            ids.emplace_back(id);
    return ids;
}

void AddStickerToRecent(std::string_view id)
{
    std::vector<std::string> ids = GetRecentStickers();
    if (std::ranges::find(ids, id) != ids.end())
        return;
    // With the new id in front, at most 11 remain. The min keeps resize from filling a shorter
    // list with empty ids.
    ids.resize(std::min(ids.size(), OLDER_STICKERS));
    // For the first sticker this stores a trailing separator, as in "a;", which is why
    // GetRecentStickers skips empty parts.
    Engine::Preferences::Instance().SetString(RECENT_STICKERS, fmt::format("{};{}", id, fmt::join(ids, ";")));
}

} // namespace Tzor::Client::Gamedata
