/*
 * Describes the messages of a match as plain structs, each with a Fields template that pairs its
 * members with their keys. The visitor passed to Fields gets both the key and the member pointer,
 * so the layout of a message is written down in one place. The small records for abilities and
 * properties nest in PVPAction, StartGameMessage and MatchReconnectMessage. Members can be renamed
 * along with their uses in the code, but the key strings belong to the protocol and must stay as
 * they are.
 */
#pragma once
// The records of the older, turn-based matches. No screen starts one, but PVPService speaks their protocol.

#include "model/gamedata/BaseGameData.h"
#include "json/Fields.h"

#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::ServiceRecords {

// Wraps a list of ids in a record of its own, so a vector of these keeps its groups apart: one
// entry with three ids and one with two don't merge into five.
struct EquippedAbilityData
{
    std::vector<std::string> abilityIds;

    template <class F> static void Fields(F& f) { f("ability_ids", &EquippedAbilityData::abilityIds); }
};

struct EmpoweredAbilityData
{
    int sourceUniqueId = 0;
    std::string abilityId;
    int count = 0;

    template <class F> static void Fields(F& f)
    {
        // The source has the key srcUid in ActivePropertyData and PVPAction too. Other keys mix
        // styles, such as abilityId here and ability_ids above, so copy them exactly and don't
        // derive them from a pattern.
        f("srcUid", &EmpoweredAbilityData::sourceUniqueId);
        f("abilityId", &EmpoweredAbilityData::abilityId);
        f("count", &EmpoweredAbilityData::count);
    }
};

// Links a property to a source and a target by their numeric ids, so a list can hold the same
// propertyId for several pairs.
struct ActivePropertyData
{
    int sourceUniqueId = 0;
    int targetUniqueId = 0;
    std::string propertyId;
    int totalApplied = 0;
    int gameTurnAdded = 0;
    int expiry = 0;
    bool affinityIconActive = false;
    std::string affinityIconId;

    template <class F> static void Fields(F& f)
    {
        f("srcUid", &ActivePropertyData::sourceUniqueId);
        f("trgUid", &ActivePropertyData::targetUniqueId);
        f("property_id", &ActivePropertyData::propertyId);
        f("total_applied", &ActivePropertyData::totalApplied);
        f("game_turn_added", &ActivePropertyData::gameTurnAdded);
        f("expiry", &ActivePropertyData::expiry);
        f("affinity_icon_active", &ActivePropertyData::affinityIconActive);
        f("affinity_icon_id", &ActivePropertyData::affinityIconId);
    }
};

// Carries, besides the action itself, the same three kinds of lists as StartGameMessage and
// MatchReconnectMessage, so abilities and properties travel along with an action.
struct PVPAction
{
    std::string matchId;
    int actionId = 0;
    int posIndex = 0;
    int target = 0;
    int turnCount = 0;
    int turnIndex = 0;
    std::vector<EquippedAbilityData> equipped;
    std::vector<EmpoweredAbilityData> empowered;
    std::vector<ActivePropertyData> activeProperties;
    bool relinquishControl = false;
    int sourceUniqueId = 0;

    template <class F> static void Fields(F& f)
    {
        f("match_id", &PVPAction::matchId);
        f("action_id", &PVPAction::actionId);
        f("pos_index", &PVPAction::posIndex);
        f("target", &PVPAction::target);
        f("turn_count", &PVPAction::turnCount);
        f("turn_index", &PVPAction::turnIndex);
        // The keys for these two lists are shorter than in StartGameMessage, which calls them
        // equipped_abilities and empowered_abilities, though the types are the same.
        f("equipped", &PVPAction::equipped);
        f("empowered", &PVPAction::empowered);
        f("active_properties", &PVPAction::activeProperties);
        f("relinquish_control", &PVPAction::relinquishControl);
        f("srcUid", &PVPAction::sourceUniqueId);
    }
};

// Serves for both sides in MatchFoundResponse, where the member tells whose data it is. In the
// players list of MatchReconnectMessage only the entry's own values, such as slot, can tell that.
struct PlayerInfo
{
    int slot = 0;
    std::string name;
    std::string nickname;
    int trophies = 0;
    int level = 0;
    std::string guildId;
    std::string guildIcon;

    template <class F> static void Fields(F& f)
    {
        f("slot", &PlayerInfo::slot);
        f("name", &PlayerInfo::name);
        f("nickname", &PlayerInfo::nickname);
        f("trophies", &PlayerInfo::trophies);
        f("level", &PlayerInfo::level);
        f("guild_id", &PlayerInfo::guildId);
        f("guild_icon", &PlayerInfo::guildIcon);
    }
};

// Introduces a match: its id, its seed and both players. The id and the seed come again in
// StartGameMessage and MatchReconnectMessage.
struct MatchFoundResponse
{
    std::string matchId;
    int seed = 0;
    PlayerInfo opponent;
    PlayerInfo pc; // the player of this device
    bool isAsync = false;
    // A new record already names this venue, whereas MatchReconnectMessage has no such default.
    std::string venue = "pvp_arena_merged";
    bool isTrainer = false;

    template <class F> static void Fields(F& f)
    {
        f("match_id", &MatchFoundResponse::matchId);
        f("seed", &MatchFoundResponse::seed);
        f("opponent", &MatchFoundResponse::opponent);
        // The member pc has the key playerData here. In PlayerTimeoutMessage the key pc exists as
        // well, but holds a bool.
        f("playerData", &MatchFoundResponse::pc);
        f("async", &MatchFoundResponse::isAsync);
        f("venue", &MatchFoundResponse::venue);
        f("isTrainer", &MatchFoundResponse::isTrainer);
    }
};

