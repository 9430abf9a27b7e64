#pragma once
// Shows a movie of the phone's video player in its object's RawImage. onReady and onEnd come in later frames; a movie
// that can't be played, as on a desktop, ends without ever being ready.

#include "engine/scene/Component.h"
#include "phone/Phone.h"

class VideoController : public Engine::Component
{
public:
    Engine::Listeners<> onReady;
    Engine::Listeners<> onEnd;

    void Load(const std::string& file);
    void Play();

private:
    Engine::Routine Watch();

    std::unique_ptr<Movie> movie;
};
