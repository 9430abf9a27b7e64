/*
 * Reads the level table once at creation and answers questions about a level's scene, sequences
 * and music from it. Most lookups go through GetLevel, which always finds some level; Find returns
 * null instead, for callers that must notice an unknown id. The object offers itself as the
 * ILevelMusic service while it exists, and chooses music and ambience whenever a scene has loaded.
 * An empty table is a valid state, which several methods test for.
 */
#include "arena/levels/LevelInfoList.h"

#include "assets/AssetLoader.h"
#include "assets/AssetManager.h"
#include "audio/AudioManager.h"
#include "camera/SuperCamManager.h"
#include "engine/scene/World.h"
#include "foundation/ServiceLocator.h"
#include "foundation/Setup.h"

#include <boost/algorithm/string/erase.hpp>
#include <boost/algorithm/string/predicate.hpp>

namespace Krel {

using Tzor::Trevane::Services::ServiceLocator;

namespace {

std::string GetModeSpecTarget(LevelInfoList::GameTypes type, const std::vector<LevelInfoList::ModeSpec>& specs,
                              std::string_view otherwise)
{
    // The first entry for this kind of battle that names a target wins. Entries with an empty
    // target are passed over, so they lead to the default as well.
    for (const auto& spec : specs)
        if (spec.gameType == type && !spec.target.empty())
            return spec.target;
    return std::string(otherwise);
}

} // namespace

void LevelInfoList::OnCreate()
{
    if (const auto table = Setup::fromMenu ? Engine::Resources::Load<Engine::TextAsset>("DB/LevelInfo") : nullptr)
        levels = Json::Parse<decltype(levels)>(table->bytes);
    ServiceLocator::Register<ILevelMusic>(*this);
    Engine::World::Instance().scenes.onLoaded.Add({this, &LevelInfoList::OnSceneLoaded});
}

void LevelInfoList::OnDestroy()
{
    ServiceLocator::Unregister<ILevelMusic>(*this);
}

std::string LevelInfoList::Theme()
{
    const std::string name = boost::erase_all_copy(Engine::World::Instance().scenes.ActiveName(), "_merged");
    // In a name without an underscore, rfind gives npos, and adding 1 wraps to 0, so the whole
    // name is returned.
    return name.substr(name.rfind('_') + 1);
}

const LevelInfoList::LevelInfo* LevelInfoList::Find(std::string_view id) const
{
    // The keys are compared one by one because the map's own lookup would respect letter case. If
    // two keys differ only in case, the earlier one is found.
    for (const auto& [key, level] : levels)
        if (boost::iequals(key, id))
            return &level;
    return nullptr;
}

const LevelInfoList::LevelInfo& LevelInfoList::GetLevel(std::string_view id) const
{
    // Static, because the method returns a reference that has to outlive the call.
    static const LevelInfo plain;
    const LevelInfo* found = Find(id);
    return found ? *found : levels.empty() ? plain : levels.begin()->second;
}

std::string LevelInfoList::GetLevelAsset(std::string_view id) const
{
    const LevelInfo* found = Find(id);
    return found ? found->assetPath : "";
}

std::string LevelInfoList::GetLevelLayout(std::string_view id, GameTypes type) const
{
    return GetModeSpecTarget(type, GetLevel(id).layouts, "LevelLayouts/Default_Level_Layout");
}

std::string LevelInfoList::GetLevelIntroSequence(std::string_view id, GameTypes type) const
{
    return GetModeSpecTarget(type, GetLevel(id).introSequences, "s_battle_intro");
}

std::string LevelInfoList::GetLevelIdleSequence(std::string_view id, GameTypes type) const
{
    return GetModeSpecTarget(type, GetLevel(id).idleSequences, SuperCamManager::DEFAULT_IDLE_SEQUENCE);
}

int LevelInfoList::GetReplayIdleSequenceCount(std::string_view id) const
{
    return static_cast<int>(GetLevel(id).replaySequences.size());
}

std::string LevelInfoList::GetLevelReplayIdleSequence(std::string_view id, int index) const
{
    // An index outside the list, such as -1 or the count itself, gets the default sequence. An
    // entry's target is returned even if it is empty, unlike in the lookups by kind of battle.
    const bool exists = index >= 0 && index < GetReplayIdleSequenceCount(id);
    return exists ? GetLevel(id).replaySequences[index].target : std::string(SuperCamManager::DEFAULT_IDLE_SEQUENCE);
}

std::optional<ILevelMusic::Music> LevelInfoList::MusicOf(std::string_view level) const
{
    // No music is reported only when there is no table; an unknown level gets the music of the
    // first one.
    if (levels.empty())
        return {};
    return Music{GetLevel(level).music, GetLevel(level).musicVolume};
}

void LevelInfoList::OnSceneLoaded(const std::string& name, Engine::SceneMode mode)
{
    AudioManager* audio = AudioManager::Existing();
    // An additive scene joins the one that is already active, so the sound stays as it is.
    if (!audio || mode == Engine::SceneMode::ADDITIVE)
        return;
    // Uses Find, not GetLevel: a scene that isn't in the table must leave the sound alone instead
    // of starting the first level's ambience.
    const LevelInfo* level = Find(name);
    if (levels.empty()) {
        audio->StopMusic();
        audio->StopAmbience();
    } else if (level && boost::icontains(name, "MainMenu")) {
        audio->StopAmbience();
        audio->PlayMusic(level->music, level->musicVolume);
    } else if (level && audio->GetVolume(AudioType::AMBIENCE) > 0) {
        // Reached only with an audible ambience volume; at 0, neither the loop nor the random
        // sounds are set up.
        audio->PlayAmbience(level->ambience, level->ambienceVolume);
        audio->SetupRandomAmbience(level->ambienceFX, level->ambienceFXFrequency);
    }
}

} // namespace Krel
