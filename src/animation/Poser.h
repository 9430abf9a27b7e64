#pragma once
// Poses one tree of objects by clips. It finds what a clip drives the first time that it meets the clip; after that,
// posing allocates nothing. Objects that are destroyed meanwhile are skipped. Must not outlive its root.

#include "animation/AnimatedProperty.h"
#include "animation/Clip.h"

#include <memory>
#include <vector>

namespace Engine {

class Poser
{
public:
    explicit Poser(SceneObject& root) : root(root) {}

    // `time` is within the clip: see Clip::LocalTime.
    void Apply(const std::shared_ptr<const Clip>& clip, float time);

    // Looks again for the objects that the clip drives, if some were missing or are gone.
    void Rebind(const std::shared_ptr<const Clip>& clip);

    // For a change from one clip to another, or to none. Blend goes from the pose at the time of BeginBlend (weight 0)
    // to that of the clip (weight 1). Properties that only earlier clips drove return to the values that they had
    // before the first of those clips.
    void BeginBlend();
    void Blend(const std::shared_ptr<const Clip>& clip, float time, float weight);

private:
    // One property of one object.
    struct Channel
    {
        Handle<Tracked> target;
        const AnimatedProperty* property;
        glm::vec4 rest{0};
        glm::vec4 start{0}; // the value when the blend began
        glm::vec4 goal{0};
        bool isDriven = false; // by the clip that was posed last
        bool isBlending = false;
    };

    struct BoundClip
    {
        std::shared_ptr<const Clip> clip;
        std::vector<int> channels;                               // by track; -1 if there is none
        std::vector<std::vector<std::shared_ptr<Asset>>> assets; // by track and key
    };

    BoundClip& Bound(const std::shared_ptr<const Clip>& clip);
    void FindChannels(BoundClip& bound);
    int ChannelFor(const ClipTrack& track);
    void ApplyTrack(const BoundClip& bound, size_t track, float time, bool onlyAsGoal);

    SceneObject& root;
    std::vector<Channel> channels;
    std::vector<std::unique_ptr<BoundClip>> clips;
};

} // namespace Engine
