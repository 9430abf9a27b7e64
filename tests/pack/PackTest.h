/*
 * Provides the fixture on which the packing tests are built. A test calls `Write` as often as it
 * likes, then `Pack`, and afterwards loads from `assets`; `Packed` does all of this for a single
 * template.
 */
#pragma once
// A small content folder that a test writes, packs and loads from.

#include "assets/AssetLibrary.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "pack/Packer.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Pack {

struct PackTest : testing::Test
{
    // Declared first and so destroyed last, after the library that was opened on it.
    Tzor::Trevane::TemporaryFolder folder;
    Engine::World world;
    // Empty until the first `Pack`, so nothing can be loaded before that.
    std::optional<Engine::AssetLibrary> assets;

    // Each test starts with these words and colours. A word's `main` is the field that a bare
    // value goes to, so `image: dot` sets the sprite. A test may replace either file as a whole.
    PackTest()
    {
        Write("words.yaml", "image: {component: Engine::Image, main: sprite}\n"
                            "row: {component: Engine::RowLayout, main: spacing}\n"
                            "play: {component: Engine::ClipPlayer, main: clip}\n");
        Write("theme.yaml", "colors: {amber_top: '#ffd968', amber: amber_top, moss_top: '#00ff00'}\n"
                            "styles: {warm: {color: amber, grey: 0}, dull: {style: warm, color: '#000'}}\n");
    }

    void Write(const std::string& file, const std::string& text) const
    {
        Engine::ReplaceFile(folder.path / "content" / file, text);
    }

    void WriteSquare(const std::string& file, const std::string& attributes = "", const std::string& fill = "red") const
    {
        Write(file, fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 10 10" {}>)"
                                "\n"
                                R"(<rect width="10" height="10" fill="{}"/></svg>)",
                                attributes, fill));
    }

    // Closes the old library before its folder is packed over and opens a new one afterwards, so
    // assets have to be loaded again after each call. The cache folder stays, which lets a second
    // call in the same test skip unchanged work.
    Outcome Pack()
    {
        assets.reset();
        const Outcome outcome = PackContent({folder.path / "content", folder.path / "assets", folder.path / "cache"});
        assets.emplace(folder.path / "assets");
        return outcome;
    }

    // Packs a template with this description, which must have no mistakes, and returns its root.
    Engine::SceneObject& Packed(const std::string& description)
    {
        Write("ui_bundle/Test.yaml", description);
        // An EXPECT, since googletest's ASSERT macros can't be used in a function that returns a
        // value.
        EXPECT_THAT(Pack().mistakes, testing::IsEmpty()) << description;
        return Root("ui_bundle/test.prefab");
    }

    // Throws if the template is missing, which googletest reports as a failure of the test.
    Engine::SceneObject& Root(std::string_view id)
    {
        const auto loaded = assets->Load<Engine::Template>(id);
        if (!loaded)
            throw std::runtime_error(fmt::format("{} wasn't packed", id));
        return loaded->Root();
    }
};

} // namespace Pack
