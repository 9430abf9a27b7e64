/*
 * Turns ids into effects that run on a target, and advances them. A load gets the template from
 * FindTemplate, makes an instance or takes one from the pool, and lets PrepareEffect bind it to
 * its target. While Setup::fromMenu is on, Activate then enters an FX in activeFX. UpdateEffects
 * walks that list, for some effects in each frame and for the others in each battle tick, and
 * afterwards drops the entries whose effect has ended. Templates and track events stay cached
 * until ClearCachedEvents.
 */
#include "fx/FXManager.h"

#include "assets/AssetId.h"
#include "assets/AssetLoader.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/Setup.h"
#include "fx/FXGlobals.h"
#include "fx/FXPoolManager.h"
#include "fx/IFXBattle.h"
#include "fx/messages/FXMessageListener.h"

using namespace Engine;
using Tzor::AssetManager;

namespace {

// The effects that a battle shows most often.
constexpr const char* POOLED_EFFECTS[] = {"ec_hit_small_default",   "ec_hit_small_team1",    "ec_death_small_default",
                                          "ec_death_large_default", "ec_pulse_blue_default", "ec_pulse_red_default",
                                          "ec_pulse_white_default"};

// The flag of the topmost parent decides. A flag on the object itself counts only if it has no
// parent.
bool OutlivesScene(const SceneObject& object)
{
    return object.Parent() ? OutlivesScene(*object.Parent()) : object.keptAcrossScenes;
}

void PrepareEffect(FXBase& effect, std::string_view id, SceneObject& target, std::optional<int> team)
{
    // Set at each use and not just at creation, because the pool clears the flag when an effect is
    // released.
    effect.Object().keptAcrossScenes = OutlivesScene(target);
    effect.targetEntity = &target;
    effect.SerializeIn(id);
    effect.InitializeAssets(team);
}

void PreloadTracks(FXBase& effect, std::string_view id)
{
    effect.SerializeIn(id);
    effect.ForEachTrack([](FXTrack& track) { track.Preload(); });
}

} // namespace

FXManager& FXManager::Instance()
{
    if (!Existing()) {
        SceneObject* found = World::Instance().Find("FXManager");
        (found ? *found : World::Instance().Create("FXManager")).GetOrAdd<FXManager>();
    }
    return Singleton::Instance();
}

void FXManager::OnCreate()
{
    Object().keptAcrossScenes = true;
    RefreshDatabase();
    // FXPoolManager::Instance() counts on this step: it only calls FXManager::Instance() and then
    // expects the pool to exist.
    Object().GetOrAdd<FXPoolManager>();
    for (const char* id : POOLED_EFFECTS)
        RegisterPooledFX(id);
}

void FXManager::RefreshDatabase()
{
    if (!Setup::fromMenu)
        return;
    // If two entries have the same name, emplace keeps the first.
    fxDB.clear();
    if (const AssetManager* assets = AssetManager::Existing())
        for (const std::string& entry : assets->GetAssetNamesFromBundle(BUNDLE, ".prefab"))
            fxDB.emplace(NameOfId(entry), entry);

    const auto messages = Resources::Load<TextAsset>("DB/fxEventDB");
    if (!messages)
        return;
    // The whole text is parsed before the first assignment, so a malformed resource leaves
    // messageIdDB as it was. Ids from an earlier read stay unless they are overwritten here.
    try {
        for (const auto& [id, method] : Json::Parse<std::map<std::string, std::string>>(messages->bytes))
            messageIdDB[id] = method;
    } catch (const Json::Error& error) {
        LogError("DB/fxEventDB: {}", error.what());
    }
}

bool FXManager::DoesFXExist(std::string_view id)
{
    if (fxDB.empty()) // the bundle may have been loaded after the manager was made
        RefreshDatabase();
    return fxDB.contains(NormalId(id));
}

std::string FXManager::AssetIdOf(Kind kind, std::string_view id)
{
    // The order must match Kind, whose values are the indices: MOVE is 1, so the id "dash" gives
    // "fx_bundle/Moves/dash.prefab".
    static constexpr std::array<std::string_view, KIND_COUNT> FOLDERS{"EC", "Moves", "Projectiles"};
    return fmt::format("fx_bundle/{}/{}.prefab", FOLDERS[kind], id);
}

// The shared pointer in the map keeps the returned raw pointer valid until ClearCachedEvents. A
// failed load isn't remembered, so the next call tries again. For a template that is already in
// the map, `storage` has no effect.
const Template* FXManager::FindTemplate(Kind kind, std::string_view id, AssetStorage storage)
{
    if (const auto known = templates[kind].find(id); known != templates[kind].end())
        return known->second.get();
    AssetManager* assets = AssetManager::Existing();
    const auto loaded = assets ? assets->LoadAsset<Template>(AssetIdOf(kind, id), storage) : nullptr;
    if (loaded)
        templates[kind].emplace(id, loaded);
    return loaded.get();
}

