#pragma once
// How often each player has used each card on this device. Kept in the preferences; a tally that can't be read counts
// as empty.

#include "model/player/Card.h"
#include "json/Fields.h"

#include <memory>
#include <string>

namespace Tzor::Client {

using CardCounts = Json::OrderedMap<std::string, int>; // by card id, in the order of first use

void CountCard(CardCounts& counts, const std::string& cardId);

void CountFavoriteCard(const std::string& userId, const std::string& cardId);

// The card used most, with its count as `accumulated`; null if there is none.
std::shared_ptr<Model::UserCard> GetFavoriteCardAndCount(const std::string& userId);

} // namespace Tzor::Client
