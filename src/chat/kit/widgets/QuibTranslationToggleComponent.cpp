/*
 * Switches between two images by the state of the message: ORIGINAL shows the one and hides the
 * other, and every other state does the reverse, so Configure never asks for both.
 */
#include "chat/kit/widgets/QuibTranslationToggleComponent.h"

#include "engine/scene/ComponentClass.h"
#include "ui/framework/layout/UIUtility.h"

namespace Quib::UI {

using Tzor::Trevane::UI::ExtensionMethods::SafeSetActive;

static const Engine::ComponentClasses<QuibTranslationToggleComponent> translationToggleClasses;

void QuibTranslationToggleComponent::Configure(Model::QuibChatCellTranslationState state)
{
    const bool isOriginal = state == Model::QuibChatCellTranslationState::ORIGINAL;
    SafeSetActive(orignalImage, isOriginal);
    SafeSetActive(translateImage, !isOriginal);
}

} // namespace Quib::UI
