#pragma once

#include <string>

#include "game/match/driver/Miss.h"

namespace rt {
class Object;
}

namespace PZ {

class Match;

/// What the commentator says to one message of the engine, and what that means for a level that is lost.
struct Comment {
    enum class Kind { Good, Bad, Goal };
    enum class Man { None, OwnNearest, OpponentNearest, Keeper };

    OpCode op;
    const char* text;   // {0}: one of its variants, from 1
    int variants;
    Kind kind;
    Man about = Man::None;   // none: the ball
    MatchFailType fail = MatchFailType::None;
    Man culprit = Man::None;   // none: the shot itself

    /// None for a message that leaves him silent.
    static const Comment* On(OpCode op);
    static rt::Object* Find(const Match& match, Man man);
    /// A ball that keeper or frame have turned away was not aimed wide, and one that is in was not saved.
    bool IsTrue(const Match& match) const;
    std::string TextId(const Match& match, int variant) const;
};

}   // namespace PZ
