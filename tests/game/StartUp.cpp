/*
 * Opens the game and follows it from the splash to the start page, to the error sheet or to its
 * end. Most tests use `OpenedGame`; those about a waiting start and a second copy use `TestGame`,
 * as they must prepare something before they call `OpenGame` themselves. Which start steps ran,
 * and in what order, is read from the log lines that begin with "start: ". Language, screen size
 * and content are fixed at construction, so each case in a loop opens a new game.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include <filesystem>
#include <fstream>

#include "game/app/Start.h"
#include "game/app/StartGame.h"
#include "game/foundation/start/StartError.h"
#include "game/foundation/start/StartSteps.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Error.h"
#include "runtime/device/AppLife.h"
#include "runtime/text/TextLayout.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiText.h"
#include "tests/game/OpenedGame.h"

namespace fs = std::filesystem;

TEST(StartUp, EachStepComesAfterWhatItReads) {
    OpenedGame game;
    game.ReachStartPage();
    std::vector<std::string> told;
    for (const auto& line : game.Log().Lines())
        if (line.text.starts_with("start: ")) told.push_back(line.text.substr(7));

    // Each pair reads: the first step must have run before the second.
    const std::pair<const char*, const char*> needs[] = {
        {"Common::ViewManager::Init", "Common::Connection::AddListener"},
        {"Common::ResourcesManager::SetRemoteAssetBundleLoader", "PZ::GameData::Init"},
        {"LoadLevelData::InitFlatBuffCache", "PZ::GameData::Init"},
        {"PZ::GameData::Init", "TeamAvatarHelper::Initialize"},
        {"PZ::GameData::Init", "StringLoader::Init"},
        {"StringLoader::Init", "PZ::GameDataEffective::SetupForSeason"},
    };
    for (auto [first, then] : needs) {
        // Needed beside the comparison below: for a step that never ran `find` returns the end,
        // which counts as later than any other, so a missing `then` would pass there.
        EXPECT_EQ(std::ranges::count(told, then), 1) << then;
        EXPECT_LT(std::ranges::find(told, first), std::ranges::find(told, then))
            << first << " before " << then;
    }
    // The name is misspelt on purpose: a step that no list knows must throw instead of being
    // quietly left out.
    EXPECT_THROW(Common::StartSteps::Provide("StringLoader::Innit", [] {}), rt::Error);
}

TEST(StartUp, RunsEveryStepOnceInTheStyleThatHasThemAll) {
    using Steps = Common::StartSteps;
    OpenedGame game;
    // Chosen before the first frame is stepped, because the style decides which of the steps run.
    ChooseOtherStyle();
    ASSERT_TRUE(
        game.WaitUntil([&] { return game.Log().Count("start: PZ::GameDataEffective::SetupForSeason") > 0; }));
    const std::span<const char* const> lists[] = {Steps::Boot, Steps::Screen, Steps::Features,
                                                  Steps::OtherStyle, Steps::FirstScene};
    for (const auto list : lists)
        for (const char* step : list) EXPECT_EQ(game.Log().Count(std::string("start: ") + step), 1) << step;
    // These steps aren't among the lists counted above; they are run by hand only to see that none
    // throws.
    EXPECT_NO_THROW(Steps::Run(Steps::Quit));
}

TEST(StartUp, SpeaksTheDevicesLanguage) {
    struct Case {
        const char* language;
        const char* button;
    };
    // The last tag stands for a language that the game doesn't have, and falls back to the English
    // text.
    const Case cases[] = {
        {"en-US", "Kick off"},   {"pt-BR", "Pontapé inicial"}, {"th", "เริ่มเตะ"},
        {"ar", "ابدأ المباراة"}, {"xx-YY", "Kick off"},
    };
    for (auto [language, button] : cases) {
        SCOPED_TRACE(language);
        OpenedGame game({.language = language});
        game.ReachStartPage();
        EXPECT_EQ(game.TextOf("StartPage/Kick off"), button);
        // Every letter has a picture: the fonts know the script.
        const auto* label = game.Find("StartPage/Kick off").GetBelow<rt::UiText>();
        // Glyph 0 is what a font gives for a character that it lacks.
        for (const rt::TextLayout::Glyph& glyph : label->LaidOut().Glyphs()) EXPECT_NE(glyph.id, 0u);
        game.Wait(3);
        game.Picture(std::string("start_") + language);
    }
}

TEST(StartUp, FillsEveryScreen) {
    // Tall, wide and nearly square screens, so that a layout that fits one shape only is found
    // out.
    for (const auto& [width, height] :
         {std::pair{1080, 2400}, {1242, 2208}, {1920, 1080}, {547, 972}, {1536, 2048}}) {
        SCOPED_TRACE(rt::Format("{0} x {1}", width, height));
        OpenedGame game({.width = width, .height = height});
        game.ReachStartPage();
        game.Wait(1);
        const rt::Rect screen{0, 0, rt::Canvas::ScreenSize().x, rt::Canvas::ScreenSize().y};
        const auto area = [&](const char* path) {
            // Corners 0 and 2 lie opposite each other, so their difference is the width and height
            // of the box.
            const auto corners = rt::UiBox::Of(game.Find(path)).WorldCorners();
            return rt::Rect{corners[0].x, corners[0].y, corners[2].x - corners[0].x,
                            corners[2].y - corners[0].y};
        };
        for (const char* path : {"StartPage/Kick off", "StartPage/Top/Logo"}) {
            const rt::Rect part = area(path);
            EXPECT_GE(part.x, 0) << path;
            EXPECT_GE(part.y, 0) << path;
            EXPECT_LE(part.Right(), screen.width) << path;
            EXPECT_LE(part.Top(), screen.height) << path;
        }
        const rt::Rect poster = area("StartPage/Poster");
        // The poster has to cover the screen: the larger of x and y being at most 0 means that
        // both are, and the checks below ask the same of the far edges.
        EXPECT_LE(std::max(poster.x, poster.y), 0);
        EXPECT_GE(poster.Right(), screen.width);
        EXPECT_GE(poster.Top(), screen.height);
        game.Picture(rt::Format("screen_{0}x{1}", width, height));
    }
}

TEST(StartUp, ShowsItsPictureWhileTheLastGameEnds) {
    TestGame game;
    rt::Folders::SetData(BUILD_DIR "/content");
    bool hasEnded = false;
    // Has to be set before `OpenGame`, which then holds the start back until the function returns
    // true.
    StartGame::WaitFor([&] { return hasEnded; });
    OpenGame();
    game.Wait(3);
    EXPECT_TRUE(game.Find("Splash/Poster").IsActive());
    // An empty list means that nothing has been written to the game's folder while it waits.
    EXPECT_EQ(rt::Files::List(game.Folder()), std::vector<std::string>{}) << "they are still the other's";
    hasEnded = true;
    EXPECT_TRUE(game.WaitUntil([] { return rt::Scenes::Find(ScenePath::Start); }));
}

/// The texts are read early for it, and nothing else of the game starts.
TEST(StartUp, ASecondCopySaysSoInTheDesktopsLanguage) {
    for (const auto& [language, title, reason] :
         {std::tuple{"en", "The game cannot start", "The game is already running in another window."},
          {"de", "Das Spiel startet nicht", "Das Spiel läuft schon in einem anderen Fenster."}}) {
        TestGame game;
        rt::Folders::SetData(BUILD_DIR "/content");
        rt::Profile::Current().languageName = rt::Profile::Current().languageTag = language;
        rt::Folders::SupplySave(game.Folder());
        // Plays the first copy: it holds the lock on the folder while `OpenGame` runs, and lets go
        // at the end of the loop's round, before the next language.
        const SaveFile::Lock firstCopy({game.Folder(), game.Folder()});
        // The log line is in English in both rounds; only the sheet is translated.
        game.ExpectError("the game cannot start: The game is already running in another window.");
        OpenGame();
        game.Wait(3);
        EXPECT_EQ(game.Find("StartError/Sheet/Title").Get<rt::UiText>()->Text(), title);
        EXPECT_EQ(game.Find("StartError/Sheet/Reason").Get<rt::UiText>()->Text(), reason);
    }
}

TEST(StartUp, BrokenTableEndsInAMessage) {
    struct Case {
        const char* file;
        const char* text;   // null: the file is missing
        const char* told;
    };
    const Case cases[] = {
        {"gamedata/B/scenes.csv", nullptr, "scenes.csv"},
        {"gamedata/B/seasons.csv", "header\nx,Club\n", "seasons.csv"},
        {"ui_string.csv", "", "ui_string.csv"},
        {"../../../data/res.dat", nullptr, "data/res.dat"},   // the match engine's
        {"../../../data/res.dat", "rubbish", "data/res.dat is damaged"},
    };
    for (auto [file, text, told] : cases) {
        SCOPED_TRACE(file);
        const rt::TemporaryFolder own;
        const fs::path content = own.path;
        // A copy for each case, as files are removed and overwritten below and the built content
        // serves the other tests.
        fs::copy(BUILD_DIR "/content", content, fs::copy_options::recursive);
        fs::remove(content / "bundles/tables.package");   // it would answer before the loose files
        // The paths with "../" climb out of Assets/GameData/excels again: "../../../data/res.dat"
        // ends up as data/res.dat in the content folder.
        const fs::path table = content / "Assets/GameData/excels" / file;
        fs::remove(table);
        // Null leaves the file missing, while an empty text creates an empty file, which is a case
        // of its own.
        if (text) std::ofstream(table) << text;

        OpenedGame game({.content = content});
        game.ExpectError(told);
        ASSERT_TRUE(game.Reach("StartError"));
        // The sheet must name the file at fault, so that the player's report is of use.
        EXPECT_NE(game.TextOf("StartError/Sheet/Reason").find(told), std::string::npos)
            << game.TextOf("StartError/Sheet/Reason");
        EXPECT_EQ(game.Log().Count("the game cannot start"), 1);
        game.Step();
        game.Picture("broken_table");
        game.Click("StartError/Sheet/Quit");
        game.Step();
        EXPECT_TRUE(rt::AppLife::HasEnded());
        // The error is kept after it was shown, and asking for it again still throws.
        EXPECT_THROW(Common::ThrowStartError(), rt::Error);
    }
}

TEST(StartUp, EscapeAsksBeforeTheGameEnds) {
    OpenedGame game;
    game.ReachStartPage();
    game.Wait(1);
    Common::ViewManager& windows = Common::ViewManager::Instance();
    game.PressBack();
    EXPECT_EQ(windows.CurrentWindowId(), Common::WindowID::Win_ExitGameSimple);
    game.Wait(0.5);
    game.Picture("exit");
    // A second press closes the question and leaves the game running, with no window open.
    game.PressBack();
    EXPECT_EQ(windows.WindowCount(), 0);
    game.Wait(1);

    game.PressBack();
    game.Wait(0.5);
    // In this window the button at the node "No" is the one that ends the game.
    game.Click("UIRoot/UICanvas/WinRoot/ExitGameSimple/Sheet/No");
    game.Step();
    EXPECT_TRUE(rt::AppLife::HasEnded());
}
