#pragma once
// What each level looks and sounds like, from the built-in resource "DB/LevelInfo": its scene, camera sequences, music
// and ambience. When a scene has loaded, LevelInfoList starts the level's ambience or the menu's music. Start-up adds
// it for the whole run; the table stays empty unless Setup::fromMenu is set. The letter case of a level's id is
// ignored.

#include "audio/ILevelMusic.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Singleton.h"
#include "model/match/KrelData.h"
#include "json/Json.h"

namespace Krel {

class LevelInfoList : public Engine::Singleton<LevelInfoList>, public ILevelMusic
{
public:
    using GameTypes = Tzor::Client::Model::GameTypes;

    struct ModeSpec
    {
        std::string target;
        GameTypes gameType = GameTypes::PVE;

        template <class F> static void Fields(F& f)
        {
            f("target", &ModeSpec::target);
            f("fighttype", &ModeSpec::gameType);
        }
    };

    struct LevelInfo
    {
        std::string assetPath;
        bool hasAdditiveScene = false;
        std::string music;
        float musicVolume = 0; // decibels
        std::string ambience;
        float ambienceVolume = 0;
        std::string ambienceFX;
        float ambienceFXFrequency = 5; // seconds between two sounds
        std::vector<ModeSpec> layouts;
        std::vector<ModeSpec> introSequences;
        std::vector<ModeSpec> idleSequences;
        std::vector<ModeSpec> replaySequences; // camera sequences of replays, whatever the kind of battle
        bool playerHasRunIntro = true;
        bool playerHasRunOutro = true;

        template <class F> static void Fields(F& f)
        {
            f("assetpath", &LevelInfo::assetPath);
            f("has_additive_scene", &LevelInfo::hasAdditiveScene);
            f("music", &LevelInfo::music);
            f("musicvol", &LevelInfo::musicVolume);
            f("ambience", &LevelInfo::ambience);
            f("ambientvol", &LevelInfo::ambienceVolume);
            f("ambienceFX", &LevelInfo::ambienceFX);
            f("ambiencefxfrequency", &LevelInfo::ambienceFXFrequency);
            f("layout", &LevelInfo::layouts);
            f("intro_sequences", &LevelInfo::introSequences);
            f("idle_sequences", &LevelInfo::idleSequences);
            f("replay_sequences", &LevelInfo::replaySequences);
            f("player_run_intro", &LevelInfo::playerHasRunIntro);
            f("player_run_outro", &LevelInfo::playerHasRunOutro);
        }
    };

    Json::OrderedMap<std::string, LevelInfo> levels;

    // The theme of the active scene: "nook" for "sc_lvl_nook_merged".
    static std::string Theme();

    // The level with this id. An unknown id gets the first level or, if the table is empty, a level with default
    // values.
    const LevelInfo& GetLevel(std::string_view id) const;
    std::string GetLevelAsset(std::string_view id) const; // the level's scene; empty for an unknown level

    std::string GetLevelLayout(std::string_view id, GameTypes type) const; // only our other games need it
    std::string GetLevelIntroSequence(std::string_view id, GameTypes type) const;
    std::string GetLevelIdleSequence(std::string_view id, GameTypes type) const;
    int GetReplayIdleSequenceCount(std::string_view id) const;
    std::string GetLevelReplayIdleSequence(std::string_view id, int index) const;

    std::optional<Music> MusicOf(std::string_view level) const override;

private:
    void OnCreate() override;
    void OnDestroy() override;
    void OnSceneLoaded(const std::string& name, Engine::SceneMode mode);
    const LevelInfo* Find(std::string_view id) const;
};

} // namespace Krel
