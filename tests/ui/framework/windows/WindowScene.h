#pragma once
// The game's UI root with the real templates, a finger and a keyboard. A test fails if it logs an error that it doesn't
// take out of `errors`.

#include "assets/AssetManager.h"
#include "canvas/Canvas.h"
#include "canvas/text/Label.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "graphics/materials/ShaderValues.h"
#include "support/InputEvents.h"
#include "ui/framework/windows/WindowsManager.h"

#include <gmock/gmock.h>

struct WindowScene : testing::Test, InputEvents::Typist<WindowScene>
{
    using UILayer = Krel::UI::UILayer;
    using Windows = Krel::UI::WindowsManager;

    std::vector<std::string> errors;
    std::vector<std::string> calls;
    Engine::ManualClock clock;
    Engine::AssetLibrary assets;
    Engine::World world;
    Engine::LogSink sinkBefore = Engine::SetLogSink([this](Engine::LogLevel level, std::string_view text) {
        if (level == Engine::LogLevel::ERROR)
            errors.emplace_back(text);
    });

    WindowScene()
    {
        Engine::ShaderGlobals::Instance().Reset(); // an earlier scene may have left dark values
        world.Create("Core").Add<Tzor::AssetManager>().LoadBundleNow("ui_bundle");
    }

    ~WindowScene() override
    {
        EXPECT_THAT(errors, testing::IsEmpty());
        Engine::SetLogSink(sinkBefore);
        Engine::Input::Reset();
        Engine::Screen::Reset();
    }

    void Step(int frames = 1)
    {
        for (int i = 0; i < frames; ++i) {
            clock.Advance(0.02);
            world.Step();
        }
    }
    void Settle() { Step(30); } // until every intro and outro is over

    // A callback that writes its name into `calls`.
    std::function<void()> Note(std::string name)
    {
        return [this, name] { calls.push_back(name); };
    }

    static Engine::SceneObject& Named(const Engine::SceneObject& top, std::string_view name)
    {
        for (Engine::RectTransform* rect : top.GetAllBelow<Engine::RectTransform>(Engine::Search::ALL))
            if (rect->Object().name == name)
                return rect->Object();
        throw std::runtime_error(fmt::format("there is no {}", name));
    }

    static glm::vec2 PixelOf(const Engine::SceneObject& object)
    {
        return Windows::WorldToUIScreen(object.WorldPosition());
    }

    void Touch(Engine::InputEvent::Kind kind, glm::vec2 pixel)
    {
        InputEvents::Pointer(kind, pixel);
        Step();
    }

    void Tap(const Engine::SceneObject& object)
    {
        const glm::vec2 pixel = PixelOf(object);
        Touch(Engine::InputEvent::POINTER_DOWN, pixel);
        Touch(Engine::InputEvent::POINTER_UP, pixel);
    }
};
