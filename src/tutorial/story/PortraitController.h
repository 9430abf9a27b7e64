#pragma once
// One of the four places in which a story shows a character. Portraits are the templates "Dialog_Bundle/Portraits/ID",
// and their ids read CHARACTER_VARIANT. The object needs a clip player with the two fades, an AnimCurveTool and a
// canvas group.

#include "engine/Math.h"
#include "engine/scene/SceneObject.h"

#include <functional>
#include <optional>

namespace Dialogs {

std::string_view CharacterOf(std::string_view portraitId); // all of an id without a variant

class PortraitController : public Engine::Component
{
public:
    using Callback = std::function<void()>;

    static constexpr char FADE_IN[] = "PortraitFadeIn";
    static constexpr char FADE_OUT[] = "PortraitFadeOut";

    Engine::Color activeColor = Engine::Color::White(); // of the one who speaks
    Engine::Color inactiveColor = Engine::Color::White();

    const std::string& CharacterName() const { return characterName; } // the portrait's id; empty for none

    // An empty id clears the place. The callback may be empty, and isn't called after StopAnimations.
    void SetPortrait(std::string portraitId, bool active, bool immediate, Callback onComplete = {});
    void SetSlideOffScreen(bool shouldSlide, const glm::vec3& offScreenPosition); // when it next fades out

    // Points of the world. Afterwards it is back in its place.
    void Move(const glm::vec3& from, const glm::vec3& to, Callback onComplete);
    void StopAnimations(); // a move calls back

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
