#include "engine/scene/Persistent.h"

#include "engine/scene/ComponentClass.h"

namespace Engine {

static const ComponentClasses<Persistent> persistentClasses;

void Persistent::OnCreate()
{
    Object().keptAcrossScenes = true;
}

} // namespace Engine
