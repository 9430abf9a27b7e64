#pragma once
// The simpler rows of the guild's chat. The list reuses its cells, so a cell shows one message after another. Templates
// may leave out any of the parts.

#include "model/guild/ChatMessage.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

// The base of the rows. On its own it shows a text in a bubble.
class GuildChatCellBaseController : public Engine::Component
{
public:
    void Init(std::shared_ptr<Guilds::Model::ChatMessage> shown); // must not be null

    void OnClickShowProfile() { ShowProfileTooltip(player, message->from); }

    template <class F> static void Fields(F& f)
    {
        f("player", &GuildChatCellBaseController::player);
        f("rank", &GuildChatCellBaseController::rank);
        f("message", &GuildChatCellBaseController::text);
        f("time", &GuildChatCellBaseController::time);
        f.Method("OnClickShowProfile", &GuildChatCellBaseController::OnClickShowProfile);
    }

protected:
    using Label = Engine::Handle<Engine::Label>;

    virtual std::string MessageText() const; // as rich text
    virtual void Refresh() {}                // shows what a subclass adds

    const Guilds::Model::ChatMessagePayload& Payload() const; // an empty payload if the message has none
    static void ShowProfileTooltip(const Label& at, const std::string& nickname);

    std::shared_ptr<Guilds::Model::ChatMessage> message; // the object that ChatManager holds; null before Init

private:
    void ShowAge();

    Label player;
    Label rank;
    Label text; // hidden if the text is empty
    Label time;
};

// Tells that a member has come, gone, or got another rank.
class GuildChatNotificationController : public GuildChatCellBaseController
{
private:
    std::string MessageText() const override;
};

class GuildChatJoinRequestController : public GuildChatCellBaseController
{
public:
    void OnClickAccept();
    void OnClickReject();
    void OnClickInfo();

    template <class F> static void Fields(F& f)
    {
        using This = GuildChatJoinRequestController;
        GuildChatCellBaseController::Fields(f);
        f("acceptButton", &This::acceptButton);
        f("rejectButton", &This::rejectButton);
        f.Method("OnClickAccept", &This::OnClickAccept);
        f.Method("OnClickReject", &This::OnClickReject);
        f.Method("OnClickInfo", &This::OnClickInfo);
    }

private:
    void OnCreate() override;
    void Refresh() override;
    void OnStatsUpdated();

    Engine::Handle<Guilds::Button> acceptButton;
    Engine::Handle<Guilds::Button> rejectButton;
    ServerRequest answer{this};
};

class GuildChatShareReplayController : public GuildChatCellBaseController
{
public:
    void OnClickInfo();
    void OnClickWatch();
    void OnClickShowPlayer1() { ShowProfileTooltip(player1Name, Match().playerName); }
    void OnClickShowPlayer2() { ShowProfileTooltip(player2Name, Match().opponentName); }

    template <class F> static void Fields(F& f)
    {
        using This = GuildChatShareReplayController;
        GuildChatCellBaseController::Fields(f);
        f("player1Name", &This::player1Name);
        f("player1Guild", &This::player1Guild);
        f("player2Name", &This::player2Name);
        f("player2Guild", &This::player2Guild);
        f("views", &This::views);
        f("matchIcon", &This::matchIcon);
        f("matchIconBg", &This::matchIconBg);
        f.Method("OnClickInfo", &This::OnClickInfo);
        f.Method("OnClickWatch", &This::OnClickWatch);
        f.Method("OnClickShowPlayer1", &This::OnClickShowPlayer1);
        f.Method("OnClickShowPlayer2", &This::OnClickShowPlayer2);
    }

private:
    void Refresh() override;
    Guilds::Model::MatchInfo Match() const { return Payload().matchData.value_or(Guilds::Model::MatchInfo()); }

    Label player1Name;
    Label player1Guild;
    Label player2Name;
    Label player2Guild;
    Label views;
    Engine::Handle<Engine::Image> matchIcon;
    Engine::Handle<Engine::Image> matchIconBg;
};

} // namespace Krel::UI
