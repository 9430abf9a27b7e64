#pragma once
// The popups in which a player picks a guild's badge or region. A tap on a choice passes the choice's id to the
// listener and closes the popup.

#include "ui/framework/lists/ListAdapter.h"
#include "ui/framework/windows/WindowController.h"
#include "ui/guild/GuildHelpers.h"

namespace Krel::UI {

// One badge or region to choose. Its template has a picture or a label.
class GuildChoiceCell : public Engine::Component
{
public:
    Engine::Handle<Engine::Image> badge;
    Engine::Handle<Engine::Label> label;
    std::function<void()> onChosen;

    template <class F> static void Fields(F& f)
    {
        f("badge", &GuildChoiceCell::badge);
        f("caption", &GuildChoiceCell::label);
        f.Method("OnClickChoice", &GuildChoiceCell::OnClickChoice);
    }

private:
    void OnClickChoice();
};

class GuildPicker : public WindowController
{
public:
    using Listener = Engine::Listener<const std::string&>;

    template <class F> static void Fields(F& f)
    {
        WindowController::Fields(f);
        f("list", &GuildPicker::scrollView);
    }

protected:
    using Fill = void (*)(GuildChoiceCell& cell, const std::string& id);

    void Offer(std::vector<std::string> ids, std::string_view cellTemplate, Fill fill, Listener onPicked);

private:
    Engine::Handle<Tzor::Trevane::UI::ListView> scrollView;
    Tzor::Trevane::UI::ListAdapter<std::string> choices;
};

class GuildBadgeSelectionController : public GuildPicker
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/Guilds/6.3.1_SelectBadge";

    static std::vector<std::string> GetIconsAvailable(); // in the bundle's order
    void Init(Listener onPicked);
};

class GuildLocationSelectionController : public GuildPicker
{
public:
    static constexpr char PATH[] = "Krel/2.0_MainHub/Guilds/6.3.1_SelectRegion";

    static std::string RegionText(const std::string& regionId); // the empty id means any region
    void Init(Listener onPicked, bool anyOption);
};

} // namespace Krel::UI