FX* FXManager::LoadFX(std::string_view id, SceneObject& target, AssetStorage storage, bool useFXCache,
                      std::optional<int> team)
{
    if (!enableFX)
        return nullptr;
    // On this path useFXCache and team have no effect: a running effect is restarted, and the team
    // stays unset.
    if (Setup::fromMenu && !FXGlobals::isAuthoring && pooledFX.contains(id))
        return LoadPooledFX(id, target, storage);
    const Template* source = FindTemplate(EFFECT, id, storage);
    return source ? Instantiate(*source, id, target, useFXCache, team) : nullptr;
}

FX* FXManager::LoadFX(const Template& source, SceneObject& target, bool useFXCache, std::optional<int> team)
{
    return enableFX ? Instantiate(source, source.Root().name, target, useFXCache, team) : nullptr;
}

FX* FXManager::Instantiate(const Template& source, std::string_view id, SceneObject& target, bool useFXCache,
                           std::optional<int> team)
{
    // Both checks come before the instance is made, so a refusal leaves no stray object in the
    // scene.
    if (!source.Root().Get<FX>() || (useFXCache && FindActive(id, target)))
        return nullptr;
    FX& effect = *source.Instantiate().Get<FX>();
    effect.Object().name = id;
    PrepareEffect(effect, id, target, team);
    Activate(effect, id, target);
    return &effect;
}

FX* FXManager::LoadPooledFX(std::string_view id, SceneObject& target, AssetStorage storage)
{
    if (!enableFX)
        return nullptr;
    if (FX* running = FindActive(id, target)) {
        PrepareEffect(*running, id, target, {}); // restarts it; otherwise several quick hits would look like one
        return running;
    }
    const Template* source = FindTemplate(EFFECT, id, storage);
    const FX* original = source ? source->Root().Get<FX>() : nullptr;
    if (!original)
        return nullptr;

    // The target's name becomes part of the pool's key: "ec_hit_small_default" on "knight" gives
    // "ec_hit_small_default_knight". Targets of the same name share their free effects. The object
    // must keep this name, because the pool finds it by the name on release.
    FX& effect = *FXPoolManager::Instance().Get(*source, target.name).Get<FX>();
    // The pool hands out an object as its last user left it, so what a caller may have changed,
    // such as loop, is taken from the template again or reset.
    effect.isPooled = true;
    effect.loop = original->loop;
    effect.useStandardUpdate = original->useStandardUpdate;
    effect.listener = nullptr;
    effect.SetFXState(FXBase::FXState::IDLE);
    PrepareEffect(effect, id, target, {});
    Activate(effect, id, target);
    return &effect;
}

// A move isn't entered in activeFX, so UpdateEffects doesn't advance it and FindActive doesn't
// find it.
Move* FXManager::LoadMove(std::string_view id, SceneObject& target, AssetStorage storage)
{
    const Template* source = enableFX ? FindTemplate(MOVE, id, storage) : nullptr;
    if (!source || !source->Root().Get<Move>())
        return nullptr;
    Move& move = *source->Instantiate().Get<Move>();
    move.Object().name = id;
    PrepareEffect(move, id, target, {});
    return &move;
}

// From now on, FindActive finds this effect in place of an older one with the same id and target. The older one still
// plays to its end.
void FXManager::Activate(FX& effect, std::string_view id, const SceneObject& target)
{
    if (!Setup::fromMenu)
        return;
    for (ActiveFX& older : activeFX)
        if (older.targetId == target.Id() && older.id == id)
            older.targetId = 0;
    activeFX.push_back({&effect, std::string(id), target.Id()});
}

FX* FXManager::FindActive(std::string_view id, const SceneObject& target) const
{
    for (const ActiveFX& entry : activeFX)
        if (entry.targetId == target.Id() && entry.id == id)
            return entry.effect.Get();
    return nullptr;
}

// Only the target's id is cleared. The handle stays, so the effect is still advanced until it
// ends.
void FXManager::LetReplace(const FX& effect)
{
    for (ActiveFX& entry : activeFX)
        if (entry.effect.Peek() == &effect)
            entry.targetId = 0;
}

// Does nothing for an effect that isn't in the list. The entry is emptied but not erased: this may
// be called during UpdateEffects, where erasing would shift the later entries and make the loop
// skip one. It is emptied before StopForGood, after which the iterator may no longer be valid.
void FXManager::ClearActiveFXReference(FX& effect)
{
    const auto found =
        std::ranges::find_if(activeFX, [&](const ActiveFX& entry) { return entry.effect.Peek() == &effect; });
    if (found == activeFX.end())
        return;
    *found = {};
    effect.StopForGood();
}

