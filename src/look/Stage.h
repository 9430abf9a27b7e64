#pragma once
// A world of its own that shows one asset. A sprite, or a template with rectangles, is put on a canvas; a model or an
// effect gets a camera that frames it; a scene is shown as it is.

#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/images/Picture.h"
#include "look/Options.h"

namespace Engine {
class Camera;
class Template;
} // namespace Engine

namespace Look {

class EffectRehearsal;

struct View
{
    float shape;
    std::string clip;
    float turn;
    std::string profile;
};

class Stage
{
public:
    // Throws std::runtime_error if the asset can't be shown.
    Stage(const std::string& id, const Options& options, const View& view);

    // The seconds at which to take pictures: those in the options or, if there are none, a choice for this asset.
    std::vector<float> Moments() const;

    // A picture of the asset this many seconds after it appeared. Calls must go forward in time.
    Engine::Picture PictureAt(float seconds);

private:
    void SetShape(float suitable) const;
    Engine::SceneObject& AddCanvas(glm::vec2 units);
    void ShowSprite(const std::string& id);
    void ShowOnCanvas(const Engine::Template& original);
    void ShowInSpace(const Engine::Template& original);
    void ShowEffect(const Engine::Template& original);
    void ShowScene(const Engine::Template& original);
    void AimCamera(std::span<Engine::SceneObject* const> subjects);
    void Prepare(Engine::SceneObject& subject) const;
    void ApplyProfile();
    void Step(double seconds);

    const Options& options;
    View view;
    Engine::ManualClock clock;
    Engine::World world;
    Engine::Handle<Engine::Camera> camera; // none if a scene has its own
    double elapsed = 0;
    Engine::Handle<EffectRehearsal> rehearsal;
};

} // namespace Look
