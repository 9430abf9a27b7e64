#pragma once
// A member of a guild as a row of a list. Templates may leave out any of the parts.

#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

// The members with their donations of the week, ranked from 1 by `measure`, the highest first.
std::vector<Guilds::Model::GuildLeaderboard> RankMembers(const Guilds::Model::GuildLeaderboardResponse& reply,
                                                         int Guilds::Model::GuildLeaderboard::*measure);

class PlayerCellController : public Engine::Component
{
public:
    void Init(const Guilds::Model::GuildLeaderboard& member, bool allowManagement);

    void OnClickPlayer();
    void OnClickSpectate();

    template <class F> static void Fields(F& f)
    {
        using This = PlayerCellController;
        f("playerName", &This::playerName);
        f("own", &This::colorLayer);
        f("rank", &This::rank);
        f("playerGuildRank", &This::playerGuildRank);
        f("donatedCount", &This::donatedCount);
        f("playerLevel", &This::playerLevel);
        f("playerTrophies", &This::playerTrophies);
        f("onlineIcon", &This::onlineIcon);
        f("inMatchIcon", &This::inMatchIcon);
        f.Method("OnClickPlayer", &This::OnClickPlayer);
        f.Method("OnClickSpectate", &This::OnClickSpectate);
    }

private:
    void UpdateMatchStatus();

    Engine::Handle<Engine::Label> playerName;
    Engine::Handle<Engine::SceneObject> colorLayer; // marks the player's own row
    Engine::Handle<Engine::Label> rank;
    Engine::Handle<Engine::Label> playerGuildRank;
    Engine::Handle<Engine::Label> donatedCount;
    Engine::Handle<Engine::Label> playerLevel;
    Engine::Handle<Engine::Label> playerTrophies;
    Engine::Handle<Engine::SceneObject> onlineIcon;
    Engine::Handle<Engine::SceneObject> inMatchIcon;

    Guilds::Model::GuildLeaderboard playerInfo;
    bool allowGuildManagement = false;
};

// A member's row with what they have contributed to the quest.
class QuestLeaderboardCellController : public PlayerCellController
{
public:
    void Init(const Guilds::Model::GuildLeaderboard& member, const std::string& countType, int count);

    template <class F> static void Fields(F& f)
    {
        PlayerCellController::Fields(f);
        f("typeIcon", &QuestLeaderboardCellController::typeIcon);
        f("countType", &QuestLeaderboardCellController::countTypeLabel);
        f("count", &QuestLeaderboardCellController::countLabel);
    }

private:
    Engine::Handle<Engine::Image> typeIcon;
    Engine::Handle<Engine::Label> countTypeLabel;
    Engine::Handle<Engine::Label> countLabel;
};

} // namespace Krel::UI
