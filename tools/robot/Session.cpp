/*
 * Runs the whole game step by step on a clock of its own, and watches it after each step for
 * errors, standstill and pictures worth saving. The hand calls Step whenever it waits, so the
 * watching goes on during all it does. Open prepares clock, folders, device and server before it
 * starts the game, and Restart ends the game and opens it again at a later time. Faults found by
 * the watchers mostly go through Complain, which throws or, if the run is to go on, prints each
 * one once.
 */
#include "tools/robot/Session.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <string_view>
#include <thread>

#include "game/app/DirectMatch.h"
#include "game/app/Start.h"
#include "game/foundation/start/StartError.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/link/ServerAddress.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/core/LockStep.h"
#include "runtime/core/Random.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Profile.h"
#include "runtime/device/Screen.h"
#include "runtime/device/Window.h"
#include "runtime/draw/Image.h"
#include "runtime/draw/Presenter.h"
#include "runtime/draw/Quality.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "tools/common/wire/TestWire.h"
#include "tools/robot/Eyes.h"

namespace robot {

namespace {

constexpr int64_t firstDay = 1780315200000;   // noon of 1 June 2026
constexpr int64_t dayLength = 86400000;
constexpr double longestStill = 60;   // s
constexpr double settled = 0.9;       // s until a new window has its look

}   // namespace

Session::Session(Options given) : options(std::move(given)), hand([this] { Step(); }) {
    if (!options.pictures.empty()) std::filesystem::create_directories(options.pictures);
    // Drawing is set up only if an option needs it; otherwise `gpu` and `presenter` stay null, and
    // Step tests for that. With a window it draws there, else off the screen.
    if (!options.pictures.empty() || options.drawsEvery > 0 || options.leaps) {
        std::string whyNot;
        if (options.hasWindow)
            window = rt::Window::Open({.width = options.width, .height = options.height}, whyNot);
        if (options.hasWindow && !window) throw rt::Error("there is no window: " + whyNot);
        gpu =
            window ? rt::Gpu::ForWindow(window->Handle()) : rt::Gpu::Offscreen(options.width, options.height);
        if (!gpu) throw rt::Error("no driver to draw pictures with");
        presenter = std::make_unique<rt::Presenter>(*gpu);
    }
    if (!options.views.empty()) measures.emplace(options.views, NotedWindow{options.width, options.height});
    if (!options.lines.empty()) lines.emplace(options.lines);
    hand.tapsAgain = options.tapsAgain;
    hand.tapsAgainAfter = options.tapsAgainAfter;
    hand.insistsAfter = options.insistsAfter;
    if (options.flashes) flashes.emplace();
    if (options.leaps) leaps.emplace();
    if (!options.sound.empty()) {
        ear.emplace(options.sound);
        LeaveAlone({"Music", "Sound"});   // the switches
    }
    // Starts the game, so the drawing, the measures and the hand's habits are set before it. The
    // books come after it, since the folder they read is the one that Open has chosen.
    Open(firstDay + options.firstDay * dayLength);
    if (options.keepsBooks && options.scene == 0)   // they go on from the save
        books.Enter(Balance::OnDisk({.folder = rt::Folders::Persistent()}), 0, false);
}

Session::~Session() {
    // The game ends before the server that it talks to goes away.
    rt::Frame::End();
    wire.reset();
}

void Session::Open(int64_t utcMilliseconds) {
    rt::ClockDriver::Reset();
    rt::ClockDriver::UseManualTime(utcMilliseconds);
    rt::ClockDriver::SetZone("UTC");
    // A guest plays in a folder of his own below the main one, so the two saves stay apart.
    const std::string root = guest.empty() ? folder : folder + "/" + guest;
    // The main player is new before the first step, a guest as long as he has no folder. This must
    // be asked before that folder is made further down.
    const bool isNew = guest.empty() ? frames == 0 : !std::filesystem::exists(root);
    // The seed is set anew at each start. A guest shifts it by the length of his name: seed 7 and
    // a name of five letters give 12.
    rt::Random::FixSeedForTest(options.seed + guest.size());
    rt::Folders::UseRoot(root);
    rt::LockStep::SetOn(true);
    rt::Screen::SetWindow(options.width, options.height);
    rt::Profile& device = rt::Profile::Current();
    device.languageTag = options.language;
    // "pt-BR" gives "pt"; a tag without a hyphen is kept whole.
    device.languageName = options.language.substr(0, options.language.find('-'));
    device.network = rt::Profile::Network::Local;
    // Asked only at a player's first start; otherwise each restart would ask for the match again.
    if (options.scene > 0 && isNew) DirectMatch{options.scene, options.levels}.Ask();
    if (options.opensPractice || !options.tool.empty())
        DirectMatch{.isPractice = options.opensPractice, .tool = options.tool}.Ask();
    std::filesystem::create_directories(rt::Folders::Persistent() + "/server");
    // A given address leaves `wire` null, which later makes Step keep real time. Otherwise the
    // embedded server is made at the first start and plugged in again at later ones, so it lives
    // on through restarts.
    if (!options.server.empty()) {
        const auto address = ServerAddress::Read(options.server);
        if (!address) throw rt::Error("there is no " + options.server);
        ServerAddress::Use(*address);
    } else if (wire) {
        wire->PlugIn();
    } else {
        wire = std::make_unique<TestWire>(TestWire::Embedded(options.seed),
                                          rt::Folders::Persistent() + "/server/server.db");
    }
    ++starts;
    isCompared = false;
    // The choice does not last through a start by itself, so it is made again each time while the
    // flag is set.
    if (isOtherStyle) ChooseOtherStyle();
    OpenGame();
    if (ear) ear->Open();
}

void Session::Restart(int daysLater) {
    // Read before Open sets the clock anew. Two days later adds 172800000 ms.
    const int64_t then = rt::Clock::UtcMilliseconds() + daysLater * dayLength;
    if (rt::AppLife::HasEnded()) {
        books.Forget();   // a copy may have been restored
    } else {
        // A game that still runs is told to quit and gets one frame to act on it; one that has
        // already ended is not told twice.
        rt::AppLife::Quit();
        rt::Frame::Run(1.0 / 60);
    }
    rt::Frame::End();
    // The server's clock moves by the same days, given in seconds: two days are 172800. Otherwise
    // game and server would disagree on the date.
    if (wire) wire->Jump(static_cast<double>(daysLater * dayLength / 1000));
    Open(then);
    // The new start counts as progress, so the time before it does not add to a standstill.
    movedOnAt = Seconds();
}

void Session::ChangeStyle() {
    isOtherStyle = !isOtherStyle;
    Restart();
}

void Session::SpoilSave() {
    // The game quits before the files are cut, or its own saving at the end could write over the
    // damage. Main file and backup both lose their second half, so neither can stand in for the
    // other.
    rt::AppLife::Quit();
    rt::Frame::Run(1.0 / 60);
    for (const std::string& file : {PlayerSetting::Paths().Main(), PlayerSetting::Paths().Backup()})
        std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);
    Restart();
}

