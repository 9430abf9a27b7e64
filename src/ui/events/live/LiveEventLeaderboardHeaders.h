#pragma once
// The headers of the leaderboards of a live event and of its previous run. The templates set all fields; the lists for
// the best players may be empty.

#include "canvas/Image.h"
#include "ui/events/EventCountdown.h"
#include "ui/events/live/LiveOpsEventsManager.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/lists/ScrollViewCell.h"
#include "ui/framework/widgets/InfoWidgets.h"

namespace Krel::UI {

Engine::AssetRef<Engine::Sprite> FindEventIcon(const LiveOpsEventData& eventData); // a trophy if the event has no icon

class LiveEventLeaderboardHeader : public Engine::Component
{
public:
    struct Config
    {
        LiveOpsEvent event;
        std::vector<Tzor::Client::Model::UserLeaderboardInfo> top3; // the first three of the previous run
        std::function<void()> onClickView;
    };

    void Init(const Config& config);
    void ToggleViewButton(bool show);
    void OnClickInfo();
    void OnClickView() { onClickView(); }

    template <class F> static void Fields(F& f)
    {
        using This = LiveEventLeaderboardHeader;
        f("eventName", &This::header);
        f("timerHeader", &This::timerHeader);
        f("previousTop", &This::previousTop);
        f("countdown", &This::countdown);
        f("eventIcon", &This::image);
        f("topPlayers", &This::topPlayerList);
        f("topIcons", &This::topIcons);
        f("view", &This::viewButton);
        f.Method("OnClickInfo", &This::OnClickInfo);
        f.Method("OnClickView", &This::OnClickView);
    }

private:
    Engine::Handle<Engine::Label> header;
    Engine::Handle<Engine::Label> timerHeader;
    Engine::Handle<Engine::Label> previousTop;
    Engine::Handle<EventCountdown> countdown;
    Engine::Handle<Engine::Image> image;
    std::vector<Engine::Handle<NameValueViewController>> topPlayerList;
    std::vector<Engine::Handle<Engine::Image>> topIcons;
    Engine::Handle<Tzor::Trevane::UI::ButtonBaseController> viewButton;

    LiveOpsEventData data;
    std::function<void()> onClickView;
};

// The first row of the previous run's leaderboard: a caption with the event's name and icon.
class LiveEventPreviousLeaderboardHeader : public Tzor::Trevane::UI::ScrollViewCell
{
public:
    void Init(const LiveOpsEventData& data);
    void OnClickInfo();

    template <class F> static void Fields(F& f)
    {
        f("eventIcon", &LiveEventPreviousLeaderboardHeader::icon);
        f("caption", &LiveEventPreviousLeaderboardHeader::text);
        f.Method("OnClickInfo", &LiveEventPreviousLeaderboardHeader::OnClickInfo);
    }

private:
    Engine::Handle<Engine::Image> icon;
    Engine::Handle<Engine::Label> text;
    LiveOpsEventData eventData;
};

} // namespace Krel::UI
