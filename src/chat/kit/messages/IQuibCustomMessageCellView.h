#pragma once
// What a message without a text shows in its place, such as a sticker.

#include "canvas/RectTransform.h"
#include "model/guild/HostedMessage.h"

namespace Quib::UI {

// On the root of such a view. Subclasses register themselves; this class isn't one for templates.
class IQuibCustomMessageCellView : public Engine::Component
{
public:
    virtual void LoadView() {} // the view now lies in its cell
};

// A component or another Tracked object; the list holds it weakly.
class IQuibCustomMessageCellViewDataSource
{
public:
    virtual ~IQuibCustomMessageCellViewDataSource() = default;

    // A new object, which the cell takes over; or null. The cell gives it the size that it asks for as a child of a
    // column, on the dark ground of the list. The message's data is whatever its sender chose.
    virtual Engine::RectTransform* GetCustomMessageCellViewNode(const Message& message) = 0;
};

} // namespace Quib::UI
