#pragma once
// Plays a movie over the whole screen, with the cameras of the screens and of the battle switched off meanwhile.
// Start-up adds it for the whole run, but this game has no movies: it is for our other games.

#include "engine/scene/Singleton.h"

#include <functional>
#include <string>

class VideoController;

class MoviePlayer : public Engine::Singleton<MoviePlayer>
{
public:
    // To be set if the player can skip the movie. `skipObject` is destroyed when the movie ends.
    Engine::Handle<Engine::SceneObject> skipObject;
    Engine::Handle<Engine::SceneObject> skipButton;

    // While another movie is on the screen, this does nothing and never calls back.
    void PlayMovie(const std::string& file, std::function<void(bool skipped)> done);

    void MovieStart();
    void MovieEnd() { End(false); }
    void MovieSkipEnd() { End(true); }

    // Shows the skip button for three seconds after each touch, as long as the button exists.
    Engine::Routine SkipButtonRoutine();

private:
    Engine::Routine StartPlayback();
    Engine::Routine ShowSkipButton();
    void End(bool skipped);

    Engine::Handle<VideoController> video;
    std::function<void(bool)> callback;
    std::vector<Engine::Handle<Engine::Component>> coveredCameras;
    double timeSinceTouch = 0;
};
