#pragma once

#include "canvas/controls/ScrollRect.h"
#include "ui/cards/collection/CardCollectionScrollViewController.h"

namespace Krel::UI {

// How far the list of cards has been scrolled, in canvas units.
inline float GetScrollPosition(const CardCollectionScrollViewController& collection)
{
    return collection.ScrollView()->ScrollRect()->content.Get()->AnchoredPosition().y;
}

} // namespace Krel::UI
