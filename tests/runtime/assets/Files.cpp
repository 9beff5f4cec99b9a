/*
 * Checks the file helpers on a real folder, each time for what must not happen: a text that
 * changes the meaning of a path, a deletion that follows a link, a failed write that harms the old
 * file.
 */
#include "runtime/assets/Files.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "tests/TestGame.h"

TEST(Files, TextsFromOutsideMayBePartsOfPathsOnlyWhenHarmless) {
    struct Case {
        const char* part;
        bool isSafe;
    };
    // An empty text passes, but two dots are refused even inside a name, as in "a..b".
    const Case cases[] = {
        {"_plan2", true}, {"levels 7.csv", true}, {"", true},      {"../save", false}, {"a..b", false},
        {"/etc", false},  {"a/b", false},         {"a\\b", false}, {"C:x", false},     {"line\nbreak", false},
    };
    for (auto [part, isSafe] : cases) EXPECT_EQ(rt::Files::IsSafePart(part), isSafe) << part;
}

TEST(Files, DeletingAFolderLeavesWhatALinkInItPointsTo) {
    TestGame game;
    const std::string folder = game.Folder() + "/doomed", outside = game.Folder() + "/outside/kept";
    ASSERT_TRUE(rt::Files::Write(folder + "/a", "x") && rt::Files::Write(outside, "x"));
    // A deletion that walked through this link would also remove outside/kept.
    std::filesystem::create_directory_symlink(game.Folder() + "/outside", folder + "/link");

    EXPECT_TRUE(rt::Files::DeleteTree(folder));

    EXPECT_FALSE(rt::Files::Exists(folder));
    EXPECT_TRUE(rt::Files::Exists(outside));
}

TEST(Files, AWriteThatFailsLeavesTheOldContentAndNoRubbish) {
    TestGame game;
    game.ExpectError("cannot write");
    const std::string folder = game.Folder() + "/full", file = folder + "/save";
    ASSERT_TRUE(rt::Files::Write(file, "old"));
    // A folder now has the name of the file that Write fills first, so the write fails before the
    // old content is touched.
    std::filesystem::create_directory(rt::Files::Unfinished(file));   // nothing can be written there

    EXPECT_FALSE(rt::Files::Write(file, "new"));

    EXPECT_EQ(rt::Files::Read(file), "old");
    EXPECT_EQ(rt::Files::List(folder), std::vector<std::string>{file});
    EXPECT_EQ(game.Log().Count("cannot write"), 1);
}
