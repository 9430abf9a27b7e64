#pragma once
// The illustrated pages that explain an event or a feature: the rows of the table "eventinfo" whose ids begin with
// `eventId`. Screens call OpenEventInfo. The templates set all fields.

#include "canvas/Image.h"
#include "canvas/text/Label.h"
#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/windows/WindowController.h"

namespace Krel::UI {

// The header is a key or a text in the player's language. If it is empty, the template's header stays.
void OpenEventInfo(const std::string& eventId, const std::string& headerId);

class EventInfoCellController : public Tzor::Trevane::UI::ScrollViewCell
{
public:
    struct Config
    {
        std::string titleLocId;
        std::string eventLocId;
        std::string imgPath; // a path below Krel/CommonIcons
    };

    void Init(const Config& config);

    template <class F> static void Fields(F& f)
    {
        f("pageTitle", &EventInfoCellController::eventInfoTitle);
        f("pageText", &EventInfoCellController::eventInfoText);
        f("picture", &EventInfoCellController::eventInfoImg);
    }

private:
    Engine::Handle<Engine::Label> eventInfoTitle;
    Engine::Handle<Engine::Label> eventInfoText;
    Engine::Handle<Engine::Image> eventInfoImg;
};

class EventInfoPopupController : public WindowController
{
public:
    static constexpr char PATH[] = "Krel/10.0_Tournament/10.1.2_TournamentInfo";

    void Init(const std::string& eventId, const std::string& headerId); // to be called only once

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("title", &EventInfoPopupController::headerText);
        f("pages", &EventInfoPopupController::eventInfoScroll);
    }

private:
    Engine::Handle<Engine::Label> headerText;
    Engine::Handle<Tzor::Trevane::UI::ListView> eventInfoScroll;
    Tzor::Trevane::UI::ListAdapter<EventInfoCellController::Config> cellConfigs;
};

} // namespace Krel::UI
