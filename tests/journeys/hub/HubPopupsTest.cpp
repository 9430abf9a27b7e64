// Profile, settings, the level-up and the prompts.

#include "../player/Provided.h"
#include "../player/TestPlayer.h"
#include "audio/AudioManager.h"
#include "engine/device/Preferences.h"
#include "engine/ports/Notifications.h"
#include "extras/ui/hub/ReplayKitOptions.h"
#include "render/profiles/PlayerGFXLevel.h"
#include "server/sample/SampleWorld.h"
#include "server/sample/Veteran.h"
#include "ui/cards/CardRules.h"
#include "ui/cards/stats/CardStats.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/hub/SupportAndRating.h"
#include "ui/hub/profile/ProfileActions.h"
#include "ui/hub/settings/SettingsPopupController.h"

#include <gmock/gmock.h>

namespace Journeys {

namespace {

using Role = Tzor::Client::Model::GuildUserStatus;

// Stands in for the support desk and reports success. Each call overwrites the configuration kept
// from the one before, so a test sees the latest.
struct NotingDesk : Krel::SupportDesk
{
    boost::json::object shown;
    bool ShowFAQs(const boost::json::object& configuration) override
    {
        shown = configuration;
        return true;
    }
};

// The nickname of one of the sample guild's members in this role.
std::string MemberOfSampleGuild(TestPlayer& player, Role role)
{
    // Takes two steps, because the guild's record knows its members by account id while the
    // nickname is in the account itself. The loop doesn't stop at a match, so of several members
    // in the role the last one visited is taken. The role must be held by somebody.
    std::string id, nickname;
    player.Server().EditGuild(Tzor::Server::SAMPLE_GUILD, [&](const auto& record) {
        for (const auto& [account, member] : record.members)
            if (member.status == role)
                id = account;
    });
    player.Server().Edit(id, [&](const auto& account) { nickname = *account.user->nickname; });
    return nickname;
}

} // namespace

// Changes the settings, starts the game again and expects them back, then resets them and expects
// both the device and the account to have let go of them.
TEST(Hub, KeepsSettingsAcrossANewStart)
{
    TestPlayer player;
    player.StartInMenu();
    player.Tap("RightButtons/Settings");
    player.Picture("hub-settings");
    // A tap goes to the middle of the slider, which is why the volume should come out near one
    // half.
    player.Tap("Music/Slider");
    EXPECT_NEAR(AudioManager::Instance().GetVolume(AudioType::MUSIC), 0.5, 0.05);
    player.Drag("Graphics/Slider", {-45, 0});
    player.PressBack();
    player.Wait(1);
    EXPECT_EQ(PlayerGFXLevel::CurrentPlayerGFXLevel(), 1);
    using Tzor::Trevane::UI::ReplayKitOptions;
    // Only the microphone is named, so the camera keeps its default, and the check below makes
    // sure that this default is off.
    ReplayKitOptions::SaveReplayKitOptions({.microphoneEnabled = true});
    EXPECT_TRUE(ReplayKitOptions::EnableMicrophone() && !ReplayKitOptions::EnableCamera());

    player.Quit();
    player.StartInMenu();
    EXPECT_NEAR(AudioManager::Instance().GetVolume(AudioType::MUSIC), 0.5, 0.05);
    EXPECT_EQ(AudioManager::Instance().GetVolume(AudioType::SFX), 1);
    // Looks at the stored text rather than at the options read from it, so a renamed key is
    // noticed here. Reading and writing under the same new name would otherwise hide it.
    EXPECT_THAT(Engine::Preferences::Instance().GetString("USER_PREF_REPLAY_KIT_OPTIONS_KEY"),
                testing::HasSubstr(R"("MicrophoneEnabled":true)"));
    player.Tap("RightButtons/Settings");
    player.Wait(0.5);
    EXPECT_EQ(PlayerGFXLevel::CurrentPlayerGFXLevel(), 1);

    player.Tap("ID_SETTINGS_RESET");
    player.Tap("Header/Close");
    player.Wait(1);
    // A reset removes the stored graphics profile instead of storing a default one, so nothing is
    // found here. The volume, in contrast, is reset to 1 in the account on the server.
    EXPECT_FALSE(PlayerGFXLevel::GetProfileFromPlayerPrefs());
    player.EditAccount([](const auto& account) { EXPECT_EQ(account.settings.options.musicVol, 1); });
}

// Walks through the buttons that lead out of the game, first with a shell that takes notes and
// without a support desk, then with a desk as well. Whatever can't be opened must be answered by a
// message.
TEST(Hub, SettingsLeadOutsideOrSayWhyNot)
{
    const Provided<Engine::Shell, NotingShell> shell;
    TestPlayer player;
    player.StartInMenu();
    player.Tap("RightButtons/Settings");
    player.Tap("ID_SETTINGS_TERMS");
    player.Tap("Social/Videos");
    EXPECT_THAT(shell->shown, testing::ElementsAre(testing::EndsWith("/terms"), testing::EndsWith("/videos")));
    player.Tap("ID_SETTINGS_SIGN_IN");
    player.WaitFor("ID_SETTINGS_SIGN_IN_FAILED");
    player.Tap("ID_SETTINGS_FAQ");
    player.WaitFor("ID_SETTINGS_NO_SUPPORT");
    player.Picture("hub-no-support");

    // The desk is provided while the popup is already open, so the popup has to look for it at the
    // tap and not when it opens. Up to here the FAQ button could only say that there is no
    // support.
    const Provided<Krel::SupportDesk, NotingDesk> desk;
    player.Tap("ID_SETTINGS_CONTACT");
    EXPECT_EQ(desk->shown.at("hs-custom-metadata").at("Premium Currency"), 1350);

    using Krel::UI::SettingsPopupController;
    // The text ends in the last seven characters of the identifier: 0123456789 becomes 3456789,
    // while the shorter abc stays whole. The staging address adds STG before the number, the other
    // one adds nothing.
    EXPECT_THAT(SettingsPopupController::VersionText("https://blue.staging", "0123456789"),
                testing::MatchesRegex("Version: STG[0-9]+\\.GD3456789"));
    EXPECT_THAT(SettingsPopupController::VersionText("https://play", "abc"),
                testing::MatchesRegex("Version: [0-9]+\\.GDabc"));
}

// Prepares the account before the start, so that the profile is filled from what the login brings.
// The expected texts can then be traced to these values, such as the rank 12 of the best season.
TEST(Hub, ShowsTheOwnProfileWithItsSeasons)
{
    TestPlayer player;
    player.EditAccount([](auto& account) {
        account.stat.Change().trophies = 3100;
        account.pvp = {3250, 64, 2900, 41, 3250, 12, 3120};
        // One card of the deck in use is set to level 1, so the profile must show "Lv. 1" for it.
        // A display that lent the player's level to ordinary cards would fail.
        const std::string& weakest = account.deck->userDecks[0]->cards[0];
        for (const auto& card : account.cards.Change().userCards)
            if (card->id == weakest)
                card->level = 1;
    });
    player.StartInMenu();
    player.Tap("Panels/Player");
    EXPECT_EQ(player.TextOf("PlayerName"), "Fernwhistle");
    player.Picture("hub-profile");
    EXPECT_EQ(player.TextOf("PastSeasons/Best"), "Best season 3250 Rank 12");
    EXPECT_THAT(player.TextOf("DeckSection"), testing::HasSubstr("Lv. 1")) << "only towers grow with the player";
    EXPECT_FALSE(player.Sees("ID_PROFILE_INVITE"));
    player.Drag("Profile/Details", {0, 200});
    player.Drag("Profile/Details", {0, 200});
    player.Picture("hub-profile-end");
    EXPECT_THAT(player.TextOf("Totals"), testing::HasSubstr("Three-tower wins 21"));
}

// Takes one guild member through promotion, removal and a new invitation. The steps depend on each
// other: only somebody who has been removed from the guild can be invited to it afterwards.
TEST(Hub, ManagesAndInvitesPlayersFromTheirProfiles)
{
    TestPlayer player;
    const std::string member = MemberOfSampleGuild(player, Role::MEMBER);
    player.Server().Edit(member, [](auto& account) {
        account.stat.Change().trophies = 3100;
        account.pvp.highestTrophies = account.pvp.currentSeasonHighestTrophies = 3250;
    });
    // The viewer needs a rank above the member's even after the promotion. A co-leader still
    // outranks the elder whom this test makes and then removes.
    player.Server().AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD, Role::CO_LEADER);
    player.StartInMenu();
    // Each of these actions asks for confirmation and closes the profile when it is done, so the
    // profile has to be opened again before the next one.
    const auto act = [&](std::string_view button) {
        player.Tap(button);
        player.Tap("ID_BUTTON_CONFIRM");
        player.WaitUntilGone("PlayerName");
    };

