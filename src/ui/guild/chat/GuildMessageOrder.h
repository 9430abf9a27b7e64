#pragma once
// The rows of the guild's chat: the messages as ChatManager had them at the last Follow, and perhaps a divider before
// the unread ones. Following a new message takes the same time however many messages there are.

#include "ui/guild/chat/ChatManager.h"

namespace Krel::UI {

class GuildMessageOrder
{
public:
    void Follow(const ChatManager& chat); // takes over the chat's messages, and removes the divider
    void PutDividerBefore(int index) { divider = index; }

    int Count() const { return static_cast<int>(messages.size()) + (divider >= 0); }
    ChatManager::MessagePtr At(int index) const; // the message in this row; null for the divider

    // These return the indexes of rows.
    int FirstFrom(int64_t timestamp) const;             // the first message from that time on; Count() if there is none
    int FirstUnread(std::optional<int64_t> seen) const; // the first message of others after `seen`, or -1
    std::vector<int> CardRequests() const;

private:
    int RowOf(int place) const { return place + (divider >= 0 && place >= divider); }
    int PlaceFrom(int64_t timestamp) const;

    std::vector<ChatManager::MessagePtr> messages;
    std::vector<int> cardRequests; // indexes of card requests in `messages`; at most one for each member
    int edition = -1;
    int divider = -1;
};

} // namespace Krel::UI
