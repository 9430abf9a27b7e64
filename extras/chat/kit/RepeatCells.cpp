/*
 * Instantiates the engine's component class list for both repeat cell views.
 */
#include "extras/chat/kit/RepeatCells.h"

#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<Quib::UI::QuibMessageOtherRepeatCellView, Quib::UI::QuibMessageUserRepeatCellView>
    repeatCellClasses;
