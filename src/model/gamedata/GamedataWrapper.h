/*
 * Joins the row types of the included headers into one struct with a member for each table. A
 * visitor given to GamedataWrapper::Fields gets the top-level keys and the tables; row types such
 * as StatData have a Fields of their own for the keys inside a row. To add a table, write its row
 * type, add a member and add its line to Fields. The compiler doesn't notice a missing line, and a
 * visitor then never meets the table.
 */
#pragma once
// The game data: all tables of the server. One document, replaced as a whole (data/gamedata/Gamedata.h); nobody changes
// it once it is loaded. A table that the document lacks is empty.

#include "model/gamedata/Battles.h"
#include "model/gamedata/CardLevels.h"
#include "model/gamedata/Cards.h"
#include "model/gamedata/Characters.h"
#include "model/gamedata/Chat.h"
#include "model/gamedata/Constants.h"
#include "model/gamedata/Guild.h"
#include "model/gamedata/Leagues.h"
#include "model/gamedata/Progression.h"
#include "model/gamedata/Store.h"
#include "model/gamedata/Tutorial.h"

namespace Tzor::Client::Gamedata {

struct GamedataWrapper
{
    BaseGameData<CardModel> cards;
    BaseGameData<UnitModel> units;
    BaseGameData<ProgramData> programs;
    BaseGameData<LayoutData> layouts;
    BaseGameData<ConstantData> constants;
    BaseGameData<BattleModesData, DataBattleMode> battleModes;
    // Tables with int as the second argument have rows identified by a number, such as the day in
    // DailyLoginRewardsData.
    BaseGameData<FTEBattleData, int> fteBattles;
    BaseGameData<EvolutionData> evolution;
    BaseGameData<StatData> stats;
    BaseGameData<PropertyData> properties;
    BaseGameData<FamilyData> families;
    BaseGameData<ItemData> items;
    BaseGameData<ItemTypeData, int> itemTypes;
    BaseGameData<GemData> gems;
    BaseGameData<TreasureData> treasure;
    BaseGameData<HazardData> hazards;
    // PlayerExperienceData::Fields first calls that of its base, so a visitor gets pointers to
    // members of ExperienceData for the level and points, then pointers to members of
    // PlayerExperienceData for the rest.
    BaseGameData<PlayerExperienceData, int> playerExperience;
    // Shares its row type with characterTalentExperience, so a changed field affects both tables.
    BaseGameData<ExperienceData, int> characterExperience;
    BaseGameData<ExperienceData, int> characterTalentExperience;
    BaseGameData<CardLevelRequirementsData, int> cardLevelRequirements;
    BaseGameData<CardCostRequirementsData, int> cardCostRequirements;
    BaseGameData<CardUpgradeXpData, int> cardUpgradeXp;
    BaseGameData<CardLevelRequirementsData, int> companionLevelRequirements;
    BaseGameData<CardCostRequirementsData, int> companionCostRequirements;
    BaseGameData<FeatureData> featureUnlock;
    BaseGameData<AchievementData> achievements;
    // Has the same type as guildLocations, but is a separate table with its own key; a text id
    // must be looked up in the right one.
    LocalizationWrapper localization;
    BaseGameData<DialogueData> dialogue;
    BaseGameData<CatalogData> catalog;
    BaseGameData<FTEData> fte;
    // Ids repeat here, since a group has a row for each of its events. A frequency of 250 sends a
    // quarter of them.
    BaseGameData<TelemetryData> telemetry;
    BaseGameData<BotBehaviourData> botBehaviour;
    // The order of the rows carries meaning: they go up by trophies, so the league after a row is
    // the next one up. The same holds for seasonTiersData.
    BaseGameData<PvpLeagueData> pvpLeaguesData;
    BaseGameData<SeasonTiersData> seasonTiersData;
    BaseGameData<PvpDecksData> pvpDecksData;
    BaseGameData<PvPEmotesData> pvpEmotesData;
    BaseGameData<PVPEmotesAIData> pvpEmotesAIData;
    LocalizationWrapper guildLocations;
    BaseGameData<GuildExperienceData> guildExperience;
    BaseGameData<GuildPerksData> guildPerks;
    BaseGameData<DonationRewardsData, int> donationRewards;
    BaseGameData<DailyLoginRewardsData, int> dailyLoginRewards;
    BaseGameData<LoginBonusRewardsData, int> loginBonusRewards;
    BaseGameData<EventInfoData> eventInfo;
    BaseGameData<RainbowRoadRewardsData, int> rainbowRoadRewards;
    BaseGameData<PVPSeasonRewardsData, int> pvpSeasonRewards;
    BaseGameData<TournamentData> tournamentData;
    BaseGameData<LiveOpsEventData> liveOpsEvents;
    // An event has a row for each span of ranks: one that rewards ranks 1 to 10 and 11 to 50 apart
    // has two rows with the same id. Finding a player's reward takes both the id and the rank.
    BaseGameData<LiveOpsEventRewardData> liveOpsEventsRewards;
    BaseGameData<ChatRoomsData> chatRooms;
    BaseGameData<ChatStickersData> chatStickers;

