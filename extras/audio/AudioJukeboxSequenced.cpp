#include "extras/audio/AudioJukeboxSequenced.h"

#include "engine/scene/ComponentClass.h"
#include "foundation/events/Messenger.h"

using Tzor::Trevane::Messenger;

static const Engine::ComponentClasses<AudioJukeboxSequenced> sequencedJukeboxClass;

void AudioJukeboxSequenced::OnCreate()
{
    AudioJukeboxBase::OnCreate();
    AddEmitter().m_PlayMode = AudioEmitter::PlayMode::Stack; // a node fades out under the next one
}

void AudioJukeboxSequenced::OnStart()
{
    AudioJukeboxBase::OnStart();
    Restart();
}

void AudioJukeboxSequenced::OnUpdate()
{
    if (m_Timer.GetIsRunning()) {
        m_Timer.Update();
        if (m_Timer.GetIsElapsed())
            Advance();
    } else if (const auto* node = CurrentNode(); node && !Emitter().GetIsPlaying(node->m_AudioEvent.Get())) {
        Advance();
    }
}

void AudioJukeboxSequenced::Listen(bool listens)
{
    AudioJukeboxBase::Listen(listens);
    (listens ? Messenger<>::AddListener : Messenger<>::RemoveListener)(Object(), "AudioJukeboxAdvance",
                                                                       {this, &AudioJukeboxSequenced::Advance});
}

void AudioJukeboxSequenced::Restart()
{
    if (m_CurrentAudioJukeboxSequenceNodeIndex == NodeAfter(-1))
        return;
    m_CurrentAudioJukeboxSequenceNodeIndex = -1;
    Advance();
}

void AudioJukeboxSequenced::Advance()
{
    m_CurrentAudioJukeboxSequenceNodeIndex = NodeAfter(m_CurrentAudioJukeboxSequenceNodeIndex);
    const AudioJukeboxSequenceNode* node = CurrentNode();
    if (!node)
        return;
    m_Timer = Tzor::Trevane::Timer(std::max(node->m_Duration, 0.f));
    Emitter().Stop();
    Emitter().Play(node->m_AudioEvent.Get());
}

const AudioJukeboxSequenced::AudioJukeboxSequenceNode* AudioJukeboxSequenced::CurrentNode() const
{
    const int index = m_CurrentAudioJukeboxSequenceNodeIndex;
    return index >= 0 && index < std::ssize(m_AudioJukeboxSequenceNodes) ? &m_AudioJukeboxSequenceNodes[index]
                                                                         : nullptr;
}

// The number of nodes if none follows.
int AudioJukeboxSequenced::NodeAfter(int index) const
{
    const auto count = static_cast<int>(m_AudioJukeboxSequenceNodes.size());
    while (++index < count)
        if (m_AudioJukeboxSequenceNodes[index].m_AudioEvent.Get())
            return index;
    return count;
}
