#pragma once
// Helpers for the labels and containers of the chat's views.

#include "canvas/text/Label.h"
#include "chat/kit/LocalizationService.h"

namespace Quib::UI {

struct UIExtentions
{
    static void SetLocalizedText(Engine::Label& label, const std::string& key)
    {
        label.SetText(Engine::Port<IServiceLocalization>::Get()[key]);
    }

    static Engine::RectTransform& DestroyChildren(Engine::RectTransform& rect)
    {
        rect.Object().DestroyChildren();
        return rect;
    }
};

} // namespace Quib::UI