    // The keys must match the document exactly, and several don't follow the member's name. Tables
    // of the same type, such as the two of ExperienceData, can be swapped here without a compile
    // error, so check key and member together.
    template <class F> static void Fields(F& f)
    {
        f("cards", &GamedataWrapper::cards);
        f("units", &GamedataWrapper::units);
        f("programs", &GamedataWrapper::programs);
        f("layouts", &GamedataWrapper::layouts);
        f("constant", &GamedataWrapper::constants);
        f("battlemodes", &GamedataWrapper::battleModes);
        f("ftebattles", &GamedataWrapper::fteBattles);
        f("evolution", &GamedataWrapper::evolution);
        f("stats", &GamedataWrapper::stats);
        f("properties", &GamedataWrapper::properties);
        f("families", &GamedataWrapper::families);
        f("items", &GamedataWrapper::items);
        f("itemtypes", &GamedataWrapper::itemTypes);
        f("gems", &GamedataWrapper::gems);
        f("treasure", &GamedataWrapper::treasure);
        f("hazards", &GamedataWrapper::hazards);
        f("playerexperience", &GamedataWrapper::playerExperience);
        f("characterexperience", &GamedataWrapper::characterExperience);
        f("charactertalentexperience", &GamedataWrapper::characterTalentExperience);
        // The card tables say "upgrade" in their keys, while the companion tables with the same
        // row types use keys like their members' names.
        f("cardupgraderequirements", &GamedataWrapper::cardLevelRequirements);
        f("cardupgradecost", &GamedataWrapper::cardCostRequirements);
        f("cardupgradexp", &GamedataWrapper::cardUpgradeXp);
        f("companionlevelrequirements", &GamedataWrapper::companionLevelRequirements);
        f("companioncostrequirements", &GamedataWrapper::companionCostRequirements);
        f("featureunlock", &GamedataWrapper::featureUnlock);
        f("achievements", &GamedataWrapper::achievements);
        f("localization", &GamedataWrapper::localization);
        f("dialogue", &GamedataWrapper::dialogue);
        f("catalog", &GamedataWrapper::catalog);
        f("fte", &GamedataWrapper::fte);
        f("telemetry", &GamedataWrapper::telemetry);
        f("botbehaviour", &GamedataWrapper::botBehaviour);
        f("pvpleagues", &GamedataWrapper::pvpLeaguesData);
        // The season's tiers come under a key that calls them leagues; "pvpleagues" is the table
        // of ordinary leagues.
        f("seasonleagues", &GamedataWrapper::seasonTiersData);
        f("pvpdecks", &GamedataWrapper::pvpDecksData);
        f("pvpemotes", &GamedataWrapper::pvpEmotesData);
        f("pvpemoteslogic", &GamedataWrapper::pvpEmotesAIData);
        f("guildlocations", &GamedataWrapper::guildLocations);
        f("guildexperience", &GamedataWrapper::guildExperience);
        f("guildperks", &GamedataWrapper::guildPerks);
        f("donationrewards", &GamedataWrapper::donationRewards);
        f("dailyrewardcalendar", &GamedataWrapper::dailyLoginRewards);
        f("loginbonus", &GamedataWrapper::loginBonusRewards);
        f("eventinfo", &GamedataWrapper::eventInfo);
        f("rainbowroadrewards", &GamedataWrapper::rainbowRoadRewards);
        f("pvpseasonrewards", &GamedataWrapper::pvpSeasonRewards);
        f("tournaments", &GamedataWrapper::tournamentData);
        f("liveevents", &GamedataWrapper::liveOpsEvents);
        f("liveeventsrewards", &GamedataWrapper::liveOpsEventsRewards);
        f("chatrooms", &GamedataWrapper::chatRooms);
        f("chatstickers", &GamedataWrapper::chatStickers);
    }
};

} // namespace Tzor::Client::Gamedata
