// Finding, founding and running a guild.

#include "../player/GuildJourney.h"
#include "data/guild/CurrentGuild.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "net/client/ClientManager.h"
#include "net/services/GuildService.h"
#include "net/services/UserService.h"
#include "ui/common/LocalPlayer.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/windows/WindowsManager.h"
#include "ui/guild/GuildHelpers.h"

using Journeys::GuildPlayer;
using Journeys::TapThroughChest;
using Journeys::WaitForNewOffers;
using Krel::CurrentGuild;
using testing::HasSubstr;
using Tzor::Server::SAMPLE_GUILD;
using Rank = GuildPlayer::Rank;

namespace {

// Empties the field key by key before typing, since it may still hold an earlier entry. Sixteen
// backspaces clear at most sixteen characters, so the start of a longer text would stay in front
// of the new one.
void FillAnew(GuildPlayer& player, const std::string& field, const std::string& text)
{
    player.Tap(field);
    for (int letter = 0; letter < 16; ++letter)
        player.PressKey(Engine::Key::BACKSPACE);
    player.Type(text);
}

// Starts from an empty name field, so several searches can follow each other in one test. It
// doesn't check what was found: after the short wait, callers look for the guild or the empty
// notice themselves.
void SearchForGuild(GuildPlayer& player, const std::string& name)
{
    FillAnew(player, "GuildNameInput", name);
    player.Tap("Find");
    player.Wait(0.3);
}

// Changes the stored guild before pushing the same numbers, so a later fetch agrees with the push.
// The wait ends on the experience alone, so each call has to pass an amount that differs from the
// current one, or it returns before the push has arrived.
void PushGuildProgress(GuildPlayer& player, int level, int xp)
{
    player.Server().EditGuild(SAMPLE_GUILD, [&](auto& record) {
        record.guild.level = level;
        record.guild.xp = xp;
    });
    player.Server().Push("/guild/update", {{"level", level}, {"xp", xp}});
    player.WaitUntil([&] { return CurrentGuild::GetGuildXp() == xp; }, "the push");
}

} // namespace

// Not every server sends new statistics along when a player's guild changes.
TEST(Guild, FetchesStatisticsThatDontFitIt)
{
    GuildPlayer player;
    player.Enlist();
    player.StartInMenu();
    // Emptied after the start, so the session's statistics no longer name the guild the player is
    // in. Opening the page has to bring the id back.
    Tzor::Client::ClientManager::Instance().Session().stat->guildId.clear();
    player.OpenGuildPage();
    player.WaitUntil([] { return !Krel::LocalPlayer::Stat().guildId.empty(); }, "the player's guild");
}