void Session::ChangePlayer(const std::string& who) {
    // Takes effect in Open, where the folder is chosen, so the old game still quits in its own
    // folder. An empty name leads back to the main player.
    guest = who;
    books.Forget();
    Restart();
}

void Session::StayAway(double seconds) {
    rt::AppLife::Leave();
    // The game gets one step to notice that it was left, before the time passes in which it does
    // not run.
    Step();
    rt::ClockDriver::AdvanceRealTime(seconds);
    rt::AppLife::Return();
    Step();
}

void Session::Step() {
    // A game that has ended by itself is opened again here, so whoever waits through the hand can
    // carry on.
    if (rt::AppLife::HasEnded()) Restart();
    // With stepsAFrame at 2, steps 0, 2 and 4 run a frame of 1/30 s each and the steps between run
    // none, so a step is still worth 1/60 s. A wanted picture is kept until a step that has a
    // frame.
    const bool hasFrame = frames % options.stepsAFrame == 0;
    std::string picture = hasFrame ? std::exchange(wantedPicture, "") : "";
    // A film of 0.5 s wants a picture at each 30th step, if that step has a frame. A picture asked
    // for by name goes first.
    const int64_t filmFrames = static_cast<int64_t>(options.film * 60);
    if (picture.empty() && filmFrames > 0 && hasFrame && frames % filmFrames == 0) picture = "film";
    if (options.pictures.empty()) picture.clear();
    // Play has no windows, and most frames.
    const bool looksForLeaps =
        leaps && (!PZ::Match::GetMatch() || Common::ViewManager::Instance().WindowCount() > 0);
    // Set before the frame runs, because the pictures read further down are those of this very
    // frame.
    if (gpu && hasFrame)
        gpu->isWatched = !picture.empty() || drawsAll || looksForLeaps ||
                         (options.drawsEvery > 0 && frames % options.drawsEvery == 0);
    if (!wire) KeepRealTime();
    // Frames are timed only if each one is drawn.
    if (hasFrame) options.drawsEvery == 1 ? meter.Time(sight, [this] { RunFrame(); }) : RunFrame();
    if (options.drawsEvery > 0 && frames % 60 == 0) meter.WeighMemory();
    ++frames;
    if (!picture.empty()) SavePicture(picture);
    if (flashes && hasFrame && gpu->isWatched) WatchFlashes();
    ReadLog();
    Common::ThrowStartError();
    // Comes before WatchLeaps, which passes on the `sight` that is set here.
    WatchScreen();
    if (leaps && hasFrame) WatchLeaps();
    cutscenes.Watch();
    // The name given back is only noted here; the picture is taken at a later step, from a newly
    // drawn frame.
    if (measures)
        if (const std::string shown = measures->Watch(); !shown.empty()) wantedPicture = shown;
    if (lines) lines->Watch();
    if (!options.seen.empty()) WatchWindows();
    if (options.keepsBooks) KeepBooks();
}

