/*
 * Changes the portrait in one place of the story, at once or with fades. SetPortrait either swaps
 * the template directly or starts the routine Change, which picks between recolouring, a
 * cross-fade and a fade-out followed by a fade-in. Both ways end in Replace, unless the portrait
 * stays the same. The routines run on this component, so StopAnimations can break off a change at
 * any point.
 */
#include "tutorial/story/PortraitController.h"

#include "animation/AnimCurveTool.h"
#include "animation/AnimatorExtension.h"
#include "animation/ClipPlayer.h"
#include "canvas/CanvasGroup.h"
#include "canvas/Image.h"
#include "engine/Log.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "ui/framework/UIPrefabsManager.h"
#include "ui/framework/effects/UIFXController.h"

namespace Dialogs {

using Tzor::Trevane::AnimCurveTool;

static const Engine::ComponentClasses<PortraitController> portraitClass;

std::string_view CharacterOf(std::string_view portraitId)
{
    // Cuts at the first underscore: "moss_happy" gives "moss". Without one, find returns npos and
    // the whole id is kept. The result points into the argument's text, which must outlive it.
    return portraitId.substr(0, portraitId.find('_'));
}

void PortraitController::OnCreate()
{
    if (!Object().Get<Engine::ClipPlayer>() || !Object().Get<AnimCurveTool>() || !Object().Get<Engine::CanvasGroup>())
        Engine::LogError("Portrait is not set up properly!");
}

void PortraitController::SetPortrait(std::string portraitId, bool active, bool immediate, Callback onComplete)
{
    if (!immediate) {
        StartRoutine(Change(std::move(portraitId), active, std::move(onComplete)));
        return;
    }
    // No clip plays in this case, so the alpha that a fade would have reached is set here.
    Engine::CanvasGroup::Of(Object()).SetAlpha(portraitId.empty() ? 0 : 1);
    Replace(std::move(portraitId), active);
    if (onComplete)
        onComplete();
}

// The parameters are taken by value because the routine still needs them after its waits.
Engine::Routine PortraitController::Change(std::string portraitId, bool active, Callback onComplete)
{
    if (portraitId == characterName) {
        offScreenPos.reset();
        Colour(active);
    } else {
        // From "moss_happy" to "moss_sad", the copy fades out while the new portrait fades in.
        // From "moss_happy" to another character or to none, the old one has to be gone first. An
        // empty place goes straight to the fade-in.
        if (!portraitId.empty() && CharacterOf(portraitId) == CharacterOf(characterName))
            LeaveFadingCopy();
        else if (!characterName.empty())
            co_await FadeOut();
        // A slide position holds for one change only. It is cleared after FadeOut has had its
        // chance to use it.
        offScreenPos.reset();
        Replace(std::move(portraitId), active);
        if (portrait)
            co_await Fade(FADE_IN);
    }
    if (onComplete)
        onComplete();
}

Engine::Routine PortraitController::Fade(const char* clip)
{
    return Tzor::Trevane::AnimatorExtension::PlayWithCallback(Object().Get<Engine::ClipPlayer>(), clip);
}

Engine::Routine PortraitController::FadeOut()
{
    auto* mover = Object().Get<AnimCurveTool>();
    const bool slides = offScreenPos && mover;
    // The move is started without waiting for it, so the portrait slides while the clip fades it.
    if (slides)
        mover->Animate(Object().WorldPosition(), *offScreenPos);
    co_await Fade(FADE_OUT);
    if (slides)
        mover->StopAnimation();
}

// Leaves a copy that fades out, while another variant of the same character fades in.
void PortraitController::LeaveFadingCopy()
{
    // The whole object is copied while it still shows the old portrait, so this has to happen
    // before Replace.
    Engine::SceneObject& copy = Engine::World::Instance().Copy(Object(), Object().Parent());
    copy.SetSiblingIndex(Object().SiblingIndex());
    crossFadeClone = &copy;
    // The routine isn't awaited, which lets Change go on to the fade-in. The callback holds its
    // own handle, so it destroys this copy even if crossFadeClone has since come to mean a later
    // one.
    StartRoutine(Tzor::Trevane::AnimatorExtension::PlayWithCallback(copy.Get<Engine::ClipPlayer>(), FADE_OUT,
                                                                    [clone = crossFadeClone] {
                                                                        if (clone)
                                                                            clone.Get()->Destroy();
                                                                    }));
}

void PortraitController::Replace(std::string portraitId, bool active)
{
    characterName = std::move(portraitId);
    if (portrait)
        portrait.Get()->Destroy();
    if (!characterName.empty())
        portrait =
            UIPrefabsManager::Load("Dialog_Bundle/Portraits/" + characterName, &Object(), {.absolutePath = true});
    Colour(active);
}

void PortraitController::Colour(bool active) const
{
    if (!portrait)
        return;
    if (auto* image = portrait.Get()->Get<Engine::Image>())
        image->SetColor(active ? activeColor : inactiveColor);
    // Effects within the portrait run only while its character speaks.
    for (auto* effect : portrait.Get()->GetAllBelow<Krel::UI::UIFXController>())
        if (active)
            effect->PlayEC();
        else
            effect->StopEC();
}

void PortraitController::SetSlideOffScreen(bool shouldSlide, const glm::vec3& offScreenPosition)
{
    offScreenPos = shouldSlide ? std::optional(offScreenPosition) : std::nullopt;
}

void PortraitController::Move(const glm::vec3& from, const glm::vec3& to, Callback onComplete)
{
    // Without a mover the callback runs at once, so the caller isn't left waiting. Unlike in
    // SetPortrait, it must not be empty.
    if (auto* mover = Object().Get<AnimCurveTool>())
        mover->Animate(from, to, std::move(onComplete));
    else
        onComplete();
}

void PortraitController::StopAnimations()
{
    StopRoutines();
    if (auto* mover = Object().Get<AnimCurveTool>())
        mover->StopAnimation();
    if (auto* clips = Object().Get<Engine::ClipPlayer>())
        clips->Stop();
    // The copy's fade-out was stopped along with the other routines, so its callback won't destroy
    // the copy any more.
    if (crossFadeClone)
        crossFadeClone.Get()->Destroy();
}

} // namespace Dialogs
