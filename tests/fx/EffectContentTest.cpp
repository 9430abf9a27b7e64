/*
 * Runs the packed effects and moves through the real managers and checks that the content holds
 * together. Some tests only read templates or tables and look up the names in them; the last one
 * plays every effect and move and compares the world before and after. EffectWorld loads the
 * bundle beforehand, and its destructor fails a test in which errors were logged, so merely
 * playing content is a check too.
 */
#include "EffectWorld.h"

#include "assets/AssetId.h"
#include "engine/File.h"
#include "engine/scene/ComponentClass.h"
#include "fx/tracks/FXAudioTrack.h"
#include "fx/tracks/FXCameraTracks.h"
#include "fx/tracks/FXECTrack.h"
#include "fx/tracks/FXSceneLookTracks.h"
#include "render/RenderGlobals.h"
#include "support/Folders.h"

using namespace Engine;

namespace {

struct EffectContent : EffectWorld
{
    // Bases are built before members, so the EffectWorld constructor has already loaded the
    // effects when this is bound.
    FXManager& manager = FXManager::Instance();

    Texts NamesIn(std::string_view folder)
    {
        Texts names;
        for (const std::string& id : library.List(fmt::format("fx_bundle/{}/", folder)))
            if (id.ends_with(".prefab"))
                names.emplace_back(NameOfId(id));
        // Without this, a wrong folder name would give an empty list, and the loops over it would
        // pass without testing anything.
        EXPECT_FALSE(names.empty()) << folder;
        return names;
    }

    // The children give effects bones to attach to, each one unit above the fighter's own
    // position.
    SceneObject& AddFighter(const glm::vec3& place)
    {
        SceneObject& fighter = AddObject("fighter", place);
        for (const char* bone : {"target", "fx_Root", "HealthBarLocation", "muzzle"})
            AddObject(bone, {0, 1, 0}, &fighter);
        return fighter;
    }

