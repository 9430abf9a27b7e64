/*
 * Creates a fixed stock of fireworks for each team up front, then starts an idle one from the
 * cheered team's stock for each cheer event, so that cheering creates no objects.
 */
#include "arena/SpectateFX.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/events/GameEventsConstants.h"
#include "foundation/events/GameEventsManager.h"
#include "particles/ParticleSystem.h"

namespace Krel {

using Tzor::Trevane::GameEventsManager;

static const Engine::ComponentClasses<SpectateFX> spectateEffectsClass;

void SpectateFX::OnCreate()
{
    for (const int team : {0, 1})
        if (const Engine::Template* original = (team == 0 ? blueTeamFXPrefab : redTeamFXPrefab).Get())
            for (int i = 0; i < MAX_FIREWORKS_PER_SIDE; ++i)
                if (auto* firework = original->Instantiate(&Object()).Get<Engine::ParticleSystem>()) {
                    // A system that starts by itself would show at once and not count as free in
                    // PlayFreeFX.
                    firework->Stop();
                    firework->Clear();
                    fireworks[team].emplace_back(firework);
                }
    GameEventsManager::Instance().RegisterListener(Tzor::Trevane::GameEventsConstants::ON_SPECTATOR_CHEER,
                                                   GameEventsManager::PayloadListener(this, &SpectateFX::OnCheer));
}

void SpectateFX::OnCheer(const std::any& team)
{
    // The pointer form of any_cast gives null instead of throwing, so a payload that isn't an int
    // is ignored.
    if (const int* cheered = std::any_cast<int>(&team); cheered && IsActive())
        PlayFreeFX(*cheered);
}

bool SpectateFX::PlayFreeFX(int team)
{
    for (const auto& firework : fireworks[team == 0 ? 0 : 1])
        if (firework && !firework.Get()->IsPlaying()) {
            firework.Get()->Play();
            return true;
        }
    // With all five playing, a sixth cheer is dropped, not queued.
    return false;
}

} // namespace Krel
