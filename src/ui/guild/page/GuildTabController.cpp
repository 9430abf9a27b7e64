#include "ui/guild/page/GuildTabController.h"

#include "data/notifications/NotificationsManager.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/Neighbour.h"
#include "foundation/text/Text.h"
#include "net/client/ClientManager.h"
#include "net/neighbours/IQuests.h"
#include "net/services/AchievementService.h"
#include "net/services/GuildService.h"
#include "net/services/UserService.h"
#include "ui/common/LocalPlayer.h"
#include "ui/common/hub/HubWindows.h"
#include "ui/common/hub/MainHub.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/popups/AlertController.h"
#include "ui/framework/windows/HeldLoadingView.h"
#include "ui/guild/chat/ChatManager.h"
#include "ui/guild/members/GuildInfoPopupController.h"
#include "ui/guild/page/SeenGuildProgress.h"
#include "ui/guild/progress/GuildExperienceBarTooltip.h"
#include "ui/guild/progress/GuildLevelUpScreenController.h"

namespace Krel::UI {

using namespace Guilds;
using Tzor::Client::ClientManager;
using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<GuildTabController> guildTabClasses;

void GuildTabController::GetStatsAndReloadGuilds()
{
    static Engine::Handle<AlertController> shown;
    if (shown)
        return;
    const auto fetch = [] {
        ClientManager::Instance().Get<Tzor::Client::UserService>().GetUserStat(
            [waiting = HeldLoadingView()](const Tzor::Client::Error& error) {
                waiting.Release();
                if (!error)
                    Events().BroadcastMessage(Event::ON_GUILD_PLAYER_GUILD_CHANGE);
            });
    };
    shown = Alert::Show({.title = Localize("ID_GUILD_HAS_BEEN_UPDATED_TITLE"),
                         .message = Localize("ID_GUILD_HAS_BEEN_UPDATED_MESSAGE"),
                         .windowActions = {nullptr},
                         .buttonInfo = {Localize("ID_BUTTON_CONFIRM")},
                         .showClose = false,
                         .uiLayer = UILayer::POPUP,
                         .onClose = fetch});
}

void GuildTabController::OnCreate()
{
    // These two are also heard while another page is shown, where the player may accept an invitation or lose their
    // guild. ON_GUILD_SHOULD_CALL_SERVER comes when other members have joined, left or got another rank.
    for (const auto& event : {Event::ON_GUILD_PLAYER_GUILD_CHANGE, Event::ON_GUILD_SHOULD_CALL_SERVER})
        Events().RegisterListener(event, {this, &GuildTabController::OnPlayerGuildChanged});
    Events().RegisterWhileActive(Event::USER_STATS_UPDATED, this, &GuildTabController::OnStatsUpdated);
    Events().RegisterWhileActive(Event::ON_GUILD_XP_UPDATE, this, &GuildTabController::PresentProgress);
}

void GuildTabController::OnEnable()
{
    gate.Restart(*this);
    StartRoutine(FetchNextWeeks());
}

void GuildTabController::OnDisable()
{
    OnTabWillBecomeInactive();
}

void GuildTabController::OnTabWillBecomeActive()
{
    if (fetchedFor != LocalPlayer::Stat().guildId)
        gate.Open();
    GetGuildInfo();
}

void GuildTabController::OnTabDidBecomeActive()
{
    isInFront = comesBack = true;
    Events().BroadcastMessage(Event::ON_GUILD_TAB_BECAME_ACTIVE);
    if (!guildRequest.IsWaiting())
        PresentProgress();
}

void GuildTabController::OnTabWillBecomeInactive()
{
    isInFront = false;
}

void GuildTabController::OnPlayerGuildChanged()
{
    gate.Open();
    if (IsActive())
        GetGuildInfo();
}

// When a guild accepts the player's application, the only sign of it is the guild in the player's statistics.
void GuildTabController::OnStatsUpdated()
{
    if (guildViewObject && !guildRequest.IsWaiting() && fetchedFor != LocalPlayer::Stat().guildId)
        OnPlayerGuildChanged();
}

void GuildTabController::GetGuildInfo()
{
    if (IsScreenLocked(HubScreens::CHAT) || !gate.Pass())
        return;
    ShowListStatus(status, guildViewObject.Get(), ListStatus::State::WAITING);
    Service().GetUserGuildInfo(
        guildRequest.Expect([this](const Model::GuildInfoResponse& reply) { TakeGuild(reply.guild.get()); },
                            [this](const auto&) {
                                gate.Open();
                                if (guildViewObject && fetchedFor != LocalPlayer::Stat().guildId)
                                    guildViewObject.Get()->Destroy(); // the view shows the player's former guild
                                ShowListStatus(status, guildViewObject.Get(), ListStatus::State::FAILED);
                            }));
}

void GuildTabController::TakeGuild(const Model::Guild* fetched)
{
    fetchedFor = LocalPlayer::Stat().guildId;
    CurrentGuild::Instance().Take(fetched);
    SetUpGuildView();
    Events().BroadcastMessage(Event::ON_CURRENT_GUILD_UPDATED);
    PresentProgress();
}

// If the guild is still the same, its view stays, with its open tab and whatever the player is typing.
void GuildTabController::SetUpGuildView()
{
    const GuildPtr guild = CurrentGuild::Get();
    if (!guild) {
        ChatManager::Instance().ResetChatConnection();
        ChatManager::Instance().ClearMessages();
        Tzor::Events::NotificationsManager::Instance().RemoveAllNotifications(Tzor::Events::NotificationType::CHAT);
    }
    if (!guildViewObject || shownGuild != guild) {
        if (guildViewObject)
            guildViewObject.Get()->Destroy();
        shownGuild = guild;
        guildViewObject = UIPrefabsManager::Load(TemplatePath(guild ? "MainHubTab_Guilds" : "MainHubTab_NoGuilds"),
                                                 viewContainer.Get());
    }
    ShowListStatus(status, guildViewObject.Get(), ListStatus::State::FAILED);
    if (!guild || !guildViewObject)
        return;
    if (auto* card = guildViewObject.Get()->GetBelow<GuildInfoPopupController>(Engine::Search::ALL))
        card->Init(guild);
    FetchQuest();
}

// In a guild that the player has just joined, the quest's progress counts as already shown. Otherwise it would fly in
// as if the player had made it.
void GuildTabController::FetchQuest()
{
    isQuestNew |= CurrentGuild::Get()->id != SeenGuildProgress::GetUserPreviousGuildId();
    ClientManager::Instance().Get<Tzor::Client::AchievementService>().GetAchievements(
        true, questRequest.Expect([this](const Model::AchievementsQuestsResponse& reply) {
            auto& quest = CurrentGuild::Instance().quest;
            quest.reset();
            weekEnd = reply.quests.empty() ? 0 : reply.quests[0].expiresAt;
            if (!reply.quests.empty() && !reply.quests[0].achievements.empty())
                quest = reply.quests[0].achievements[0];
            if (std::exchange(isQuestNew, false))
                Tzor::Client::Neighbour<Tzor::Client::IQuests>().RefreshQuestProgress(true);
            Events().BroadcastMessage(Event::ON_CURRENT_GUILD_UPDATED);
        }));
}

// Fetches the guild anew when a week has ended while the player looks at the page, since its quest and what its members
// have given are counted by the week. The request comes a second late on purpose: the server's clock may be behind.
Engine::Routine GuildTabController::FetchNextWeeks()
{
    constexpr double INTERVAL = 60; // seconds between two requests, if the first one fails
    for (;;) {
        co_await Engine::Until([this] {
            return shownGuild && weekEnd > 0 && static_cast<double>(weekEnd + 1) < LocalPlayer::ServerTime() &&
                   IsPageShown();
        });
        OnPlayerGuildChanged();
        co_await Engine::Seconds(INTERVAL);
    }
}

// Presents the level or the experience that the guild has gained since the player last saw it.
void GuildTabController::PresentProgress()
{
    if (!isInFront || !guildViewObject)
        return;
    const GuildPtr guild = CurrentGuild::Get();
    const bool isKnown = guild && guild->id == SeenGuildProgress::GetUserPreviousGuildId();
    const int seenLevel = SeenGuildProgress::GetUserPreviousGuildLevel();
    const int seenXp = SeenGuildProgress::GetUserPreviousGuildXP();
    const bool wasAway = std::exchange(comesBack, false);
    SeenGuildProgress::StoreUserGuildInfo();
    if (!isKnown)
        return;
    if (seenLevel < guild->level) {
        if (auto* screen = OpenPopup<GuildLevelUpScreenController>())
            screen->Init(*guild, wasAway ? guild->level - 1 : seenLevel);
    } else if (seenXp < guild->xp) {
        const GuildExperienceBarTooltip::Config gain{seenXp, guild->level, guild->xp,
                                                     ExperienceToNextLevel(guild->level)};
        if (wasAway)
            Events().BroadcastMessage(Event::ON_GUILD_XP_UPDATED_WHILE_AWAY, gain);
        else if (auto* bar = guildViewObject.Get()->GetBelow<GuildExperienceBarTooltip>())
            bar->ShowGain(gain);
    }
}

} // namespace Krel::UI
