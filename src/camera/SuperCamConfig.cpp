/*
 * Registers SuperCamConfig with the engine as a component class.
 */
#include "camera/SuperCamConfig.h"

#include "engine/scene/ComponentClass.h"

static const Engine::ComponentClasses<SuperCamConfig> configClasses;
