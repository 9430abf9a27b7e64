/*
 * Plays the effects of a set's actions, either a frame after the set starts or when
 * TriggerECAction brings a matching id. Started sets enter a pool in the World, which IsPresent
 * searches. Both ways lead to Activate, which uses that search to hold back actions whose
 * dependencies are absent.
 */
#include "extras/fx/ECActionSet.h"

#include "engine/scene/ComponentClass.h"
#include "fx/FXGlobals.h"
#include "fx/FXManager.h"

#include <boost/uuid/random_generator.hpp>
#include <boost/uuid/uuid_io.hpp>

using namespace Engine;

namespace {

const ComponentClasses<ECActionSet> actionSetClass;

// The sets that have started.
struct ECPool : std::vector<Handle<ECActionSet>>
{
};

} // namespace

std::string ECActionSet::NewUniqueID()
{
    return boost::uuids::to_string(boost::uuids::random_generator()());
}

bool ECActionSet::IsPresent(const std::string& uniqueId)
{
    return std::ranges::any_of(World::Instance().System<ECPool>(), [&](const Handle<ECActionSet>& set) {
        // The pool is tidied only when a set starts, so it may still hold handles to sets that are
        // gone.
        return set && std::ranges::count(set.Get()->ECActions, uniqueId, &ECAction::UniqueID) > 0;
    });
}

void ECActionSet::OnStart()
{
    auto& pool = World::Instance().System<ECPool>();
    std::erase_if(pool, [](const auto& set) { return !set; });
    pool.emplace_back(this);
    StartRoutine(PlayFirstActions());
}

// Waits a frame, so that all sets of the scene have started.
Routine ECActionSet::PlayFirstActions()
{
    // Without this wait, an action could miss a dependency in a set that starts later in the same
    // frame.
    co_await NextFrame();
    for (const ECAction& action : ECActions)
        if (action.PlayOnAwake)
            action.Activate();
}

void ECActionSet::TriggerECAction(const std::string& id)
{
    if (FXGlobals::isAuthoring || id.empty() || broadcastReceived)
        return;
    for (const ECAction& action : ECActions) {
        if (action.BroadcastID == id) {
            // Set only on a match, so other ids don't use up the set's single broadcast. The loop
            // goes on, so all actions with this id get their turn.
            broadcastReceived = true;
            action.Activate();
        }
    }
}

void ECActionSet::ECAction::Activate() const
{
    // Every dependency must be present; an empty list passes.
    if (HasDependency && !std::ranges::all_of(Dependencies, IsPresent, &DependencyInfo::DependencyID))
        return;
    // A loaded effect goes by the name of its root object, any other by the id in its handle.
    const std::string id = EC ? EC.Get()->Root().name : EC.Id();
    FX* effect =
        ECTarget ? FXManager::Instance().LoadFX(id, *ECTarget.Get(), Tzor::AssetStorage::TEMPORARY, true) : nullptr;
    // Also reached without a target, since then no load is tried.
    if (!effect) {
        LogError("Could not find activate fx for: {}", id);
        return;
    }
    effect->loop = Persistent;
    effect->Play();
}

std::string ECActionSet::ECAction::DisplayName() const
{
    return ECTarget ? ECTarget.Get()->name : "New EC Action";
}
