/*
 * Films a small offscreen game, then reads the finished file back and checks its pictures, length,
 * name and leftovers. FilmedScreen joins the parts: Run brightens the camera's green and steps the
 * game, so the green of a picture tells when it was taken, while Start and Stop wait for the
 * recorder's answer. The order is Start, Run, Stop, and the film can be read once Stop has given
 * its path. Two tests go below the recorder, to the film writer and to the lookup of the videos
 * folder.
 */
#include "runtime/services/Recorder.h"

#include <gmock/gmock.h>
#include <signal.h>
#include <sys/resource.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <optional>

#include "runtime/assets/Files.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiImage.h"
#include "runtime/video/Film.h"
#include "runtime/video/FilmLoop.h"
#include "tests/TestGame.h"

namespace {

/// A screen that turns from black to green within a second, and a recorder for it.
struct FilmedScreen {
    FilmedScreen() {
        rt::Recorder::SetUpVideo({.width = 90, .height = 160, .bitRate = 400'000, .frameRate = 30});
        camera.background = {0, 0, 0};
    }
    // Green grows by the game time of each frame, so one second takes it from black to full at any
    // rate: 12 steps of 1/12 or 120 steps of 1/120.
    void Run(int frames, double seconds) {
        for (int frame = 0; frame < frames; ++frame) {
            camera.background.g += static_cast<float>(seconds);
            game.Step(1, seconds);
        }
    }
    rt::ServiceReply Keep() {
        return [this](const rt::ServiceAnswer& given) { answer = given; };
    }
    std::string Start() {
        rt::Recorder::Start("Redmoor - Westhaven", Keep());
        // The exchange leaves the answer empty. Otherwise Stop would find this old result and
        // return before its own had come.
        return game.WaitUntil([this] { return !answer.result.empty(); }) ? std::exchange(answer, {}).result
                                                                         : "nothing";
    }
    /// The file, or what else is answered.
    std::string Stop() {
        rt::Recorder::Stop(Keep());
        return game.WaitUntil([this] { return !answer.result.empty(); }) ? answer.Text("path", answer.result)
                                                                         : "nothing";
    }

    // Declared before the game, so it is made first and destroyed last. Its 91 x 161 pixels differ
    // from the film's 90 x 160, which shows that the film keeps the size from SetUpVideo.
    const std::unique_ptr<rt::Gpu> gpu = rt::Gpu::Offscreen(91, 161);
    TestGame game;
    rt::Camera& camera = game.Add<rt::Camera>();
    rt::ServiceAnswer answer;
};

/// While it lives, no file of this process can grow: what a full disk does to a film.
struct SmallFiles {
    SmallFiles() {
        getrlimit(RLIMIT_FSIZE, &before);
        // Only the soft limit is lowered, since an unprivileged process could not raise the hard
        // one again. A write past the limit also raises SIGXFSZ, which would end the process; with
        // the signal ignored the write merely fails.
        const rlimit small{1000, before.rlim_max};
        signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &small);
    }
    ~SmallFiles() { setrlimit(RLIMIT_FSIZE, &before); }
    rlimit before{};
};

struct Watched {
    int pictures = 0, width = 0, height = 0;
    double length = 0;
    std::vector<int> greens;   // in the middle of each picture
};

Watched Watch(const std::string& path) {
    const auto film = rt::Films::Read(path);
    Watched seen{.length = film->Length()};
    // A picture without pixels marks the end of the film.
    for (auto picture = film->Next(); !picture.image.pixels.empty(); picture = film->Next()) {
        ++seen.pictures;
        seen.width = picture.image.width, seen.height = picture.image.height;
        seen.greens.push_back(picture.image.Pixel(seen.width / 2, seen.height / 2).g);
    }
    return seen;
}

}   // namespace

TEST(Recorder, FilmsAtTheSpeedOfTheGameWhateverTheFrameRate) {
    for (const int rate : {120, 60, 12}) {
        SCOPED_TRACE(rate);
        FilmedScreen screen;
        ASSERT_EQ(screen.Start(), "started");
        screen.Run(rate, 1.0 / rate);
        const std::string path = screen.Stop();
        EXPECT_THAT(path, testing::EndsWith("/videos/Goalrush/2026-06-01 12.00.00 Redmoor - Westhaven.mp4"));
        const Watched seen = Watch(path);
        EXPECT_EQ(std::pair(seen.width, seen.height), std::pair(90, 160));
        // The film takes at most 30 pictures a second and invents none for a slow game: 120 and 60
        // frames both give 31 pictures, 12 frames give 13.
        EXPECT_EQ(seen.pictures, std::min(rate, 30) + 1) << "the first as well";
        EXPECT_NEAR(seen.length, 1, 0.1);
        EXPECT_TRUE(std::ranges::is_sorted(seen.greens));
        EXPECT_NEAR(seen.greens.back(), 255, 25);
        EXPECT_LT(seen.greens.front(), 40);
    }
}

TEST(Recorder, FilmsTheInterfaceButNotTheSignThatItFilms) {
    FilmedScreen screen;
    rt::Object& canvas = rt::Object::Create("canvas");
    canvas.Add<rt::UiBox>();
    canvas.Add<rt::Canvas>();
    for (const float left : {0.f, 0.5f}) {
        rt::Object& half = rt::Object::Create("half", canvas);
        auto& box = half.Add<rt::UiBox>();
        // With no size beyond its anchors, a half covers 45.5 of the 91 columns. Column 20
        // therefore lies in the filmed half and column 70 in the one that carries UiUnfilmed.
        box.SetAnchors({left, 0}, {left + 0.5f, 1});
        box.SetSizeDelta({});
        half.Add<rt::UiImage>();
        if (left > 0) half.Add<rt::UiUnfilmed>();
    }
    ASSERT_EQ(screen.Start(), "started");
    screen.Run(10, 1.0 / 30);
    const rt::Image shown = *screen.gpu->Screen().Read();
    const rt::Image filmed = rt::Films::Read(screen.Stop())->Next().image;
    EXPECT_GT(shown.Pixel(20, 80).r, 240);
    EXPECT_GT(shown.Pixel(70, 80).r, 240);
    EXPECT_GT(filmed.Pixel(20, 80).r, 240);
    EXPECT_LT(filmed.Pixel(70, 80).r, 15);
}

TEST(Recorder, ItsFilmIsPlayedRoundAndRound) {
    FilmedScreen screen;
    ASSERT_EQ(screen.Start(), "started");
    screen.Run(30, 1.0 / 30);
    rt::FilmLoop loop(screen.Stop());
    std::vector<int> greens;
    // About fifty takes over 2.5 seconds pass the end of a one-second film twice. Green does not
    // fall within the film, so the two falls counted below are its two restarts.
    for (double seconds = 0; seconds < 2.5; seconds += 0.05) {
        screen.game.Step();
        if (const auto picture = loop.Take(seconds)) greens.push_back(picture->Pixel(45, 80).g);
    }
    EXPECT_GT(greens.size(), 45u);
    int falls = 0;
    for (size_t place = 1; place < greens.size(); ++place) falls += greens[place] < greens[place - 1];
    EXPECT_EQ(falls, 2);
}

TEST(Recorder, KeepsTheShapeOfAWindowThatChangesMeanwhile) {
    FilmedScreen screen;
    const std::string path = screen.game.Folder() + "/wide.mp4";
    const auto film = rt::Films::Write(path, {90, 160, 400'000, 30});
    // Upright and wide pictures both need 90 * 160 * 4 = 57600 bytes, so one buffer serves for
    // both, with RoomBehind more bytes after the pixels.
    const std::vector<uint8_t> white(160 * 90 * 4 + rt::FilmWriter::RoomBehind, 255);
    film->Add(white.data(), 90, 160, 0);
    film->Add(white.data(), 160, 90, 0.1);
    film->Finish();
    const auto seen = rt::Films::Read(path);
    seen->Next();
    const rt::Image wide = seen->Next().image;
    // Fitted into 90 columns, a 160 x 90 picture is 90 * 90 / 160 or about 51 rows high. It fills
    // roughly rows 55 to 105 and leaves black bars above and below.
    EXPECT_GT(wide.Pixel(2, 80).g, 240);
    EXPECT_LT(wide.Pixel(45, 10).g, 15);
    EXPECT_LT(wide.Pixel(45, 150).g, 15);
}

TEST(Recorder, LeavesNoHalfFile) {
    namespace fs = std::filesystem;
    struct Case {
        const char *what, *told;
    };
    for (const auto& [what, told] : {Case{"given up", ""},
                                     {"closed", ""},
                                     {"no room", "recorder.full"},
                                     {"no folder", "recorder.failed"}}) {
        SCOPED_TRACE(what);
        auto screen = std::make_unique<FilmedScreen>();
        const fs::path videos = screen->game.Folder() + "/videos", folder = videos / "Goalrush";
        fs::create_directories(folder);
        const std::string name = folder / "2026-06-01 12.00.00 Redmoor - Westhaven.mp4.part";
        // Declared after the screen, so the file limit is lifted again before the screen is torn
        // down.
        std::optional<SmallFiles> small;
        if (what == std::string_view("no room")) small.emplace();
        if (what == std::string_view("no folder")) {
            // A plain file under the folder's name keeps the folder from being made, so Start
            // already fails. With no room the start succeeds, and the failure shows at Stop.
            fs::remove(folder);
            std::ofstream(folder) << "a file in its place";
        }
        const std::string started = screen->Start();
        EXPECT_EQ(started, told == std::string_view("recorder.failed") ? "failed" : "started");
        screen->Run(30, 1.0 / 30);
        if (what == std::string_view("given up")) {
            EXPECT_TRUE(fs::exists(name));
            rt::Recorder::GiveUp();
        } else if (what == std::string_view("closed")) {
            rt::Frame::End();
        } else {
            EXPECT_EQ(screen->Stop(), "failed");
            EXPECT_EQ(rt::ServiceScript::Count(told), 1);
        }
        // In the last case the path is still a plain file, so is_directory has to be asked before
        // is_empty.
        EXPECT_TRUE(!fs::is_directory(folder) || fs::is_empty(folder));
    }
}

TEST(Recorder, FindsThePlayersFolderForVideos) {
    namespace fs = std::filesystem;
    TestGame game;
    const std::string home = game.Folder();
    fs::create_directories(home + "/Films");
    // Copied into a string at once, because setenv may invalidate what getenv has returned.
    const std::string oldHome = std::getenv("HOME") ? std::getenv("HOME") : "";
    setenv("HOME", home.c_str(), 1);
    setenv("XDG_CONFIG_HOME", home.c_str(), 1);
    rt::Frame::End();   // from now on the folders are the desktop's
    // A folder counts only if it exists: Films is there, Gone is not. $HOME stands for the home
    // folder, and a line that names just the home folder itself gives no folder for videos.
    for (const auto& [line, folder] : {std::pair<std::string, std::string>{"", ""},
                                       {"XDG_VIDEOS_DIR=\"$HOME/Films\"", home + "/Films"},
                                       {"XDG_VIDEOS_DIR=\"" + home + "/Films\"", home + "/Films"},
                                       {"XDG_VIDEOS_DIR=\"$HOME/Gone\"", ""},
                                       {"XDG_VIDEOS_DIR=\"$HOME/\"", ""}}) {
        // The temporary stream closes at the end of this statement, so the file is complete when
        // Videos reads it.
        std::ofstream(home + "/user-dirs.dirs") << "# made by the desktop\n" << line << "\n";
        EXPECT_EQ(rt::Folders::Videos(), folder) << line;
    }
    unsetenv("XDG_CONFIG_HOME");
    setenv("HOME", oldHome.c_str(), 1);
}
