#include "tutorial/FtueManager.h"

#include "engine/ComponentClass.h"
#include "foundation/CurrentGamedata.h"
#include "model/gamedata/GamedataWrapper.h"
#include "modes/Setup.h"
#include "tutorial/FtueComponent.h"
#include "ui/common/LocalPlayer.h"

namespace Tzor::FTE {

static const Engine::ComponentClasses<FtueManager> tutorialManagerClass;

FtueManager* FtueManager::Enabled()
{
    return Setup::FTEEnabled ? Existing() : nullptr;
}

bool FtueManager::InFteBattles()
{
    const auto gamedata = Client::Gamedata::CurrentGamedata();
    return Enabled() && gamedata && Krel::LocalPlayer::Stat().totalWins < std::ssize(gamedata->fteBattles.items);
}

// No sequence is played yet, which these four answer for.
bool FtueManager::InTutorial()
{
    return false;
}

bool FtueManager::CheckAndStartSequence(std::string_view, bool)
{
    return false;
}

void FtueManager::ForceCleanUp() {}

void FtueManager::WaitForDialogEnd(std::function<void()> onDialogEnd)
{
    if (onDialogEnd)
        onDialogEnd();
}

void FtueManager::RegisterComponent(FtueComponent& component)
{
    if (FtueManager* manager = Enabled())
        manager->components[component.Id()] = &component;
}

void FtueManager::UnregisterComponent(FtueComponent& component)
{
    if (FtueManager* manager = Enabled())
        std::erase_if(manager->components, [&](const auto& entry) { return entry.second.Peek() == &component; });
}

} // namespace Tzor::FTE
