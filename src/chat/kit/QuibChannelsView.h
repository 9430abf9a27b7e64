#pragma once
// The list of channels in a QuibChatView, under the headings of their groups. A channel that the view's owner adds gets
// its row once the chat service is subscribed to it, and loses the row when the subscription ends.

#include "canvas/text/Label.h"
#include "chat/kit/QuibBaseComponent.h"
#include "chat/kit/QuibChannel.h"
#include "engine/scene/Template.h"

#include <map>
#include <set>

namespace Quib::UI {

using ChannelPtr = std::shared_ptr<QuibChannel>;

// One channel of the list. The template binds a tap to OnClick.
class QuibChannelView : public QuibBaseComponent
{
public:
    using Callback = std::function<void(const ChannelPtr&)>;

    void SetData(ChannelPtr shown, Callback onClick);
    void SetSelected(bool selected); // a selected row ignores taps
    const ChannelPtr& GetChannel() const { return channel; }

    template <class F> static void Fields(F& f)
    {
        QuibBaseComponent::Fields(f);
        f("backgroundImage", &QuibChannelView::backgroundImage);
        f("nameLabel", &QuibChannelView::nameLabel);
        f.Method("OnClick", &QuibChannelView::OnClick);
    }

private:
    void OnClick();

    Engine::Handle<Engine::SceneObject> backgroundImage; // shown while the row is selected
    Engine::Handle<Engine::Label> nameLabel;
    ChannelPtr channel;
    Callback clickAction;
};

// The heading of a group, and the parent of its rows.
class QuibChannelGroupView : public QuibBaseComponent
{
public:
    int channelCount = 0;

    void SetData(std::string_view title); // must be called before the group gets rows

    template <class F> static void Fields(F& f)
    {
        QuibBaseComponent::Fields(f);
        f("titleLabel", &QuibChannelGroupView::titleLabel);
    }

private:
    void OnCreate() override;

    Engine::Handle<Engine::Label> titleLabel;
};

class QuibChannelsView : public QuibBaseComponent
{
public:
    static constexpr char DEFAULT_NO_GROUP[] = "001D3F4U1T_9O_GRP"; // the key of the group for channels without a group

    Engine::Listeners<const ChannelPtr&> OnChannelSelected; // also called if the current channel is selected again

    void AddChannel(const std::string& channelId, bool select);
    void RemoveChannel(const std::string& channelId); // if it was selected, the first remaining one is selected
    bool SetChannel(const std::string& channelId);    // returns false if the channel has no row
    void Reset();
    void SetVisibility(bool visible);

    const ChannelPtr& CurrentSelectedChannel() const { return currentSelectedChannel; } // may be null

    template <class F> static void Fields(F& f)
    {
        QuibBaseComponent::Fields(f);
        f("titleLabel", &QuibChannelsView::titleLabel);
        f("container", &QuibChannelsView::container);
        f("channelPrefab", &QuibChannelsView::channelPrefab);
        f("channelGroupPrefab", &QuibChannelsView::channelGroupPrefab);
    }

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    void Synchronise();
    void OnChannelSubscribed(const std::string& channelId);
    void OnChannelUnsubscribed(const std::string& channelId) { RemoveRow(channelId); }

    QuibChannelView* RowOf(std::string_view channelId) const;
    QuibChannelGroupView& GroupOf(const QuibChannel& channel);
    void AddRow(const ChannelPtr& channel);
    bool RemoveRow(const std::string& channelId);
    void Select(const ChannelPtr& channel);

    // The template sets all of these, so none of them is null.
    Engine::Handle<Engine::Label> titleLabel;
    Engine::Handle<Engine::SceneObject> container;
    Engine::AssetRef<Engine::Template> channelPrefab;
    Engine::AssetRef<Engine::Template> channelGroupPrefab;

    ChannelPtr currentSelectedChannel;
    std::vector<Engine::Handle<QuibChannelView>> channelsLookup; // rows in the order in which they were added
    std::map<std::string, Engine::Handle<QuibChannelGroupView>> groupsLookup;
    std::set<std::string> channelWatchList; // ids of added channels that aren't subscribed yet
};

} // namespace Quib::UI
