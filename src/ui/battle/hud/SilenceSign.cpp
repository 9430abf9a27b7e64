/*
 * Switches the sign by the state of the match service, which Refresh reads anew at each event,
 * since the event brings no value along.
 */
#include "ui/battle/hud/SilenceSign.h"

#include "battle/game/MatchService.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsManager.h"
#include "ui/framework/layout/UIUtility.h"

namespace Krel::UI {

static const Engine::ComponentClasses<SilenceSign> silenceSignClass;

void SilenceSign::OnCreate()
{
    Tzor::Trevane::GameEventsManager::Instance().RegisterListener(Tzor::Client::KrelPVPService::SERVER_SILENCE,
                                                                  {this, &SilenceSign::Refresh});
    // Sets the sign right away, without waiting for a first event.
    Refresh();
}

void SilenceSign::Refresh()
{
    SafeSetActive(sign, MatchService().IsServerSilent());
}

} // namespace Krel::UI
