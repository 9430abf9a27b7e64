/*
 * Lists the store's sections and hands them to JSON_ENUM for their JSON form.
 */
#pragma once
// The sections of the store.

#include "json/Fields.h"

namespace Tzor::Client::Model {

enum class Section
{
    // Makes CARDS 0 and SUBSCRIPTIONS 8.
    NONE = -1,
    CARDS,
    OFFER,
    EVENT,
    GUILD,
    CHESTS,
    HARD_CURRENCY,
    SOFT_CURRENCY,
    TOURNAMENT,
    SUBSCRIPTIONS,
};
JSON_ENUM(Section, NONE, CARDS, OFFER, EVENT, GUILD, CHESTS, HARD_CURRENCY, SOFT_CURRENCY, TOURNAMENT, SUBSCRIPTIONS)

} // namespace Tzor::Client::Model
