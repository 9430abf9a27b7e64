#pragma once
// The veteran in the sample world, with other players who speak to the server directly.

#include "TestPlayer.h"
#include "data/gamedata/LoadContent.h"
#include "peers/PlainClient.h"
#include "server/sample/SampleWorld.h"
#include "server/sample/Veteran.h"
#include "support/Folders.h"

#include <gmock/gmock.h>

namespace Journeys {

// The game's content with changed tables.
inline PlayerOptions WithTables(const std::function<void(Tzor::Client::Gamedata::GamedataWrapper&)>& change)
{
    PlayerOptions options;
    auto& content = options.server.content.emplace(Tzor::Client::Gamedata::LoadContent(SourcePath("content")));
    auto tables = Json::Parse<Tzor::Client::Gamedata::GamedataWrapper>(content.gamedata);
    change(tables);
    content.gamedata = Json::WriteText(tables);
    return options;
}

struct GuildPlayer : TestPlayer
{
    using Rank = Tzor::Client::Model::GuildUserStatus;

    using TestPlayer::TestPlayer;

    // Makes another experienced player, who is in the sample guild unless the rank is NONE.
    std::unique_ptr<PlainClient> Meet(const std::string& nickname, Rank rank = Rank::MEMBER)
    {
        auto other = std::make_unique<PlainClient>(Server());
        Server().Edit(other->id, [&](Tzor::Server::Account& account) {
            account.user.Change().nickname = nickname;
            Tzor::Client::Model::UserStat& stat = account.stat.Change();
            stat.trophies = 900;
            stat.league = 3;
            stat.totalWins = 50;
            for (const auto& card : account.cards.Change().userCards)
                card->accumulated = 40;
        });
        if (rank != Rank::NONE)
            Server().AddToGuild(other->id, Tzor::Server::SAMPLE_GUILD, rank);
        return other;
    }

    void Enlist(Rank rank = Rank::MEMBER)
    {
        Server().AddToGuild(Tzor::Server::VETERAN_NAME, Tzor::Server::SAMPLE_GUILD, rank);
        // Dates the last message of the sample members to the present, so that none of them writes for some minutes.
        Server().EditGuild(Tzor::Server::SAMPLE_GUILD, [&](Tzor::Server::GuildRecord& record) {
            auto& newest = record.messages.back().timestamp;
            const auto now = std::max(newest, static_cast<int64_t>(Clock().UtcTime() * 1000));
            record.senders[now] = record.senders[newest];
            newest = now;
        });
    }

    void OpenGuildPage()
    {
        if (!IsInMenu())
            StartInMenu();
        Tap("Tab_chat");
        WaitFor("MainHubTab_*Guilds");
        Wait(0.6);
    }

    void Fill(std::string_view field, const std::string& text)
    {
        Tap(field);
        Type(text);
        PressKey(Engine::Key::ENTER);
    }
};

} // namespace Journeys
