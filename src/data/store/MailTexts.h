#pragma once
// The texts of the mails in the player's mailbox, and where their gifts come from.

#include "model/store/Mailbox.h"

#include <string>

namespace Tzor::Client::Model {

// The texts of a mail. For each, the server sends either the text or the id of a text that the client has.
std::string GetSubject(const Gift& gift);
std::string GetSender(const Gift& gift);
std::string GetMessage(const Gift& gift);
std::string GetFormattedTimestamp(const Gift& gift); // in local time

// Where a gift comes from, for mailboxes that sort by it. See also IsPvpSeasonGift in GiftService.h.
bool IsGuildGift(const Gift& gift);
bool IsRainbowRoadGift(const Gift& gift);

} // namespace Tzor::Client::Model
