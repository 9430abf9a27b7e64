#pragma once
// The rankings within the player's guild. Each fetches its data when it is shown, at most once a minute unless the
// guild has been fetched again.

#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/lists/ListStatus.h"
#include "ui/framework/widgets/ProgressBarController.h"
#include "ui/framework/windows/RefreshGate.h"
#include "ui/framework/windows/ServerRequest.h"
#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

class GuildBoard : public Engine::Component
{
public:
    template <class F> static void Fields(F& f)
    {
        f("list", &GuildBoard::scrollView);
        f("status", &GuildBoard::status);
        f.Method("Refresh", &GuildBoard::Refresh);
    }

protected:
    using Row = Guilds::Model::GuildLeaderboard; // `score` is what the board ranks by

    void OnCreate() override;
    void OnEnable() override;
    virtual void OnGuildUpdated();
    void Refresh();
    virtual void Fetch() = 0; // must end by calling Show or Fail
    void Show(std::vector<Row> ranked);
    void Fail();

    std::string countType; // what the scores count, as in the text key "ID_QUEST_COUNTER_Donations"
    RefreshGate gate;
    ServerRequest request{this, ServerRequest::NO_VIEW};

private:
    Engine::Handle<Tzor::Trevane::UI::ListView> scrollView;
    Engine::Handle<ListStatus> status;
    Tzor::Trevane::UI::ListAdapter<Row> rows;
};

// Ranks members by the cards that they have given this week, and follows each gift.
class GuildWeeklyLeaderboardController : public GuildBoard
{
private:
    void OnCreate() override;
    void OnCardsGiven();
    void Fetch() override;
};

// Ranks members by what they have contributed to the guild's quest.
class QuestLeaderboardController : public GuildBoard
{
public:
    // Appends the other members to the contributors, whose order stays.
    static std::vector<Row> WithIdleMembers(std::vector<Row> contributors, const std::vector<Row>& members);

    template <class F> static void Fields(F& f)
    {
        GuildBoard::Fields(f);
        f("quest", &QuestLeaderboardController::questGroup);
        f("questText", &QuestLeaderboardController::questText);
        f("questBar", &QuestLeaderboardController::questBar);
    }

private:
    void OnEnable() override;
    void OnGuildUpdated() override;
    void ShowQuest();
    void Fetch() override;
    void AddMembers(const std::vector<Row>& contributors);

    Engine::Handle<Engine::SceneObject> questGroup;
    Engine::Handle<Engine::Label> questText;
    Engine::Handle<ProgressBarController> questBar;
};

} // namespace Krel::UI
