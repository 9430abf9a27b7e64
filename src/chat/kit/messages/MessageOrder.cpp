/*
 * Keeps the rows of a message list and finds a message's row by its published id, or else by its
 * sender and alternateId. Update and Remove look the row up with Find; Append doesn't, so a caller
 * must try Update first to avoid a second row. The maps and the vector share the same row objects,
 * so a change to a row shows everywhere.
 */
#include "chat/kit/messages/MessageOrder.h"

#include "chat/kit/MessageTimes.h"

namespace Quib::UI {

using Model::QuibMessageCellModel;

std::optional<int> MessageOrder::IndexOf(int64_t messageId) const
{
    const auto row = published.find(messageId);
    if (row == published.end())
        return std::nullopt;
    // The map gives the row but not its position, so this searches the list from the start.
    return static_cast<int>(std::ranges::find(rows, row->second) - rows.begin());
}

std::optional<int64_t> MessageOrder::LastMessageId() const
{
    return last ? std::optional(last->id) : std::nullopt;
}

// The alternateId only leads from a published message to its local copy, or back. Two published messages always get two
// rows, even if they have the same alternateId. Otherwise a sender could overwrite an older message in the list.
MessageOrder::Row MessageOrder::Find(const QuibMessageCellModel& message) const
{
    if (const auto same = published.find(message.id); message.IsPublished() && same != published.end())
        return same->second;
    // A published message with alternateId 7 finds its sender's pending row 7, but gets null if
    // that row is published already.
    const auto post = posts.find({message.from, message.alternateId});
    return post == posts.end() || (message.IsPublished() && post->second->IsPublished()) ? nullptr : post->second;
}

void MessageOrder::Register(const Row& row)
{
    if (row->IsPublished())
        published[row->id] = row;
    // A published message without a usable clientId has alternateId 0. It gets no entry, or else
    // all such messages of a sender would compete for one key.
    if (row->alternateId != 0 || !row->IsPublished())
        posts.try_emplace({row->from, row->alternateId}, row);
}

bool MessageOrder::Update(const QuibMessageCellModel& message)
{
    const Row row = Find(message);
    // A published row ignores an update that isn't published, but the result is still true, so
    // that the caller appends nothing.
    if (row && (message.IsPublished() || !row->IsPublished())) {
        *row = message;
        // The assignment may have replaced the time of sending by the service's id, which needs an
        // entry of its own.
        Register(row);
    }
    return row != nullptr;
}

void MessageOrder::Append(QuibMessageCellModel message)
{
    const auto dayOf = [](const Message& dated) {
        return std::chrono::floor<std::chrono::days>(Utils::GetDateTimeToUnixTime(dated.created));
    };
    // After a message of 23:50, one of 00:10 gets a header first. A message from an earlier day
    // than the last one gets none.
    if (!last || dayOf(message) > dayOf(*last))
        rows.emplace_back(std::make_shared<QuibMessageCellModel>(message))->type = Model::QuibChatCellType::DATE_CELL;
    // Must come before the next line, which moves the message away.
    last = Message{.id = message.id, .created = message.created};
    Register(rows.emplace_back(std::make_shared<QuibMessageCellModel>(std::move(message))));
}

bool MessageOrder::Remove(const QuibMessageCellModel& message)
{
    const Row row = Find(message);
    if (!row)
        return false;
    const auto isRow = [&](const auto& entry) { return entry.second == row; };
    // Compares rows instead of keys, so that no entry keeps a removed row, whichever keys the
    // given message has.
    std::erase_if(published, isRow);
    std::erase_if(posts, isRow);
    std::erase(rows, row);
    return true;
}

} // namespace Quib::UI
