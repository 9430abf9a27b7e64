#pragma once
// Lists the sounds that AudioManager::LoadAudioBank registers. It is on the root of a bank's template.

#include "audio/AudioEvent.h"

class AudioBank : public Engine::Component
{
public:
    struct AudioBankInfo
    {
        std::string id;
        AudioEventRef audioEvent;

        template <class F> static void Fields(F& f)
        {
            f("id", &AudioBankInfo::id);
            f("event", &AudioBankInfo::audioEvent);
        }
    };

    std::vector<AudioBankInfo> audiobankList;

    template <class F> static void Fields(F& f) { f("entries", &AudioBank::audiobankList); }
};
