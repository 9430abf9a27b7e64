#include "engine/scene/Singleton.h"

#include "engine/scene/World.h"

#include <boost/core/demangle.hpp>

#include <stdexcept>

namespace Engine {

void ThrowMissingInstance(const std::type_info& type)
{
    throw std::logic_error("there is no " + boost::core::demangle(type.name()));
}

void AddLazyInstance(std::unique_ptr<Component> component)
{
    SceneObject& object = World::Instance().Create("Singleton " + component->ClassName());
    object.Add(std::move(component));
}

} // namespace Engine
