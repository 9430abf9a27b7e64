/*
 * Fills two parts of a profile from the server's answer: the season tiles and the list of totals.
 * For the seasons, trophies lead to a tier, the tier to an icon, and FillSeasonTile writes the
 * icon, value and rank into a tile. Each Show method returns false before it touches a tile if it
 * has nothing to show, and Init uses these results to hide a group or the whole section. The
 * totals are rebuilt as new cells on each Init.
 */
#include "ui/hub/profile/PlayerInfoSections.h"

#include "data/gamedata/Leagues.h"
#include "data/player/CardManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/CurrentGamedata.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/services/GiftService.h"
#include "ui/cards/CardRules.h"
#include "ui/cards/CardTexts.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/images/GuildBadge.h"
#include "ui/framework/images/KrelSpriteManager.h"
#include "ui/framework/layout/UIUtility.h"
#include "ui/framework/widgets/InfoWidgets.h"

namespace Krel::UI {

using Tzor::Client::Model::UserProfileResponse;
using Tzor::Trevane::Localize;

namespace {

const Engine::ComponentClasses<PlayerInfoSeasonSectionController, PlayerInfoStatsSectionController>
    profileSectionClasses;

// Null if there is no game data or the trophies reach no tier. The season section takes null as a
// reason to stay hidden.
const Tzor::Client::Gamedata::SeasonTiersData* TierOf(int trophies)
{
    const auto gamedata = Tzor::Client::Gamedata::CurrentGamedata();
    return gamedata ? GetTierByTrophies(*gamedata, trophies) : nullptr;
}

// If `icon` is empty, the tile keeps its own. A rank of 0 isn't shown.
void FillSeasonTile(const Engine::Handle<Engine::SceneObject>& tile, const Engine::AssetRef<Engine::Sprite>& icon,
                    std::string value, int rank = 0)
{
    if (icon)
        tile.Get()->Find("Icon")->Get<Engine::Image>()->SetSprite(icon);
    tile.Get()->Find("Lines/Value")->Get<Engine::Label>()->SetText(std::move(value));
    Engine::SceneObject* rankLine = tile.Get()->Find("Lines/Rank");
    rankLine->SetActive(rank > 0);
    rankLine->Get<Engine::Label>()->SetText(Localize("ID_PROFILE_RANK_FORMAT", {std::to_string(rank)}));
}

} // namespace

Engine::AssetRef<Engine::Sprite> GetTierIconForTrophies(int trophies)
{
    const auto* tier = TierOf(trophies);
    // A tier with the id "gold" gives "icon_gold_small".
    return KrelSpriteManager::Find(tier ? fmt::format("icon_{}_small", tier->id) : "");
}

void PlayerInfoSeasonSectionController::Init(const UserProfileResponse& profile)
{
    // The current trophies decide this, not the season's highest or those of past seasons.
    const bool isInTier = TierOf(profile.stat.trophies);
    Object().SetActive(true); // a countdown only starts on an active object
    SafeSetActive(currentSeasonGroup, true);
    // The group was switched on above so that the timer inside it can start during this call; its
    // real visibility is set only afterwards. For a player in no tier, the call is skipped and the
    // tiles stay untouched.
    const bool hasCurrent = isInTier && ShowCurrentSeason(profile);
    // This is worked out apart from hasCurrent. Inside the `||` below, a current season would keep
    // the past ones from being filled.
    const bool hasPast = isInTier && ShowPastSeasons(profile.pvp);
    SafeSetActive(currentSeasonGroup, hasCurrent);
    SafeSetActive(pastSeasonsGroup, hasPast);
    Object().SetActive(hasCurrent || hasPast);
}

bool PlayerInfoSeasonSectionController::ShowCurrentSeason(const UserProfileResponse& profile)
{
    const auto& season = Tzor::Client::ClientManager::Instance().Get<Tzor::Client::GiftService>().CurrentSeason();
    const int trophies = profile.pvp.currentSeasonHighestTrophies;
    // The season still counts at its exact end: with an endTime of 5000 it is shown at 5000 and
    // hidden at 5001. A player without trophies in it sees nothing either.
    if (!season || LocalPlayer::ServerTime() > static_cast<double>(season->endTime) || trophies <= 0)
        return false;
    FillSeasonTile(highest, GetTierIconForTrophies(trophies), std::to_string(trophies));
    if (profile.stat.guildName.empty())
        FillSeasonTile(forGuild, LoadGuildBadge(""), Localize("ID_STAT_NO_GUILD"));
    else
        FillSeasonTile(forGuild, LoadGuildBadge(profile.stat.guildIcon),
                       std::to_string(profile.stat.guildSeasonTrophies));
    // The timer gets the end as a point in time, not the seconds that are left.
    seasonTimer.Get()->Init(static_cast<double>(season->endTime));
    return true;
}

bool PlayerInfoSeasonSectionController::ShowPastSeasons(const Tzor::Client::Model::UserPVP& record)
{
    // Both ranks are required. With a best rank of 120 and a last rank of 0, neither tile is
    // shown.
    if (record.bestSeasonRank <= 0 || record.lastSeasonRank <= 0)
        return false;
    FillSeasonTile(best, GetTierIconForTrophies(record.bestSeasonTrophies), std::to_string(record.bestSeasonTrophies),
                   record.bestSeasonRank);
    FillSeasonTile(previous, GetTierIconForTrophies(record.lastSeasonTrophies),
                   std::to_string(record.lastSeasonTrophies), record.lastSeasonRank);
    return true;
}

void PlayerInfoStatsSectionController::Init(const UserProfileResponse& profile)
{
    const CardManager& cards = CardManager::Instance();
    const CardModelPtr favourite = CardRules::Find(profile.favoriteCard);
    // Missing tournament stats and negative wins both count as 0.
    const int tournamentWins = profile.stat.tournamentStats ? std::max(profile.stat.tournamentStats->wins, 0) : 0;
    // The cells appear in this order. A favourite card that isn't found leaves its value empty but
    // keeps the row, and 45 of 80 cards found reads "45/80".
    const std::pair<const char*, std::string> rows[] = {
        {"ID_PLAYER_STATS_TOTAL_WINS", std::to_string(profile.pvp.totalWins)},
        {"ID_PLAYER_STATS_FAVOURITE_CARD", favourite ? UICardUtility::GetLocalizedName(*favourite) : ""},
        {"ID_PLAYER_STATS_3_STARS", std::to_string(profile.stat.totalThreeStarWins)},
        {"ID_PLAYER_STATS_CARDS_FOUND", fmt::format("{}/{}", cards.GetCollectedCountForCollection(profile.cards),
                                                    cards.GetTotalCardCollectionCount())},
        {"ID_PLAYER_STATS_HIGHEST_TROPHIES", std::to_string(profile.pvp.highestTrophies)},
        {"ID_PLAYER_STATS_TOTAL_DONATIONS", std::to_string(profile.stat.donations)},
        {"ID_PLAYER_STATS_TOURNAMENT_WINS", std::to_string(tournamentWins)}};

    // The old cells must go first, or a second Init would add another seven below them.
    Object().DestroyChildren();
    // A cell that fails to load is left out, and the other rows still appear.
    for (const auto& [key, value] : rows)
        if (auto* cell = UIPrefabsManager::Load<NameValueViewController>("Krel/2.0_MainHub/Guilds/PlayerInfoStatCell",
                                                                         &Object()))
            cell->Init(Localize(key), value);
}

} // namespace Krel::UI
