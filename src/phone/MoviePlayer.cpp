/*
 * Plays one movie at a time from a template that is instantiated for it. PlayMovie loads the file,
 * the video's onReady leads through MovieStart to StartPlayback, and both the natural end and a
 * skip go through End, which undoes the set-up and answers the caller. The skip button runs beside
 * this in two routines that share timeSinceTouch.
 */
#include "phone/MoviePlayer.h"

#include "assets/AssetLibrary.h"
#include "canvas/Canvas.h"
#include "canvas/layout/Fitters.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/cameras/Camera.h"
#include "phone/VideoController.h"

using Engine::SceneObject;

// Clears the offset and scale from the template, then derives the width from the height: 1600 high
// gives 900 wide.
static void FitMovieScreen(SceneObject& screen, Engine::Camera* camera)
{
    Engine::RectTransform::Of(screen).SetAnchoredPosition({0, 0});
    screen.SetPosition({0, 0, 0});
    screen.SetScale({1, 1, 1});
    auto& shape = screen.Add<Engine::AspectFitter>();
    shape.SetMode(Engine::AspectMode::HEIGHT_CONTROLS_WIDTH);
    shape.SetRatio(9 / 16.f);
    screen.Add<Engine::Canvas>().camera = camera;
    screen.Add<Engine::CanvasScaler>().referenceSize = {800, 600};
}

void MoviePlayer::PlayMovie(const std::string& file, std::function<void(bool)> done)
{
    if (video)
        return;
    // Stored before the template is loaded, so that End can answer if it is missing.
    callback = std::move(done);
    const auto prefab = Engine::Resources::Load<Engine::Template>("MoviePlayerGroup");
    if (!prefab) {
        Engine::LogError("the template MoviePlayerGroup is missing");
        return End(false);
    }
    Engine::Screen::keepAwake = true;

    SceneObject& group = prefab->Instantiate();
    group.keptAcrossScenes = true; // if a change of scenes destroyed it, End would never switch the cameras on again
    video = group.GetBelow<VideoController>();
    FitMovieScreen(video.Get()->Object(), group.GetBelow<Engine::Camera>());
    // Both handlers are attached before Load, so that a result reported during Load isn't missed.
    video.Get()->onReady.Add({this, &MoviePlayer::MovieStart});
    video.Get()->onEnd.Add({this, &MoviePlayer::MovieEnd});
    video.Get()->Load(file);
}

void MoviePlayer::MovieStart()
{
    StartRoutine(StartPlayback());
}

Engine::Routine MoviePlayer::StartPlayback()
{
    co_await Engine::NextFixedStep();
    // The movie may have ended during the wait.
    if (!video)
        co_return;
    for (const char* path : {"MainUI/UICamera", "SuperCam"}) {
        const SceneObject* holder = Engine::World::Instance().Find(path);
        // Only cameras that are on are recorded, so End doesn't switch on one that was off before
        // the movie.
        if (Engine::Camera* camera = holder ? holder->GetBelow<Engine::Camera>() : nullptr;
            camera && camera->IsEnabled()) {
            camera->SetEnabled(false);
            coveredCameras.push_back(camera);
        }
    }
    video.Get()->Play();
}

void MoviePlayer::End(bool skipped)
{
    // Destroys the parent, so the video's object has to be a direct child of the group.
    if (video)
        video.Get()->Object().Parent()->Destroy();
    if (skipObject)
        skipObject.Get()->Destroy();
    for (const auto& camera : std::exchange(coveredCameras, {}))
        if (camera)
            camera.Get()->SetEnabled(true);
    if (Engine::AssetLibrary* library = Engine::AssetLibrary::Existing())
        library->ReleaseUnused();
    // Emptied before the call, so a skip after the movie's end doesn't answer twice.
    if (const auto waiting = std::exchange(callback, nullptr))
        waiting(skipped);
}

Engine::Routine MoviePlayer::SkipButtonRoutine()
{
    using Engine::Input;
    while (skipButton) {
        // A touch sets the shared time back, and a new routine starts only while the button is
        // hidden. Touches at 0 and 2 seconds thus hide it at about 5, with one routine counting.
        if (Input::IsPointerDown() || Input::WasPointerPressed() || Input::WasKeyReleased(Engine::Key::ESCAPE)) {
            timeSinceTouch = 0;
            if (!skipButton.Get()->IsActiveSelf())
                StartRoutine(ShowSkipButton());
        }
        co_await Engine::NextFrame();
    }
}

Engine::Routine MoviePlayer::ShowSkipButton()
{
    skipButton.Get()->SetActive(true);
    while (timeSinceTouch < 3) {
        co_await Engine::NextFrame();
        timeSinceTouch += Engine::Clock::Instance().FrameTime();
    }
    if (skipButton)
        skipButton.Get()->SetActive(false);
}
