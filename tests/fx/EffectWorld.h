#pragma once
// A world in which effects play as in the game, with a battle whose ticks the test controls. Tests define effects in
// the templates' JSON, or use those of the packed content.

#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "foundation/Setup.h"
#include "fx/FXManager.h"
#include "fx/FXPoolManager.h"
#include "fx/IFXBattle.h"

#include <gtest/gtest.h>

struct TickingBattle : IFXBattle
{
    Engine::Listeners<float> ticks;
    int tickCount = 0;
    bool isFastUpdating = false;
    std::array<Engine::Handle<Engine::SceneObject>, 2> kings; // by Side

    void RegisterTickUpdate(const TickUpdate& handler) override { ticks.Add(handler); }
    void UnregisterTickUpdate(const TickUpdate& handler) override { ticks.Remove(handler); }
    bool IsFastUpdating() const override { return isFastUpdating; }
    int TotalTicks() const override { return tickCount; }
    Engine::SceneObject* KingTower(const Engine::SceneObject&, Side side) const override
    {
        return kings[static_cast<int>(side)].Get();
    }
    float SplashDiameter(const Engine::SceneObject&) const override { return 4; }
};

// Records the messages that effects send to their listener.
struct EffectEars : Engine::Component
{
    std::vector<std::string> heard;

    void OnEnd(FXBase::FXEventPayload) { heard.emplace_back("end"); }
    void OnHit(FXBase::FXEventPayload payload)
    {
        const auto hit = std::any_cast<FXHitData>(payload.val);
        heard.push_back(fmt::format("hit {} on {}", hit.hitEventIndex, hit.target.Get()->name));
    }
    void OnChestOpened() { heard.emplace_back("opened"); }

    template <class F> static void Fields(F& f)
    {
        f.Method("OnFXEvent", &EffectEars::OnEnd);
        f.Method("OnFXHitEvent", &EffectEars::OnHit);
        f.Method("OnChestOpened", &EffectEars::OnChestOpened);
    }
};

struct EffectWorld : testing::Test
{
    using Texts = std::vector<std::string>;
    static constexpr float TICK_SECONDS = 1.f / 30;

    Texts errors; // errors that were logged; a test that expects errors removes them
    TickingBattle battle;
    Engine::AssetLibrary library;
    Engine::ManualClock clock;
    Engine::World world;
    Engine::SceneObject& unit = world.Create("unit");

    EffectWorld();
    ~EffectWorld() override;

    // Adds a template. Effects need a path like "EC/ec_blast" or "Moves/m_strike". Others may have any name, by which
    // the JSON of later templates refers to them.
    void Define(const std::string& path, std::string_view components, std::string_view children = "");
    void DefineEffect(const std::string& id, float length, std::string_view tracks = "", bool loop = false);
    void DefineMove(const std::string& id, std::string_view tracks); // the move lasts a second

    FX& Play(std::string_view id, Engine::SceneObject* target = nullptr);
    Engine::SceneObject& AddObject(std::string name, const glm::vec3& position, Engine::SceneObject* parent = nullptr);

    void Frames(int count, double seconds = 0.1);
    void Ticks(int count);                        // each in a frame of its own
    int CountActive(std::string_view name) const; // counts only the scene's roots
    static testing::AssertionResult IsNear(const glm::vec3& actual, const glm::vec3& expected);

private:
    std::map<std::string, std::shared_ptr<Engine::Template>, std::less<>> defined;
    Engine::AssetResolver packedAssets;
    Engine::LogSink previousSink;
};
