#pragma once
// For a chat that names the sender only over the first of several messages in a row: the cells of the other messages.
// In this game every message has its sender's name.

#include "chat/kit/messages/QuibMessageCells.h"

namespace Quib::UI {

class QuibMessageOtherRepeatCellView : public QuibMessageCellView
{
};

class QuibMessageUserRepeatCellView : public QuibMessageUserCellView
{
};

} // namespace Quib::UI
