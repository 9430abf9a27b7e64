#pragma once
// The rows of one channel's message list, in the order of their arrival, with a header before each new day. Adding and
// updating cost the same however many rows there are.

#include "chat/kit/messages/QuibMessageCellModel.h"

#include <map>
#include <memory>
#include <optional>
#include <unordered_map>

namespace Quib::UI {

class MessageOrder
{
public:
    using Row = std::shared_ptr<Model::QuibMessageCellModel>;

    int Count() const { return static_cast<int>(rows.size()); }
    const Row& At(int index) const { return rows[index]; }
    std::optional<int> IndexOf(int64_t messageId) const;
    std::optional<int64_t> LastMessageId() const; // the id of the message that was appended last

    // Updates the message's row. Returns false if it has none. An acknowledgement that arrives after the message itself
    // doesn't overwrite it.
    bool Update(const Model::QuibMessageCellModel& message);
    void Append(Model::QuibMessageCellModel message);
    bool Remove(const Model::QuibMessageCellModel& message); // the header of its day stays

private:
    using PostKey = std::pair<std::string /*sender*/, int64_t /*alternateId*/>;

    Row Find(const Model::QuibMessageCellModel& message) const;
    void Register(const Row& row);

    std::vector<Row> rows;
    std::unordered_map<int64_t, Row> published; // by the id that the service gave the message
    std::map<PostKey, Row> posts;
    std::optional<Message> last;
};

} // namespace Quib::UI
