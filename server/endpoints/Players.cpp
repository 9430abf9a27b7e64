// The account of a player who has logged in, and what others see of it.

#include "data/gamedata/Progression.h"
#include "foundation/ConstantWrapper.h"
#include "foundation/text/NamePattern.h"
#include "foundation/text/Text.h"
#include "model/player/Login.h"
#include "model/player/Profile.h"
#include "server/Calendar.h"
#include "server/World.h"
#include "server/endpoints/Handlers.h"
#include "server/rules/Rewards.h"
#include "server/rules/Seasons.h"
#include "server/rules/WordFilter.h"

namespace Tzor::Server {

namespace {

// Handles the requests that concern a single account: changes to its own user record, daily
// rewards, name search and the profile shown to others. Handlers take the asking player from
// call.Player(), read the user and stat records directly and write them through Change(). Input is
// checked before anything is stored, and a failed check ends in Refuse(). Data about another
// player is copied field by field into a response model, with PublicStat deciding which statistics
// go out.
constexpr size_t MAX_FOUND = 50;

// The card that the player has played most. For sample players, who don't play, the card of the highest level.
std::string FavouriteCard(const Account& account)
{
    // Only a count above the current maximum replaces the choice, so ties keep the card seen
    // first, and the result is empty if no card has a positive count.
    std::string best;
    int most = 0;
    const auto consider = [&](const std::string& card, int count) {
        if (count > most) {
            best = card;
            most = count;
        }
    };
    for (const auto& [card, plays] : account.cardPlays)
        consider(card, plays);
    // Reads the first deck, which must exist. Deck cards that are missing from the collection are
    // skipped.
    if (account.sampleWinsPerWeek > 0)
        for (const std::string& card : account.deck->userDecks.at(0)->cards)
            if (const Model::UserCard* owned = FindCard(account, card))
                consider(card, owned->level);
    return best;
}

// What anybody may know of a player. Only the player sees the rest, such as money and purchases.
Model::UserStat PublicStat(const Model::UserStat& stat)
{
    // Fields that aren't named here keep their defaults, so a field added to UserStat stays
    // private until it is listed.
    return {.level = stat.level,
            .guildId = stat.guildId,
            .guildName = stat.guildName,
            .guildIcon = stat.guildIcon,
            .guildUserStatus = stat.guildUserStatus,
            .guildLevel = stat.guildLevel,
            .totalWins = stat.totalWins,
            .totalThreeStarWins = stat.totalThreeStarWins,
            .trophies = stat.trophies,
            .guildSeasonTrophies = stat.trophies, // as in ListMembers
            .donations = stat.donations,
            .league = stat.league,
            .highestLeague = stat.highestLeague,
            .pvpSeason = stat.pvpSeason,
            .tournamentStats = stat.tournamentStats};
}

} // namespace

Reply GiveConsent(Call& call)
{
    call.Player().user.Change().requireConsent = false;
    return *call.Player().user;
}

Reply SetNickname(Call& call)
{
    const Client::Gamedata::ConstantWrapper constants(call.world.content.Gamedata());
    const int allowed = constants.GetUsernameMaxLength();
    const std::string nickname = Trevane::TrimName(call.Text("nickname"));
    const auto length = static_cast<int>(Trevane::Utf16Length(nickname));
    // Length is counted in UTF-16 units after trimming. A minimum below 1 is raised to 1, so an
    // empty name is refused whatever the constants say, and a maximum of 0 or less falls back to
    // 20. With both constants at 0, names of 1 to 20 units pass.
    if (length < std::max(constants.GetUsernameMinLength(), 1) || length > (allowed > 0 ? allowed : 20) ||
        !Trevane::MatchesPattern(nickname, constants.GetUsernameRegexExpression()))
        return Refuse();
    if (HasCoarseWords(nickname))
        return Refuse(400, COARSE_WORDS_ERROR);
    const Account* owner = call.world.accounts.FindByNickname(nickname);
    // Finding the player's own account is no clash, so sending one's present name again succeeds.
    if (owner && owner != call.account)
        return Refuse(409, "ID_ERROR_NAME_TAKEN");
    call.Player().user.Change().nickname = nickname;
    return *call.Player().user;
}

// A player's first push token earns a reward.
Reply SetPushToken(Call& call)
{
    Model::User& user = call.Player().user.Change();
    user.pushToken = Shorten(call.Text("push_token"), MAX_PUSH_TOKEN);
    // The exchange sets the flag and returns its old value, so only the first non-empty token pays
    // out. An empty token skips the exchange and leaves the reward to be earned later.
    if (!user.pushToken.empty() && !std::exchange(user.pushRewarded, true))
        call.Player().stat.Change().premiumCurrency +=
            Client::Gamedata::ConstantWrapper(call.world.content.Gamedata()).GetPushReward();
    return {};
}

Reply GetStat(Call& call)
{
    return call.Player().stat.Change();
}

// One reward a day, from a calendar that starts again each month.
Reply CheckDailyRewards(Call& call)
{
    const auto& gamedata = call.world.content.Gamedata();
    Account& player = call.Player();
    const auto now = static_cast<int>(UtcSeconds());
    Model::CheckLoginRewardResponse response;
    const int last = player.user->lastLoginRewardClaimed;
    // The count carries over only within the month of the last claim. With 4 claims this month,
    // the entry at index 4, the fifth, is next and the count becomes 5; in a new month it starts
    // again at index 0.
    const int claimed = MonthOf(now) == MonthOf(last) ? player.user->monthlyLogins : 0;
    Model::User& user = player.user.Change(); // sent in any case: a client that asks too early has an old record
    // The second condition also keeps the index into the calendar in range. Once all its entries
    // are claimed, the answer has no drops.
    if (DayOf(now) == DayOf(last) || claimed >= std::ssize(gamedata.dailyLoginRewards.items))
        return response;

    // The claim is recorded before the drop is looked up, so a day without a drop still uses up
    // its entry.
    user.lastLoginRewardClaimed = now;
    user.monthlyLogins = claimed + 1;
    const auto& day = gamedata.dailyLoginRewards.items[claimed];
    // For a day with a chest, the drop's key is the id of a product to open; otherwise it is an
    // item, given in the drop's quantity.
    if (const auto drop = GetRewardDrop(gamedata, day, player.stat->league))
        response.drops = day.chest.empty() ? std::vector{Give(player, gamedata, drop->key, drop->quantity)}
                                           : GiveProduct(player, call.world.content, drop->key);
    return response;
}

Reply SearchUser(Call& call)
{
    const auto query = call.Body<Model::SearchUserQuery>();
    Model::SearchUserResponse response;
    for (const auto& [id, account] : call.world.accounts.All()) {
        const std::string nickname = account.user->nickname.value_or("");
        if (response.users.size() == MAX_FOUND)
            break;
        // A part of the name is enough, with case respected, and an empty query matches every
        // name. Players in a guild are left out unless alreadyInGuild is set.
        if (nickname.find(query.nickname.value_or("")) != std::string::npos && account.stat->level >= query.minLevel &&
            (query.alreadyInGuild || account.stat->guildId.empty()))
            response.users.push_back({.nickname = nickname,
                                      .trophies = std::to_string(account.stat->trophies),
                                      .guild = account.stat->guildName,
                                      .level = account.stat->level,
                                      .icon = account.stat->guildIcon,
                                      .league = account.stat->league});
    }
    return response;
}

Reply GetProfile(Call& call)
{
    const Account* account = call.world.accounts.FindByNickname(call.Text("nickname"));
    if (!account)
        return Refuse(404);
    Model::UserProfileResponse profile{
        .user = {.id = account->id, .nickname = account->user->nickname, .shortHash = account->user->shortHash},
        .stat = PublicStat(*account->stat),
        .pvp = account->pvp,
        .cards = account->cards->userCards};
    if (const std::string& own = call.Player().stat->guildId; std::ranges::count(account->guildInvites, own) > 0)
        profile.guildInvites = {own}; // other guilds' invitations stay private
    const auto& decks = account->deck->userDecks;
    // A negative deck id turns into a huge unsigned number, so this one comparison rejects it too,
    // and the profile then has no selected deck.
    if (const auto selected = static_cast<size_t>(account->deck->selectedDeckId); selected < decks.size())
        profile.deck = decks[selected];
    // Sample players never sign in, but are shown as online every few hours.
    profile.user.lastLogin = account->sampleWinsPerWeek > 0 ? static_cast<int>(UtcSeconds()) : account->user->lastLogin;
    // The separate PvP record may lag behind the statistics. With a stored highest of 1200 and
    // 1350 trophies now, the profile shows 1350; the account itself isn't changed.
    profile.pvp.totalWins = std::max(profile.pvp.totalWins, profile.stat.totalWins);
    profile.pvp.highestTrophies = std::max(profile.pvp.highestTrophies, profile.stat.trophies);
    profile.favoriteCard = FavouriteCard(*account);
    profile.rank = RankByTrophies(call.world, *account);
    return profile;
}

Reply AcknowledgePush(Call& call)
{
    call.world.sockets.Acknowledge(call.Player().id, call.Text("_msg_id_"));
    return {};
}

} // namespace Tzor::Server
