#pragma once
// Brings scenes into the world; reached as World::Instance().scenes. A scene is a template whose top only holds the
// scene's roots as its children. The asset resolver is asked for it by its name, with the kind "scene". Main thread
// only.

#include "engine/events/Listeners.h"

#include <functional>
#include <string>
#include <vector>

namespace Engine {

class Template;

enum class SceneMode
{
    REPLACE, // the old objects are destroyed before the first new one is created
    ADDITIVE,
};

class Scenes
{
public:
    static constexpr std::string_view KIND = "scene";

    // Called after the creation hooks of a scene's objects, before their start hooks.
    Listeners<const std::string&, SceneMode> onLoaded;

    // Loads at the beginning of the next frame, in the order of the calls, and then answers. If the scene is missing,
    // the answer is false and nothing has changed.
    void Load(std::string name, SceneMode mode, std::function<void(bool loaded)> done = {});

    // Opens the scene at once, for callers who have its template.
    void Open(const Template& scene, const std::string& name, SceneMode mode);

    const std::string& ActiveName() const { return activeName; } // name of the last scene that replaced another

private:
    friend class World;

    struct Request
    {
        std::string name;
        SceneMode mode;
        std::function<void(bool)> done;
    };

    void LoadRequested();

    std::vector<Request> requests;
    std::string activeName;
};

} // namespace Engine
