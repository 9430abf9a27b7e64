#pragma once
// Chooses the render profile of this device: the level that the player has stored, else the server's profile for the
// device, else a guess. Start-up adds it to the persistent object, and it applies the first profile that it gets.

#include "engine/events/Listeners.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Singleton.h"
#include "render/profiles/RenderProfile.h"

#include <functional>
#include <optional>

enum class ParticleDetail
{
    HIGH,
    MEDIUM,
    LOW,
    IGNORE, // no profile has been applied yet
};
JSON_ENUM(ParticleDetail, HIGH, MEDIUM, LOW, IGNORE)

class RenderProfileManager : public Engine::Singleton<RenderProfileManager>
{
public:
    enum class GFXQualitySetting
    {
        SERVER,
        HIGHEST, // HIGHEST and LOWEST are used without asking the server
        LOWEST,
    };

    static inline GFXQualitySetting gfxQualitySetting = GFXQualitySetting::SERVER;
    static inline Engine::Handle<Engine::SceneObject> alphasGeoGroup; // the scene's "Alphas"; hidden at low detail

    // Both are set when a profile is applied.
    static inline ParticleDetail particleDetail = ParticleDetail::IGNORE;
    static inline bool dimWithFX = true; // chooses the tints for the blurred picture behind popups

    std::optional<RenderProfile> activeProfile;
    std::vector<RenderProfile> profiles;

    // Null while there is no manager or no profile. Don't store the pointer.
    static RenderProfile* GetActiveProfile();
    const RenderProfile* ServerProfile() const { return serverProfile ? &*serverProfile : nullptr; }
    const RenderProfile* GetProfile(std::string_view id) const;

    bool IsSetupComplete() const { return setupComplete; }
    bool IsLowPerformance() const { return lowPerformance; } // true if a profile said that this device isn't supported

    // Asks the server for the profile again, as soon as there is a client. The callback runs once the server has
    // answered or the request has failed; if the server isn't asked, it never runs.
    Engine::Routine FetchActiveProfile(std::function<void()> callback = {});

    void ResetToServerProfile();
    void ApplyActiveProfile(); // applies everything but the resolution

private:
    void OnCreate() override;
    Engine::Routine SetUp();
    void OnAnswer(const Tzor::Client::Model::RenderProfile* answer);
    void OnSceneLoaded(const std::string& name, Engine::SceneMode mode);

    std::optional<RenderProfile> serverProfile;
    bool setupComplete = false;
    bool lowPerformance = false;
};
