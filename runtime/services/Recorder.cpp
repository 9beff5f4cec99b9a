/*
 * Runs one screen film at a time, from the request to the finished file. Start and Stop ask the
 * script first; where it says "local", Open creates a ScreenFilm and the replies are parked in
 * `filming`. Look then watches the film's state at the end of each frame's work and answers them.
 * The path of the last finished film outlives the film, so that ShareVideo can point to it.
 */
#include "runtime/services/Recorder.h"

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <utility>

#include "runtime/assets/Files.h"
#include "runtime/assets/Home.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Format.h"
#include "runtime/core/LockStep.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/scene/Frame.h"
#include "runtime/video/ScreenFilm.h"

namespace rt {

namespace {

// The state shared by the Recorder methods. Its constructor hooks Look into the frame and lets
// lock step settle the film's work, so neither needs a call from outside.
struct Filming {
    Filming() {
        Frame::On(Step::FinishedWork, [this] { Look(); });
        LockStep::AddWorker([this] {
            if (film) film->Settle();
        });
    }
    void Open(std::string_view title, ServiceReply whenStarted);
    /// Answers whoever waits.
    void Look();
    void Fail();

    std::string folder = "Goalrush";
    Recorder::Video video;
    std::unique_ptr<ScreenFilm> film;
    // Each is emptied before it is called, so a reply may start or stop a film without having its
    // new request wiped out afterwards.
    ServiceReply onStarted, onStopped;
    std::string lastPath;
    std::shared_ptr<void> codecs;   // once they are loaded: the film will be watched at once
};
Static<Filming> filming;

/// "2026-06-01 12.00.00 Redmoor - Westhaven.mp4"
std::string NameOfFilm(std::string_view title) {
    // The zone offset is added first and the sum is then split as if it were UTC. With an offset
    // of 7200, 22:30 on 31 May becomes 00:30 on 1 June, so the date moves along with the hour.
    const int64_t now = Clock::UtcSeconds();
    const std::chrono::sys_seconds local{std::chrono::seconds(now + Clock::ZoneOffsetSeconds(now))};
    const auto day = std::chrono::floor<std::chrono::days>(local);
    const std::chrono::year_month_day date(day);
    const std::chrono::hh_mm_ss time(local - day);
    std::string name = Format("{0:D4}-{1:D2}-{2:D2} {3:D2}.{4:D2}.{5:D2}", int(date.year()),
                              unsigned(date.month()), unsigned(date.day()), int(time.hours().count()),
                              int(time.minutes().count()), int(time.seconds().count()));
    // A title that cannot be part of a file name is left out, and the date and time alone name the
    // film.
    if (!title.empty() && Files::IsSafePart(title)) name.append(" ").append(title);
    return name + ".mp4";
}

void Filming::Open(std::string_view title, ServiceReply whenStarted) {
    const std::string videos = Folders::Videos();
    // The chosen folder name applies only within the player's videos; without such a place the
    // films go to "videos" in the persistent folder.
    const std::string target = videos.empty() ? Folders::Persistent() + "/videos" : videos + "/" + folder;
    std::error_code failed;   // told when the file cannot be made
    std::filesystem::create_directories(target, failed);
    ScreenFilm::DeleteUnfinished(target);
    onStarted = std::move(whenStarted);
    onStopped = {};
    // Clearing the lowest bit rounds both sides down to even numbers: 1081 by 607 is filmed as
    // 1080 by 606.
    film = std::make_unique<ScreenFilm>(
        target + "/" + NameOfFilm(title),
        FilmShape{video.width & ~1, video.height & ~1, video.bitRate, video.frameRate});
}

// "started" is sent only when the film is ready, not when it was asked for. A failure in the
// middle of filming, with nobody waiting, leaves the film in place until Stop sets `onStopped`;
// the next look then reports it.
void Filming::Look() {
    using State = ScreenFilm::State;
    if (!film) return;
    const State state = film->Now();
    if (state == State::Ready) {
        film->Begin();
        codecs = Films::Keep();
        std::exchange(onStarted, {})({"started"});
    } else if (state == State::Failed && (onStarted || onStopped)) {   // else it is told at the stop
        Fail();
    } else if (state == State::Done && onStopped) {
        // The path is saved and the film released before the reply runs, since the reply may begin
        // another film.
        lastPath = film->Path();
        film.reset();
        Log::Info("the film lies in {0}", lastPath);
        std::exchange(onStopped, {})({"stopped", {{"path", lastPath}}});
    }
}

void Filming::Fail() {
    // The reason is copied because the film that holds it is released before the reply.
    const std::string reason = film->Reason();
    Log::Warning("no film: {0}", reason);
    ServiceScript::Ask(film->HadNoRoom() ? "recorder.full" : "recorder.failed", FolderShown(film->Path()));
    film.reset();
    // A start that still waits gets the failure; otherwise it goes to the stop.
    const ServiceReply asked = std::exchange(onStarted, {}), ended = std::exchange(onStopped, {});
    (asked ? asked : ended)({"failed", {{"text", reason}}});
}

}   // namespace

// "local" promises that films can be watched too, so it counts only where Films can play them.
bool Recorder::IsAvailable() {
    const std::string answer = ServiceScript::AskNow("recorder.available").result;
    return answer == "yes" || (answer == "local" && Films::CanPlay());
}
void Recorder::SetUpSaveFolder(std::string_view name) {
    filming->folder = name;
    ServiceScript::Ask("recorder.folder", name);
}
void Recorder::SetUpVideo(const Video& video) {
    filming->video = video;
    ServiceScript::Ask("recorder.video",
                       Format("{0} {1} {2} {3} {4} {5}", video.width, video.height, video.bitRate,
                              video.frameRate, video.hasSound, video.encoder));
}

void Recorder::Start(std::string_view title, ServiceReply reply) {
    ServiceScript::Ask("recorder.start", title,
                       [reply = std::move(reply), title = std::string(title)](const ServiceAnswer& answer) {
                           answer.result == "local" ? filming->Open(title, reply) : reply(answer);
                       });
}

void Recorder::Stop(ServiceReply reply) {
    // The film ends before the script is asked; a delayed answer must not lengthen it. The caller
    // hears "stopped" later, from Look, once the file is done.
    if (filming->film) filming->film->End();
    ServiceScript::Ask("recorder.stop", {}, [reply = std::move(reply)](const ServiceAnswer& answer) {
        if (answer.result != "local") return reply(answer);
        if (!filming->film) return reply({"failed"});
        filming->onStopped = reply;
    });
}

// Whoever still waits gets no answer. `lastPath` stays, so an earlier finished film can still be
// shared.
void Recorder::GiveUp() {
    filming->film.reset();
    filming->onStarted = filming->onStopped = {};
    filming->codecs.reset();
}

void Recorder::ShareVideo(std::string_view text) {
    ServiceScript::Ask("recorder.share", text, [](const ServiceAnswer& answer) {
        if (answer.result == "shared" && !filming->lastPath.empty())
            ServiceScript::Ask("recorder.saved", FolderShown(filming->lastPath));
    });
}

void Recorder::Prepare(std::string_view path, ServiceReply reply) {
    ServiceScript::Ask("video.prepare", path, std::move(reply));
}

}   // namespace rt
