#pragma once
// Lets a button of a template open the pages about an event without any code: bind it to "OpenEventInfo". This game's
// screens open these pages themselves.

#include "ui/events/EventInfoPopupController.h"

namespace Krel::UI {

class OpenEventInfoComponent : public Tzor::Trevane::UI::UIComponentBase
{
public:
    std::string eventInfoId;
    std::string headerLocId;

    void OpenEventInfo() { Krel::UI::OpenEventInfo(eventInfoId, headerLocId); }

    template <class F> static void Fields(F& f)
    {
        f("eventInfoId", &OpenEventInfoComponent::eventInfoId);
        f("headerLocId", &OpenEventInfoComponent::headerLocId);
        f.Method("OpenEventInfo", &OpenEventInfoComponent::OpenEventInfo);
    }
};

} // namespace Krel::UI
