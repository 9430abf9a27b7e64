/*
 * Maps between places in the followed messages and rows of the list, which differ by one from the
 * divider on. Follow copies what the chat has gained, and the other methods read only that copy.
 * As Follow drops the divider, it has to be put in again afterwards.
 */
#include "ui/guild/chat/GuildMessageOrder.h"

#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

void GuildMessageOrder::Follow(const ChatManager& chat)
{
    divider = -1;
    // Within an edition only the added tail is copied, so earlier messages may change only
    // together with the edition.
    if (std::exchange(edition, chat.Edition()) != chat.Edition()) {
        messages.clear();
        cardRequests.clear();
    }
    for (size_t place = messages.size(); place < chat.Messages().size(); ++place) {
        messages.push_back(chat.Messages()[place]);
        if (messages.back()->messageType == Tzor::Client::Model::GuildMessageTypes::ASK_DONATION)
            cardRequests.push_back(static_cast<int>(place));
    }
}

ChatManager::MessagePtr GuildMessageOrder::At(int index) const
{
    // With the divider at row 3, row 2 is message 2, row 3 is null and row 4 is message 3.
    return index == divider ? nullptr : messages.at(index - (divider >= 0 && index > divider));
}

// ChatManager keeps the messages in the order of their timestamps.
int GuildMessageOrder::PlaceFrom(int64_t timestamp) const
{
    const auto first = std::ranges::lower_bound(messages, timestamp, {}, &ChatManager::ChatMessage::timestamp);
    return static_cast<int>(first - messages.begin());
}

int GuildMessageOrder::FirstFrom(int64_t timestamp) const
{
    return RowOf(PlaceFrom(timestamp));
}

int GuildMessageOrder::FirstUnread(std::optional<int64_t> seen) const
{
    // PlaceFrom also finds messages sent at exactly `seen`, so the loop has to pass over those.
    if (seen)
        for (int place = PlaceFrom(*seen); place < std::ssize(messages); ++place)
            if (messages[place]->timestamp > *seen && !Guilds::IsPlayer(messages[place]->from))
                return RowOf(place);
    return -1;
}

std::vector<int> GuildMessageOrder::CardRequests() const
{
    std::vector<int> rows;
    for (const int place : cardRequests)
        rows.push_back(RowOf(place));
    return rows;
}

} // namespace Krel::UI
