#include "RenderScene.h"

#include "../net/ClientFixture.h"
#include "engine/Port.h"
#include "engine/ports/Device.h"
#include "model/gamedata/GamedataWrapper.h"
#include "modes/GameModeManager.h"
#include "peers/PlainClient.h"
#include "render/profiles/PerformanceStats.h"
#include "render/profiles/PlayerGFXLevel.h"
#include "render/profiles/ResolutionManager.h"
#include "support/Folders.h"

using namespace Engine;

namespace {

using Profiles = RenderScene;

struct DescribedDevice : Device
{
    int memory;
    std::string graphics;

    DescribedDevice(int memory, std::string graphics) : memory(memory), graphics(std::move(graphics)) {}
    std::string Id() override { return "id"; }
    std::string Platform() override { return "android"; }
    std::string Bundle() override { return "bundle"; }
    std::string Model() override { return "model"; }
    std::string OperatingSystem() override { return "system"; }
    std::string Processor() override { return "processor"; }
    std::string GraphicsDevice() override { return graphics; }
    int MemoryMb() override { return memory; }
};

TEST_F(Profiles, PresetsGiveTheirLevelsAndKeywords)
{
    const std::pair<int, size_t> detailAndKeywords[] = {{201, 12}, {201, 11}, {601, 11}, {1401, 6},
                                                        {1401, 1}, {1401, 1}, {101, 12}};
    for (int level = 0; level < 7; ++level) {
        RenderProfile profile = RenderProfile::Preset(RenderPreset(level));
        profile.SetupShaders();
        EXPECT_EQ(std::pair(globals.maximumLod, globals.keywords.Names().size()), detailAndKeywords[level]) << level;
        EXPECT_EQ(PlayerGFXLevel::GetGFXLevelFromProfile(&profile), level < 6 ? level : -1);
        EXPECT_EQ(profile.fxPointLights, level < 6);
    }

    RenderProfile odd;
    odd.fxParticles = "medium";
    odd.screenWidth = "720p";
    odd.SetupShaders();
    EXPECT_EQ(globals.maximumLod, 1001);
    EXPECT_EQ(RenderProfileManager::particleDetail, ParticleDetail::LOW);
    EXPECT_EQ(odd.ScreenWidth(), 0);
}

TEST_F(Profiles, AreGuessedFromMemoryAndGraphics)
{
    const std::tuple<int, const char*, const char*> cases[] = {
        {512, "Apple A9", "Lowest"}, {513, "Apple A9", "Highest"}, {513, "Apple A7", "Medium"},
        {2048, "Apple", "Medium"},   {2049, "Chip 9", "High"},     {600, "Apple 100", "Medium"}};
    for (const auto& [memory, graphics, level] : cases) {
        Port<Device>::Provide(std::make_unique<DescribedDevice>(memory, graphics));
        EXPECT_EQ(RenderProfile::BestGuess().id, level + std::string(" (Local)")) << memory << graphics;
    }
    Port<Device>::Provide(nullptr);
}

TEST_F(Profiles, ThePlayersLevelReachesShadersCamerasSceneAndResolution)
{
    Screen::SetNativeSize({1080, 1920});
    Camera& camera = AddSceneCamera();
    auto& effects = *camera.Object().Get<PostEffectsController>();
    SceneObject& flares = world.Create("FlareSetup", &camera.Object());
    Add<RenderGlobals>();
    auto& stats = Add<PerformanceStats>();
    preferences.SetInt(PlayerGFXLevel::PREFERENCE_KEY, 1);
    auto& resolution = UseProfile(RenderProfile::Preset(RenderPreset::UNSUPPORTED)).Object().Add<ResolutionManager>();
    SceneObject& details = world.Create("Alphas");
    world.scenes.onLoaded.Call("Level", SceneMode::REPLACE);
    Step();
    EXPECT_TRUE(RenderProfileManager::Instance().IsLowPerformance());
    EXPECT_EQ(RenderProfileManager::GetActiveProfile()->id, "Low (Local)");
    EXPECT_EQ(stats.MinimumFPS(), 24);
    EXPECT_EQ(Screen::Width(), 1080);

    resolution.safeToChangeResolution = true;
    Step();
    Step();
    EXPECT_EQ(Screen::Size(), glm::ivec2(720, 1280));

    const auto choose = [&](int level) {
        PlayerGFXLevel::SetCurrentPlayerGFXLevel(level);
        PlayerGFXLevel::Apply();
        Step();
    };
    choose(5);
    EXPECT_EQ(Screen::Size(), glm::ivec2(1080, 1920));
    EXPECT_TRUE(effects.enableBloom && details.IsActive() && flares.IsActive());
    EXPECT_EQ(Quality::samples, 4);
    EXPECT_TRUE(Shader::Find("Tzor/Character/Character Ultimate")->ActiveKeywords({}).Has("LOD_OUTLINE"));

    choose(0);
    EXPECT_FALSE(effects.IsEnabled() || details.IsActive() || flares.IsActive());
    choose(7);
    EXPECT_EQ(RenderProfileManager::GetActiveProfile()->id, "Lowest (Local)");
    PlayerGFXLevel::Reset();
    EXPECT_EQ(PlayerGFXLevel::CurrentPlayerGFXLevel(), 0);
    EXPECT_FALSE(preferences.HasKey(PlayerGFXLevel::PREFERENCE_KEY));
}

TEST_F(Profiles, ACapHoldsInEverySizeOfTheWindowUntilItIsRemoved)
{
    Screen::SetNativeSize({720, 1280});
    RenderProfileManager::gfxQualitySetting = RenderProfileManager::GFXQualitySetting::HIGHEST;
    auto& resolution = Add<ResolutionManager>();
    for (int frame = 0; frame < 44; ++frame)
        Step(0.25);
    EXPECT_TRUE(resolution.IsSetupComplete());
    EXPECT_EQ(RenderProfileManager::Instance().ServerProfile(), nullptr);
    for (int twice = 0; twice < 2; ++twice) {
        Screen::SetNativeSize({720, 1280});
        EXPECT_EQ(Screen::Size(), glm::ivec2(720, 1280));
        Screen::SetNativeSize({1440, 1920});
        EXPECT_EQ(Screen::Size(), glm::ivec2(1080, 1440));
    }

    resolution.OriginalResolution();
    Step();
    for (const glm::ivec2 size : {glm::ivec2(1440, 1920), {2160, 2880}}) {
        Screen::SetNativeSize(size);
        EXPECT_EQ(Screen::Size(), size);
    }
}

struct FetchedProfiles : RestoredRenderState, ClientFixture
{
    static std::string ActiveId() { return RenderProfileManager::GetActiveProfile()->id; }