void FXManager::PurgeActiveFX()
{
    // Walks a copy, so that changes to activeFX during the calls below can't disturb the loop.
    for (const ActiveFX& entry : std::vector(activeFX)) {
        if (FX* effect = entry.effect.Get()) {
            // By now the effect's owner should have stopped it, so that only its last particles are left.
            if (effect->currentState != FXBase::FXState::WAIT_AFTER_PLAYING)
                LogError("PURGING {}", effect->Object().name);
            // GiveBack comes last, because it may destroy the object that holds the effect.
            effect->Stop();
            effect->DestroyAssets();
            FXPoolManager::GiveBack(&effect->Object());
        }
    }
}

void FXManager::RegisterTickUpdate()
{
    if (IFXBattle* battle = IFXBattle::Existing(); battle && Setup::fromMenu)
        battle->RegisterTickUpdate({this, &FXManager::UpdateTick});
}

void FXManager::OnUpdate()
{
    UpdateEffects(true, static_cast<float>(Clock::Instance().FrameTime()));
}

// An effect may start others while it is updated. The loop reaches those too, so that they begin without a delay.
void FXManager::UpdateEffects(bool standard, float dt)
{
    if (!Setup::fromMenu)
        return;
    // Uses an index and reads the size anew each time, because Activate may add entries and so
    // move the vector's memory. useStandardUpdate assigns an effect to either the frame or the
    // tick, so the two callers don't both advance it.
    for (size_t i = 0; i < activeFX.size(); i++)
        if (FX* effect = activeFX[i].effect.Get(); effect && effect->useStandardUpdate == standard)
            effect->UpdateState(dt);
    std::erase_if(activeFX, [](const ActiveFX& entry) { return !entry.effect; });
}

FXBase* FXManager::Preload(Kind kind, std::string_view id)
{
    AssetManager* assets = AssetManager::Existing();
    if (id.empty() || !assets)
        return nullptr;
    const std::string assetId = AssetIdOf(kind, id);
    // Must be asked before LoadAsset, which would make the answer true. It keeps a loaded
    // template's tracks from being read again, and ends the recursion if effects preload each
    // other in a circle.
    const bool wasLoaded = assets->GetLoadedAsset(assetId);
    const auto source = assets->LoadAsset<Template>(assetId, AssetStorage::TEMPORARY);
    FXBase* effect = source ? source->Root().Get<FXBase>() : nullptr;
    if (effect && !wasLoaded)
        PreloadTracks(*effect, id);
    // The manager's own cache isn't filled here, so the pointer is good only as long as the asset
    // manager keeps the template.
    return effect;
}

void FXManager::PreloadFX(std::string_view id)
{
    Preload(EFFECT, id);
}

Move* FXManager::PreloadMove(std::string_view id)
{
    return dynamic_cast<Move*>(Preload(MOVE, id));
}

void FXManager::PreloadProjectile(std::string_view id)
{
    Preload(PROJECTILE, id);
}

FXEventList FXManager::CloneEventList(const FXEventList& events, FXTrack* track)
{
    FXEventList copies;
    for (const auto& event : events)
        copies.emplace_back(FXEventClass::Copy(*event))->parentTrack = track;
    return copies;
}

// An empty optional means that the key was never cached; an empty list means that the track is
// known to have no events.
std::optional<FXEventList> FXManager::CloneCachedEventList(std::string_view key, FXTrack* track) const
{
    const auto found = cachedEventList.find(key);
    if (found == cachedEventList.end())
        return std::nullopt;
    return CloneEventList(found->second, track);
}

void FXManager::CacheEventList(const std::string& key, const FXEventList& events)
{
    // The cached copies belong to no track, so they can't point to one that is gone.
    // CloneCachedEventList sets the track for each new copy.
    cachedEventList[key] = CloneEventList(events, nullptr);
}

void FXManager::ClearCachedEvents()
{
    if (FXPoolManager* pool = FXPoolManager::Existing())
        pool->Purge();
    cachedEventList.clear();
    templates = {};
}

void FXManager::RegisterMessageListener(FXMessageListener& messageListener)
{
    // A listener that registers twice is entered once, and so gets each message once.
    if (std::ranges::count(activeMessageList, Handle(&messageListener)) == 0)
        activeMessageList.emplace_back(&messageListener);
}

void FXManager::UnRegisterMessageListener(FXMessageListener& messageListener)
{
    std::erase(activeMessageList, Handle(&messageListener));
}

void FXManager::BroadMessageToAllListeners(std::string_view messageId, const std::string& data)
{
    const auto method = messageIdDB.find(messageId);
    if (method == messageIdDB.end())
        return;
    // Walks a copy, because a called method may register or unregister listeners. One that is
    // unregistered meanwhile still gets this message if it is alive.
    for (const auto& handle : std::vector(activeMessageList))
        if (const FXMessageListener* messageListener = handle.Get())
            messageListener->Object().SendMessage(method->second, data);
}
