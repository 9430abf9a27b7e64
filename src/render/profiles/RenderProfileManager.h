#pragma once
// Decides with which profile this device draws: the server's for it, else a guess; a level that the player has stored
// goes before both. Start-up adds it to the persistent object, and it applies the first profile that it gets.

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
    IGNORE, // before any profile is applied
};
JSON_ENUM(ParticleDetail, HIGH, MEDIUM, LOW, IGNORE)

class RenderProfileManager : public Engine::Singleton<RenderProfileManager>
{
public:
    enum class GFXQualitySetting
    {
        SERVER,
        HIGHEST, // these two ask nobody
        LOWEST,
    };

    static inline GFXQualitySetting gfxQualitySetting = GFXQualitySetting::SERVER;
    static inline Engine::Handle<Engine::SceneObject> alphasGeoGroup; // the scene's "Alphas", which low detail hides

    // As the last profile that was applied wants it.
    static inline ParticleDetail particleDetail = ParticleDetail::IGNORE;
    static inline bool dimWithFX = true; // which tints the blur behind popups takes

    std::optional<RenderProfile> activeProfile;
    std::vector<RenderProfile> profiles;

    // Null while there is no manager or no profile. Not to be kept beyond the current call.
    static RenderProfile* GetActiveProfile();
    const RenderProfile* ServerProfile() const { return serverProfile ? &*serverProfile : nullptr; }
    const RenderProfile* GetProfile(std::string_view id) const;

    bool IsSetupComplete() const { return setupComplete; }
    bool IsLowPerformance() const { return lowPerformance; } // the server calls this device unsupported

    // Asks the server again, as soon as there is a client. The callback is called once it has answered or failed, and
    // never if it isn't asked.
    Engine::Routine FetchActiveProfile(std::function<void()> callback = {});

    void ResetToServerProfile();
    void ApplyActiveProfile(); // shaders, quality, cameras, scene and frame rate; not the resolution

private:
    void OnCreate() override;
    Engine::Routine SetUp();
    void OnAnswer(const Tzor::Client::Model::RenderProfile* answer);
    void OnSceneLoaded(const std::string& name, Engine::SceneMode mode);

    std::optional<RenderProfile> serverProfile;
    bool setupComplete = false;
    bool lowPerformance = false;
};
