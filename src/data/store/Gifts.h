#pragma once
// The mailbox as the player reads it.

#include "model/store/Gift.h"

#include <string>

namespace Tzor::Client::Model {

// Texts of the server, or of the client where the server names one of those.
std::string GetSubject(const Gift& gift);
std::string GetSender(const Gift& gift);
std::string GetMessage(const Gift& gift);
std::string GetFormattedTimestamp(const Gift& gift); // in local time

// Where a gift comes from, for mailboxes that sort by it. IsPvpSeasonGift stands with the service, which asks it.
bool IsGuildGift(const Gift& gift);
bool IsRainbowRoadGift(const Gift& gift);

} // namespace Tzor::Client::Model
