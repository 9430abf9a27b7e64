#pragma once
// What the chat's views often do to labels and containers.

#include "canvas/text/Label.h"
#include "chat/kit/Registry.h"

namespace Quib::UI {

struct UIExtentions
{
    static void SetLocalizedText(Engine::Label& label, const std::string& key)
    {
        label.SetText(Registry::Localization()->GetText(key));
    }

    static Engine::RectTransform& DestroyChildren(Engine::RectTransform& rect)
    {
        rect.Object().DestroyChildren();
        return rect;
    }
};

} // namespace Quib::UI
