/*
 * Makes OpenEventInfoComponent known to the engine through one static object.
 */
#include "ui/events/elsewhere/OpenEventInfoComponent.h"

#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<Krel::UI::OpenEventInfoComponent> openEventInfoClass;
