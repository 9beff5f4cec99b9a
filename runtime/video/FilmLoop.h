#pragma once

#include <condition_variable>
#include <deque>
#include <optional>
#include <string>
#include <thread>

#include "runtime/core/Locked.h"
#include "runtime/video/Film.h"

namespace rt {

/// Plays a film over and over. Another thread decodes a few pictures ahead; the film is never in memory as a
/// whole.
class FilmLoop {
public:
    explicit FilmLoop(std::string path);
    ~FilmLoop();
    FilmLoop(const FilmLoop&) = delete;

    enum class State { Opening, Ready, Failed };
    State Now() { return work.Lock()->state; }
    /// What belongs to this moment, in seconds since the beginning of the first round. None when that has
    /// been taken.
    std::optional<Image> Take(double seconds);

private:
    struct Work {
        State state = State::Opening;
        std::deque<FilmReader::Picture> ahead;
        bool isOver = false;
    };

    void Decode();
    void ReadFilm();
    /// Waits while enough lie ahead. False when nobody watches any more.
    bool Give(FilmReader::Picture picture);
    void Settle();

    const std::string path;
    Locked<Work> work;
    std::condition_variable changed;
    std::jthread thread;   // last: ends before what it uses

    struct Playing;
    static Playing& All();
};

}   // namespace rt