// Joins what otherwise comes in two messages: the contents of StartGameMessage, and the players,
// venue and async flag that MatchFoundResponse has.
struct MatchReconnectMessage
{
    std::string id;
    int seed = 0;
    int lastTurnCount = 0;
    int lastTurnIndex = 0;
    std::vector<PlayerInfo> players;
    bool isAsync = false;
    std::string venue;
    std::vector<EquippedAbilityData> equippedAbilities;
    std::vector<EmpoweredAbilityData> empoweredAbilities;
    std::vector<ActivePropertyData> activeProperties;
    // Bare numbers without ids, so an entry is known only by its position, and the order must be
    // kept.
    std::vector<int> actorTurnCounts;

    template <class F> static void Fields(F& f)
    {
        // This id has the key _id, where the messages with a matchId use match_id.
        f("_id", &MatchReconnectMessage::id);
        f("seed", &MatchReconnectMessage::seed);
        f("last_turn_count", &MatchReconnectMessage::lastTurnCount);
        f("last_turn_index", &MatchReconnectMessage::lastTurnIndex);
        f("players", &MatchReconnectMessage::players);
        f("async", &MatchReconnectMessage::isAsync);
        f("venue", &MatchReconnectMessage::venue);
        f("equipped_abilities", &MatchReconnectMessage::equippedAbilities);
        f("empowered_abilities", &MatchReconnectMessage::empoweredAbilities);
        f("active_properties", &MatchReconnectMessage::activeProperties);
        f("actor_turn_counts", &MatchReconnectMessage::actorTurnCounts);
    }
};

// Holds turn counters besides the seed and the lists, so it can describe a match that is under way
// as well as one at its beginning.
struct StartGameMessage
{
    std::string matchId;
    int seed = 0;
    std::vector<EquippedAbilityData> equippedAbilities;
    std::vector<EmpoweredAbilityData> empoweredAbilities;
    std::vector<ActivePropertyData> activeProperties;
    int lastTurnCount = 0;
    int lastTurnIndex = 0;
    std::vector<int> actorTurnCounts;

    template <class F> static void Fields(F& f)
    {
        f("match_id", &StartGameMessage::matchId);
        f("seed", &StartGameMessage::seed);
        f("equipped_abilities", &StartGameMessage::equippedAbilities);
        f("empowered_abilities", &StartGameMessage::empoweredAbilities);
        f("active_properties", &StartGameMessage::activeProperties);
        f("last_turn_count", &StartGameMessage::lastTurnCount);
        f("last_turn_index", &StartGameMessage::lastTurnIndex);
        f("actor_turn_counts", &StartGameMessage::actorTurnCounts);
    }
};

struct PVPMatchCompleteResponse
{
    std::string matchId;
    // Optional, so a missing list can be told from an empty one. Test it before use.
    std::optional<std::vector<Gamedata::GamedataKeyValueStringInteger>> drops; // quantities by item
    // A difference and not a new total, so it can be negative.
    int trophyDelta = 0;
    bool dropsRewarded = false;
    int starsReceived = 0;
    int guildPosition = 0;
    int guildScore = 0;

    template <class F> static void Fields(F& f)
    {
        f("match_id", &PVPMatchCompleteResponse::matchId);
        f("drops", &PVPMatchCompleteResponse::drops);
        f("trophy_delta", &PVPMatchCompleteResponse::trophyDelta);
        // The flag dropsRewarded has the plain key received, while stars_received below holds a
        // number.
        f("received", &PVPMatchCompleteResponse::dropsRewarded);
        f("stars_received", &PVPMatchCompleteResponse::starsReceived);
        f("guild_pos", &PVPMatchCompleteResponse::guildPosition);
        f("guild_score", &PVPMatchCompleteResponse::guildScore);
    }
};

// Sends an emote, or says that a player is ready.
struct PlayerEmoteMessage
{
    // PlayerReadyMessage is the same type under another name, so a function can't be overloaded
    // for the two, and a member added here appears in both. The match has an id of its own in
    // matchId.
    std::string id;
    std::string matchId;

    template <class F> static void Fields(F& f)
    {
        f("id", &PlayerEmoteMessage::id);
        f("match_id", &PlayerEmoteMessage::matchId);
    }
};
using PlayerReadyMessage = PlayerEmoteMessage;

// Carries a target by itself, without the rest of a PVPAction, which has its own target member.
struct TargetMessage
{
    std::string matchId;
    int target = 0;

    template <class F> static void Fields(F& f)
    {
        f("match_id", &TargetMessage::matchId);
        f("target", &TargetMessage::target);
    }
};

struct PlayerTimeoutMessage
{
    std::string matchId;
    bool pc = false; // whether it was the player of this device
    int turn = 0;

    template <class F> static void Fields(F& f)
    {
        f("match_id", &PlayerTimeoutMessage::matchId);
        f("pc", &PlayerTimeoutMessage::pc);
        // The key is tur, unlike the member's name, and both ends must spell it the same way.
        f("tur", &PlayerTimeoutMessage::turn);
    }
};

// A message with nothing but the match's id.
struct DesyncMessage
{
    // The aliases below are all this one type. What a message means can't be read from its
    // contents or its C++ type and has to come from the way it is sent or received. A member added
    // here would appear in each of them.
    std::string matchId;

    template <class F> static void Fields(F& f) { f("match_id", &DesyncMessage::matchId); }
};
using ResyncMessage = DesyncMessage;
using OppLeftMessage = DesyncMessage;
using OppDisconnectMessage = DesyncMessage;
using OppReconnectMessage = DesyncMessage;
using CheckConnectionMessage = DesyncMessage;
using ConnectionVerifiedMessage = DesyncMessage;

} // namespace Tzor::Client::ServiceRecords
