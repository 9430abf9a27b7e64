#pragma once
// On a bank's template: the sounds that AudioManager::LoadAudioBank registers.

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
