// How the rooms of the game data become channels, and when the game believes what a message says about its sender.

#include "chat/QuibManager.h"

#include "FakeChatProvider.h"
#include "data/gamedata/Gamedata.h"
#include "data/notifications/NotificationsManager.h"
#include "engine/device/Preferences.h"
#include "engine/scene/World.h"
#include "foundation/Providers.h"
#include "foundation/ServiceLocator.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "model/player/User.h"
#include "ui/common/callouts/Banners.h"

#include <gmock/gmock.h>

namespace Krel {

namespace {

using namespace Tzor::Trevane::Services;
using testing::ElementsAre;
using testing::Pair;
using Tzor::Events::NotificationsManager;
using Tzor::Events::NotificationType;
using Tzor::Trevane::GameEventsConstants;
using Tzor::Trevane::GameEventsManager;

// The fixture itself plays the player, the stats and the game data, so a test changes what the
// manager reads by writing to `user`, `stat` or `tables`. Members are built in the order of their
// declaration and destroyed in reverse. So `world`, with the manager in it, goes before the fake
// `chat`, and `service` is fetched after the manager has been made.
struct ChatBinding : testing::Test, Engine::Tracked, IUserProvider, IUserStatProvider, IGamedataProvider
{
    ChatBinding()
    {
        // The manager already exists here, since members are built before this body runs. The
        // destructor's body likewise withdraws the three providers while the members still live.
        ServiceLocator::Register<IUserProvider>(*this);
        ServiceLocator::Register<IUserStatProvider>(*this);
        ServiceLocator::Register<IGamedataProvider>(*this);
        user.id = "u42";
        user.nickname = "Fern";
        tables.constants.pk = "id";
        tables.constants.items = {{.id = "chat_enable", .value = "1"}};
        // The rows differ in what makes them a channel. "guild" becomes one under the id of the
        // player's guild, although it has no isEnable. "help" gets the player's id appended, as in
        // help_u42. "closed" also lacks isEnable and must not turn up anywhere. "glade" keeps its
        // id for everybody.
        tables.chatRooms.items = {{.id = "guild", .sortOrder = 1, .isPrivate = 2, .includeInPreview = 1},
                                  {.id = "help",
                                   .sortOrder = 3,
                                   .isEnable = 1,
                                   .isPrivate = 1,
                                   .replyEnable = 1,
                                   .defaultReplyLocId = "Thanks"},
                                  {.id = "closed", .includeInPreview = 1},
                                  {.id = "glade",
                                   .titleLocId = "Glade",
                                   .sortOrder = 2,
                                   .isEnable = 1,
                                   .fetchHistoryCount = 7,
                                   .prefix = {"A", "B"},
                                   .replyEnable = 1,
                                   .moderatorIds = "u12,u7; u9"}};
        manager.PreviewChannelUpdated.Add({this, [this](const std::string& id) { previews.push_back(id); }});
    }

    ~ChatBinding() override
    {
        ServiceLocator::Unregister<IUserProvider>(*this);
        ServiceLocator::Unregister<IUserStatProvider>(*this);
        ServiceLocator::Unregister<IGamedataProvider>(*this);
    }

    const Tzor::Client::Model::User* User() const override { return &user; }
    const Tzor::Client::Model::UserStat* UserStat() const override { return &stat; }
    const Tzor::Client::Model::UserStat* PreviousUserStat() const override { return nullptr; }
    void StoreCurrentUserStat() override {}
    bool Initialized() const override { return true; }
    std::shared_ptr<const Tzor::Client::Gamedata::GamedataWrapper> Gamedata() const override { return gamedata; }

    // The game data is made anew from `tables` at each call, so a change to `tables` counts from
    // the next Open(). A change to `user` or `stat` needs no such step, because the providers hand
    // out pointers to them.
    void Open()
    {
        gamedata = Tzor::Client::Gamedata::MakeGamedata(tables);
        manager.Open("u42");
        chat.Settle();
    }

