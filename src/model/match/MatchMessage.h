#pragma once
// Messages between the players and spectators of a match, such as emotes and cheers.

#include "json/Fields.h"

#include <optional>
#include <string>

namespace Tzor::Client::Model {

enum class MatchMessageType
{
    NONE = 0, // in requests: their path tells the type
    EMOTE = 1,
    SPECTATE_COUNT = 2,
    CHEER = 3,
};
JSON_ENUM(MatchMessageType, EMOTE, SPECTATE_COUNT, CHEER)

struct MatchMessage
{
    MatchMessageType type{};
    std::string matchId;
    int slot = 0; // who sent the emote, or whom the cheer is for
    std::optional<std::string> emoteId;
    int spectators = 0;

    template <class F> static void Fields(F& f)
    {
        f("type", &MatchMessage::type);
        f("match_id", &MatchMessage::matchId);
        f("slot", &MatchMessage::slot);
        f("emote_id", &MatchMessage::emoteId);
        f("spectators", &MatchMessage::spectators);
    }
};

// An emote as the battle shows it; replays keep it too.
struct EmoteInfo
{
    std::string emoteId;
    bool isPlayer = false; // whether it comes from the local player's side

    template <class F> static void Fields(F& f)
    {
        f("EmoteId", &EmoteInfo::emoteId);
        f("IsPlayer", &EmoteInfo::isPlayer);
    }
};

// The messages by which the two players of a finished match agree on another one.
struct RevengeMessage
{
    static constexpr const char* REQUEST_REVENGE = "REQUEST_REVENGE";
    static constexpr const char* RESPONSE_REVENGE_ACCEPT = "RESPONSE_REVENGE_ACCEPT";
    static constexpr const char* RESPONSE_REVENGE_DECLINE = "RESPONSE_REVENGE_DECLINE";
    static constexpr const char* START_REVENGE = "START_REVENGE"; // the only message with a matchCode

    std::string matchId; // the finished match
    std::string message;
    std::string matchCode; // of the direct battle to join

    template <class F> static void Fields(F& f)
    {
        f("match_id", &RevengeMessage::matchId);
        f("message", &RevengeMessage::message);
        f("match_code", &RevengeMessage::matchCode);
    }
};

} // namespace Tzor::Client::Model
