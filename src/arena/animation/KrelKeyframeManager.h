#pragma once
// Units that come in swarms aren't skinned in every frame: each frame of their clips is a whole mesh, which all units
// of a kind share. The built-in resource "keyframeConfig" lists those units. Lives on the battle's object.

#include "engine/scene/Singleton.h"
#include "engine/scene/Template.h"
#include "graphics/materials/Material.h"
#include "graphics/meshes/Mesh.h"

#include <map>
#include <set>

namespace Krel {

// A unit's keyframe database, "characterskeyframe_bundle/DB/ID_db.prefab". It lists the clips. Their frames
// are baked from the unit's model when a battle first needs them, so they take no room in the bundles.
class KrelKeyframeInfo : public Engine::Component
{
public:
    struct BoneInfo
    {
        glm::vec3 position{0, 0, 0}; // in the model's space
        glm::quat rotation = Engine::NO_ROTATION;
    };

    struct FrameInfo
    {
        std::shared_ptr<Engine::Mesh> mesh;
        std::vector<BoneInfo> boneList; // in the order of the clip's bones
        bool playFootstep = false;
    };

    struct KeyframeInfo
    {
        float animLength = 0; // seconds
        std::vector<FrameInfo> frameInfo;
        std::vector<std::string> bones;
        std::vector<Engine::AssetRef<Engine::Material>> materials;
    };

    struct Source
    {
        std::string clip; // the name of the model's clip
        int totalFrames = 1;
        std::vector<int> footsteps; // the frames in which a foot touches the ground

        template <class F> static void Fields(F& f)
        {
            f("clip", &Source::clip);
            f("totalFrames", &Source::totalFrames);
            f("footsteps", &Source::footsteps);
        }
    };

    Engine::AssetRef<Engine::Template> model;
    std::vector<std::string> bones;              // the bones to which effects and health bars are attached
    Json::OrderedMap<std::string, Source> clips; // by id: "an_chr_wasp_run"

    std::map<std::string, KeyframeInfo, std::less<>> Bake() const; // leaves out clips that the model lacks

    template <class F> static void Fields(F& f)
    {
        f("model", &KrelKeyframeInfo::model);
        f("bones", &KrelKeyframeInfo::bones);
        f("clips", &KrelKeyframeInfo::clips);
    }
};

class KrelKeyframeManager : public Engine::Singleton<KrelKeyframeManager>
{
public:
    static inline bool forceSkinnedOnly = false; // for developers; takes effect with the next battle

    // Whether the unit with this template id is drawn from keyframes. Loads the unit's database at the first call;
    // false if there is no database.
    bool UseBakedMesh(const std::string& id);

    // Null if no clip has this id. Valid as long as the manager lives.
    const KrelKeyframeInfo::KeyframeInfo* FindClip(std::string_view id) const;

private:
    void OnCreate() override;

    std::set<std::string> listed;
    std::set<std::string> loaded;
    std::map<std::string, KrelKeyframeInfo::KeyframeInfo, std::less<>> keyframeDB;
};

} // namespace Krel
