/*
 * Binds each track of a clip to a channel, which stands for one property of one object and is
 * shared by all clips that drive it. Apply writes the values of a clip straight to the properties.
 * A blend takes two steps: BeginBlend records the present values, then each call of Blend collects
 * a goal per channel and sets a mix of start and goal. Because channels are shared, a blend can
 * tell what the new clip takes over and what has to return to its rest value.
 */
#include "animation/Poser.h"

// Setting a property may run other code, which may call this poser again. So no reference to a channel is kept while a
// property is set.

namespace Engine {

namespace {

using PropertySort = AnimatedProperty::Sort;

// Depth first: the path is tried from the object itself, then from each child in turn, so a clip
// also fits if its root lies deeper in the tree. The first match wins.
SceneObject* FindBelow(SceneObject& object, std::string_view path)
{
    SceneObject* found = path.empty() ? &object : object.Find(path);
    for (int i = 0; !found && i < object.ChildCount(); i++)
        found = FindBelow(object.Child(i), path);
    return found;
}

glm::vec4 MixValues(PropertySort sort, const glm::vec4& from, const glm::vec4& to, float t)
{
    // A quaternion and its negative are the same rotation; flipping one takes the shorter way.
    // Mixing shortens the quaternion, hence the normalizing.
    if (sort == PropertySort::QUATERNION) // the keys are close enough to interpolate linearly
        return glm::normalize(LerpUnclamped(from, glm::dot(from, to) < 0 ? -to : to, t));
    return LerpUnclamped(from, to, t);
}

// This is also the index of the next key. With times 0, 1 and 2, a time of 1 gives 2, and a time
// before the first key gives 0.
size_t KeysUpTo(const ClipTrack& track, float time)
{
    return static_cast<size_t>(std::ranges::upper_bound(track.times, time) - track.times.begin());
}

glm::vec4 ValueAt(const ClipTrack& track, PropertySort sort, float time)
{
    const size_t next = KeysUpTo(track, time);
    if (next == 0)
        return track.values[0];
    // A flag has nothing in between, so it holds the value of the last key passed.
    if (next == track.times.size() || sort == PropertySort::FLAG)
        return track.values[next - 1];
    const float t = (time - track.times[next - 1]) / (track.times[next] - track.times[next - 1]);
    return MixValues(sort, track.values[next - 1], track.values[next],
                     track.eases.empty() ? t : Eased(track.eases[next], t));
}

} // namespace

Poser::BoundClip& Poser::Bound(const std::shared_ptr<const Clip>& clip)
{
    for (const auto& bound : clips)
        if (bound->clip == clip)
            return *bound;
    // Each entry has its own allocation, so a reference to it stays valid when a setter makes this
    // poser bind another clip. The channels start at -1 so that FindChannels looks for all of
    // them.
    BoundClip& bound = *clips.emplace_back(std::make_unique<BoundClip>(BoundClip{clip}));
    bound.channels.assign(clip->tracks.size(), -1);
    bound.assets.resize(clip->tracks.size());
    FindChannels(bound);
    return bound;
}

void Poser::Rebind(const std::shared_ptr<const Clip>& clip)
{
    FindChannels(Bound(clip));
}

void Poser::FindChannels(BoundClip& bound)
{
    for (size_t i = 0; i < bound.channels.size(); i++) {
        // Channels whose target still lives are kept, which makes a repeated call cheap. Only
        // missing or destroyed ones are searched again.
        if (bound.channels[i] >= 0 && channels[bound.channels[i]].target)
            continue;
        const ClipTrack& track = bound.clip->tracks[i];
        bound.channels[i] = ChannelFor(track);
        if (bound.channels[i] < 0 || !bound.assets[i].empty())
            continue;
        const std::string_view kind = channels[bound.channels[i]].property->assetKind;
        for (const std::string& id : track.assetIds)
            bound.assets[i].push_back(id.empty() ? nullptr : ResolveAsset(id, kind));
    }
}

int Poser::ChannelFor(const ClipTrack& track)
{
    SceneObject* object = FindBelow(root, track.path);
    if (!object)
        return -1;
    const auto [property, target] = AnimatedProperty::Of(*object, track.property);
    if (!property)
        return -1;
    for (size_t i = 0; i < channels.size(); i++)
        if (channels[i].property == property && channels[i].target.Get() == target)
            return static_cast<int>(i);
    // Binding comes before posing, so this is the value from before the clip. It also serves as
    // the start, for a clip that is first met by Blend, after BeginBlend has already run.
    const glm::vec4 rest = property->get ? property->get(*target) : glm::vec4(0);
    channels.push_back({target, property, rest, rest});
    return static_cast<int>(channels.size()) - 1;
}

void Poser::ApplyTrack(const BoundClip& bound, size_t index, float time, bool onlyAsGoal)
{
    if (bound.channels[index] < 0)
        return;
    Channel& channel = channels[bound.channels[index]];
    Tracked* target = channel.target.Get();
    if (!target)
        return;
    const ClipTrack& track = bound.clip->tracks[index];
    const AnimatedProperty& property = *channel.property;
    // Assets can't be mixed, so they switch at once, even in a blend. `isDriven` stays false for
    // them, which makes Blend pass over their channel. Before the first key, the first asset is
    // used.
    if (property.sort == PropertySort::ASSET)
        return property.setAsset(*target, bound.assets[index][std::max<size_t>(KeysUpTo(track, time), 1) - 1]);

    const glm::vec4 value = ValueAt(track, property.sort, time);
    channel.isDriven = true;
    // `parts` picks the components that this track drives. Several tracks can thus fill one goal,
    // such as one for x and one for y, and the others keep what they had.
    if (onlyAsGoal)
        channel.goal = glm::mix(channel.goal, value, track.parts);
    else
        property.set(*target, glm::all(track.parts) ? value : glm::mix(property.get(*target), value, track.parts));
}

void Poser::Apply(const std::shared_ptr<const Clip>& clip, float time)
{
    const BoundClip& bound = Bound(clip);
    for (size_t i = 0; i < bound.channels.size(); i++)
        ApplyTrack(bound, i, time, false);
}

void Poser::BeginBlend()
{
    for (Channel& channel : channels) {
        if (Tracked* target = channel.target.Get(); target && channel.property->get)
            channel.start = channel.property->get(*target);
        // What the last clip drove now has to blend away. A channel still blending from an
        // interrupted change keeps its mark, and `start` is then its half-blended value.
        channel.isBlending |= std::exchange(channel.isDriven, false);
    }
}

void Poser::Blend(const std::shared_ptr<const Clip>& clip, float time, float weight)
{
    // Must come before the loops, as binding may add channels.
    const BoundClip* bound = clip ? &Bound(clip) : nullptr;
    // The goal if the new clip doesn't drive the channel: back to rest if an earlier clip did,
    // otherwise unchanged.
    for (Channel& channel : channels)
        channel.goal = channel.isBlending ? channel.rest : channel.start;
    for (size_t i = 0; bound && i < bound->channels.size(); i++)
        ApplyTrack(*bound, i, time, true);

    // By index and with a fresh size each time, because a setter may add channels.
    for (size_t i = 0; i < channels.size(); i++) {
        Channel& channel = channels[i];
        Tracked* target = channel.target.Get();
        if (!target || !(channel.isDriven || channel.isBlending))
            continue;
        const AnimatedProperty& property = *channel.property;
        // At weight 1 the channel gets its goal exactly, one last time if no clip drives it. Later
        // calls then leave it alone. Flags take their goal at any weight.
        channel.isBlending &= weight < 1;
        glm::vec4 value = channel.goal;
        if (weight < 1 && property.sort == PropertySort::ANGLES)
            for (int part = 0; part < 3; part++)
                value[part] = LerpAngle(channel.start[part], value[part], weight);
        else if (weight < 1 && property.sort != PropertySort::FLAG)
            value = MixValues(property.sort, channel.start, value, weight);
        property.set(*target, value);
    }
}

} // namespace Engine
