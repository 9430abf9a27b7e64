/*
 * Turns the animation clips of swarm units into lists of posed meshes and holds them for the
 * battle. At its creation the manager reads which ids are listed for baking. The first request for
 * such an id loads its database, and Bake poses a copy of the model once for each frame. The
 * results of all units go into one map, where FindClip looks them up, so UseBakedMesh has to run
 * for a unit before its clips can be found.
 */
#include "arena/animation/KrelKeyframeManager.h"

#include "animation/ClipPlayer.h"
#include "assets/AssetLoader.h"
#include "assets/AssetManager.h"
#include "engine/Log.h"
#include "engine/scene/ComponentClass.h"
#include "foundation/FindObject.h"
#include "graphics/cameras/MeshRenderer.h"
#include "json/Find.h"

namespace Krel {

namespace {

const Engine::ComponentClasses<KrelKeyframeInfo, KrelKeyframeManager> keyframeClasses;

struct KeyframeConfigInfo
{
    std::string file;
    bool useBaked = false;

    template <class F> static void Fields(F& f)
    {
        f("id", &KeyframeConfigInfo::file);
        f("useBaked", &KeyframeConfigInfo::useBaked);
    }
};

KrelKeyframeInfo::FrameInfo TakeFrame(const Engine::SkinnedMeshRenderer& skin,
                                      const std::vector<Engine::SceneObject*>& bones)
{
    KrelKeyframeInfo::FrameInfo frame;
    frame.mesh = std::make_shared<Engine::Mesh>();
    skin.Pose(*frame.mesh);
    // A bone that wasn't found still gets a default entry, so an index into boneList matches the
    // same index in the clip's list of bone names.
    for (const Engine::SceneObject* bone : bones)
        frame.boneList.push_back(bone ? KrelKeyframeInfo::BoneInfo{bone->WorldPosition(), bone->WorldRotation()}
                                      : KrelKeyframeInfo::BoneInfo());
    return frame;
}

} // namespace

std::map<std::string, KrelKeyframeInfo::KeyframeInfo, std::less<>> KrelKeyframeInfo::Bake() const
{
    std::map<std::string, KeyframeInfo, std::less<>> baked;
    for (const auto& [id, source] : clips) {
        if (!model)
            break;
        // Each clip poses a new copy of the figure, in which the bones that the clip doesn't move are at rest.
        Engine::SceneObject& figure = model.Get()->Instantiate();
        const auto* skin = figure.GetBelow<Engine::SkinnedMeshRenderer>();
        const auto* player = figure.Get<Engine::ClipPlayer>();
        // Without a skin, a player or a clip of that name, no entry is made and the id is absent
        // from the result.
        if (const Engine::ClipState* entry = skin && player ? player->State(source.clip) : nullptr) {
            std::vector<Engine::SceneObject*> nodes;
            for (const std::string& name : bones)
                nodes.push_back(Tzor::Trevane::Utils::FindGameObject(name, &figure));
            KeyframeInfo& clip = baked[id] = {entry->Length(), {}, bones, skin->materials};
            for (int frame = 0; frame < source.totalFrames; ++frame) {
                // Frames are spread evenly from the start, and the end isn't sampled: 10 frames of
                // a 2 second clip lie at 0, 0.2 and so on up to 1.8. In a loop the end would show
                // the first pose twice.
                entry->clip->Sample(figure, clip.animLength * frame / source.totalFrames);
                clip.frameInfo.push_back(TakeFrame(*skin, nodes));
                clip.frameInfo.back().playFootstep = std::ranges::count(source.footsteps, frame) > 0;
            }
        }
        figure.Destroy();
    }
    return baked;
}

void KrelKeyframeManager::OnCreate()
{
    BecomeInstance();
    const auto config = Engine::Resources::Load<Engine::TextAsset>("keyframeConfig");
    // The list then stays empty, so UseBakedMesh returns false for every id.
    if (!config || forceSkinnedOnly)
        return;
    for (const auto& entry : Json::Parse<std::vector<KeyframeConfigInfo>>(config->bytes))
        if (entry.useBaked)
            listed.insert(entry.file);
}

bool KrelKeyframeManager::UseBakedMesh(const std::string& id)
{
    // Erasing is also the test. The id leaves the list at the first call even if the load fails,
    // so the error is logged once, and later calls are answered from loaded.
    if (listed.erase(id) == 0)
        return loaded.contains(id);
    const auto database = Tzor::AssetManager::Instance().LoadAsset<Engine::Template>(
        fmt::format("characterskeyframe_bundle/DB/{}_db.prefab", id), Tzor::AssetStorage::PERMANENT);
    const auto* info = database ? database->Root().Get<KrelKeyframeInfo>() : nullptr;
    if (!info) {
        Engine::LogError("Characters Keyframe: Cannot find db for {}", id);
        return false;
    }
    // Merging moves map nodes without copying them, so pointers that FindClip has returned stay
    // valid. If a clip id is already present, the earlier clip is kept.
    keyframeDB.merge(info->Bake());
    loaded.insert(id);
    return true;
}

const KrelKeyframeInfo::KeyframeInfo* KrelKeyframeManager::FindClip(std::string_view id) const
{
    const auto* found = Json::FindValue(keyframeDB, id);
    // A clip with totalFrames of 0 is baked without frames and counts as not found, so a caller
    // can rely on at least one frame.
    return found && !found->frameInfo.empty() ? found : nullptr;
}

} // namespace Krel
