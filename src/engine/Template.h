#pragma once
// A tree of objects with their components, read from JSON, of which the scene
// gets any number of copies:
//
//     {"name": "Panel", "components": [{"type_name": "Krel::UI::Panel", "close": "Buttons/Close"}],
//      "children": [{"name": "Buttons", "active": false, "children": [{"name": "Close", ...}]}]}
//
// An object's other members are those of SceneObject::Fields, a component's those
// of its own Fields, and "enabled". References are paths from the top
// (engine/Codecs.h).

#include "engine/SceneObject.h"
#include "json/Json.h"

#include <memory>

namespace Engine {

class Template
{
public:
    // Throws Json::Error, also for a component that isn't registered.
    explicit Template(const Json::Value& description);

    // The original, which is in no scene: its components are never called, but can be read.
    const SceneObject& Root() const { return *root; }

    SceneObject& Instantiate(SceneObject* parent = nullptr) const;

private:
    struct Reader;

    std::unique_ptr<SceneObject> root;
};

} // namespace Engine
