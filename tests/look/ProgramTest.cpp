/*
 * Runs the vortiglade-look program as a user would and checks its exit code and output: for a good
 * call, an unknown asset, an unknown clip and a malformed option.
 */
#include "graphics/images/Picture.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <fmt/format.h>
#include <sys/wait.h>

TEST(LookProgram, DrawsSideBySideOrSaysWhatIsWrong)
{
    const Tzor::Trevane::TemporaryFolder folder;
    // Returns the exit code, a space and the joined output of both streams. The runs share one
    // folder and its file names, so a sheet must be read before the next run.
    const auto run = [&](const std::string& arguments) {
        const int status = std::system(fmt::format("{0} {1} --content {2} -o {3}/sheet.png > {3}/output 2>&1",
                                                   Quoted(BuildPath("bin/vortiglade-look")), arguments,
                                                   Quoted(SourcePath("content")), folder.path.string())
                                           .c_str());
        return fmt::format("{} {}", WEXITSTATUS(status), Tzor::Trevane::ReadFile(folder.path / "output"));
    };

    EXPECT_EQ(run("ConsentPopupDialogue --language en,de --width 200 --shape 1:2"),
              "0 ui_bundle/krel/windows/consentpopupdialogue.prefab\n");
    const auto sheet = Engine::Picture::Decode(Tzor::Trevane::ReadFile(folder.path / "sheet.png"));
    ASSERT_TRUE(sheet);
    // Two pictures of 200 and a gap of 6 make 406; the shape 1:2 makes 200 wide 400 high.
    EXPECT_EQ(std::pair(sheet->width, sheet->height), std::pair(406, 400));
    EXPECT_NE(sheet->Cut({0, 0, 200, 400}), sheet->Cut({206, 0, 200, 400})) << "the languages differ";

    EXPECT_EQ(run("ConsentPopupDialog"),
              "1 vortiglade-look: unknown asset \"ConsentPopupDialog\"; did you mean \"consentpopupdialogue\"?\n");
    EXPECT_TRUE(
        run("thornguard.glb --clip dance").starts_with("1 characters_bundle/troops/thornguard.glb: it has no clip"));
    EXPECT_TRUE(run("thornguard --turn left").starts_with("2 vortiglade-look: The value left is not an allowed value"));
}
