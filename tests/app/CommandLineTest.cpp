/*
 * Starts the built programs through the shell and checks what a user would notice when they can't
 * work: the exit code and the words printed. Output and errors go into one file in a temporary
 * folder, which is read after the program has ended. The cases cover wrong arguments, missing or
 * damaged assets, and a missing display or an old graphics driver.
 */
#include "engine/device/FolderLock.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <fmt/format.h>
#include <sys/wait.h>

TEST(CommandLine, WhatCantWorkEndsAtOnceAndSaysWhy)
{
    const Tzor::Trevane::TemporaryFolder folder;
    // The test itself holds the folder's lock, so the client that is given this folder finds it in
    // use and ends with "another client".
    const Engine::FolderLock lock(folder.path);
    const std::filesystem::path output = folder.path / "output";
    for (const auto& [command, code, words] : std::vector<std::tuple<std::string, int, std::string>>{
             {"vortiglade --help", 0, "--language CODE"},
             {"vortiglade --version", 0, "vortiglade v"},
             {"vortiglade --data", 2, "--data: "},
             {"vortiglade --dev --vetran", 2, "--vetran"},
             {"vortiglade store", 2, "not expected: store"},
             {"vortiglade --server localhost:3000", 2, "http://"},
             {fmt::format("vortiglade --data {0} --account {0}/none", folder.path.string()), 2, "account"},
             {"vortiglade --data " + folder.path.string(), 1, "another client"},
             {"vortiglade-server --help", 0, "--store FILE"},
             {"vortiglade-server --store", 2, "--store: "},
             {"vortiglade-server --port 70000", 2, "--port"},
             {"vortiglade-server --world flat", 2, "flat"},
             {"vortiglade-server --veteran " + (folder.path / "none").string(), 2, "none"},
             {"vortiglade-server --address 0.0.0.0", 1, "certificate"}}) {
        const int status =
            std::system(fmt::format("{}/{} >{} 2>&1", Quoted(BuildPath("bin")), command, output.string()).c_str());
        // The status from std::system also tells how the process ended, so the exit code has to be
        // extracted before it is compared. Wrong arguments give 2, a start that fails for other
        // reasons gives 1.
        EXPECT_EQ(WEXITSTATUS(status), code) << command;
        EXPECT_NE(Tzor::Trevane::ReadFile(output).find(words), std::string::npos) << command;
    }
}

TEST(CommandLine, WithoutWhatItNeedsToShowAMessageItSaysSoHere)
{
    const Tzor::Trevane::TemporaryFolder folder;
    for (const char* name : {"bin", "assets/Bundles"})
        std::filesystem::create_directories(folder.path / name);
    // The program gets a folder of its own with links to the assets, so that assets can be taken
    // away without touching the build.
    std::filesystem::copy(BuildPath("bin/vortiglade"), folder.path / "bin");
    for (const std::string name : {"Resources", "Bundles/ui_bundle"})
        std::filesystem::create_symlink(BuildPath("assets/" + name), folder.path / "assets" / name);

    for (const std::string name : {"Resources", "Bundles/ui_bundle"})
        for (const bool isThere : {false, true}) {
            const auto file = folder.path / "assets" / name;
            // Removes only the link, not what it points to. Without this, the damaged text would
            // be written through the link into the build's own assets.
            std::filesystem::remove(file);
            if (isThere)
                Tzor::Trevane::WriteFile(file, "damaged");
            // If the program hangs, timeout ends it with code 124, which fails the check for 1.
            const int status = std::system(
                fmt::format("cd {} && timeout 60 bin/vortiglade --data data >output 2>&1", folder.path.string())
                    .c_str());
            EXPECT_EQ(WEXITSTATUS(status), 1) << name;
            EXPECT_NE(Tzor::Trevane::ReadFile(folder.path / "output").find("missing or damaged"), std::string::npos);
            std::filesystem::remove(file);
            // Puts the link back, so that in each round just one asset is missing or damaged.
            std::filesystem::create_symlink(BuildPath("assets/" + name), file);
        }
}

TEST(CommandLine, WithoutADisplayOrWithAnOldDriverItSaysSo)
{
    const Tzor::Trevane::TemporaryFolder folder;
    const std::filesystem::path output = folder.path / "output";
    // The first case hides every display from the program. In the second, SDL needs no display,
    // and Mesa is told to report OpenGL ES 2.0.
    for (const auto& [surroundings, words] :
         {std::pair{"env -u DISPLAY -u WAYLAND_DISPLAY -u SDL_VIDEODRIVER", "vortiglade: there is no display"},
          {"MESA_GLES_VERSION_OVERRIDE=2.0 SDL_VIDEODRIVER=offscreen", "vortiglade: the graphics driver is too old"}}) {
        const int status =
            std::system(fmt::format("{} timeout 60 {} --data {} >{} 2>&1", surroundings,
                                    Quoted(BuildPath("bin/vortiglade")), folder.path.string(), output.string())
                            .c_str());
        EXPECT_EQ(WEXITSTATUS(status), 1) << surroundings;
        EXPECT_NE(Tzor::Trevane::ReadFile(output).find(words), std::string::npos) << Tzor::Trevane::ReadFile(output);
    }
}
