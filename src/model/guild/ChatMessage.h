#pragma once
// The guild's chat. Card requests, friendly battles and news about members are messages too. A message is identified by
// its timestamp, also in requests about it. Replies and pushes change a ChatMessage in place, for the screens that hold
// it.

#include "model/guild/Guild.h"
#include "model/match/MatchHistory.h"
#include "json/Fields.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

enum class GuildMessageTypes
{
    NEW_MESSAGE_DIVIDER = -1, // never sent: the list puts it before new messages
    NONE = 0,
    TEXT = 1,
    ASK_DONATION = 2,
    ASK_TO_JOIN = 3,
    JOINED_GUILD = 4,
    LEFT_GUILD = 5,
    USER_KICKED = 6,
    FRIENDLY_BATTLE = 7,
    PROMOTED = 8,
    DEMOTED = 9,
    SHARE_REPLAY = 10,
};
JSON_ENUM(GuildMessageTypes, NEW_MESSAGE_DIVIDER, TEXT, ASK_DONATION, ASK_TO_JOIN, JOINED_GUILD, LEFT_GUILD,
          USER_KICKED, FRIENDLY_BATTLE, PROMOTED, DEMOTED, SHARE_REPLAY)

// The values of ChatMessage::statusCounter for a friendly battle.
enum ChallengeState
{
    CHALLENGE_WITHDRAWN = -1,
    CHALLENGE_OPEN,
    CHALLENGE_ACCEPTED, // and being played
    CHALLENGE_FOUGHT,
};

// The values of ChatMessage::statusCounter for an application to join.
enum ApplicationState
{
    APPLICATION_MOOT = -1, // the applicant has a guild by now
    APPLICATION_OPEN,
    APPLICATION_ANSWERED,
};

// The members that only some kinds of messages have. Each kind leaves most of them unset.
struct ChatMessagePayload
{
    int userDonations = 0;
    int userLevel = 0;
    int userTrophies = 0;
    int donationMax = 0;               // the most cards that a card request can get
    std::optional<std::string> itemId; // the requested card
    int totalItemCount = 0;
    std::string targetId; // nickname of the member that the message is about, or of the opponent
    int xp = 0;
    int level = 0;
    std::optional<MatchInfo> matchData; // of a shared replay or a finished friendly battle
    int replayViews = 0;
    std::string approverNickname; // who let the new member in
    std::string levelId;
    int64_t friendlyAcceptTimestamp = 0; // ms since 1970
    std::string inviter;
    std::string currentDonator; // nickname of the latest donor

    template <class F> static void Fields(F& f)
    {
        f("u_don", &ChatMessagePayload::userDonations);
        f("u_lvl", &ChatMessagePayload::userLevel);
        f("u_tro", &ChatMessagePayload::userTrophies);
        f("d_max", &ChatMessagePayload::donationMax);
        f("i_id", &ChatMessagePayload::itemId);
        f("total_i", &ChatMessagePayload::totalItemCount);
        f("target_id", &ChatMessagePayload::targetId);
        f("xp", &ChatMessagePayload::xp);
        f("level", &ChatMessagePayload::level);
        f("match_data", &ChatMessagePayload::matchData);
        f("replay_views", &ChatMessagePayload::replayViews);
        f("approver_nickname", &ChatMessagePayload::approverNickname);
        f("level_id", &ChatMessagePayload::levelId);
        f("friendly_accept_ts", &ChatMessagePayload::friendlyAcceptTimestamp);
        f("inviter", &ChatMessagePayload::inviter);
        f("current_donator", &ChatMessagePayload::currentDonator);
    }
};

struct ChatMessage
{
    std::string from; // nickname
    std::string message;
    int64_t timestamp = 0; // ms since 1970
    std::string room;
    GuildMessageTypes messageType{};
    GuildUserStatus guildStatus{}; // the sender's
    int statusCounter = 0;         // depends on messageType: cards received, ChallengeState or ApplicationState
    std::optional<ChatMessagePayload> payload;
    std::vector<std::string> donatedBy;                   // User::shortHash of the donor, once for each card
    std::map<std::string, std::string> donationNicknames; // the donors' names, by User::shortHash

    template <class F> static void Fields(F& f)
    {
        f("from", &ChatMessage::from);
        f("msg", &ChatMessage::message);
        f("_t", &ChatMessage::timestamp);
        f("room", &ChatMessage::room);
        f("type", &ChatMessage::messageType);
        f("status", &ChatMessage::guildStatus);
        f("_c", &ChatMessage::statusCounter);
        f("payload", &ChatMessage::payload);
        f("_d_by", &ChatMessage::donatedBy);
        f("_d_nick", &ChatMessage::donationNicknames);
    }
};

// The answer to all requests that make or change a message.
struct ChatMessageResponseWrapper
{
    std::shared_ptr<ChatMessage> message; // as the server has it now
    int dailyDonations = NO_DAILY_DONATIONS;

    template <class F> static void Fields(F& f)
    {
        f("message", &ChatMessageResponseWrapper::message);
        f("daily_donations", &ChatMessageResponseWrapper::dailyDonations);
    }
};

struct ConnectResponse
{
    std::string token;
    std::vector<std::shared_ptr<ChatMessage>> lastMessages;

    template <class F> static void Fields(F& f)
    {
        f("token", &ConnectResponse::token);
        f("last_msgs", &ConnectResponse::lastMessages);
    }
};

} // namespace Tzor::Client::Model
