/*
 * Decodes a film on a thread of its own and hands out the picture that is due. ReadFilm fills a
 * short queue through Give, which sleeps while it is full; Take empties it and wakes the decoder.
 * Both sides share work under its lock and use the one condition, changed.
 */
#include "runtime/video/FilmLoop.h"

#include <exception>
#include <stdexcept>
#include <utility>
#include <vector>

#include "runtime/core/LockStep.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace rt {

static constexpr size_t mostAhead = 3;   // pictures

struct FilmLoop::Playing {
    Playing() {
        LockStep::AddWorker([this] {
            for (FilmLoop* loop : loops) loop->Settle();
        });
    }
    std::vector<FilmLoop*> loops;
};

FilmLoop::Playing& FilmLoop::All() {
    static Static<Playing> all;
    return *all;
}

FilmLoop::FilmLoop(std::string path) : path(std::move(path)) {
    All().loops.push_back(this);
    thread = std::jthread([this] { Decode(); });
}

FilmLoop::~FilmLoop() {
    std::erase(All().loops, this);
    // Give may be asleep on a full queue; without this flag and the wake-up the join would never
    // return.
    work.Lock()->isOver = true;
    changed.notify_all();
    thread.join();
}

std::optional<Image> FilmLoop::Take(double seconds) {
    std::optional<Image> due;
    auto access = work.Lock();
    // Overdue pictures are dropped: with 0.00, 0.04 and 0.08 waiting, Take(0.05) returns the
    // second and leaves the third.
    while (!access->ahead.empty() && access->ahead.front().seconds <= seconds) {
        due = std::move(access->ahead.front().image);
        access->ahead.pop_front();
    }
    if (due) changed.notify_all();
    return due;
}

void FilmLoop::Settle() {
    auto access = work.Lock();
    // A failed film never fills its queue, so failure must end the wait too.
    access.Wait(changed, [&] { return access->state == State::Failed || access->ahead.size() >= mostAhead; });
}

void FilmLoop::Decode() {
    try {
        ReadFilm();
    } catch (const std::exception& error) {
        Log::Warning("cannot play {0}: {1}", path, error.what());
        work.Lock()->state = State::Failed;
        changed.notify_all();
    }
}

void FilmLoop::ReadFilm() {
    const auto reader = Films::Read(path);
    // Times keep rising over the rounds: in a film of 10 s, the picture at 0.5 s comes at 20.5 in
    // the third round.
    for (double round = 0;; round += reader->Length()) {
        for (bool isFirst = true;; isFirst = false) {
            FilmReader::Picture picture = reader->Next();
            // Without this a film with no pictures would rewind forever.
            if (picture.image.pixels.empty() && isFirst) throw std::runtime_error("it has no pictures");
            if (picture.image.pixels.empty()) break;
            picture.seconds += round;
            if (!Give(std::move(picture))) return;
        }
        reader->Rewind();
    }
}

bool FilmLoop::Give(FilmReader::Picture picture) {
    auto access = work.Lock();
    access.Wait(changed, [&] { return access->isOver || access->ahead.size() < mostAhead; });
    if (access->isOver) return false;
    access->ahead.push_back(std::move(picture));
    access->state = State::Ready;
    changed.notify_all();
    return true;
}

}   // namespace rt
