#pragma once
// A graphics context without a window or a display, for tools and tests:
//
//     HeadlessContext context;
//     Screen::SetNativeSize({900, 900});
//     ...                                   // a world with a camera
//     Graphics::TakePicture().SavePng("model.png");
//
// There is one context at a time, on the main thread. Textures and meshes may be made before it, and may outlive it.

#include <memory>

namespace Engine {

class HeadlessContext
{
public:
    HeadlessContext(); // throws std::runtime_error, with one clear line, if no driver works
    ~HeadlessContext();
    HeadlessContext(const HeadlessContext&) = delete;
    HeadlessContext& operator=(const HeadlessContext&) = delete;

private:
    void* display = nullptr;
    void* context = nullptr;
};

} // namespace Engine
