/*
 * Turns a unit's data into a template id, loads that template, and either copies it into the scene
 * or prepares it before it is needed. Preloading also follows the units that a unit can spawn or
 * transform into, and fetches their effects and sounds. UnitObjectRefManager shares ownership of
 * the preloaded templates, which keeps them in memory until Initialize drops those that the next
 * two decks don't name. Ids depend on the level's theme, so the theme must be set before ids are
 * built or compared.
 */
#include "arena/actors/UnitTemplates.h"

#include "arena/animation/KrelAnimator.h"
#include "arena/animation/KrelKeyframeManager.h"
#include "arena/levels/LevelInfoList.h"
#include "audio/AudioManager.h"
#include "data/gamedata/Gamedata.h"
#include "data/gamedata/TableLookup.h"
#include "fx/FXManager.h"

namespace Krel {

using namespace Tzor::Simulation;
namespace Gamedata = Tzor::Client::Gamedata;

namespace {

void PreloadEffects(const KrelAnimator& rules)
{
    FXManager& effects = FXManager::Instance();
    for (const auto& [state, set] : rules.animMoveSets)
        effects.PreloadMove(set.move);
    for (const auto& [name, responder] : rules.eventResponders) {
        if (!responder.move.empty())
            effects.PreloadMove(responder.move);
        if (!responder.effect.empty())
            effects.PreloadFX(responder.effect);
        // Such a responder shows another effect for team 1, so both variants are loaded, whichever
        // side the unit will be on.
        if (responder.useTeamForEC)
            effects.PreloadFX(OpponentsEffect(responder.effect));
    }
    for (const auto* configs : {&rules.fxConfigs, &rules.statusConfigs})
        for (const CustomFXConfig& config : *configs)
            effects.PreloadFX(config.effect);
}

void PreloadUnitOnce(const IGameDataProvider& gamedata, const std::string& unitId, std::set<std::string>& done)
{
    const auto unit = gamedata.GetUnitModel(unitId);
    // The id is entered before the recursion below, which ends cycles: if A spawns B and B turns
    // into A, the second visit to A returns here. Units without data or a character are skipped.
    if (!unit || unit->character.empty() || !done.insert(unitId).second)
        return;
    if (AudioManager* audio = AudioManager::Existing()) {
        audio->RegisterSpawnAudio(unitId);
        audio->RegisterDeathAudio(unitId);
        audio->RegisterMovementAudio(unitId);
    }
    const std::string id = GetPrefabFromCharacter(*unit);
    if (const auto original = LoadActor(id)) {
        // The rules are read from the template itself, so no copy has to be made for preloading.
        if (const auto* rules = original->Root().Get<KrelAnimator>())
            PreloadEffects(*rules);
        // Without this reference nothing here would hold the template after the function returns.
        if (UnitObjectRefManager* references = UnitObjectRefManager::Existing())
            references->RegisterObject(id, original);
    }
    // Each call catches the errors of its own unit, so one faulty unit doesn't keep its siblings
    // from loading.
    try {
        const auto stats = Json::Parse<AgentData>(unit->statsJSON);
        for (const auto* ids : {&stats.spawnOnSpawnUnitID, &stats.spawnOnDeathUnitID, &stats.spawnUnitID,
                                &stats.spawnCustomUnitID, &stats.transformationIDs})
            for (const std::string& further : *ids)
                PreloadUnitOnce(gamedata, further, done);
    } catch (const Json::Error&) {
        // The simulation can't make a unit with faulty stats either, so the unit is skipped.
    }
}

} // namespace

std::string GetPrefabFromCharacter(const AIUnitModel& unit)
{
    std::string character = unit.character;
    // With the theme "snow", "building_king_oak" becomes "building_king_snow". If there is no
    // underscore, rfind gives npos, npos + 1 wraps to 0, and the theme replaces the whole name.
    if (character.find("building") != std::string::npos && character.find("king") != std::string::npos)
        character = character.substr(0, character.rfind('_') + 1) + LevelInfoList::Theme();
    return "pf_chr_unit_" + character;
}

std::shared_ptr<Engine::Template> LoadActor(const std::string& id)
{
    // The same id leads to another bundle when the keyframe manager wants the baked mesh. Without
    // a manager the ordinary bundle is used.
    const bool isBaked = KrelKeyframeManager::Existing() && KrelKeyframeManager::Existing()->UseBakedMesh(id);
    return Tzor::AssetManager::Instance().LoadAsset<Engine::Template>(
        fmt::format("{}/{}.prefab", isBaked ? "CharactersKeyframe_Bundle" : "Characters_Bundle", id),
        Tzor::AssetStorage::TEMPORARY);
}

Engine::SceneObject* GrabActor(const AIUnitModel& unit, const glm::vec3& position, Engine::SceneObject* parent)
{
    const auto original = LoadActor(GetPrefabFromCharacter(unit));
    if (!original)
        return nullptr;
    Engine::SceneObject& copy = original->Instantiate(parent);
    // Just x and z come from the caller; the copy keeps the height set in its template.
    copy.SetPosition({position.x, copy.Position().y, position.z});
    return &copy;
}

void PreloadUnit(const IGameDataProvider& gamedata, const std::string& unitId)
{
    std::set<std::string> done;
    PreloadUnitOnce(gamedata, unitId, done);
}

void UnitObjectRefManager::RegisterObject(const std::string& id, std::shared_ptr<Engine::Template> object)
{
    // An id that is already known keeps its first template.
    references.try_emplace(id, std::move(object));
}

void UnitObjectRefManager::Initialize(const Tzor::Client::Model::UserCards& playerCards,
                                      const Tzor::Client::Model::UserCards& opponentCards)
{
    const auto gamedata = Gamedata::CurrentGamedata();
    std::set<std::string> needed;
    for (const auto* cards : {&playerCards, &opponentCards})
        for (const auto& owned : *cards) {
            // Empty deck slots and unknown cards are passed over. Without game data no id is
            // needed, so every template is released.
            const auto* card = gamedata && owned ? Gamedata::FindByPK(gamedata->cards, owned->id) : nullptr;
            // A card counts with its first unit alone. Templates of units that are merely spawned
            // by others are released, unless a card names them too, and have to be preloaded
            // again.
            if (const auto* unit =
                    card && !card->unit.empty() ? Gamedata::FindByPK(gamedata->units, card->unit.front()) : nullptr)
                needed.insert(GetPrefabFromCharacter(*unit));
        }
    // This gives up the manager's share; a template that is still held elsewhere lives on.
    std::erase_if(references, [&](const auto& entry) { return !needed.contains(entry.first); });
}

} // namespace Krel
