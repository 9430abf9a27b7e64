#pragma once
// Changes the look of one renderer without changing its shared materials: the team's colour, the opacity, the scrolling
// of the texture, and an override by an effect. Once the mixer has started, nothing else may write the renderer's
// property block.
//
// Each override belongs to the track of an effect. If there are several, only the newest is seen, and only its track
// can set mix and time. A Track only serves to tell tracks apart, and is never dereferenced.

#include "graphics/cameras/Renderer.h"
#include "render/materials/MaterialProperties.h"

class MaterialOverrideMixer : public Engine::Component
{
public:
    using Track = const void*;
    using Override = std::shared_ptr<const MaterialProperties>;

    static constexpr float FADE_IN_SECONDS = 1;

    float overrideMix = 0;
    float normalizedTime = 0;                      // the time, from 0 to 1, at which the override's gradients are read
    Engine::Handle<Engine::Renderer> thisRenderer; // the renderer that it changes; none: that of its object

    // Sets the renderer's team: 0 is the player's and 1 the enemy's. Adds a mixer if the object has none. Null is
    // ignored.
    static void SetTeam(Engine::Renderer* renderer, int team);
    static void SetTeam(Engine::SceneObject* object, int team);

    // With a value below 1, all models of the figure turn transparent, with their outlines and shadows. Meanwhile they
    // use copies of their materials with another shader, since an opaque shader can't fade. This only works for lit
    // characters.
    static void SetOpacity(Engine::SceneObject& figure, float value);

    int TeamIndex() const { return teamIndex; }
    void SetTeamIndex(int team);
    glm::vec2 UVSpeed() const { return uvSpeed; }
    void SetUVSpeed(glm::vec2 speed);

    void RegisterNewOverride(Track track, Override record);
    void SetOverrideMix(Track track, float mix);
    void SetNormalizedTime(Track track, float time);
    void SetOverrideMixAndNormalizedTime(Track track, float mix, float time);

    // Removes an override. If it is the only one, it fades out over `seconds` of real time; else it ends at once.
    void UnregisterOverride(Track track, const Override& record, float seconds = 0);
    void SetupFadeIn(); // begins to fade the newest override in, which takes FADE_IN_SECONDS

    void Init();     // reads the renderer's materials; called at the start
    void Evaluate(); // called in every frame

    static std::string GetHierarchy(const Engine::SceneObject& object); // the path of the object: "Root/Parent/Object/"

    template <class F> static void Fields(F& f)
    {
        f("teamIndex", &MaterialOverrideMixer::teamIndex);
        f("uvSpeed", &MaterialOverrideMixer::uvSpeed);
        f("thisRenderer", &MaterialOverrideMixer::thisRenderer);
    }

private:
    using Registration = std::pair<Track, Override>;

    void OnStart() override { Init(); }
    void OnLateUpdate() override { Evaluate(); } // late, so that changes by effects are seen in the same frame
    void OnDisable() override;

    void SetOpacity(float value);
    Engine::Routine FadeToNormal(float seconds);
    void EndFade();
    void Remove(const Registration& registration);
    bool IsNewest(Track track) const { return !registry.empty() && registry.back().first == track; }

    int teamIndex = 0;
    float opacity = 1;
    std::vector<Engine::AssetRef<Engine::Material>> opaqueMaterials; // saved while the renderer is transparent
    glm::vec2 uvSpeed{0, 0};
    std::vector<Registration> registry; // the oldest first
    std::optional<Registration> fading;
    std::vector<MaterialProperties> originalProperties; // one for each material
    MaterialProperties result;
    bool isInitialised = false;
    bool needsDefaultBlock = true;
    double fadeInStart = 0; // Clock::RealTime
};
