/*
 * Describes each request of a turn-based match as a constant: the type it sends, the type it
 * answers with, its method, path and options. PVPService passes these constants to Send, so the
 * types decide at compile time what a caller may send and receive.
 */
#pragma once
// The requests of PVPService. Some paths are also those of KrelPVPService, with other records.

#include "extras/model/match/TurnBasedMatch.h"
#include "net/requests/Endpoint.h"

namespace Tzor::Client::Endpoints {

using enum Method;

// Bound to the socket, where the push matchFound also arrives; the search therefore waits until
// the socket is open.
inline constexpr Endpoint<std::vector<std::string>, ServiceRecords::MatchFoundResponse> REQUEST_TURN_MATCH{
    POST, "/match/request", {.background = true, .forceSocket = true}};
// Sends the same team as the search, and is the fallback when that fails or takes too long.
inline constexpr Endpoint<std::vector<std::string>, ServiceRecords::MatchFoundResponse> REQUEST_ASYNC_MATCH{
    POST, "/match/request/async"};
inline constexpr Endpoint<std::vector<std::string>, ServiceRecords::MatchFoundResponse> REQUEST_TURN_TRAINING{
    POST, "/match/request/train"};
inline constexpr Endpoint<Members, Anything> CANCEL_TURN_MATCH{POST, "/match/cancel"};
// The only GET here; PVPService sends it with an empty match_id, since it doesn't know the running
// match yet.
inline constexpr Endpoint<Members, ServiceRecords::MatchReconnectMessage> RECONNECT_TURN_MATCH{GET, "/match/reconnect"};
inline constexpr Endpoint<Members, Anything> TURN_READY{POST, "/match/ready"};
inline constexpr Endpoint<ServiceRecords::PVPAction, Anything> TURN_ACT{POST, "/match/act"};
inline constexpr Endpoint<ServiceRecords::TargetMessage, Anything> TURN_TARGET{POST, "/match/target"};
inline constexpr Endpoint<ServiceRecords::PlayerEmoteMessage, Anything> TURN_EMOTE{POST, "/match/emote"};
inline constexpr Endpoint<Members, Anything> CHECK_CONNECTION{POST, "/match/checkConnection"};
inline constexpr Endpoint<Members, Anything> CONNECTION_VERIFIED{POST, "/match/connectionVerified"};
inline constexpr Endpoint<Members, Anything> FORFEIT_MATCH{POST, "/match/forfeit"};
inline constexpr Endpoint<Members, ServiceRecords::PVPMatchCompleteResponse> COMPLETE_TURN_MATCH{POST,
                                                                                                 "/match/complete"};

} // namespace Tzor::Client::Endpoints
