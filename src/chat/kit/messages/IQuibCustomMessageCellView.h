#pragma once
// Views for messages without a text, such as stickers.

#include "canvas/RectTransform.h"
#include "model/guild/ChannelMessage.h"

namespace Quib::UI {

// The component on the root of a view for a message without a text. Subclasses must be registered; this class itself
// can't be used by templates.
class IQuibCustomMessageCellView : public Engine::Component
{
public:
    virtual void LoadView() {} // called once the view is in its cell
};

// Makes the views for messages without a text. It must be a component or another Tracked object, as the message list
// holds it weakly.
class IQuibCustomMessageCellViewDataSource
{
public:
    virtual ~IQuibCustomMessageCellViewDataSource() = default;

    // Makes a view for the message, or returns null. The cell owns the view and gives it the size that it asks for. The
    // background is dark. Don't trust the message's data: its sender can write anything.
    virtual Engine::RectTransform* GetCustomMessageCellViewNode(const Message& message) = 0;
};

} // namespace Quib::UI