void Session::RunFrame() {
    rt::Frame::Run(options.stepsAFrame / 60.0);
    hasNewPicture = presenter && presenter->Present();
}

/// A real server has a real clock. Frames that come late are caught up.
void Session::KeepRealTime() {
    // The target moves on by a fixed amount and not from the present time. After a delay of 50 ms
    // the sleep returns at once for the next frames, until they are back on schedule.
    nextFrame += std::chrono::nanoseconds(1'000'000'000 / 60);
    std::this_thread::sleep_until(nextFrame);
}

/// Warnings of what a player would see: an id in place of words, England's shirt for a nation's.
static bool TellsOfGap(std::string_view line) {
    constexpr std::string_view gaps[] = {"failed load string", "Missing string", "National Team"};
    // A gap counts only at the beginning of a line, not where a longer message quotes it.
    return std::ranges::any_of(gaps, [line](std::string_view gap) { return line.starts_with(gap); });
}

void Session::ReadLog() {
    const auto news = log.Lines();
    // Cleared before the lines are judged: Complain may throw, and the next call would otherwise
    // read the same lines again.
    log.Clear();
    for (const auto& [level, text] : news) {
        if (options.tellsLog) std::printf("%8.2f  %s\n", Seconds(), text.c_str());
        if (lines) lines->Read(text);
        if (level != rt::Log::Level::Error && !TellsOfGap(text)) continue;
        Complain("an error line: " + text);
    }
}

void Session::Complain(const std::string& fault) {
    // The text is the key, so a fault with a changing number in it counts as new each time, and an
    // equal one is passed over in silence.
    if (!errors.insert(fault).second) return;
    if (!options.goesOn) throw rt::Error(fault);
    std::printf("robot: FAULT at %.1f s, %s: %s\n", Seconds(), standing.c_str(), fault.c_str());
}

void Session::Bear(const std::function<void()>& check) {
    // Lets a check fail without ending the run, if the run is to go on; otherwise Complain throws
    // the same text again. Only rt::Error is caught.
    try {
        check();
    } catch (const rt::Error& error) {
        Complain(error.what());
    }
}

/// Covers too, and what lies below the newest window.
void Session::WatchWindows() {
    const Common::ViewManager& views = Common::ViewManager::Instance();
    // A layer that is missing counts as empty. Each new id is written at once and the file closed
    // again, so the list is complete even if the run breaks off.
    for (const auto& layer :
         {views.WinRoot, views.TopRoot, views.CoverRoot, views.MatchWidthRoot, views.MatchWCoverRoot})
        for (const rt::Object* object : layer ? layer->Children() : std::span<rt::Object* const>())
            if (const auto* window = object->GetBelow<Common::WindowBase>();
                window && windowIds.insert(window->WindowId).second)
                std::ofstream(options.seen, std::ios::app) << window->WindowId + "\n";
}

void Session::WatchFlashes() {
    const PZ::Match* match = PZ::Match::GetMatch();
    const bool rewinds = match && match->remoteMatch && match->remoteMatch->GamePhase == PZ::GamePhase::Retry;
    // The place is part of the complaint, so flicker is told once for each sight and number of
    // matches, not once in all.
    const std::string seen =
        rt::Format("{0} after {1} matches", rewinds ? "the rewind" : sight, GameProgress::RawProgress());
    if (const auto picture = gpu->WholeWindow().Read(); picture && !flashes->See(*picture, Seconds(), seen))
        Complain("a quarter of the picture flickers: " + seen);
}

void Session::WatchLeaps() {
    // Play without a window is left out, as in Step, where such frames need not be drawn.
    if (PZ::Match::GetMatch() && WindowName().empty()) return;
    // Without a new picture See gets null, so an old one is not compared as if it were new.
    const auto picture = hasNewPicture ? gpu->WholeWindow().Read() : std::nullopt;
    if (!leaps->See(picture ? &*picture : nullptr, sight) || options.pictures.empty()) return;
    SavePicture("leap_from", leaps->before);
    SavePicture("leap_to", leaps->after);
}

/// Another window, scene, level or decision: the game has moved on.
void Session::WatchScreen() {
    const std::string window = WindowName(), scenes = SceneNames();
    if (const std::string now = window.empty() ? scenes : window; now != sight) {
        sight = now;
        sightSince = Seconds();
        sights.insert(sight);
        if (options.tellsLog) std::printf("%8.2f  robot sees %s\n", Seconds(), sight.c_str());
    }
    // Taken once for each sight, after 0.9 s. The test for a waiting picture comes before the
    // insert: the other way round, a sight would be marked as pictured although its turn had not
    // come.
    if (SightSeconds() >= settled && wantedPicture.empty() && pictured.insert(sight).second)
        wantedPicture = sight;

    const PZ::Match* match = PZ::Match::GetMatch();
    // Any difference in this text counts as progress. Without a match the decision reads -1.
    const std::string now =
        rt::Format("{0}, level {1}, decision {2}", window.empty() ? scenes : window + " over " + scenes,
                   PZ::MatchLevels::CurrentLevelId(), match ? match->ballDestInput->InputSequenceId() : -1);
    if (std::exchange(standing, now) != now) movedOnAt = Seconds();
    // Exactly 60 s still pass. Beyond that it throws directly and not through Complain, since a
    // run that stands still cannot go on.
    if (StillSeconds() <= longestStill) return;
    throw rt::Error("nothing moves on: " + now);
}

bool Session::HasSeen(std::string_view part) const {
    return std::ranges::any_of(sights,
                               [part](const std::string& name) { return name.find(part) != name.npos; });
}

void Session::PictureOnce(const std::string& name) {
    if (!pictured.insert(name).second) return;
    // Gives a picture that is still waiting its step before its name is replaced.
    if (!wantedPicture.empty()) Step();
    wantedPicture = name;
    Step();   // also without a folder: pictures never change a run
}

void Session::PictureOfFailure() {
    if (options.pictures.empty()) return;
    gpu->isWatched = true;
    // Runs a bare frame and not Step, whose watchers could throw again over the same failure.
    rt::Frame::Run(1.0 / 60);
    SavePicture("failed");
}

void Session::SavePicture(const std::string& name) {
    const auto picture = gpu->WholeWindow().Read();
    if (!picture) throw rt::Error("cannot read the picture for " + name);
    SavePicture(name, *picture);
}

void Session::SavePicture(const std::string& name, const rt::Image& picture) {
    // The count is raised first and goes in front, so the files sort by time: the seventh picture
    // begins with 007.
    const std::string file = rt::Format("{0}/{1:D3}_{2}.png", options.pictures, ++pictureCount, name);
    if (!rt::SavePng(picture, file)) throw rt::Error("cannot write " + file);
}

}   // namespace robot
