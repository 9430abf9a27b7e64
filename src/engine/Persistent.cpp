/*
 * Marks its object as kept across scenes when the component is created.
 */
#include "engine/Persistent.h"

#include "engine/ComponentClass.h"

namespace Engine {

static const ComponentClasses<Persistent> persistentClasses;

void Persistent::OnCreate()
{
    Object().keptAcrossScenes = true;
}

} // namespace Engine