TEST(Guild, IsFoundedRunAndClosed)
{
    GuildPlayer player;
    const auto other = player.Meet("Bramble", Rank::NONE);
    player.OpenGuildPage();
    player.Tap("ID_GUILD_TAB_CREATE");
    // Four characters with its spaces but a single letter without them, and it has to be refused.
    player.Fill("Name/GuildName", "  G ");
    player.Tap("CreateButton");
    player.WaitFor("ID_ERROR_GUILD_NAME_INVALID");
    player.Picture("guild-name-invalid");
    player.Tap("ID_BUTTON_CONTINUE");
    // The refused name is still in the field, so it has to be cleared first. The spaces around the
    // new name must be gone from the founded guild, as the comparison with "Glow Worms" below
    // shows.
    FillAnew(player, "Name/GuildName", " Glow Worms ");
    // The tag is there to be shown as plain text: the members' tab is later expected to contain it
    // letter for letter.
    player.Fill("GuildDescription", "<size=90>We shine");
    player.Tap("Badge/BadgeIcon");
    player.Picture("guild-badges");
    EXPECT_EQ(player.FindAll("GuildBadgeCell").size(), 25u);
    player.Tap("GuildBadgeCell");
    player.Tap("Control/Region");
    player.Picture("guild-regions");
    player.Tap("ID_GUILD_REGION_EU");
    // This step decides that Bramble's request below arrives as an application with buttons to
    // accept or reject. One more step in the settings later leads to OPEN.
    player.Tap("GuildType/Next");
    player.Tap("RequiredTrophies/Next");
    player.Picture("guild-create");
    player.Tap("CreateButton");
    player.WaitFor("ID_GUILD_CHAT_EMPTY");
    player.Picture("guild-founded");
    // Kept for the rest of the test. The later checks of totalUsers and guildType read through
    // this same pointer, so they pass only if updates change the record in place instead of
    // replacing it.
    const auto guild = CurrentGuild::Get();
    EXPECT_EQ(std::tuple(guild->name, guild->icon, guild->region, guild->minPoints),
              std::tuple("Glow Worms", "pf_guild_icon_05", "EU", 100));
    // Founding costs 500: 24800 before, 24300 after.
    EXPECT_EQ(Krel::LocalPlayer::Stat().softCurrency, 24800 - 500);

    // The other player finds the guild and asks to join: refused once, then let in.
    const Json::Value found = other->Post("/guild/search", {{"name", "glow"}}).result.at("guilds").at(0).at("_id");
    other->Post("/guild/join", {{"guild", found}, {"msg", "May I?"}});
    player.Tap("RejectButton");
    player.WaitUntilGone("May I?");
    // A different message from the first, so that waiting for it can't be satisfied by the
    // application just refused.
    other->Post("/guild/join", {{"guild", found}, {"msg", "I bring moths."}});
    player.WaitFor("I bring moths.");
    player.Picture("guild-applicant");
    player.Tap("AcceptButton");
    player.WaitFor("Bramble was let in by Fernwhistle.");
    EXPECT_EQ(guild->totalUsers, 2);
    EXPECT_THAT(player.TextOf("Head/Facts/OnlineUsers"), HasSubstr("/2 online"));
    player.Picture("guild-joined");

    player.Tap("Tabs/Tab2");
    player.WaitFor("<size=90>We shine");
    player.Tap("SettingsButton");
    player.Tap("GuildType/Next");
    player.Picture("guild-settings");
    player.Tap("Save");
    player.WaitUntil([&] { return guild->guildType == Tzor::Client::Model::GuildTypes::OPEN; },
                     "the same record to change");
    // Only the type was changed in the settings, so saving must leave the badge and region as they
    // were chosen at the founding.
    EXPECT_EQ(std::pair(guild->icon, guild->region), std::pair(std::string("pf_guild_icon_05"), std::string("EU")));

    player.Tap("MessageButton");
    player.Tap("Message/Viewport");
    player.Type("Cake");
    player.Picture("guild-letter");
    player.Tap("ID_BUTTON_CONFIRM");
    player.WaitFor("ID_MESSAGE_SENT");
    // Only "Cake" was typed, so the words before it were already in the letter. The closing quote
    // of the JSON string proves that nothing follows the typed text.
    EXPECT_THAT(Json::ToText(other->Get("/gifts").result), HasSubstr("A word to all of you: Cake\""));

    // A leader can't leave while another member remains. Once Bramble has been kicked below, the
    // same button offers to delete the guild instead.
    player.Tap("LeaveButton");
    player.WaitFor("ID_GUILD_DELETE_ERROR_USER_IS_LEADER");
    player.Tap("ID_BUTTON_OKAY");
    // The order matters: the promotion makes the elder's label appear, and the kick takes it away
    // together with its row. The pause lets the list change before the label is looked for, as its
    // absence would otherwise prove little.
    for (const char* action : {"Promote", "Kick"}) {
        player.Tap("Bramble");
        player.Tap(action);
        player.Tap("ID_BUTTON_CONFIRM");
        player.WaitUntilGone("*PlayerInfo/Panel");
        player.Wait(1);
        EXPECT_EQ(player.Sees("ID_GUILD_USER_STATUS_ELDER"), action == std::string("Promote"));
    }
    player.Tap("LeaveButton");
    player.WaitFor("ID_GUILD_DELETION_CONFIRM_TITLE");
    player.Tap("ID_BUTTON_CONFIRM");
    player.WaitFor("ID_GUILD_FIND_TITLE");
    EXPECT_EQ(CurrentGuild::Get(), nullptr);
}

