#pragma once
// The rows of one channel's message list, in the order in which they came, with a header before each new day. Adding
// and updating cost the same however many there are.

#include "chat/kit/messages/QuibMessageCellModel.h"

#include <map>
#include <memory>
#include <optional>
#include <unordered_map>

namespace Quib::UI {

class MessageRows
{
public:
    using Row = std::shared_ptr<Model::QuibMessageCellModel>;

    int Count() const { return static_cast<int>(rows.size()); }
    const Row& At(int index) const { return rows[index]; }
    std::optional<int> IndexOf(int64_t messageId) const;
    std::optional<int64_t> LastMessageId() const; // of the one that was appended last

    // Whether the message has a row already. That takes it over, unless it knows better: the acknowledgement of a post
    // may come after the post itself.
    bool Update(const Model::QuibMessageCellModel& message);
    void Append(Model::QuibMessageCellModel message);
    bool Remove(const Model::QuibMessageCellModel& message); // its header stays

private:
    using PostKey = std::pair<std::string /*sender*/, int64_t /*alternateId*/>;

    Row Find(const Model::QuibMessageCellModel& message) const;
    void Register(const Row& row);

    std::vector<Row> rows;
    std::unordered_map<int64_t, Row> published; // by the service's id
    std::map<PostKey, Row> posts;
    std::optional<Message> last;
};

} // namespace Quib::UI
