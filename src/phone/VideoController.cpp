/*
 * Opens a movie and follows it with a routine that polls its state and calls the listeners.
 */
#include "phone/VideoController.h"

#include "canvas/Image.h"
#include "engine/scene/ComponentClass.h"
#include "graphics/images/Texture.h"

static const Engine::ComponentClasses<VideoController> videoControllerClass;

void VideoController::Load(const std::string& file)
{
    // Ends the Watch of the movie before, which would otherwise go on with the new one and call
    // the listeners twice.
    StopRoutines();
    movie = Phone::Get().OpenMovie(file);
    StartRoutine(Watch());
}

void VideoController::Play()
{
    if (!movie)
        return;
    if (auto* image = Object().Get<Engine::RawImage>())
        image->SetTexture(movie->Picture());
    movie->Play();
}

Engine::Routine VideoController::Watch()
{
    // A movie that ends without getting ready skips onReady.
    co_await Engine::Until([this] { return !movie || movie->IsReady() || movie->HasEnded(); });
    if (movie && !movie->HasEnded()) {
        onReady.Call();
        co_await Engine::Until([this] { return movie->HasEnded(); });
    }
    onEnd.Call();
}