    void Join(const std::string& guildId, const char* event = GameEventsConstants::ON_GUILD_PLAYER_GUILD_CHANGE)
    {
        // The stats must be written before the broadcast: the event carries no guild, so a
        // listener has to read it from UserStat(). An empty id means that the player has left the
        // guild.
        stat.guildId = guildId;
        stat.guildName = "Name of " + guildId;
        GameEventsManager::Instance().BroadcastMessage(event);
        chat.Settle();
    }

    // The ids of the manager's rooms. Also checks that the service has the same channels.
    std::vector<std::string> Rooms() const
    {
        std::vector<std::string> ids;
        for (const auto& room : manager.ChatRoomsDataList()) {
            ids.push_back(room.id);
            EXPECT_TRUE(service.GetChannel(room.id)) << room.id;
        }
        // With the lookups above, equal counts rule out a channel that the service still holds
        // after its room has gone.
        EXPECT_EQ(service.Channels().size(), ids.size());
        return ids;
    }

    // Reads the badge and clears it, so that a call tells only what has happened since the one
    // before.
    static bool TakeBadge()
    {
        const int count = NotificationsManager::Instance().GetNotificationsCountForID(NotificationType::QUIB_CHAT,
                                                                                      "quib_notification");
        NotificationsManager::Instance().RemoveAllNotifications(NotificationType::QUIB_CHAT);
        return count > 0;
    }

    Tzor::Client::Model::User user;
    Tzor::Client::Model::UserStat stat;
    Tzor::Client::Gamedata::GamedataWrapper tables;
    std::shared_ptr<const Tzor::Client::Gamedata::GamedataWrapper> gamedata;
    std::vector<std::string> previews;

