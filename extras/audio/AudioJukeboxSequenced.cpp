/*
 * Steps an index through the nodes and plays their events on one emitter. OnUpdate moves on when
 * the node's timer has elapsed or, if no timer runs, when the emitter has finished the event. The
 * index is -1 before the first node and the number of nodes after the last, and neither has a
 * current node.
 */
#include "extras/audio/AudioJukeboxSequenced.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/events/Messenger.h"

using Tzor::Trevane::Messenger;

static const Engine::ComponentClasses<AudioJukeboxSequenced> sequencedJukeboxClass;

void AudioJukeboxSequenced::OnCreate()
{
    AudioJukeboxBase::OnCreate();
    AddEmitter().playMode = AudioEmitter::PlayMode::Stack; // a node can fade out while the next one plays
}

void AudioJukeboxSequenced::OnStart()
{
    AudioJukeboxBase::OnStart();
    Restart();
}

void AudioJukeboxSequenced::OnUpdate()
{
    if (timer.GetIsRunning()) {
        timer.Update();
        if (timer.GetIsElapsed())
            Advance();
    } else if (const auto* node = CurrentNode(); node && !Emitter().GetIsPlaying(node->audioEvent.Get())) {
        Advance();
    }
}

void AudioJukeboxSequenced::Listen(bool listens)
{
    // Adding and removing name the same object, message and method, so that the removal finds what
    // was added.
    AudioJukeboxBase::Listen(listens);
    (listens ? Messenger<>::AddListener : Messenger<>::RemoveListener)(Object(), "AudioJukeboxAdvance",
                                                                       {this, &AudioJukeboxSequenced::Advance});
}

void AudioJukeboxSequenced::Restart()
{
    // NodeAfter(-1) is the first node with an event, which needn't be index 0.
    if (currentAudioJukeboxSequenceNodeIndex == NodeAfter(-1))
        return;
    currentAudioJukeboxSequenceNodeIndex = -1;
    Advance();
}

void AudioJukeboxSequenced::Advance()
{
    // At the end the index stays put: with 3 nodes, NodeAfter(3) is 3 again. The return below then
    // leaves the last event playing.
    currentAudioJukeboxSequenceNodeIndex = NodeAfter(currentAudioJukeboxSequenceNodeIndex);
    const AudioJukeboxSequenceNode* node = CurrentNode();
    if (!node)
        return;
    // A negative duration counts as 0.
    timer = Tzor::Trevane::Timer(std::max(node->duration, 0.f));
    Emitter().Stop();
    Emitter().Play(node->audioEvent.Get());
}

const AudioJukeboxSequenced::AudioJukeboxSequenceNode* AudioJukeboxSequenced::CurrentNode() const
{
    const int index = currentAudioJukeboxSequenceNodeIndex;
    return index >= 0 && index < std::ssize(audioJukeboxSequenceNodes) ? &audioJukeboxSequenceNodes[index] : nullptr;
}

// The index of the next node with an event, or the number of nodes if there is none.
int AudioJukeboxSequenced::NodeAfter(int index) const
{
    const auto count = static_cast<int>(audioJukeboxSequenceNodes.size());
    while (++index < count)
        if (audioJukeboxSequenceNodes[index].audioEvent.Get())
            return index;
    return count;
}