TEST(Guild, IsSearchedForAndSaysWhoMayJoin)
{
    GuildPlayer player;
    player.OpenGuildPage();
    player.WaitFor(SAMPLE_GUILD);
    player.Picture("guild-search");
    EXPECT_FALSE(player.Sees("Lantern Keepers"));

    player.Tap("Filters");
    player.Tap("MinMembers/Previous");
    player.Tap("MaxMembers/Previous");
    player.Wait(0.3);
    // One step back on each must still leave a minimum below the maximum, here 48 and 49.
    EXPECT_EQ(player.TextOf("MinMembers") + " " + player.TextOf("MaxMembers"), "48 49");
    player.Tap("MinMembers/Next");
    player.Tap("MinMembers/Next");
    // Brings in guilds the player can't join. Lantern Keepers, absent from the first list, is now
    // found and refuses because it is full, while Crown of Thorns refuses because of its
    // requirements.
    player.Tap("CanJoin/Next");
    player.Picture("guild-filters");
    player.Tap("ApplyFilters");
    for (const auto& [name, refusal] : {std::pair("Lantern Keepers", "ID_ERROR_GUILD_FULL"),
                                        std::pair("Crown of Thorns", "ID_GUILD_REQUIREMENTS_NOT_MET_MESSAGE")}) {
        player.Tap(name);
        player.Tap("JoinButton");
        player.WaitFor(refusal);
        player.PressBack();
    }

    // Moves the filter on by one from wherever the last call left it, so the result depends on how
    // often this has been called.
    const auto searchWithNextType = [&] {
        player.Tap("Filters");
        player.Tap("JoinType/Next");
        player.Tap("ApplyFilters");
        player.Wait(0.3);
    };
    // The first step shows Lantern Keepers without Maple Moths, the second the reverse. Each pass
    // checks both guilds, so a filter that shows everything or nothing fails.
    for (const bool asksFirst : {false, true}) {
        searchWithNextType();
        EXPECT_EQ(player.Sees("Maple Moths"), asksFirst);
        EXPECT_NE(player.Sees("Lantern Keepers"), asksFirst);
    }
    // Moves on from the guilds that ask first, because the searches below need both Maple Moths,
    // which asks, and a guild that is joined at once.
    searchWithNextType();

    SearchForGuild(player, "no such");
    player.WaitFor("ID_GUILD_SEARCH_EMPTY");
    SearchForGuild(player, "maple");
    player.Tap("Maple Moths");
    player.Tap("JoinButton");
    player.Tap("ID_BUTTON_CONFIRM");
    player.WaitUntilGone("JoinButton");
    // Nothing was typed before confirming, so the application must carry the ready-made message.
    // It is read as the guild's last message, which requires that the list isn't empty.
    EXPECT_TRUE(player.Server().EditGuild(
        "Maple Moths", [](auto& record) { EXPECT_EQ(record.messages.back().message, "May I join you?"); }));

    SearchForGuild(player, "owls");
    player.Tap(SAMPLE_GUILD);
    player.Tap("JoinButton");
    player.WaitFor("Fernwhistle has joined.");
    // Leaves an open card request behind before the player goes. After rejoining the same guild,
    // its timer must not come back.
    player.Tap("RequestCardButton");
    player.Tap("*CardRow/Place1");
    player.Tap("ID_BUTTON_REQUEST_CARD");
    player.WaitFor("RequestCardTimer");
    player.Tap("Tabs/Tab2");
    EXPECT_FALSE(player.Sees("SettingsButton"));
    player.Tap("LeaveButton");
    player.Tap("ID_BUTTON_CONFIRM");
    player.WaitFor("ID_GUILD_FIND_TITLE");

    SearchForGuild(player, "owls");
    player.Tap(SAMPLE_GUILD);
    player.Tap("JoinButton");
    player.WaitFor("Fernwhistle has joined.");
    // Gives a leftover timer time to appear; without the pause the check for its absence could
    // pass too early.
    player.Wait(1);
    player.Picture("guild-joined-again");
    EXPECT_FALSE(player.Sees("RequestCardTimer")) << "their request went with them";
}

TEST(Guild, FriendsAreListedAndAPoorFounderIsOfferedGold)
{
    GuildPlayer player;
    // The player's own account is given an id as well as the two others, and the friends' tab is
    // then expected to list Crown of Thorns.
    for (const char* name : {"Fernwhistle", "Ashfoot", "Heathfoot"})
        player.Server().Edit(name, [](auto& account) { account.user.Change().facebook.emplace().id = "42"; });
    // One short of the price of 500. The offer supplies the missing coin and the founding spends
    // everything: 499 + 1 - 500 = 0.
    player.EditAccount([](auto& account) { account.stat.Change().softCurrency = 499; });
    player.OpenGuildPage();
    player.Tap("ID_GUILD_TAB_FRIENDS");
    player.WaitFor("Crown of Thorns");
    player.Picture("guild-friends");

    player.Tap("ID_GUILD_TAB_CREATE");
    // No badge is picked in this test, so the pictures below show the one a guild gets without a
    // choice.
    player.Fill("Name/GuildName", "Thrifty");
    player.Picture("guild-create-poor");
    player.Tap("CreateButton");
    player.Tap("UpsellPopup/Use");
    player.WaitFor("ID_GUILD_CHAT_EMPTY");
    EXPECT_EQ(Krel::LocalPlayer::Stat().softCurrency, 0);
    player.Picture("guild-plain-badge"); // the same badge on the page, on its tab and on the hub
    player.Tap("Tab_battle");
    player.Picture("guild-plain-badge-hub", 1);
}

