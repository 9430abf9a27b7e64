/*
 * Makes the component that opens an event's pages known to the engine.
 */
#include "extras/ui/events/OpenEventInfoComponent.h"

#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<Krel::UI::OpenEventInfoComponent> openEventInfoClass;
