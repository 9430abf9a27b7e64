/*
 * Builds the list of channels from templates, with a group object as the parent of its rows, and
 * tracks which channel is selected. AddChannel makes a row at once if the service has the channel;
 * otherwise the id waits in channelWatchList until the subscription is reported. Taps, SetChannel
 * and the fallback after a removal go through Select, which marks the rows and then calls
 * OnChannelSelected. Rows and groups are held by handles, and RemoveRow relies on these reading as
 * null once their objects are destroyed.
 */
#include "chat/kit/QuibChannelsView.h"

#include "canvas/CanvasGroup.h"
#include "chat/kit/ChatService.h"
#include "chat/kit/text/TextWithEmoji.h"
#include "chat/kit/widgets/UIExtentions.h"
#include "engine/scene/ComponentClass.h"
#include "ui/framework/controls/ButtonBaseController.h"
#include "ui/framework/layout/UIUtility.h"
#include "json/Find.h"

namespace Quib::UI {

static const Engine::ComponentClasses<QuibChannelsView, QuibChannelView, QuibChannelGroupView> channelListClasses;

void QuibChannelView::SetData(ChannelPtr shown, Callback onClick)
{
    channel = std::move(shown);
    clickAction = std::move(onClick);
    nameLabel.Get()->SetPlainText(TextWithEmoji::Tame(channel->Name(), TextWithEmoji::LONGEST_NAME));
}

void QuibChannelView::SetSelected(bool selected)
{
    Object().Get<Tzor::Trevane::UI::ButtonBaseController>()->interactable = !selected;
    SafeSetActive(backgroundImage, selected);
}

void QuibChannelView::OnClick()
{
    // The action may be an empty function, which would throw if it were called.
    if (clickAction)
        clickAction(channel);
}

void QuibChannelGroupView::OnCreate()
{
    UIExtentions::SetLocalizedText(*titleLabel.Get(), "Channels_Group");
}

void QuibChannelGroupView::SetData(std::string_view title)
{
    titleLabel.Get()->SetPlainText(title);
    // Starts the count that AddRow raises and RemoveRow lowers. Calling this on a group that
    // already has rows would get it destroyed too early.
    channelCount = 0;
}

void QuibChannelsView::OnCreate()
{
    UIExtentions::SetLocalizedText(*titleLabel.Get(), "Channels_Title");
}

void QuibChannelsView::OnEnable()
{
    QuibBaseComponent::OnEnable();
    ChatService::Instance().onChannelSubscribed.Add({this, &QuibChannelsView::OnChannelSubscribed});
    ChatService::Instance().onChannelUnsubscribed.Add({this, &QuibChannelsView::OnChannelUnsubscribed});
    // Events that came while the view was disabled were missed, so the list is compared with the
    // service once on each enabling.
    Synchronise();
}

void QuibChannelsView::OnDisable()
{
    QuibBaseComponent::OnDisable();
    ChatService::Instance().onChannelSubscribed.Remove({this, &QuibChannelsView::OnChannelSubscribed});
    ChatService::Instance().onChannelUnsubscribed.Remove({this, &QuibChannelsView::OnChannelUnsubscribed});
}

// Catches up with what the service did while this view was disabled.
void QuibChannelsView::Synchronise()
{
    const ChatService& service = ChatService::Instance();
    // This doesn't list every channel of the service: OnChannelSubscribed only takes those that
    // are on the watch list.
    for (const ChannelPtr& channel : service.Channels())
        OnChannelSubscribed(channel->Id());
    // Loops over a copy, since RemoveRow erases from channelsLookup.
    for (const auto& row : std::vector(channelsLookup))
        if (const std::string id = row.Get()->GetChannel()->Id(); !service.GetChannel(id))
            RemoveRow(id);
}

void QuibChannelsView::OnChannelSubscribed(const std::string& channelId)
{
    const ChannelPtr channel = ChatService::Instance().GetChannel(channelId);
    // The erasure doubles as the test whether the owner asked for this channel. It also ends the
    // waiting, so a repeated event adds nothing.
    if (channel && channelWatchList.erase(channelId) > 0)
        AddRow(channel);
}

void QuibChannelsView::AddChannel(const std::string& channelId, bool select)
{
    const ChannelPtr channel = ChatService::Instance().GetChannel(channelId);
    if (!channel) {
        // Only the id is remembered, not `select`: a channel that gets its row later isn't
        // selected by that.
        channelWatchList.insert(channelId);
        return Engine::LogWarning("the chat's channel {} isn't subscribed yet", channelId);
    }
    AddRow(channel);
    if (select)
        Select(channel);
}

void QuibChannelsView::RemoveChannel(const std::string& channelId)
{
    channelWatchList.erase(channelId);
    // RemoveRow clears the selection if it was on this channel. The first row is selected only if
    // nothing is selected after that, so removing another channel leaves the selection alone.
    if (RemoveRow(channelId) && !currentSelectedChannel && !channelsLookup.empty())
        Select(channelsLookup.front().Get()->GetChannel());
}

bool QuibChannelsView::SetChannel(const std::string& channelId)
{
    const ChannelPtr channel = ChatService::Instance().GetChannel(channelId);
    if (!channel)
        return false;
    if (!RowOf(channelId)) {
        Engine::LogWarning("the chat's channel {} isn't in the list", channelId);
        return false;
    }
    Select(channel);
    return true;
}

void QuibChannelsView::Reset()
{
    currentSelectedChannel.reset();
    // The groups are children of the container and the rows are children of the groups, so this
    // removes both. The lookups must be cleared with them, or they would keep handles to destroyed
    // objects. Listeners of OnChannelSelected aren't called.
    container.Get()->DestroyChildren();
    channelsLookup.clear();
    groupsLookup.clear();
    channelWatchList.clear();
}

void QuibChannelsView::SetVisibility(bool visible)
{
    // Only the opacity changes. The object stays active, so the view goes on following
    // subscriptions while it can't be seen.
    Engine::CanvasGroup::Of(Object()).SetAlpha(visible ? 1 : 0);
}

QuibChannelView* QuibChannelsView::RowOf(std::string_view channelId) const
{
    const auto* row = Json::FindRowIf(
        channelsLookup, [&](const auto& listed) { return listed.Get()->GetChannel()->Id() == channelId; });
    return row ? row->Get() : nullptr;
}

QuibChannelGroupView& QuibChannelsView::GroupOf(const QuibChannel& channel)
{
    const std::string& title = channel.Meta().group;
    // Channels without a group share one entry under the reserved key, while the heading itself
    // gets the empty title.
    const std::string key = title.empty() ? DEFAULT_NO_GROUP : title;
    // A key that isn't in the map yet gets a null handle here, which the next check then fills.
    Engine::Handle<QuibChannelGroupView>& group = groupsLookup[key];
    if (!group) {
        group = channelGroupPrefab.Get()->Instantiate(container.Get()).Get<QuibChannelGroupView>();
        group.Get()->Object().name = key;
        group.Get()->SetData(title);
    }
    return *group.Get();
}

void QuibChannelsView::AddRow(const ChannelPtr& channel)
{
    // Keeps one row for each id, however often a channel is added.
    if (RowOf(channel->Id()))
        return;
    QuibChannelGroupView& group = GroupOf(*channel);
    auto& row = *channelPrefab.Get()->Instantiate(&group.Object()).Get<QuibChannelView>();
    row.Object().name = channel->Name();
    row.SetData(channel, [this](const ChannelPtr& tapped) { Select(tapped); });
    channelsLookup.emplace_back(&row);
    ++group.channelCount;
}

bool QuibChannelsView::RemoveRow(const std::string& channelId)
{
    QuibChannelView* row = RowOf(channelId);
    if (!row)
        return false;
    // Clears the selection without calling OnChannelSelected; RemoveChannel may select another row
    // afterwards.
    if (currentSelectedChannel && currentSelectedChannel->Id() == channelId)
        currentSelectedChannel.reset();
    // The group is found through the row's own channel, since the service may have dropped the
    // channel already.
    QuibChannelGroupView& group = GroupOf(*row->GetChannel());
    row->Object().Destroy();
    // The last row takes its group along: a count of 1 falls to 0, and the heading is destroyed.
    // With 2 rows it falls to 1 and the heading stays.
    if (--group.channelCount < 1)
        group.Object().Destroy();
    std::erase_if(channelsLookup, [](const auto& listed) { return !listed; });
    std::erase_if(groupsLookup, [](const auto& entry) { return !entry.second; });
    return true;
}

void QuibChannelsView::Select(const ChannelPtr& channel)
{
    // The selection and the look of the rows are updated before the listeners run, so these see
    // the new state.
    currentSelectedChannel = channel;
    for (const auto& row : channelsLookup)
        row.Get()->SetSelected(row.Get()->GetChannel()->Id() == channel->Id());
    OnChannelSelected.Call(ChannelPtr(channel)); // a copy, since a listener may select another channel
}

} // namespace Quib::UI