    void FetchAgain()
    {
        bool answered = false;
        RenderProfileManager& manager = RenderProfileManager::Instance();
        manager.StartRoutine(manager.FetchActiveProfile([&] { answered = true; }));
        ASSERT_TRUE(Await([&] { return answered; }));
    }
};

TEST_F(FetchedProfiles, ComeFromTheServerOrAGuessAndKeepThePlayersLevel)
{
    Answer("/user/getDeviceProfile", R"({"result":{"_id":"Mid","postfx_shadows":true}})",
           {R"({"result":null})", ErrorReply(400), R"({"result":{"_id":"Mid"}})"});
    auto& manager = world.Create("Core").Add<RenderProfileManager>();
    Pass(1);
    EXPECT_EQ(RenderProfileManager::GetActiveProfile(), nullptr);
    LogIn();
    ASSERT_TRUE(Await([&] { return manager.IsSetupComplete(); }));
    EXPECT_EQ(ActiveId(), "Mid");
    EXPECT_TRUE(ShaderGlobals::Instance().keywords.Has("SHADOWS_ON"));
    EXPECT_THAT(std::string(LastRequest("/user/getDeviceProfile").target()), testing::HasSubstr("pixels=438750"));

    for (int failure = 0; failure < 2; ++failure) {
        FetchAgain();
        EXPECT_EQ(ActiveId(), RenderProfile::BestGuess().id);
    }
    EXPECT_EQ(display.Messages(), "");

    preferences.SetInt(PlayerGFXLevel::PREFERENCE_KEY, 0);
    FetchAgain();
    EXPECT_EQ(ActiveId(), "Lowest (Local)");
    manager.ResetToServerProfile();
    EXPECT_EQ(ActiveId(), "Mid");
}

TEST_F(FetchedProfiles, ASlowPeriodIsReportedOnlyFromAWholeOneOfBattle)
{
    using Tzor::Trevane::GameModeType;
    LogIn();
    tables.Edit([](auto& edited) { edited.telemetry.items.emplace_back(); });
    auto& stats = world.Create("Stats").Add<PerformanceStats>();
    auto& modes = world.Create("Modes").Add<Tzor::Trevane::GameModeManager>();

    modes.CurrentModeType = GameModeType::KrelMode;
    stats.SetAllowTelemetry(true);
    frameSeconds = 0.25;
    Pass(30.5);
    EXPECT_EQ(stats.last.fps, 0);

    modes.CurrentModeType = GameModeType::KrelMenuMode;
    Pass(30);
    EXPECT_EQ(stats.last.fps, 4);
    EXPECT_NEAR(stats.last.msFrame, 250, 1);
    EXPECT_TRUE(std::isinf(stats.last.msTick));

    modes.CurrentModeType = GameModeType::KrelMode;
    frameSeconds = 0.1;
    ASSERT_TRUE(Await([&] { return !Seen("/analytics").empty(); }));
    EXPECT_EQ(LastRequest("/analytics").body(), R"({"eventType":"LOW_FPS","e_object":"10"})");
}

TEST(DeviceProfiles, OfTheLocalServerFollowGraphicsAndMemory)
{
    Tzor::Server::GameServer server{{.contentFolder = SourcePath("content")}};
    ASSERT_EQ(server.Start(), "");
    PlainClient client(server);
    const std::pair<const char*, int> cases[] = {{"gpu=llvmpipe%20(LLVM)&ram=16000", 2},
                                                 {"gpu=GeForce&ram=16000", 5},
                                                 {"gpu=GeForce&ram=2048", 3},
                                                 {"gpu=Chip&ram=256", 0}};
    for (const auto& [query, level] : cases) {
        const auto reply = client.Get(std::string("/user/getDeviceProfile?") + query);
        const RenderProfile profile{Json::Read<Tzor::Client::Model::RenderProfile>(reply.result)};
        EXPECT_EQ(PlayerGFXLevel::GetGFXLevelFromProfile(&profile), level) << query;
    }
}

} // namespace