    Krel::UI::OpenPlayerProfile(member, true, false);
    act("ID_PROFILE_PROMOTE");
    Krel::UI::OpenPlayerProfile(member, true, false);
    EXPECT_EQ(player.TextOf("GuildRank"), "Elder");
    EXPECT_EQ(player.TextOf("CurrentSeason/Tiles"), "Highest 3250 For the guild 3100");
    player.Picture("hub-profile-member");
    act("ID_PROFILE_KICK");

    Krel::UI::OpenPlayerProfile(member);
    player.Tap("ID_PROFILE_INVITE");
    player.WaitFor("ID_MESSAGE_SENT");
    // The first invitation is still open, so the second must be refused with its own message.
    player.Tap("ID_PROFILE_INVITE");
    player.WaitFor("ID_CANNOT_INVITE_ALREADY_INVITED");

    using Krel::UI::GetLastLoginText;
    // Whole days of 86400 seconds are counted, and the values sit on either side of the limits.
    // 86399 is still no full day, 691199 is one second short of eight days and so counts as 7, and
    // 691200 is exactly eight.
    EXPECT_EQ(GetLastLoginText(86399), "today");
    EXPECT_EQ(GetLastLoginText(86400), "1 day ago");
    EXPECT_EQ(GetLastLoginText(691199), "7 days ago");
    EXPECT_EQ(GetLastLoginText(691200), "over seven days ago");
}

