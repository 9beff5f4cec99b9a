/*
 * Runs small content builds over text files in a game folder and checks which steps are repeated,
 * what outlasts a failure and what makes a build fail. Letter steps turn the sources into
 * capitals, and a list step joins their results into one file that the tests read back. The shared
 * count `letters` tells how many letter steps have run since it was last zeroed.
 */
#include "tools/contentc/frame/Build.h"

#include <gtest/gtest.h>

#include <csignal>
#include <thread>

#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "tests/TestGame.h"

namespace {

int letters = 0;

/// Writes each text in capitals, and a list of what there is.
void DeclareLetters(content::Build& build) {
    // One step per source, so a change in one file leaves the steps of the others alone.
    for (const std::string& source : build.Sources().List("assets", ".txt"))
        build.Add(source, "", [source](content::Job& job) {
            // Counted before anything can throw, so a step that fails is counted too.
            ++letters;
            std::string text = job.Read(source);
            if (text == "bad") throw rt::DataError(source, 7, "size", "no number");
            if (text == "plain") job.Warn(source, "a default stands in");
            for (char& letter : text) letter = char(std::toupper(letter));
            // Keeps what follows the last slash: assets/a.txt becomes Letters/a.txt.
            job.Write("Letters/" + source.substr(source.rfind('/') + 1), text);
        });
}
void DeclareList(content::Build& build) {
    build.Add("list", "", [](content::Job& job) {
        std::string list;
        // Entries end in a space, the last one too: a.txt holding A gives "Letters/a.txtA ".
        for (const std::string& path : job.ListBuilt("Letters")) list += path + job.ReadBuilt(path) + ' ';
        job.Write("list", list);
    });
}
void DeclareTwice(content::Build& build) {
    build.Add("twice", "", [](content::Job& job) { job.Write("list", "mine"); });
}

class ContentBuild : public testing::Test {
protected:
    void Source(const std::string& name, const std::string& text) {
        ASSERT_TRUE(rt::Files::Write(game.Folder() + "/assets/" + name, text));
    }
    bool Run(bool isFinal = false) {
        letters = 0;
        content::BuildOptions options{
            .source = game.Folder(), .output = game.Folder() + "/out", .isFinal = isFinal};
        options.threads = 1;   // `letters` counts without a lock
        return content::Build(options, kinds).Run();
    }
    std::string List() { return rt::Files::Read(game.Folder() + "/out/list").value_or("none"); }

    TestGame game;
    std::vector<content::Kind> kinds = {{"letters", DeclareLetters}, {"list", DeclareList}};
};

}   // namespace

TEST_F(ContentBuild, RepeatsOnlyWhatHasChanged) {
    Source("a.txt", "a");
    Source("b.txt", "b");
    EXPECT_TRUE(Run());
    EXPECT_EQ(letters, 2);
    EXPECT_TRUE(Run());
    EXPECT_EQ(letters, 0);

    Source("b.txt", "c");
    EXPECT_TRUE(Run());
    EXPECT_EQ(letters, 1);
    EXPECT_EQ(List(), "Letters/a.txtA Letters/b.txtC ");

    // The source of a.txt is unchanged, but its result is gone and must be made anew; b.txt loses
    // its source, so its result must leave the list.
    rt::Files::Delete(game.Folder() + "/out/Letters/a.txt");   // by somebody else
    rt::Files::Delete(game.Folder() + "/assets/b.txt");
    EXPECT_TRUE(Run());
    EXPECT_EQ(List(), "Letters/a.txtA ");
}

TEST_F(ContentBuild, AnErrorNamesItsPlaceAndLeavesTheOthersAlone) {
    Source("a.txt", "a");
    Source("b.txt", "b");
    EXPECT_TRUE(Run());
    Source("a.txt", "bad");
    Source("b.txt", "c");
    testing::internal::CaptureStderr();
    EXPECT_FALSE(Run());
    const std::string told = testing::internal::GetCapturedStderr();
    EXPECT_NE(told.find("assets/a.txt"), std::string::npos) << told;
    EXPECT_NE(told.find("7"), std::string::npos) << told;
    // The list step ran despite the error: A is from the first build, C from this one.
    EXPECT_EQ(List(), "Letters/a.txtA Letters/b.txtC ");   // the last good one

    EXPECT_FALSE(Run());   // and it stays an error
}

TEST_F(ContentBuild, WarningsStopTheFinalBuildAlsoWhenNothingIsRepeated) {
    Source("a.txt", "plain");
    EXPECT_TRUE(Run());
    // The letter step is not run again, so its warning has to be remembered from the build before.
    EXPECT_FALSE(Run(true));
    EXPECT_EQ(letters, 0);
}

TEST_F(ContentBuild, TwoAtOnceDoTheWorkOnce) {
    for (int file = 0; file < 50; ++file) Source(std::to_string(file) + ".txt", "a");
    {
        // Builds directly, because Run() would zero the count while the other thread is at work.
        const content::BuildOptions options{
            .source = game.Folder(), .output = game.Folder() + "/out", .threads = 1};
        const auto run = [&] { EXPECT_TRUE(content::Build(options, kinds).Run()); };
        letters = 0;
        // Joined at the end of the block, so the count is read when both builds are over.
        const std::jthread other(run);
        run();
    }
    EXPECT_EQ(letters, 50);
}

TEST_F(ContentBuild, AKilledOneGoesOnWhereItWas) {
    Source("a.txt", "a");
    Source("b.txt", "b");
    kinds.push_back({"killed", [](content::Build& build) {
                         build.Add("now", "", [](content::Job&) { std::raise(SIGKILL); });
                     }});
    // The build dies in a child process: its count is lost to this one, but its files stay for the
    // next run.
    EXPECT_EXIT(Run(), testing::KilledBySignal(SIGKILL), "");
    // Otherwise the next Run() would kill the test itself.
    kinds.pop_back();
    EXPECT_TRUE(Run());
    EXPECT_EQ(letters, 0);
    EXPECT_EQ(List(), "Letters/a.txtA Letters/b.txtB ");
}

TEST_F(ContentBuild, NoTwoStepsWriteOneFile) {
    kinds.push_back({"twice", DeclareTwice});
    EXPECT_FALSE(Run());
    EXPECT_FALSE(Run());
}

TEST_F(ContentBuild, ChangedCodeRepeatsItsOwnKind) {
    const auto code = [&](const std::string& file, const std::string& text) {
        ASSERT_TRUE(rt::Files::Write(game.Folder() + "/" + file, text));
    };
    Source("a.txt", "a");
    // The letters kind reaches lib/Capitals.cpp only by way of the header it includes; nothing
    // here leads to lib/Other.cpp.
    code("tools/contentc/letters/Letters.cpp", "#include \"lib/Capitals.h\"\n");
    code("lib/Capitals.h", "");
    code("lib/Capitals.cpp", "v1");
    code("lib/Other.cpp", "v1");
    EXPECT_TRUE(Run());
    for (const auto& [file, repeated] : {std::pair{"lib/Other.cpp", 0}, {"lib/Capitals.cpp", 1}}) {
        code(file, "v2");
        EXPECT_TRUE(Run());
        EXPECT_EQ(letters, repeated) << file;
    }
}