    // Roots that are switched off don't count, so an object may stay in the world if it is
    // inactive.
    Texts ActiveRoots() const
    {
        Texts names;
        for (const SceneObject* root : world.Roots())
            if (root->IsActive())
                names.push_back(root->name);
        return names;
    }
};

TEST_F(EffectContent, AllThatTracksNameExistsAndEveryKindOfTrackIsUsed)
{
    std::set<std::string> used;
    for (const std::string& id : library.List("fx_bundle/")) {
        // Templates in Misc aren't timelines, and have components of the battle, which isn't linked here.
        const bool mayBeTimeline = id.ends_with(".prefab") && !id.starts_with("fx_bundle/misc/");
        // The effect below points into this template, so source has to live until its tracks have
        // been visited.
        const auto source = mayBeTimeline ? library.Load<Template>(id) : nullptr;
        auto* effect = source ? source->Root().Get<FXBase>() : nullptr;
        if (!effect)
            continue;
        // The effect is only read here and never played, so the test itself calls SerializeIn
        // before it visits the tracks.
        effect->SerializeIn(id);
        effect->ForEachTrack([&](const FXTrack& track) {
            used.insert(track.ClassName());
            for (const auto* sound : track.GetEventsFromTrack<FXPlayAudioEvent>())
                EXPECT_TRUE(library.Exists(sound->AssetId())) << id << ": " << sound->audioId;
            for (const auto* child : track.GetEventsFromTrack<FXSpawnECEvent>())
                EXPECT_TRUE(manager.DoesFXExist(child->EC_ID)) << id << ": " << child->EC_ID;
            if (const auto* camera = dynamic_cast<const FXCameraModifierTrack*>(&track)) {
                EXPECT_TRUE(library.Exists("Cameras/Sequences/" + camera->PVPSequenceID)) << id;
            }
        });
    }
    used.insert("FXDistortionTrack"); // distortion is never drawn, so no effect uses this track
    // An instance is made only for kinds that no effect uses, to see whether they are tracks.
    // Other components pass.
    for (const ComponentClass* kind : ComponentClass::All())
        EXPECT_TRUE(used.contains(kind->name) || !dynamic_cast<FXTrack*>(kind->create().get())) << kind->name;
}

// When a match ends, the battle switches off all overrides of the scene's light for good before it plays this effect.
// An override in the effect would never be seen.
TEST_F(EffectContent, TheEndOfAMatchNeedsNoOverrides)
{
    Play("ec_outro_lose_default").ForEachTrack([](const FXTrack& track) {
        // The cast also catches every class derived from FXOverrideTrack.
        EXPECT_EQ(dynamic_cast<const FXOverrideTrack*>(&track), nullptr) << track.ClassName();
    });
}

TEST_F(EffectContent, EveryAttackHasAMoveAndEverySpellAnEffect)
{
    // The table comes from the source folder, not from the packed library. If it can't be read,
    // value() throws and the test fails.
    const Json::Value table = Json::ParseText(ReadFile(SourcePath("content/gamedata/units.json")).value());
    for (const Json::Value& row : table.at("items").as_array()) {
        const auto figure = Json::Read<std::string>(row.at("ch"));
        const auto& stats = row.at("stats").as_object();
        // A row with bmv 3 needs an effect: if its ch is "abc", that is ec_abc_default. Another
        // row needs the move m_abc, but only if it has hhs.
        if (stats.at("bmv") == 3) {
            EXPECT_TRUE(manager.DoesFXExist("ec_" + figure + "_default")) << figure;
        } else if (stats.contains("hhs")) {
            EXPECT_NE(manager.PreloadMove("m_" + figure), nullptr) << figure;
        }
    }
}

TEST_F(EffectContent, EveryEffectEndsAndLeavesTheWorldAsItWas)
{
    auto& globals = world.Create("globals").Add<RenderGlobals>();
    SceneObject &fighter = AddFighter({0, 0, 0}), &foe = AddFighter({0, 0, 6});
    battle.kings = {&unit, &unit};
    // Taken after the fighters and globals are made, so that they belong to the expected state.
    const Texts before = ActiveRoots();
    const auto expectClean = [&](const std::string& id) {
        EXPECT_EQ(ActiveRoots(), before) << id;
        EXPECT_EQ(clock.timeScale.Value(), 1) << id;
        // The mixers start from nothing here, so any other result is something an effect has left
        // behind.
        EXPECT_EQ(globals.globalVertexLightMixer.Evaluate({}, 0), Color::Clear()) << id;
        EXPECT_EQ(globals.uiVertexLightMixer.Evaluate({}, 0), Color::Clear()) << id;
        EXPECT_EQ(
            globals.vignetteMixer.Evaluate(0) + globals.bloomMixer.Evaluate(0) + globals.distortionMixer.Evaluate(0), 0)
            << id;
    };

    for (const std::string& id : NamesIn("ec")) {
        // An effect may be gone after the frames below, so it is held by a Handle, which is then
        // false.
        const Handle effect = &Play(id, &fighter);
        effect.Get()->ForEachTrack(
            [&](const FXTrack& track) { EXPECT_TRUE(!track.UsesPrefab() || track.transformInfo.parentObject) << id; });
        Frames(15);
        // After 1.5 seconds a looping effect would go on for ever, so its loop is switched off and
        // it is stopped. Others get no Stop and must end by themselves within the 4 seconds that
        // follow.
        if (effect && std::exchange(effect.Get()->loop, false))
            effect.Get()->Stop();
        Frames(40);
        expectClean(id);
    }
    for (const std::string& id : NamesIn("moves")) {
        const Handle move = manager.LoadMove(id, fighter);
        move.Get()->SetTargets({{.target = &foe}});
        move.Get()->Play();
        // 75 ticks are 2.5 seconds. The test advances the move itself on each tick for as long as
        // it exists.
        for (int tick = 0; tick < 75; tick++) {
            if (move)
                move.Get()->UpdateState(TICK_SECONDS);
            Ticks(1);
        }
        expectClean(id);
    }
}

} // namespace