// Calls the rule directly with made-up players, so no game has to run. Each row names the two
// roles, the guild of the person viewed, and whether that person can be removed, promoted and
// demoted.
TEST(Hub, OffersGuildActionsOnlyDownTheRanks)
{
    struct Case
    {
        Role viewer;
        Role viewed;
        const char* guild;
        std::array<bool, 3> kickPromoteDemote;
    };
    // A leader can do everything to a co-leader, but a member has no lower rank to be demoted to.
    // Equals, superiors and people from another guild get no action at all: the empty braces stand
    // for three times false.
    for (const Case& each : std::vector<Case>{{Role::LEADER, Role::CO_LEADER, "owls", {true, true, true}},
                                              {Role::LEADER, Role::MEMBER, "owls", {true, true, false}},
                                              {Role::ELDER, Role::ELDER, "owls", {}},
                                              {Role::MEMBER, Role::LEADER, "owls", {}},
                                              {Role::LEADER, Role::MEMBER, "moths", {}}}) {
        const auto actions =
            Krel::UI::ProfileActions::For({.stat = {.guildId = each.guild, .guildUserStatus = each.viewed}},
                                          {.guildId = "owls", .guildUserStatus = each.viewer}, false, true, false);
        EXPECT_EQ((std::array{actions.kick, actions.promote, actions.demote}), each.kickPromoteDemote);
        EXPECT_FALSE(actions.invite || actions.guild);
    }
}

// Announces the same step from level 3 to 4 twice while a popup is open. Nothing may appear until
// that popup is closed, and after the one celebration no second may follow.
TEST(Hub, CelebratesEachNewLevelOnceWhenNoPopupIsOpen)
{
    TestPlayer player({.screen = {450, 855}});
    player.StartInMenu();
    player.Tap("RightButtons/Settings");
    for (int twice = 0; twice < 2; ++twice)
        Krel::UI::GlobalHudController::Find()->AddLevelUpConfig({3, 4});
    player.Wait(1);
    EXPECT_FALSE(player.Sees("ID_PLAYER_LEVEL_UP_TITLE"));
    player.PressBack();
    player.WaitFor("ID_PLAYER_LEVEL_UP_TITLE");
    // The crest starts with the old level and changes to the new one during the show, so it is
    // read once at the beginning and once later.
    EXPECT_EQ(player.TextOf("Crest/Level"), "3");
    player.Picture("hub-level-up", 6);
    EXPECT_EQ(player.TextOf("Crest/Level"), "4");
    for (const auto& [column, id] :
         {std::pair("Column/KingTower", "card_tower_king"), {"Column/ArenaTower", "card_tower_arena"}}) {
        // The expected figure comes from the game's own card data for level 4 instead of a fixed
        // number, so new balancing doesn't break the test. The plus sign after it introduces the
        // gain.
        const auto own = Krel::UI::StatInfoUtility::GetStatsForCard(Krel::UI::CardRules::Find(id), 4, true);
        EXPECT_THAT(player.TextOf(column), testing::HasSubstr(own.at(0).parsedValue + " + ")) << "what it has gained";
    }
    EXPECT_THAT(player.TextOf("Column/Rewards"), testing::AllOf(testing::HasSubstr("+13"), testing::HasSubstr("30")));
    player.PressBack();
    player.Wait(1);
    EXPECT_FALSE(player.Sees("ID_PLAYER_LEVEL_UP_TITLE"));
}