TEST(Guild, PageTriesAgainAndFetchesOnceAMinute)
{
    GuildPlayer player;
    player.Enlist();
    player.StartInMenu();
    player.AllowError("/guild/user-info");
    // Only the next request fails, so the list reports the failure once and the tap on Retry gets
    // through.
    player.Server().FailNext("/guild/user-info", {.statusCode = 400, .silent = true});
    player.Tap("Tab_chat");
    player.WaitFor("ID_LIST_FAILED");
    player.Picture("guild-failed");
    player.Tap("Retry");
    player.WaitFor("Head/GuildName");

    const auto newcomer = player.Meet("Bramble"); // the page hears of them only by the list of members
    // The same record is watched before and after the list of members is opened, so the count has
    // to change within it.
    const auto guild = CurrentGuild::Get();
    const int before = guild->totalUsers;
    player.Tap("Tabs/Tab2");
    player.WaitUntil([&] { return guild->totalUsers > before; }, "the list");
    const std::string count = std::to_string(guild->totalUsers);
    // The count stands on different sides of the slash: with 12 members this line must contain
    // "/12 " and the header "12/". Both have to follow the new count, not just one of them.
    EXPECT_THAT(player.TextOf("Head/Facts/OnlineUsers"), HasSubstr('/' + count + ' '));
    EXPECT_THAT(player.TextOf("GuildInfoGroup/Header"), HasSubstr(count + '/'));

    // The name is changed on the server without a push, so the page can learn of it only by
    // fetching.
    player.Server().EditGuild(SAMPLE_GUILD, [](auto& record) { record.guild.name = "Early Birds"; });
    // The long wait ends each pass. The first return to the page therefore falls within the minute
    // and still shows the old name; the second comes after 61 seconds and has to show the new one.
    for (const char* expected : {SAMPLE_GUILD, "Early Birds"}) {
        player.Tap("Tab_battle");
        player.Wait(1);
        player.OpenGuildPage();
        EXPECT_EQ(player.TextOf("Head/GuildName"), expected);
        player.Wait(61);
    }
}

TEST(Guild, PresentsItsExperienceAndEachLevelOnce)
{
    GuildPlayer player;
    player.Enlist();
    player.Server().EditGuild(SAMPLE_GUILD, [](auto& record) { record.guild.xp = 1000; });
    player.OpenGuildPage();

    // Each callout shows the gain since the previous push: 1010 - 1000 = 10, then 1025 - 1010 =
    // 15, then 1030 - 1025 = 5. Pushes that come close together are neither merged nor lost.
    PushGuildProgress(player, 3, 1010);
    player.WaitFor("+10");
    player.Wait(0.5);
    PushGuildProgress(player, 3, 1025);
    player.WaitFor("+15");
    player.Wait(1.1);
    PushGuildProgress(player, 3, 1030); // while the bar still moves to 1025
    player.WaitFor("+5");
    player.Picture("guild-experience", 0.3);
    player.WaitFor("1030/4000");
    player.Wait(2);
    // Makes the page fetch the guild again. The stored experience is 1030, as already shown, so
    // there is no gain to present.
    Tzor::Trevane::GameEventsManager::Instance().BroadcastMessage(
        Tzor::Trevane::GameEventsConstants::ON_GUILD_SHOULD_CALL_SERVER);
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("CurrencyTextCallout")) << "what has been shown is shown again with the fetched guild";

    player.Tap("Tab_battle");
    player.Wait(1);
    // Arrives while another page is open, so the gain of 1100 - 1030 = 70 has to be kept until the
    // player returns.
    PushGuildProgress(player, 3, 1100);
    player.OpenGuildPage();
    player.WaitFor("+70");

    PushGuildProgress(player, 4, 7);
    player.WaitFor("LevelText");
    // The back key comes while the old level is still shown and must not close the window: it
    // reads 3, then 4 once the close button is there.
    player.PressBack();
    EXPECT_EQ(player.TextOf("LevelText"), "3");
    player.WaitFor("CloseButton");
    player.Picture("guild-level-up");
    EXPECT_EQ(player.TextOf("LevelText"), "4");
    player.Tap("CloseButton");

    player.Tap("Tab_battle");
    player.Wait(1);
    // Two levels are gained at once while the player is elsewhere. The window begins one below the
    // new level, so it reads 5 and not 4, and after it is closed no second one follows.
    PushGuildProgress(player, 6, 0);
    player.Tap("Tab_chat");
    EXPECT_EQ(player.TextOf("LevelText"), "5");
    player.Tap("CloseButton");
    player.Tap("Tab_battle");
    player.Wait(1);
    player.OpenGuildPage();
    EXPECT_FALSE(player.Sees("LevelText"));
}

