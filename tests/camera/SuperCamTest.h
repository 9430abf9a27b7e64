/*
 * Builds the scene through member initialisers, so the order of declaration matters: the log and
 * its sink come before the scene objects, the manager and the stage before the rig. The
 * constructor then steps once, which gives the rig a first pose for tests to compare with. The
 * destructor checks the log and puts back the global state.
 */
#pragma once
// For tests of the battle's camera: a listener that records its events, and a scene with its rig.

#include "../engine/SceneTest.h"
#include "assets/AssetLibrary.h"
#include "camera/SuperCamLoader.h"
#include "camera/SuperCamManager.h"
#include "engine/device/Screen.h"
#include "foundation/Setup.h"
#include "render/RenderGlobals.h"

struct CameraNotes : Engine::Component, ISuperCamListener
{
    // Not owned. It has to be set before the listener is registered, since an event writes through
    // it unchecked.
    std::string* events = nullptr;

    void OnSuperCamEvent(const SuperCamEventArgs& event) override
    {
        *events += event.sequence.Get()->Object().name;
        *events += event.eventType == CameraEvents::ON_SEQUENCE_STARTED ? ".started " : ".complete ";
    }
};

// A scene with the game's own rig, on its idle sequence.
struct SuperCamTest : SceneTest
{
    Engine::AssetLibrary assets;
    bool wasFromMenu = std::exchange(Setup::fromMenu, true);
    std::string log;
    Engine::LogSink sink = Engine::SetLogSink([this](Engine::LogLevel, std::string_view text) { log += text; });
    RenderGlobals& globals = world.Create("level").Add<RenderGlobals>();
    SuperCamManager& manager = world.Create("setup").Add<SuperCamManager>();
    Engine::SceneObject& stage = world.Create("stage");
    SuperCamController& rig = *SuperCamManager::InitializeCamera(&stage, "s_battle_idle_default", true);
    CameraNotes& notes = manager.Object().Add<CameraNotes>();

    SuperCamTest()
    {
        notes.events = &events;
        Step();
    }
    ~SuperCamTest() override
    {
        // A test that provokes messages has to empty the log itself. The sink is put back before
        // `log` dies, because the world belongs to the base class and outlives it.
        EXPECT_EQ(log, "");
        Engine::SetLogSink(sink);
        Setup::fromMenu = wasFromMenu;
        Engine::Screen::Reset();
    }

    SuperCamSequence& Sequence(const char* name, const std::string& fields)
    {
        SuperCamSequence& sequence =
            world.Create(name, SuperCamUtility::GetSequenceContainer()).Add<SuperCamSequence>();
        // Set before the JSON is read, so that a test's own field wins.
        sequence.overrideInterruptBlend = true;
        Engine::ReadStrictly(Json::ParseText(fields), sequence);
        return sequence;
    }

    SuperCamManager::Completion Noting(const char* text)
    {
        // Keeps the pointer and no copy of the text, so pass literals.
        return [this, text](SuperCamSequence*) { events += text; };
    }

    float X() const { return rig.Object().Position().x; }
};

// x runs from 0 to 10 in half a second, so quarter-second steps land on 0, 5 and 10.
inline constexpr const char* SLIDE = R"({"duration": 0.5, "curves": {"Move": {"0": "0 9 -9", "0.5": "10 9 -9"}}})";
