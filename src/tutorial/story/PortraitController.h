#pragma once
// One of the four places in which a story shows a character. Portraits are the templates "Dialog_Bundle/Portraits/ID",
// and their ids have the form CHARACTER_VARIANT. The object needs a clip player that fades in and out, an AnimCurveTool
// and a canvas group.

#include "engine/Math.h"
#include "engine/scene/SceneObject.h"

#include <functional>
#include <optional>

namespace Dialogs {

std::string_view CharacterOf(std::string_view portraitId); // the id without its variant, if it has one

class PortraitController : public Engine::Component
{
public:
    using Callback = std::function<void()>;

    static constexpr char FADE_IN[] = "PortraitFadeIn";
    static constexpr char FADE_OUT[] = "PortraitFadeOut";

    Engine::Color activeColor = Engine::Color::White(); // tints the character who speaks
    Engine::Color inactiveColor = Engine::Color::White();

    const std::string& CharacterName() const { return characterName; } // the id of the portrait; empty for none

    // Shows this portrait; with an empty id, none. The callback may be empty, and isn't called after StopAnimations.
    void SetPortrait(std::string portraitId, bool active, bool immediate, Callback onComplete = {});
    // Whether the next fade-out also slides the portrait to this position in world space.
    void SetSlideOffScreen(bool shouldSlide, const glm::vec3& offScreenPosition);

    // Moves the portrait between two points in world space, and then puts it back in its place.
    void Move(const glm::vec3& from, const glm::vec3& to, Callback onComplete);
    void StopAnimations(); // if the portrait is moving, the move's callback is called

private:
    void OnCreate() override;
    Engine::Routine Change(std::string portraitId, bool active, Callback onComplete);
    Engine::Routine Fade(const char* clip);
    Engine::Routine FadeOut();
    void LeaveFadingCopy();
    void Replace(std::string portraitId, bool active);
    void Colour(bool active) const;

    std::string characterName;
    Engine::Handle<Engine::SceneObject> portrait;
    Engine::Handle<Engine::SceneObject> crossFadeClone;
    std::optional<glm::vec3> offScreenPos;
};

} // namespace Dialogs
