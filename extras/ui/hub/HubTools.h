#pragma once
// Functions for the hub's bars, its page of cards and the rating prompt. Only our other games use them.

#include "canvas/controls/ScrollRect.h"
#include "foundation/ConstantWrapper.h"
#include "ui/cards/collection/CardCollectionScrollViewController.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/hub/frame/GlobalBottomBarController.h"

namespace Krel::UI {

// The size of the top bar in canvas units; 1, 1 without a bar.
inline glm::vec2 GetSize(const GlobalTopBarController* bar = GlobalHudController::TopBar())
{
    return bar ? Engine::RectTransform::Of(bar->Object()).SizeDelta() : glm::vec2(1);
}

// Without a bar the callback comes at once.
inline void PlayCurrencyFlySequenceForTopBar(GlobalTopBarController* bar, int value, Engine::Color color,
                                             glm::vec3 origin, FXStatType type, std::function<void()> onComplete)
{
    if (bar)
        bar->PlayCurrencyFlySequence(value, color, origin, type, std::move(onComplete));
    else if (onComplete)
        onComplete();
}

// The id of the page to which the button at this index leads.
inline const std::string& GetTextForIndex(const GlobalBottomBarController& bar, int index)
{
    return bar.Configs().at(static_cast<size_t>(index)).id;
}

// How far the list has been scrolled down, in canvas units.
inline float GetScrollPosition(const CardCollectionScrollViewController& cards)
{
    return cards.ScrollView()->ScrollRect()->content.Get()->AnchoredPosition().y;
}

} // namespace Krel::UI

namespace UI {

inline std::string GetRateLinkIOS()
{
    const std::string link = Tzor::Client::Gamedata::ConstantWrapper().GetStringConstant("rma_url_ios_rate");
    return link.empty() ? "https://www.vortiglade.example/reviews" : link;
}
inline std::string GetFeedbackLinkIOS()
{
    return Tzor::Client::Gamedata::ConstantWrapper().GetStringConstant("rma_url_ios_feedback");
}

} // namespace UI
