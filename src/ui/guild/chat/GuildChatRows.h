#pragma once
// The rows of the guild's chat: the messages as ChatManager had them at the last Follow, and perhaps a divider before
// the unread ones. Following a new message costs the same however many there are.

#include "ui/guild/chat/ChatManager.h"

namespace Krel::UI {

class GuildChatRows
{
public:
    void Follow(const ChatManager& chat); // also takes the divider away
    void PutDividerBefore(int index) { divider = index; }

    int Count() const { return static_cast<int>(messages.size()) + (divider >= 0); }
    ChatManager::MessagePtr At(int index) const; // null for the divider

    // Indexes of rows.
    int FirstFrom(int64_t timestamp) const; // of the first message that is no older; Count() if there is none
    int FirstUnread(std::optional<int64_t> seen) const; // of others' messages after that timestamp, or -1
    std::vector<int> CardRequests() const;

private:
    int RowOf(int place) const { return place + (divider >= 0 && place >= divider); }
    int PlaceFrom(int64_t timestamp) const;

    std::vector<ChatManager::MessagePtr> messages;
    std::vector<int> cardRequests; // places in the messages; at most one for each member
    int edition = -1;
    int divider = -1;
};

} // namespace Krel::UI
