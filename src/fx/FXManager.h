#pragma once
// Loads effects, and advances every FX in each frame or in each tick of the battle:
//
//     if (FX* fx = FXManager::Instance().LoadFX("ec_death_small_default", unit)) {
//         fx->loop = false;
//         fx->Play();
//     }
//
// An id is the name of a template in fx_bundle/EC/, Moves/ or Projectiles/; the bundle must be loaded. Every load may
// return null: if the template is missing, or effects are switched off. The manager is made at its first use and lives
// for the whole run; in OnDestroy use Existing(). While Setup::fromMenu is false it advances nothing.

#include "assets/AssetManager.h"
#include "engine/scene/Singleton.h"
#include "fx/effects/AttackEffect.h"
#include "fx/effects/FX.h"

#include <map>
#include <set>

class FXMessageListener;

class FXManager final : public Engine::Singleton<FXManager>
{
public:
    using AssetStorage = Tzor::AssetStorage;

    static constexpr std::string_view BUNDLE = "FX_bundle";

    // Whether the instances of tracks, projectiles and sound emitters come from the pool. Pooled effects always do.
    static inline bool usePooling = true;

    static FXManager& Instance();

    // While effects are switched off, none can be loaded, and the running ones go on but trigger no events.
    static bool FXSystemEnabled() { return !Existing() || Existing()->enableFX; }
    void Enable(bool value) { enableFX = value; }

    // Makes the effect ready to be played. If the same effect is still running on this target, a pooled one is reused
    // and starts again. One that isn't pooled is made a second time or, with useFXCache, not at all: the result is then
    // null. The effect outlives the scene if its target does.
    FX* LoadFX(std::string_view id, Engine::SceneObject& target, AssetStorage storage = AssetStorage::TEMPORARY,
               bool useFXCache = false, std::optional<int> team = {});
    FX* LoadFX(const Engine::Template& source, Engine::SceneObject& target, bool useFXCache = false,
               std::optional<int> team = {});
    FX* LoadPooledFX(std::string_view id, Engine::SceneObject& target, AssetStorage storage = AssetStorage::TEMPORARY);
    Move* LoadMove(std::string_view id, Engine::SceneObject& target, AssetStorage storage = AssetStorage::TEMPORARY);

    bool IsActive(std::string_view id, const Engine::SceneObject& target) const { return FindActive(id, target); }
    bool DoesFXExist(std::string_view id);

    // Keeps the template loaded until the next scene, reads its events, and loads the sounds, effects and projectiles
    // it uses.
    void PreloadFX(std::string_view id);
    Move* PreloadMove(std::string_view id); // the Move on the template's root; null if there is none
    void PreloadProjectile(std::string_view id);

    void RegisterPooledFX(std::string id) { pooledFX.insert(std::move(id)); }
    void ClearPooledFX() { pooledFX.clear(); }

    void RegisterTickUpdate(); // called when the battle is set up; effects then advance by the battle's ticks
    void UpdateTick(float dt) { UpdateEffects(false, dt); }

    void LetReplace(const FX& effect);       // a new effect on the same target may replace `effect` while that fades
    void ClearActiveFXReference(FX& effect); // stops the effect, and no longer advances it
    void PurgeActiveFX();                    // ends all effects at once
    void ClearCachedEvents();                // also empties the pool; called at each change of the game mode
    void RefreshDatabase();

    // The events of tracks are cached by the effect's id, "_" and the track's index. Copies belong to `track`.
    static FXEventList CloneEventList(const FXEventList& events, FXTrack* track);
    std::optional<FXEventList> CloneCachedEventList(std::string_view key, FXTrack* track) const;
    void CacheEventList(const std::string& key, const FXEventList& events);

    // Messages from effects to the scene. The resource DB/fxEventDB maps the id of a message to a method, which is then
    // called on the objects of all listeners.
    void RegisterMessageListener(FXMessageListener& messageListener);
    void UnRegisterMessageListener(FXMessageListener& messageListener);
    void ClearMessageEntity() { activeMessageList.clear(); }
    void BroadMessageToAllListeners(std::string_view messageId, const std::string& data);
    static void SendMessageToListener(Engine::SceneObject& object, std::string_view method)
    {
        object.SendMessage(method);
    }

private:
    template <class T> using ById = std::map<std::string, T, std::less<>>;

    enum Kind
    {
        EFFECT,
        MOVE,
        PROJECTILE,
        KIND_COUNT,
    };

    struct ActiveFX
    {
        Engine::Handle<FX> effect; // cleared when the effect ends; the next update then removes the entry
        std::string id;
        int targetId = 0; // the id of its target; 0 once another effect may take its place
    };

    void OnCreate() override;
    void OnUpdate() override;

    static std::string AssetIdOf(Kind kind, std::string_view id);
    const Engine::Template* FindTemplate(Kind kind, std::string_view id, AssetStorage storage);
    FXBase* Preload(Kind kind, std::string_view id);
    FX* Instantiate(const Engine::Template& source, std::string_view id, Engine::SceneObject& target, bool useFXCache,
                    std::optional<int> team);
    void Activate(FX& effect, std::string_view id, const Engine::SceneObject& target);
    FX* FindActive(std::string_view id, const Engine::SceneObject& target) const;
    void UpdateEffects(bool standard, float dt);

    bool enableFX = true;
    std::vector<ActiveFX> activeFX;
    std::set<std::string, std::less<>> pooledFX;
    std::array<ById<std::shared_ptr<Engine::Template>>, KIND_COUNT> templates;
    ById<FXEventList> cachedEventList;
    ById<std::string> fxDB;        // template name in lower case -> its entry in the bundle
    ById<std::string> messageIdDB; // message id -> method
    std::vector<Engine::Handle<FXMessageListener>> activeMessageList;
};
