#pragma once
// Guild levels and donations, chat rooms and stickers.

#include "model/gamedata/GamedataWrapper.h"

#include <string_view>

namespace Tzor::Client::Gamedata {

// The row of this guild level; null if there is none. The highest level is GetMaxLevel(gamedata.guildExperience).
const GuildExperienceData* FindGuildLevel(const GamedataWrapper& gamedata, int level);
const GuildPerksData* FindGuildPerks(const GamedataWrapper& gamedata, int level);

// The rewards for donating one card of this rarity, without the guild's perks.
int GetXpRewardForRarity(const GamedataWrapper& gamedata, int rarity);
int GetCurrencyRewardForRarity(const GamedataWrapper& gamedata, int rarity);

// Values of a room's isPrivate; 0 is a public room.
inline constexpr int PLAYER_ROOM = 1;
inline constexpr int GUILD_ROOM = 2;

// The id of a PLAYER_ROOM is different for each player.
std::string GetRoomId(const ChatRoomsData& room, std::string_view userId);
const ChatRoomsData* FindRoom(const GamedataWrapper& gamedata, std::string_view roomId, std::string_view userId);
// For GUILD_ROOM, returns the pattern for guild rooms. Callers copy the pattern and fill in their guild.
const ChatRoomsData* FindRoomByType(const GamedataWrapper& gamedata, int type);
bool IsModerator(const ChatRoomsData& room, std::string_view userId); // ids are compared whole: u1 isn't u12

// Packs in the order in which the table first names them.
using StickerPacks = Json::OrderedMap<std::string, std::vector<const ChatStickersData*>>;
StickerPacks GetStickerPacks(const GamedataWrapper& gamedata);
std::vector<std::string> GetAllStickers(const GamedataWrapper& gamedata, std::string_view pack);

// The stickers used lately on this device, newest first. A sticker that is used again keeps its position. Main thread
// only.
std::vector<std::string> GetRecentStickers();
void AddStickerToRecent(std::string_view id);

} // namespace Tzor::Client::Gamedata
