#pragma once
// An asset manager whose bundles are in a folder of their own, where the test writes them.

#include "assets/AssetId.h"
#include "assets/AssetManager.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <zip.h>

struct AssetScene : testing::Test
{
    Tzor::Trevane::TemporaryFolder folder;
    Engine::ManualClock clock;
    Engine::AssetLibrary library{folder.path};
    Engine::World world;
    Tzor::AssetManager& manager = world.Create("Core").Add<Tzor::AssetManager>();
    std::vector<std::string> errors;
    Engine::LogSink previousSink =
        Engine::SetLogSink([this](Engine::LogLevel, std::string_view text) { errors.emplace_back(text); });

    AssetScene() { manager.Object().keptAcrossScenes = true; }
    ~AssetScene() override { Engine::SetLogSink(previousSink); }

    void WriteBundle(const std::string& file, const std::map<std::string, std::string>& assets) const
    {
        std::filesystem::create_directories(folder.path / "Bundles");
        zip_t* archive = zip_open((folder.path / file).c_str(), ZIP_CREATE, nullptr);
        for (const auto& [id, bytes] : assets) {
            const zip_int64_t index = zip_file_add(archive, (std::string(Engine::BUNDLE_ENTRY_PREFIX) + id).c_str(),
                                                   zip_source_buffer(archive, bytes.data(), bytes.size(), 0), 0);
            zip_set_file_compression(archive, index, ZIP_CM_STORE, 0);
        }
        zip_close(archive);
    }

    void WriteScene(const std::string& name) const
    {
        WriteBundle("Bundles/" + name + "_bundle",
                    {{name + "_bundle/" + name + ".scene", R"({"children": [{"name": ")" + name + "\"}]}"}});
    }

    void Frames(int count)
    {
        for (int i = 0; i < count; ++i) {
            clock.Advance(0.02);
            world.Step();
        }
    }

    // Returns the callback's result, and the names of the scene's roots.
    std::string LoadScene(const std::string& id)
    {
        std::string outcome;
        manager.LoadScene(id, [&](bool loaded) { outcome += loaded ? "loaded:" : "failed:"; });
        Frames(12);
        for (const Engine::SceneObject* root : world.Roots())
            outcome += root == &manager.Object() ? "" : ' ' + root->name;
        return outcome;
    }
};
