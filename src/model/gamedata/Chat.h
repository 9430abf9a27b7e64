#pragma once
// Chat rooms and stickers, the emotes of battles, and which telemetry the server wants.

#include "model/gamedata/BaseGameData.h"

namespace Tzor::Client::Gamedata {

// A chat room. For all members that are switches, 1 means on.
struct ChatRoomsData
{
    std::string id; // the row's id; GetRoomId gives the room's
    std::string titleLocId;
    int sortOrder = 0;
    int isEnable = 0;
    int fetchHistoryCount = 0;
    int isPrivate = 0; // 0: one room for all players; 1: a room for each player; 2: a room for each guild
    std::vector<std::string> prefix;
    int replyEnable = 0;
    std::string defaultReplyLocId;
    int welcomeNoteEnable = 0;
    std::string welcomeNoteLocId;
    int includeInPreview = 0;
    int reportEnable = 0;
    int isReadOnly = 0;
    std::string moderatorIds;
    std::string inputFieldLocId;
    int profanityFilterEnable = 0;
    std::string groupLocId;
    std::vector<std::string> stickerPacks;

    template <class F> static void Fields(F& f)
    {
        f("id", &ChatRoomsData::id);
        f("tloc", &ChatRoomsData::titleLocId);
        f("srt", &ChatRoomsData::sortOrder);
        f("en", &ChatRoomsData::isEnable);
        f("fh", &ChatRoomsData::fetchHistoryCount);
        f("priv", &ChatRoomsData::isPrivate);
        f("prf", &ChatRoomsData::prefix);
        f("rpen", &ChatRoomsData::replyEnable);
        f("dreply", &ChatRoomsData::defaultReplyLocId);
        f("wn", &ChatRoomsData::welcomeNoteEnable);
        f("wnl", &ChatRoomsData::welcomeNoteLocId);
        f("iip", &ChatRoomsData::includeInPreview);
        f("rpe", &ChatRoomsData::reportEnable);
        f("iro", &ChatRoomsData::isReadOnly);
        f("mdr", &ChatRoomsData::moderatorIds);
        f("ift", &ChatRoomsData::inputFieldLocId);
        f("prof", &ChatRoomsData::profanityFilterEnable);
        f("grp", &ChatRoomsData::groupLocId);
        f("stkr", &ChatRoomsData::stickerPacks);
    }
};

struct ChatStickersData
{
    std::string id;
    std::string locPackId; // the text id of the pack's title; it also identifies the pack
    std::string stickerImage;
    int purchaseable = 0; // 1 when it must be bought
    std::vector<GamedataKeyValueStringInteger> cost;

    template <class F> static void Fields(F& f)
    {
        f("id", &ChatStickersData::id);
        f("pid", &ChatStickersData::locPackId);
        f("img", &ChatStickersData::stickerImage);
        f("pur", &ChatStickersData::purchaseable);
        f("cst", &ChatStickersData::cost);
    }
};

struct PvPEmotesData
{
    std::string id;
    float emoteTime = 0; // seconds for which it shows
    std::string emoteLocId;
    std::string emotePrefab;

    template <class F> static void Fields(F& f)
    {
        f("id", &PvPEmotesData::id);
        f("emote_time", &PvPEmotesData::emoteTime);
        f("emote_string", &PvPEmotesData::emoteLocId);
        f("emote_prefab", &PvPEmotesData::emotePrefab);
    }
};

// When a computer opponent shows an emote.
struct PVPEmotesAIData
{
    std::string actionID;
    std::string event;
    float interval = 10;
    std::vector<float> delay;
    std::vector<std::string> conditionTargets;
    std::string conditionVariable;
    std::string conditionOperator;
    std::string conditionValue;
    std::vector<GamedataKeyValueStringInteger> responseEmotes;

    template <class F> static void Fields(F& f)
    {
        f("action_id", &PVPEmotesAIData::actionID);
        f("event", &PVPEmotesAIData::event);
        f("interval", &PVPEmotesAIData::interval);
        f("delay", &PVPEmotesAIData::delay);
        f("condition_targ", &PVPEmotesAIData::conditionTargets);
        f("condition_var", &PVPEmotesAIData::conditionVariable);
        f("condition_op", &PVPEmotesAIData::conditionOperator);
        f("condition_val", &PVPEmotesAIData::conditionValue);
        f("res_emote_id", &PVPEmotesAIData::responseEmotes);
    }
};

// Rows with the same id belong to one group of events.
struct TelemetryData
{
    std::string id;
    std::string eventId;
    int frequency = 0; // how many of a thousand events are sent

    template <class F> static void Fields(F& f)
    {
        f("id", &TelemetryData::id);
        f("e_id", &TelemetryData::eventId);
        f("freq", &TelemetryData::frequency);
    }
};

} // namespace Tzor::Client::Gamedata
