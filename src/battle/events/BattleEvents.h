#pragma once
// The events that the battle posts on its bus (battle/events/EventManager.h). Pointers in an event are valid only until
// the listener returns.

#include "battle/game/KrelPlayer.h"
#include "model/match/MatchComplete.h"

#include <memory>
#include <variant>

namespace Krel {

struct ManaUpdateConfig
{
    PlayerTags owner = PlayerTags::PLAYER;
    int currentMana = 0; // without what is reserved for plays
    float ticksPerMana = 60;
};

// The card that a side will draw next. For the opponent's side it is posted only in replays.
struct CardCooldownConfig
{
    PlayerTags owner = PlayerTags::PLAYER;
    std::string cardId;
    float cooldown = 0; // seconds
};

struct AbilityCooldownDecreaseConfig
{
    PlayerTags player = PlayerTags::PLAYER;
    int ticksDecreased = 0;
};

// The server's answer to the reported result. Null in replays and watched matches, and if the report failed.
using MatchResponse = std::shared_ptr<const Tzor::Client::Model::PVPMatchCompleteResponse>;

struct BattleHudEvent
{
    enum class EventTypes
    {
        MANA_UPDATE = 1,     // with a ManaUpdateConfig
        QUEUE_NEXT_CARD = 4, // with a CardCooldownConfig
        BATTLE_END = 5,      // with a MatchResponse
        UPDATE_SPECIAL = 6,  // with an AbilityCooldownDecreaseConfig
    };

    EventTypes eventType;
    std::variant<MatchResponse, ManaUpdateConfig, CardCooldownConfig, AbilityCooldownDecreaseConfig> config;
};

// Listeners read the new state from KrelGame, and the score from `side`.
struct KrelGameEvent
{
    enum class EventTypes
    {
        GAME_STATE_CHANGE,
        SCORE,     // a tower has fallen
        OBJECTIVE, // a side tower has fallen; posted after its SCORE
    };

    EventTypes eventType;
    const KrelPlayer* side = nullptr; // the side that has scored; null for a change of state
};

} // namespace Krel
