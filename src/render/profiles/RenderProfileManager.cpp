/*
 * Finds the render profile for this device, applies it and lets it be replaced later. On creation
 * two routines run side by side: one puts a preset or the server's answer into activeProfile, the
 * other waits for that, lets the player's stored level take its place and applies the result. A
 * later answer only changes the stored profiles, so ApplyActiveProfile has to be called before it
 * shows. The server's answer, or the guess made without one, is kept apart from the active profile
 * so that ResetToServerProfile can go back to it.
 */
#include "render/profiles/RenderProfileManager.h"

#include "engine/Port.h"
#include "engine/device/Screen.h"
#include "engine/ports/Device.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "foundation/FindObject.h"
#include "foundation/Setup.h"
#include "net/client/ClientManager.h"
#include "net/services/UserService.h"
#include "render/RenderGlobals.h"
#include "render/profiles/PlayerGFXLevel.h"
#include "json/Find.h"

using namespace Engine;

namespace {

const ComponentClasses<RenderProfileManager> profileManagerClasses;

Tzor::Client::Model::DeviceConfig DescribeDevice()
{
    Device& device = Port<Device>::Get();
    return {.model = device.Model(),
            .gpu = device.GraphicsDevice(),
            .cpu = device.Processor(),
            .os = Tzor::Trevane::Utils::GetOperatingSystem(),
            .ram = device.MemoryMb(),
            .pixels = Screen::Width() * Screen::Height()};
}

bool IsUnsupported(const RenderProfile& profile)
{
    return profile.id.find("_Unsupported") != std::string::npos;
}

} // namespace

RenderProfile* RenderProfileManager::GetActiveProfile()
{
    RenderProfileManager* manager = Existing();
    return manager && manager->activeProfile ? &*manager->activeProfile : nullptr;
}

const RenderProfile* RenderProfileManager::GetProfile(std::string_view id) const
{
    return Json::FindRow(profiles, id, &RenderProfile::id);
}

void RenderProfileManager::OnCreate()
{
    BecomeInstance();
    World::Instance().scenes.onLoaded.Add({this, &RenderProfileManager::OnSceneLoaded});
    StartRoutine(FetchActiveProfile());
    // SetUp polls activeProfile in each frame, so it doesn't matter how long the fetch takes.
    StartRoutine(SetUp());
}

Routine RenderProfileManager::FetchActiveProfile(std::function<void()> callback)
{
    using namespace Tzor::Client;

    // Nothing sets activeProfile on this path, so SetUp goes on waiting unless other code fills it
    // in.
    if (Setup::LoadBattleSim)
        co_return;
    if (gfxQualitySetting != GFXQualitySetting::SERVER) {
        const bool highest = gfxQualitySetting == GFXQualitySetting::HIGHEST;
        activeProfile = RenderProfile::Preset(highest ? RenderPreset::HIGHEST : RenderPreset::LOWEST);
        co_return;
    }

    while (!ClientManager::Existing() || !ClientManager::Existing()->CurrentClient())
        co_await EndOfFrame();
    // The answer may come after the manager is gone, so the lambda holds a handle instead of
    // `this`. The callback runs in either case.
    ClientManager::Instance().Get<UserService>().GetServerProfile(
        DescribeDevice(), [self = Handle(this), callback](const auto& error, const Model::RenderProfile& answer) {
            // An answer in which every written field has its default value counts as no answer and
            // leads to the guess.
            const bool isEmpty = Json::Write(answer) == Json::Write(Model::RenderProfile());
            if (RenderProfileManager* manager = self.Get())
                manager->OnAnswer(error || isEmpty ? nullptr : &answer);
            if (callback)
                callback();
        });
}

void RenderProfileManager::OnAnswer(const Tzor::Client::Model::RenderProfile* answer)
{
    serverProfile = answer ? RenderProfile{*answer} : RenderProfile::BestGuess();
    // The server's record has no such field, so it is derived here.
    serverProfile->fxPointLights = !serverProfile->generalLowest;
    // Once set, this stays set, even if a later profile is a supported one.
    lowPerformance |= IsUnsupported(*serverProfile);

    // The level that the player chose replaces the server's profile. At start-up, SetUp does this.
    const auto chosen = setupComplete ? PlayerGFXLevel::GetProfileFromPlayerPrefs() : std::nullopt;
    activeProfile = chosen ? chosen : serverProfile;
}

Routine RenderProfileManager::SetUp()
{
    while (!activeProfile)
        co_await EndOfFrame();
    // This must come before the player's level replaces the profile, because only the first
    // profile's id tells whether the device is supported.
    lowPerformance |= IsUnsupported(*activeProfile);
    if (const auto chosen = PlayerGFXLevel::GetProfileFromPlayerPrefs())
        activeProfile = chosen;
    activeProfile->SetupShaders(&RenderGlobals::GetShaderDictionary());
    activeProfile->SetQualityLevel();
    activeProfile->SetupVsync();
    // From here on OnAnswer looks up the player's level itself.
    setupComplete = true;
}

void RenderProfileManager::ResetToServerProfile()
{
    // Without a server profile, as with a preset, the current profile is simply applied again.
    if (serverProfile)
        activeProfile = serverProfile;
    ApplyActiveProfile();
}

void RenderProfileManager::ApplyActiveProfile()
{
    if (!activeProfile)
        return;
    activeProfile->SetupShaders();
    activeProfile->SetQualityLevel();
    activeProfile->SetupEveryCamera();
    activeProfile->SetupScene();
    activeProfile->SetupVsync();
}

// When a scene was only added and Find returns nothing, the known group is kept: it may still exist, but be hidden at
// low detail.
void RenderProfileManager::OnSceneLoaded(const std::string&, SceneMode mode)
{
    if (SceneObject* found = World::Instance().Find("Alphas"); found || mode == SceneMode::REPLACE)
        alphasGeoGroup = found;
}
