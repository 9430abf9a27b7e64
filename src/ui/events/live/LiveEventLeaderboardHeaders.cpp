/*
 * Fills two headers of live event leaderboards: one with a countdown and the previous top three,
 * the other for the results of an earlier event. Both copy the event's data in Init, and their
 * info buttons open the event's pages from that copy. They share FindEventIcon, so an event looks
 * the same in both.
 */
#include "ui/events/live/LiveEventLeaderboardHeaders.h"

#include "canvas/text/Markup.h"
#include "data/player/PlayerRecords.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/text/Text.h"
#include "ui/events/EventHelpers.h"
#include "ui/events/EventInfoPopupController.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

using Tzor::Trevane::Localize;

static const Engine::ComponentClasses<LiveEventLeaderboardHeader, LiveEventPreviousLeaderboardHeader>
    liveEventHeaderClasses;

Engine::AssetRef<Engine::Sprite> FindEventIcon(const LiveOpsEventData& eventData)
{
    const auto icon = FindNamedIcon(eventData.icon);
    // An event whose icon can't be found gets the trophy instead.
    return icon ? icon : FindNamedIcon("icon_trophy");
}

void LiveEventLeaderboardHeader::Init(const Config& config)
{
    data = LiveOpsEventsManager::GetEventData(config.event);
    onClickView = config.onClickView;
    const auto icon = FindEventIcon(data);
    header.Get()->SetText(Localize(data.nameLocId));
    image.Get()->SetSprite(icon);
    previousTop.Get()->SetText(Localize(LiveOpsEventsManager::IsGuildEvent(data) ? "ID_14_PREVIOUS_TOP_GUILDS"
                                                                                 : "ID_14_PREVIOUS_TOP_PLAYERS"));

    // The lambda is given the event's state. Only PREVIEW reads as "starts in"; COMPLETE also sets
    // the other text, but the label is hidden by then.
    countdown.Get()->Show(config.event.startTime, config.event.endTime, [this](EventState state) {
        SafeSetActive(timerHeader, state != EventState::COMPLETE);
        timerHeader.Get()->SetText(
            Localize(state == EventState::PREVIEW ? "ID_GLOBAL_STARTS_IN" : "ID_GLOBAL_ENDS_IN"));
    });

    // The template's rows set the count, not the data. With 3 rows and 2 entries, the third row
    // shows "3. ---- " and a dash for its trophies.
    for (size_t i = 0; i < topPlayerList.size(); ++i) {
        const auto* row = i < config.top3.size() ? &config.top3[i] : nullptr;
        // A name can contain markup characters; escaping makes the label show them as plain text.
        const std::string name = row ? Engine::EscapeMarkup(Tzor::Client::Model::GetDisplayName(row->id)) : "---- ";
        topPlayerList[i].Get()->Init(fmt::format("{}. {}", i + 1, name), row ? std::to_string(row->trophies) : "-");
    }
    for (const auto& topIcon : topIcons)
        topIcon.Get()->SetSprite(icon);
    viewButton.Get()->SetState(Tzor::Trevane::UI::ButtonState::ACTIVE);
}

void LiveEventLeaderboardHeader::ToggleViewButton(bool show)
{
    SafeSetActive(viewButton, show);
    SafeSetActive(previousTop, show);
}

void LiveEventLeaderboardHeader::OnClickInfo()
{
    if (!data.id.empty()) // an empty id would gather the pages of all events
        OpenEventInfo(data.id, data.nameLocId);
}

void LiveEventPreviousLeaderboardHeader::Init(const LiveOpsEventData& data)
{
    eventData = data;
    icon.Get()->SetSprite(FindEventIcon(data));
    // The event's name is localized on its own first and then put into the localized sentence.
    text.Get()->SetText(Localize("ID_PREVIOUS_EVENT_RESULTS_FORMAT", {Localize(data.nameLocId)}));
}

void LiveEventPreviousLeaderboardHeader::OnClickInfo()
{
    // The id is also empty before Init has run, and a click then does nothing.
    if (!eventData.id.empty())
        OpenEventInfo(eventData.id, eventData.nameLocId);
}

} // namespace Krel::UI
