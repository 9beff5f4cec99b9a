#pragma once

#include <span>
#include <string>
#include <string_view>

#include "game/protocol/OpCode.h"

struct BufferMessage;

namespace PZ {

class Match;

/// Why a level was lost, as reports number it.
enum class MatchFailType { None, OUT, TACKLE, OFFSIDE, OBSTACLES };

/// How the last kick has lost the ball. The driver tells it; what shows, names or reports a miss only reads.
/// Each decision and each level begins with a new one.
struct Miss {
    static constexpr int theShot = 100;   // went beside the goal by itself

    enum class Advice { Any, Pass, Shot };
    struct Lesson {
        std::string_view id;   // of its text
        Advice advice{};       // what it is for
    };
    /// All that the last kick can teach.
    static std::span<const Lesson> Lessons();

    MatchFailType FailType = MatchFailType::None;
    int FailObjId = 0;   // whose doing it was: `theShot`, a man's place, or the number of a prop

    OpCode call{};       // the engine's word for it; none while nothing is lost, or nobody has taken the ball
    std::string words;   // text id of the commentator's words for that
    int frame = 0;       // when that became of the ball; 0: an opponent has taken it, whenever that was
    int propFrame = 0;   // when the kick first met a prop; 0: never
    float offsideLine = 1000;   // x where offside began at that kick; so far out until the engine tells it
    std::string lesson;         // what to know before the next try, written out; may be empty
    Advice advice{};            // what the lesson is for

    /// What the engine tells between the frames; `now` is the newest of them.
    void Hear(const BufferMessage& message, const Match& match, int now);
    /// The level is lost: finds the reason if nobody has told one.
    void EndLevel(const Match& match);
};

}   // namespace PZ
