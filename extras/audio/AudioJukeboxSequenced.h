#pragma once
// Plays a list of events once, as soon as it starts. For scenes of other games; this game chooses each piece of music
// when it is needed.

#include "audio/AudioJukebox.h"
#include "foundation/time/Timer.h"

class AudioJukeboxSequenced : public AudioJukeboxBase
{
public:
    struct AudioJukeboxSequenceNode
    {
        AudioEventRef audioEvent; // a node without one is skipped
        float duration = 0;       // seconds; 0: until the event ends

        template <class F> static void Fields(F& f)
        {
            f("event", &AudioJukeboxSequenceNode::audioEvent);
            f("duration", &AudioJukeboxSequenceNode::duration);
        }
    };

    std::vector<AudioJukeboxSequenceNode> audioJukeboxSequenceNodes;

    void Restart() override; // does nothing if the first node is playing
    void Advance();          // also called by the message "AudioJukeboxAdvance"; after the last node nothing changes

    template <class F> static void Fields(F& f)
    {
        AudioJukeboxBase::Fields(f);
        f("nodes", &AudioJukeboxSequenced::audioJukeboxSequenceNodes);
    }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void Listen(bool listens) override;
    AudioEmitter& Emitter() const { return *audioEmitters.front().Get(); }
    const AudioJukeboxSequenceNode* CurrentNode() const;
    int NodeAfter(int index) const;

    int currentAudioJukeboxSequenceNodeIndex = -1;
    Tzor::Trevane::Timer timer{0, true};
};