    Engine::Preferences preferences;
    Quib::Testing::FakeChat chat;
    Engine::World world;
    QuibManager& manager = world.Create("Core").Add<QuibManager>();
    Quib::ChatService& service = QuibManager::Service();
};

} // namespace

TEST_F(ChatBinding, SubscribesTheOfferedRoomsOnce)
{
    manager.Open("u42"); // is replaced by the next call before it is answered
    Open();
    Open();
    EXPECT_EQ(chat->session.services, 7);
    EXPECT_EQ(chat->buildVersion, "v3.0.1_34186");
    // The rooms stand in the order of the table: "help" comes first although its sortOrder is 3
    // and that of "glade" is 2. Sorting needs a call of SortRooms().
    ASSERT_THAT(Rooms(), ElementsAre("help_u42", "glade"));
    EXPECT_EQ(service.GetChannel("help_u42")->Name(), "Fern");
    EXPECT_EQ(service.GetChannel("glade")->Meta().initialQueryMessageCount, 7);
    EXPECT_FALSE(service.GetChannel("glade")->Meta().filterContent);
    // There is one entry for each answered opening, so the replaced one adds none. The id is empty
    // because the player has no guild, and "closed" doesn't fill the gap although it has
    // includeInPreview.
    EXPECT_THAT(previews, ElementsAre("", ""));
    EXPECT_EQ(manager.GetChannelMessagePrefixs("glade"), "A B");
    EXPECT_EQ(manager.GetInputFieldText("unknown"), "ID_CHAT_INPUT_FIELD_1");

    // Without the "chat_enable" row the next opening asks for other services, 2 instead of 7.
    tables.constants.items.clear();
    Open();
    EXPECT_EQ(chat->session.services, 2);
}

TEST_F(ChatBinding, HasNoRoomsUnlessItHasOpened)
{
    chat->opens = false;
    Open();
    // The guild event comes while the chat is closed, and must not create a room for g1.
    Join("g1");
    EXPECT_THAT(Rooms(), ElementsAre());
    chat->opens = true;
    // The service would accept now, so it is the missing nickname alone that keeps the chat
    // closed.
    user.nickname.reset();
    Open();
    EXPECT_FALSE(service.IsOpen());
}

TEST_F(ChatBinding, FollowsThePlayerFromGuildToGuild)
{
    Open();
    Join("g1");
    ASSERT_THAT(Rooms(), ElementsAre("help_u42", "glade", "g1"));
    EXPECT_EQ(service.GetChannel("g1")->Name(), "Name of g1");
    EXPECT_TRUE(service.GetChannel("g1")->Meta().filterContent);
    // A guild joined later is appended, so g1 was last. Sorting by sortOrder gives guild 1, glade
    // 2, help 3. The next guild, g2, is appended again and stays last until somebody sorts.
    manager.SortRooms();
    EXPECT_THAT(Rooms(), ElementsAre("g1", "glade", "help_u42"));

    chat->calls.clear();
    // The same guild once more must cause no calls. That is why the list of calls below begins
    // with leaving g1 for g2.
    Join("g1", GameEventsConstants::USER_STATS_UPDATED);
    Join("g2", GameEventsConstants::USER_STATS_UPDATED);
    EXPECT_THAT(Rooms(), ElementsAre("glade", "help_u42", "g2"));
    Join("");
    EXPECT_THAT(chat->calls, ElementsAre("unsubscribe g1", "subscribe g2", "query g2", "unsubscribe g2"));
    EXPECT_EQ(manager.GuildChannel(), nullptr);
    // The first entry is from the opening, and the others follow real changes of the guild. The
    // repeated g1 has left no entry.
    EXPECT_THAT(previews, ElementsAre("", "g1", "g2", ""));
}

TEST_F(ChatBinding, BadgeIsForPlayersWithoutAGuild)
{
    const auto isBadgedBy = [this](const char* sender) {
        chat->Hear({.id = chat->nextId++, .from = sender, .to = "glade"});
        chat.Settle();
        return TakeBadge();
    };
    Open();
    // Opening alone sets the badge for a player without a guild. Taking it here clears it, so that
    // the next checks speak of the messages only.
    EXPECT_TRUE(TakeBadge());
    EXPECT_TRUE(isBadgedBy("u1"));
    EXPECT_FALSE(isBadgedBy("u42"));
    stat.guildId = "g1";
    // The badge isn't taken after this opening, so the check below also shows that opening sets
    // none for a member of a guild.
    Open();
    EXPECT_FALSE(isBadgedBy("u1"));
}

TEST_F(ChatBinding, AnswersThePlayerOnceAndOnlyInTheirOwnRoom)
{
    Open();
    // The first two messages each miss one condition: the player's own words in a public room,
    // then somebody else's words in the player's room. "glade" has replyEnable too, so that flag
    // alone doesn't bring an answer.
    chat->Hear({.id = 1, .from = "u42", .to = "glade"});
    chat->Hear({.id = 2, .from = "u1", .to = "help_u42"});
    chat->Hear({.id = 3, .from = "u42", .to = "help_u42"});
    // The same id arrives twice and must not bring a second answer.
    chat->Hear({.id = 3, .from = "u42", .to = "help_u42"});
    chat.Settle();
    ASSERT_EQ(chat->posts.size(), 1u);
    EXPECT_EQ(chat->posts[0].body, "Thanks");
    EXPECT_THAT(chat->posts[0].data,
                ElementsAre(Pair("clientId", testing::MatchesRegex("[0-9]{13}")), Pair("type", "professor")));
    // The posted answer has come back as the newest message of the room, and is believed because
    // this room is the player's own.
    EXPECT_TRUE(manager.IsProfessorMessage(service.GetChannel("help_u42")->Messages().back()));
}

TEST_F(ChatBinding, BelievesNoForgedData)
{
    stat.guildId = "g1";
    Open();
    // The mark counts neither in a public room, nor in the guild's, nor in the private room of
    // another player.
    for (const char* channel : {"glade", "g1", "help_u1"})
        EXPECT_FALSE(manager.IsProfessorMessage({.to = channel, .data = {{"type", "professor"}}})) << channel;

    const auto rank = [this](const char* channel, const char* claim) {
        return manager.GetGuildUserStatus({.to = channel, .data = {{"guildUserStatus", claim}}});
    };
    EXPECT_EQ(rank("g1", "CO_LEADER"), Tzor::Client::Model::GuildUserStatus::CO_LEADER);
    EXPECT_FALSE(rank("glade", "LEADER"));
    // A claim must match a rank's name exactly. Lower case, a number or a tail such as "<size=99>"
    // gives no rank, and neither does the name NONE.
    for (const char* claim : {"", "NONE", "1", "leader", "LEADER<size=99>"})
        EXPECT_FALSE(rank("g1", claim)) << claim;
}

TEST_F(ChatBinding, KnowsModeratorsByTheirWholeIds)
{
    Open();
    for (const char* id : {"u12", "u7", "u9"}) {
        EXPECT_EQ(manager.GetUserNickColor(id, "glade"), "FFFFFF") << id;
        // The same player has an ordinary color in a room that doesn't list them, so being a
        // moderator belongs to a room and not to the player.
        EXPECT_NE(manager.GetUserNickColor(id, "help_u42"), "FFFFFF") << id;
    }
    // The list is "u12,u7; u9". "u1" begins a listed id, "12" ends one and "u77" extends one, so a
    // search within the text would go wrong. The empty id is here because the semicolon followed
    // by a space leaves an empty piece between them.
    for (const char* id : {"u1", "12", "u", "u77", ""})
        EXPECT_FALSE(manager.IsUserModerator(id, "glade")) << id;
}

TEST_F(ChatBinding, ClosingForgetsColorsButNotStickers)
{
    stat.unlockedStickers = {"frog"};
    Join("", GameEventsConstants::USER_STATS_UPDATED);
    stat.unlockedStickers.clear();
    // The stats no longer have the sticker, yet the manager must keep what it has once seen
    // unlocked, also through the closings below.
    Join("", GameEventsConstants::USER_STATS_UPDATED);
    std::set<std::string> colors;
    // A color holds for one session and in both rooms, and Close() lets a new one be drawn. If
    // eight colors are equally likely, the chance that 400 draws miss one is about 8 × (7/8)^400,
    // far below one in a billion.
    for (int session = 0; session < 400; ++session) {
        const std::string color = manager.GetUserNickColor("u1", "glade");
        EXPECT_EQ(manager.GetUserNickColor("u1", "help_u42"), color);
        colors.insert(color);
        manager.Close();
    }
    EXPECT_EQ(colors.size(), 8u);
    EXPECT_TRUE(manager.IsStickedUnlocked("frog"));
}

TEST_F(ChatBinding, ReportsWithAReasonAndSaysHowThatWent)
{
    std::vector<std::string> banners;
    GameEventsManager::Instance().RegisterListener(GameEventsConstants::ON_SEND_GLOBAL_NOTIFICATION,
                                                   GameEventsManager::PayloadListener(this, [&](const std::any& info) {
                                                       banners.push_back(std::any_cast<NotificationInfo>(info).text);
                                                   }));
    Open();
    // The id is larger than 32 bits can hold, so the report's text "5000000000" shows that it
    // isn't cut short.
    const Quib::Message message{.id = 5'000'000'000, .from = "u1", .to = "glade", .body = "rude"};
    // Without a reason nothing is sent and no banner appears, hence two reports and two banners
    // from three calls.
    manager.DoReportMessage(message, "");
    manager.DoReportMessage(message, "Spam");
    // This is set before any report has been answered, yet it affects only the call after it. The
    // refused report still counts among those that reached the service.
    chat->refusals["report glade"] = "busy";
    manager.DoReportMessage(message, "Spam");
    chat.Settle();
    ASSERT_EQ(chat->reports.size(), 2u);
    EXPECT_EQ(Json::WriteText(chat->reports[0]),
              Json::WriteText(Quib::Report{"glade", "rude", "5000000000", "en", "u1", "Spam", "Spam"}));
    EXPECT_THAT(banners, ElementsAre("ID_CHAT_REPORT_NOTIFICATION_1", "ID_CHAT_REPORT_NOTIFICATION_2"));
}

} // namespace Krel
