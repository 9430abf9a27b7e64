/*
 * Applies one material and one tint to a group of images. The controller collects the images below
 * it at its start, and connectors add or remove those of objects that come later. OnUpdate
 * compares the fields with the values last applied and touches the images only after a difference
 * or a forced update.
 */
#include "extras/ui/framework/UIMaterialController.h"

#include "canvas/text/Label.h"
#include "engine/scene/ComponentClass.h"

using namespace Engine;

static const ComponentClasses<UIMaterialController, UIMaterialConnector> uiMaterialClasses;

bool UIMaterialController::SkipComponent(const SceneObject& object)
{
    return object.Get<Label>() != nullptr;
}

UIMaterialController::Images UIMaterialController::ImagesBelow(const SceneObject& object)
{
    Images found;
    for (Image* image : object.GetAllBelow<Image>(Search::ALL))
        if (!SkipComponent(image->Object()))
            found.emplace_back(image);
    return found;
}

void UIMaterialController::OnStart()
{
    RegisterCanvasRenderers(ImagesBelow(Object()));
    // Materials set in the template are kept; these are the defaults.
    if (!desatMaterial)
        desatMaterial = Material::Shared("Tzor/UI/Desaturate");
    if (!regularMaterial)
        regularMaterial = Material::Shared("Tzor/UI/Regular");
}

void UIMaterialController::OnUpdate()
{
    const std::tuple wanted{desaturation, brightness, tint};
    // The exchange stands first so that the flag is cleared in each frame, whatever the comparison
    // gives.
    if (!std::exchange(forceUpdate, false) && wanted == applied)
        return;
    applied = wanted;
    // Drops images that have been destroyed, so the loop can use the handles without a test.
    std::erase_if(images, [](const Handle<Image>& image) { return !image; });
    for (const Handle<Image>& image : images) {
        // There are no degrees: a desaturation of 0.1 looks the same as 1.
        image.Get()->SetMaterial(desaturation > 0 ? desatMaterial : regularMaterial);
        image.Get()->SetColor(tint);
    }
}

void UIMaterialController::RegisterCanvasRenderers(const Images& added)
{
    images.insert(images.end(), added.begin(), added.end());
    // New images need this even if no field has changed, since the comparison alone would skip
    // them.
    forceUpdate = true;
}

void UIMaterialController::UnRegisterCanvasRenderers(const Images& removed)
{
    // Removes every entry of the image, as it may have been registered twice. The image keeps its
    // material and colour.
    for (const Handle<Image>& image : removed)
        std::erase(images, image);
}

void UIMaterialConnector::OnStart()
{
    images = UIMaterialController::ImagesBelow(Object());
    if (images.empty())
        LogWarning("_canvasRenderers.Count == 0");
    RegisterSelf();
    if (!controller)
        LogWarning("controller == null");
}

void UIMaterialConnector::RegisterSelf()
{
    // Looks for the controller anew. After a move below another one, call UnRegisterSelf first, or
    // the old controller keeps the images too.
    controller = Object().GetAbove<UIMaterialController>();
    if (controller && !images.empty())
        controller.Get()->RegisterCanvasRenderers(images);
}

void UIMaterialConnector::UnRegisterSelf()
{
    if (controller)
        controller.Get()->UnRegisterCanvasRenderers(images);
}

void UIMaterialConnector::AskForUpdate()
{
    if (controller && !images.empty())
        controller.Get()->ForceUpdate();
}