TEST(Guild, QuestIsFinishedTogetherAndClaimed)
{
    GuildPlayer player;
    const auto other = player.Meet("Bramble");
    player.Enlist();
    // Sets the guild's score for the week instead of adding to it: every member's score is brought
    // to zero by adding its negative, then Bramble gets the whole amount. After fell(24),
    // fell(137) gives 137 and not 161.
    const auto fell = [&](int towers) {
        player.Server().EditGuild(SAMPLE_GUILD, [&](auto& record) {
            for (auto& [id, member] : record.members)
                member.questScore.Add(-member.questScore.ThisWeek());
            record.members[other->id].questScore.Add(towers);
        });
    };
    // The quest's tab lies within the boards, so those must be opened first. The guild page has to
    // be open already.
    const auto openBoard = [&] {
        player.Tap("ID_GUILD_TAB_BOARDS");
        player.Tap("ID_GUILD_TAB_QUEST");
    };
    fell(24);
    player.OpenGuildPage();
    // Waits for either outcome, so that a star flying by mistake is caught by the next check
    // instead of being missed.
    player.WaitUntil([&] { return player.Sees("24/200") || player.Sees("FlyingObject_quest/Icon"); }, "the quest");
    EXPECT_FALSE(player.Sees("FlyingObject_quest/Icon")) << "the others had earned these before the player came";
    player.Tap("Tab_battle");
    fell(137);
    // More than a minute has to pass before the page fetches again and notices the rise from 24 to
    // 137.
    player.Wait(61);
    player.OpenGuildPage();
    // Counts as landed when a star is within 0.1 of the quest's icon. The star may not exist yet
    // and is tested first; the icon isn't tested, so this may run only while the guild page is
    // open.
    const auto hasLanded = [&] {
        const auto* star = player.Find("FlyingObject_quest/Icon");
        return star &&
               glm::distance(star->WorldPosition(), player.Find("GuildQuest/QuestIcon")->WorldPosition()) < 0.1f;
    };
    player.WaitUntil(hasLanded, "a star on the quest");
    player.Tap("Tab_battle");
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("FlyingObject_quest/Icon")) << "over another page";
    player.OpenGuildPage();
    player.WaitFor("137/200");
    player.Wait(1);
    player.Tap("GuildQuest/QuestIcon");
    player.Picture("guild-quest-reward");
    EXPECT_THAT(player.TextOf("GuildQuestRewardTooltip"), HasSubstr("200"));
    openBoard();
    player.WaitFor("137");
    player.Tap("ID_GUILD_TAB_CHAT");

    // Three more than the 200 needed, so the quest is complete and the board still has to show the
    // full 203.
    fell(203);
    player.Wait(61);
    player.Tap("Tab_battle");
    player.Wait(1);
    player.OpenGuildPage();
    player.WaitFor("GuildQuest/OpenState");
    player.Picture("guild-quest-ready");
    openBoard();
    player.WaitFor("203");
    player.Tap("ID_GUILD_TAB_CHAT");
    // Read before the claim, since the reward changes it. The gain has to be exactly 200, although
    // 203 towers were counted.
    const int xp = CurrentGuild::GetGuildXp();
    player.Tap("ClaimQuest");
    TapThroughChest(player);
    player.WaitFor("ID_GLOBAL_NEXT_QUEST_IN");
    player.Picture("guild-quest-claimed");
    EXPECT_EQ(CurrentGuild::GetGuildXp(), xp + 200);
}

