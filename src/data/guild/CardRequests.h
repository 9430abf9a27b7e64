#pragma once
// The card requests in the guild's chat: what the player has given, and whether they may give more. Also how long ago a
// message was sent.

#include "model/guild/ChatMessage.h"

#include <cstdint>
#include <memory>
#include <string>

namespace Tzor::Client::Model {

// How many cards the player has given to this request.
int GetTotalDonations(const ChatMessage& message);

// Whether the player may give no more to this request. Also true if the requested card or the player's league isn't
// known.
bool HasReachedMaxDonations(const ChatMessage& message);

// The requested card as the player owns it; null if they don't.
std::shared_ptr<UserCard> GetDonationItemCard(const ChatMessagePayload& payload);

// "3 minutes ago" in the player's language, for a server time in milliseconds.
std::string GetTimeStampInDeltaTextFormat(int64_t timestampMs);

} // namespace Tzor::Client::Model
