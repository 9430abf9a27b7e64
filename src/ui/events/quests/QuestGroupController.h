#pragma once
// The widget of the player's or their guild's active quest: in progress, ready to be claimed, or waiting for the next
// quest log. New progress flies in as stars. The template sets all fields.

#include "canvas/Image.h"
#include "ui/common/hub/HubWidgets.h"
#include "ui/events/quests/QuestManager.h"
#include "ui/framework/widgets/ProgressBarController.h"
#include "ui/framework/widgets/TimerWidgetController.h"
#include "ui/framework/windows/ServerRequest.h"

namespace Krel::UI {

class QuestGroupController : public Engine::Component, public IQuestGroup
{
public:
    void SetUpQuest() override;
    bool AnimateNewQuestProgress(std::function<void()> onComplete) override; // waits until the widget's page is in view
    void RefreshQuest() { AnimateNewQuestProgress({}); }
    void SetUpAndRefreshQuest();
    void ClaimQuest();
    void OnClickReward();

    template <class F> static void Fields(F& f)
    {
        using This = QuestGroupController;
        f("questName", &This::questName);
        f("openQuestName", &This::openQuestName);
        f("questProgress", &This::questProgress);
        f("questIcon", &This::questIcon);
        f("openQuestIcon", &This::openQuestIcon);
        f("timer", &This::timerController);
        f("openState", &This::openState);
        f("isGuildQuest", &This::isGuildQuest);
        f.Method("ClaimQuest", &This::ClaimQuest);
        f.Method("OnClickReward", &This::OnClickReward);
    }

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    bool IsPageShown() const;
    void ShowProgress();
    void SetClaimedState();
    void PlayClip(std::string_view name);
    Engine::Routine FetchNextLogs();
    Engine::Routine AnimateUnlessAsked();
    Engine::Routine FlyStars(std::function<void()> onComplete);

    Engine::Handle<Engine::Label> questName;
    Engine::Handle<Engine::Label> openQuestName; // the quest's name on the button that claims it
    Engine::Handle<ProgressBarController> questProgress;
    Engine::Handle<Engine::Image> questIcon;
    Engine::Handle<Engine::Image> openQuestIcon;
    Engine::Handle<::UI::TimerWidgetController> timerController;
    Engine::Handle<Engine::SceneObject> openState;
    bool isGuildQuest = false;

    std::optional<UserQuest> activeQuest;
    int lastProgressDelta = 0;                   // progress whose stars haven't flown yet
    Engine::Handle<Engine::SceneObject> spawner; // creates the flying stars; null if none fly
    ServerRequest nextLog{this};
};

} // namespace Krel::UI
