/*
 * Passive records for two exchanges: a SearchUserQuery is answered by a SearchUserResponse, and a
 * UserProfileResponse gathers one player's account, stats, cards and deck from the records that
 * the other headers define. Each Fields hands its visitor pairs of a JSON key and a member, so a
 * new member stays out of the JSON until it gets a pair there.
 */
#pragma once
// Searching for other players, and viewing a player's profile.

#include "model/events/Season.h"
#include "model/player/Card.h"
#include "model/player/Deck.h"
#include "model/player/User.h"
#include "model/player/UserStat.h"
#include "json/Fields.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Tzor::Client::Model {

struct SearchUserQuery
{
    // Left out of the JSON while unset, which is not the same as an empty text.
    std::optional<std::string> nickname;
    int minLevel = 0;
    bool alreadyInGuild = false;

    template <class F> static void Fields(F& f)
    {
        f("nickname", &SearchUserQuery::nickname);
        f("min_level", &SearchUserQuery::minLevel);
        f("already_in_guild", &SearchUserQuery::alreadyInGuild);
    }
};

struct SearchedUser
{
    std::string nickname;
    // Text here, though UserStat keeps trophies as an int: convert before comparing, because as
    // text "900" sorts after "1000".
    std::string trophies;
    std::string guild;
    int level = 0;
    std::string icon;
    int league = 1;

    template <class F> static void Fields(F& f)
    {
        f("nickname", &SearchedUser::nickname);
        f("trophies", &SearchedUser::trophies);
        f("guild", &SearchedUser::guild);
        f("level", &SearchedUser::level);
        f("icon", &SearchedUser::icon);
        f("league", &SearchedUser::league);
    }
};

struct SearchUserResponse
{
    std::vector<SearchedUser> users;

    template <class F> static void Fields(F& f) { f("users", &SearchUserResponse::users); }
};

struct UserProfileResponse
{
    User user;
    UserStat stat;
    UserPVP pvp;
    UserCards cards;
    // Null until a deck is read, so test it before use.
    std::shared_ptr<UserDeck> deck;
    std::string favoriteCard;
    int rank = 0;                          // in the running season
    std::vector<std::string> guildInvites; // guild ids

    template <class F> static void Fields(F& f)
    {
        f("user", &UserProfileResponse::user);
        f("stat", &UserProfileResponse::stat);
        f("pvp", &UserProfileResponse::pvp);
        f("cards", &UserProfileResponse::cards);
        f("deck", &UserProfileResponse::deck);
        f("favorite_card", &UserProfileResponse::favoriteCard);
        f("rank", &UserProfileResponse::rank);
        f("guild_invites", &UserProfileResponse::guildInvites);
    }
};

} // namespace Tzor::Client::Model