TEST(Guild, QuestBeginsAgainWithTheWeekWhileThePlayerLooks)
{
    GuildPlayer player;
    // Set before anyone enlists or scores, so that the 24 below are counted in the week about to
    // end.
    player.Clock().SetUtcTime(1'500'249'600 - 60); // a minute before Monday
    const auto other = player.Meet("Bramble");
    player.Enlist();
    player.Server().EditGuild(SAMPLE_GUILD, [&](auto& record) { record.members[other->id].questScore.Add(24); });
    player.OpenGuildPage();
    // Bramble's 24 are added to whatever the members already had, so the sum is read from the
    // page. It only has to differ from 0/200, or the change of week couldn't be seen.
    const std::string before = player.TextOf("GuildQuest/QuestProgress");
    EXPECT_NE(before, "0/200");
    player.Tap("ID_GUILD_TAB_BOARDS");
    player.Tap("ID_GUILD_TAB_QUEST");
    player.WaitFor(before);
    // The page stays open and has to notice midnight by itself. Less than a minute is left by now,
    // so 60 seconds are enough.
    player.WaitFor("0/200", 60);
    EXPECT_FALSE(player.Sees(before));
    WaitForNewOffers(player);
    player.Tap("ID_GUILD_TAB_CHAT");
    EXPECT_EQ(player.TextOf("GuildQuest/QuestProgress"), "0/200");
}

TEST(Guild, CountsGiftsAndWeeksWhileThePlayerLooks)
{
    GuildPlayer player;
    player.Clock().SetUtcTime(1'500'249'600 - 60); // a minute before Monday
    const auto giver = player.Meet("Bramble");
    const auto receiver = player.Meet("Sedge");
    player.Enlist();
    receiver->Post("/guild/donation/ask", {{"itemId", "card_mossback"}});
    int64_t request = 0;
    player.Server().EditGuild(SAMPLE_GUILD, [&](auto& record) {
        // The message's timestamp serves as its id when giving. It has to be read right after the
        // request was posted, while that is still the last message.
        request = record.messages.back().timestamp;
        record.members[giver->id].weeklyDonations.Add(500);
    });
    const auto give = [&] { giver->Post("/guild/donation/send", {{"messageId", request}}); };

    player.OpenGuildPage();
    const int before = CurrentGuild::Get()->weeklyDonations;
    // Compares the whole number, and allows four seconds for a gift to reach the open page without
    // the player doing anything.
    const auto expectInAll = [&](int count) {
        player.WaitUntil([&] { return player.TextOf("DonationsPerWeek") == std::to_string(count); },
                         std::to_string(count) + " above the members", 4);
    };
    // The 500 added above make Bramble's count easy to follow: the two gifts turn it into 501 and
    // then 502.
    player.Tap("ID_GUILD_TAB_BOARDS");
    player.WaitFor("500");
    player.Tap("ID_GUILD_MEMBERS");
    expectInAll(before);
    give();
    expectInAll(before + 1);
    player.Picture("guild-given");
    player.Tap("ID_GUILD_TAB_BOARDS");
    player.WaitFor("501", 1);
    give();
    player.WaitFor("502", 4);
    player.Picture("guild-given-honours");
    player.Tap("ID_GUILD_MEMBERS");
    expectInAll(before + 2);

    // Bramble alone has given 502 this week, so a total below 500 can appear only once the new
    // week has begun. The text must start with a number, as std::stoi throws otherwise.
    player.WaitUntil([&] { return std::stoi(player.TextOf("DonationsPerWeek")) < 500; }, "the new week", 60);
}

TEST(Guild, PlayerIsPromotedAndSentAway)
{
    GuildPlayer player;
    const auto officer = player.Meet("Bramble", Rank::CO_LEADER);
    const auto applicant = player.Meet("Sedge", Rank::NONE);
    player.Enlist();
    Json::Value guildId;
    player.Server().EditGuild(SAMPLE_GUILD, [&](auto& record) {
        // With this type, joining leaves an application to decide on. Both Sedge's request and the
        // player's own return further down depend on it.
        record.guild.guildType = Tzor::Client::Model::GuildTypes::ASK_TO_JOIN;
        guildId = *record.guild.id;
    });
    player.OpenGuildPage();
    applicant->Post("/guild/join", {{"guild", guildId}, {"msg", "May I?"}});
    player.WaitFor("May I?");
    // A member without the right sees the button too, but inactive, so its state is what counts.
    // The call waits until the button exists before it reads the state.
    const auto canLetIn = [&] {
        using namespace Tzor::Trevane::UI;
        return player.WaitFor("AcceptButton").Get<ButtonBaseController>()->State() == ButtonState::ACTIVE;
    };
    EXPECT_FALSE(canLetIn());
    // Two promotions are needed to reach co-leader. Although both announce themselves, only one
    // alert may be open afterwards.
    for (int step = 0; step < 2; ++step) {
        officer->Post("/guild/promote", {{"userId", "Fernwhistle"}});
        player.WaitFor("ID_GUILD_HAS_BEEN_UPDATED_MESSAGE");
    }
    player.Picture("guild-promoted");
    EXPECT_EQ(player.OpenAlerts(), 1);
    player.Tap("ID_BUTTON_CONFIRM");
    player.WaitUntil(canLetIn, "the buttons of a co-leader");
    player.Tap("Tabs/Tab2");
    player.WaitFor("SettingsButton");

    player.Tap("Tab_battle");
    // Makes Bramble the leader in the stored account, as the player has meanwhile risen to
    // Bramble's own rank and is now to be kicked.
    player.Server().Edit(officer->id, [](auto& account) { account.stat.Change().guildUserStatus = Rank::LEADER; });
    const auto sendAway = [&] { officer->Post("/guild/kick", {{"targetId", "Fernwhistle"}}); };
    sendAway();
    player.WaitFor("ID_GUILD_HAS_BEEN_UPDATED_MESSAGE");
    player.Tap("ID_BUTTON_CONFIRM");
    player.Tap("Tab_chat");
    player.WaitFor("ID_GUILD_FIND_TITLE");

    // When the guild lets the player in again, its page appears without a tap.
    Krel::UI::Guilds::Service().JoinGuild(std::string(guildId.as_string()), "", [](auto&&...) {});
    Json::Value application;
    // Takes the timestamp of the last message as the id to approve, and stays null until that
    // message is an application. Sedge's earlier one has the same type, so this relies on newer
    // messages standing behind it.
    const auto hasAsked = [&] {
        player.Server().EditGuild(SAMPLE_GUILD, [&](const auto& record) {
            if (record.messages.back().messageType == Tzor::Client::Model::GuildMessageTypes::ASK_TO_JOIN)
                application = record.messages.back().timestamp;
        });
        return !application.is_null();
    };
    player.WaitUntil(hasAsked, "the application");
    officer->Post("/guild/approve", {{"messageId", application}});
    player.WaitFor("MainHubTab_Guilds");
    player.Wait(1);

    // The kick happens while the game is closed. At the next start the player simply finds the
    // search page, without an alert.
    player.Quit();
    sendAway();
    player.OpenGuildPage();
    player.WaitFor("ID_GUILD_FIND_TITLE");
    EXPECT_EQ(player.OpenAlerts(), 0);
}

TEST(Guild, WindowsCloseWithTheRightToThem)
{
    GuildPlayer player;
    const auto leader = player.Meet("Bramble", Rank::LEADER);
    player.Meet("Sedge");
    player.Enlist(Rank::CO_LEADER);
    player.OpenGuildPage();
    const std::string guildId = *CurrentGuild::Get()->id;
    // Expects the window to be open already. The player's statistics are fetched once without a
    // change, which must leave it open; only then does the leader act. The key is a parameter
    // because demoting names the player by "userId" and kicking by "targetId".
    const auto expectToLose = [&](const char* path, const char* nameKey, const std::string& window) {
        using namespace Krel::UI;
        player.WaitFor(window);
        Tzor::Client::ClientManager::Instance().Get<Tzor::Client::UserService>().GetUserStat({});
        player.Wait(0.5);
        EXPECT_TRUE(player.Sees(window)) << "the player's rank hasn't changed";
        leader->Post(path, {{nameKey, "Fernwhistle"}});
        player.WaitFor("ID_GUILD_HAS_BEEN_UPDATED_MESSAGE");
        // The one popup left is the alert itself. Windows stacked on each other, such as the
        // settings with the badges above them, must therefore all have closed.
        player.WaitUntil([] { return WindowsManager::GetWindowCountForLayer(UILayer::POPUP) == 1; },
                         window + " to close", 3);
        player.Tap("ID_BUTTON_CONFIRM");
        player.WaitUntil([&] { return player.OpenAlerts() == 0; }, "the guild as it is now");
    };

    const auto openSettings = [&] {
        player.Tap("SettingsButton");
        player.Tap("Badge/BadgeIcon");
    };
    const auto kick = [&] {
        player.ScrollTo("Sedge", "Well/List");
        player.Tap("Sedge");
        player.Tap("Kick");
    };
    // The pair's type is spelled out because every lambda has a type of its own, and the list
    // needs a common one.
    for (const auto& [open, window] : {std::pair<std::function<void()>, const char*>{openSettings, "GuildBadgeCell"},
                                       {[&] { player.Tap("MessageButton"); }, "GuildInboxMessagePopup"},
                                       {kick, "ID_KICK_PLAYER_TITLE"}}) {
        player.Tap("Tabs/Tab2");
        player.WaitFor("SettingsButton");
        open();
        expectToLose("/guild/demote", "userId", window);
        player.WaitUntilGone("SettingsButton");
        // Gives the rank back, since the next round needs the settings button again. The promotion
        // raises an alert too, which has to be confirmed first.
        leader->Post("/guild/promote", {{"userId", "Fernwhistle"}});
        player.Tap("ID_BUTTON_CONFIRM");
    }

    const auto challenge = [&] {
        player.Tap("Actions/Challenge");
        player.Tap("ID_FRIENDLY_BATTLE_POPUP_CHALLENGE");
    };
    const auto accept = [&] {
        leader->Post("/guild/friendly/request", {{"message", "Come on then"}, {"selected_deck", 0}});
        player.Tap("AcceptButton");
    };
    // These windows need membership, not rank, so here the player is kicked each time.
    for (const auto& [open, window] : {std::pair<std::function<void()>, const char*>{challenge, "FriendlyBattleWait"},
                                       {[&] { player.Tap("Actions/Challenge"); }, "ID_FRIENDLY_BATTLE_POPUP_CHALLENGE"},
                                       {accept, "ConfirmButton"},
                                       {[&] { player.Tap("RequestCardButton"); }, "*CardRow/Place1"}}) {
        player.Tap("Tabs/Tab1");
        open();
        expectToLose("/guild/kick", "targetId", window);
        player.WaitFor("ID_GUILD_FIND_TITLE");
        // Joins again for the next round. No approval is awaited: the guild page has to appear by
        // itself before the next window is opened.
        Krel::UI::Guilds::Service().JoinGuild(guildId, "", [](auto&&...) {});
        player.WaitFor("MainHubTab_Guilds");
    }
}

TEST(Guild, ScreensFitInEveryLanguage)
{
    for (const auto& device : Journeys::AndOtherLanguages({{.language = "en", .screen = {450, 975}},
                                                           {.language = "de", .screen = {675, 900}},
                                                           {.language = "ru", .screen = {420, 980}}})) {
        // A new player for each device, so every round begins without a guild and can take
        // pictures of the search before joining.
        GuildPlayer player(device);
        const auto picture = [&](const char* name) {
            player.Picture(fmt::format("guild-{}-{}", device.language, name));
        };
        player.OpenGuildPage();
        picture("search");
        player.Tap("Filters");
        picture("filters");
        player.PressBack();
        player.Tap("ID_GUILD_TAB_FRIENDS");
        picture("friends");
        player.Tap("Tabs/Tab2");
        picture("create");
        player.Tap("Tabs/Tab1");
        player.Tap(SAMPLE_GUILD);
        picture("card");
        player.Tap("JoinButton");
        player.WaitFor("RequestCardButton");
        picture("chat");
        player.Tap("RequestCardButton");
        picture("request");
        player.PressBack();
        // The order matters: opening the boards shows the donations, and the quest's tab can be
        // reached only from there.
        for (const auto& [tab, name] :
             {std::pair("Body/Tabs/Tab2", "members"), std::pair("ID_GUILD_TAB_PERKS", "perks"),
              std::pair("ID_GUILD_TAB_BOARDS", "donations"), std::pair("ID_GUILD_TAB_QUEST", "quest")}) {
            player.Tap(tab);
            picture(name);
        }
        player.ScrollTo("Fernwhistle", "Well/List"); // this member has contributed nothing yet
    }
}