// Tries an empty name, one that is too short, one that is taken and a good one in the same popup.
// The field keeps its text between the attempts, and each attempt builds on it.
TEST(Hub, TakesOnlyAValidNameAndKeepsIt)
{
    TestPlayer player;
    player.EditAccount([](auto& account) { account.user.Change().nickname = "Guest4711"; });
    player.StartInMenu();
    Krel::UI::OpenPopup("Krel/0.0_Global/EditAccountName");
    player.Tap("ID_BUTTON_CONFIRM");
    player.Picture("hub-name-empty");
    // An empty field is simply not accepted: the popup stays as it is and no warning opens.
    EXPECT_FALSE(player.Sees("ID_GLOBAL_WARNING_TITLE"));
    player.Tap("Name/Field");
    player.Type("Jo");
    player.Picture("hub-name");
    EXPECT_EQ(player.TextOf("WarningText"), "Between 3 and 12 characters, please.");
    player.Tap("ID_BUTTON_CONFIRM");
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("ID_CONFIRM_NICKNAME_TITLE"));

    player.Server().Edit(player.Server().AddVeteran("another"),
                         [](auto& account) { account.user.Change().nickname = "Jorinde"; });
    player.Tap("Name/Field");
    // The field still holds "Jo", and the End key puts the caret behind it, so the typed letters
    // complete it to "Jorinde", the name that the other account has just been given.
    player.PressKey(Engine::Key::END);
    player.Type("rinde");
    player.Tap("ID_BUTTON_CONFIRM");
    player.Tap("ID_BUTTON_YES");
    player.WaitFor("ID_ERROR_NAME_TAKEN");
    player.Picture("hub-name-taken");
    player.Tap("ID_BUTTON_CONTINUE");

    player.Tap("Name/Field");
    player.PressKey(Engine::Key::END);
    // The text is now "Jorinde 7 " with a blank at its end. That blank must be cut off while the
    // one inside stays, which leaves nine characters, within the limit of 12.
    player.Type(" 7 ");
    player.Tap("ID_BUTTON_CONFIRM");
    player.Tap("ID_BUTTON_YES");
    player.WaitUntilGone("Name/Field");
    EXPECT_EQ(player.TextOf("Player/Nickname"), "Jorinde 7");
    // A new start reads the name from the account again, so it can't pass by merely having changed
    // the label.
    player.Quit();
    player.StartInMenu();
    EXPECT_EQ(player.TextOf("Player/Nickname"), "Jorinde 7");
}

// Plays the prompt on a device that can't be reached and then on one that can. A failure leaves
// the prompt open and gives nothing, while success pays 10 once and keeps the prompt from opening
// again.
TEST(Hub, RewardsAllowingMessagesOnce)
{
    constexpr char PROMPT[] = "Krel/0.0_Global/8.4_Notifications";
    {
        TestPlayer player; // this player's device takes no push messages
        player.StartInMenu();
        Krel::UI::OpenPopup(PROMPT);
        player.Picture("hub-notifications");
        player.Tap("Content/Enable");
        player.WaitFor("ID_PUSH_PROMPT_FAILED");
        EXPECT_TRUE(player.Sees("ID_PUSH_PROMPT_MESSAGE"));
    }
    // The device has to be in place before the player starts, and the first player is gone by then
    // because the block above has ended.
    const Provided<Engine::Notifications, ReachableDevice> device;
    TestPlayer player;
    player.StartInMenu();
    Krel::UI::OpenPopup(PROMPT);
    player.Tap("Content/Enable");
    player.WaitFor("+10");
    // The announcement comes first and the bar follows: it still says 1350 while +10 is on view,
    // and then goes up to 1360.
    EXPECT_EQ(player.TextOf("GlobalTopBar/Bar/HardCurrency"), "1350");
    player.WaitUntil([&] { return player.TextOf("GlobalTopBar/Bar/HardCurrency") == "1360"; }, "the reward");

    Krel::UI::OpenPopup(PROMPT);
    player.Wait(1);
    EXPECT_FALSE(player.Sees("ID_PUSH_PROMPT_MESSAGE"));
}

} // namespace Journeys
