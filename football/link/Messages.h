#pragma once

#include <array>
#include <cstdint>

#include "football/world/Vector.h"

/// What the match engine and the game tell each other, as plain data.
namespace football {

/// Numbers of the messages, as the game knows them.
enum class Op : uint16_t {
    ScoreChanged = 12,
    Offside = 40,
    LastTouch = 43,
    DribblePast = 81,
    Question = 1000,
    Replayed = 1003,
    Retried = 1006,
    PassToChosenDone = 1008,
    LastDitchBegins = 1009,
    LastDitchEnds = 1010,
    GameOver = 1011,
    Speed = 1016,
    HeroBurstBegins = 1021,
    HeroBurstEnds = 1022,
    Keys = 1024,
    ForeseenFrame = 1025,      // as it will be at the next question
    ForeseenQuestion = 1026,   // which will be this one; no body: none comes soon
    SoundHeader = 2000,
    SoundGroundPass = 2001,
    SoundHighPass = 2002,
    SoundShot = 2003,
    SoundSlide = 2004,
    SoundCollision = 2005,
    SoundKeeper = 2006,
    SoundDribble = 2007,
    SoundWoodwork = 2008,
    SoundNet = 2009,
    SoundGoal = 2010,
    ShotOut = 2011,
    CrowdSaved = 2012,
    CrowdBounce = 2013,
    SoundTool = 2020,
    SoundClosedGoal = 2024,
    PassArrived = 3000,
    FirstTime = 3001,
    Goal = 3002,
    LongGoal = 3003,
    HeaderGoal = 3004,
    BallWon = 3005,
    Woodwork = 3006,
    ShotCloselyOut = 3007,
    ShotFarOut = 3008,
    KeeperParries = 3009,
    KeeperHolds = 3010,
    OwnGoal = 3011,
    BallOut = 3012,
    OffsideWhistle = 3013,
    KickedAway = 3015,
    Intercepted = 3028,
    BallTouch = 4000,
    Animation = 4001,
};

/// Something the game is told after a frame, in the order of the list. Numbers that a message carries as a
/// list are in `values`; the larger messages read `Play::question`, `Play::result` and the state.
struct Report {
    Op op;
    int8_t count = 0;              // of values; 0: no body
    std::array<int, 4> values{};   // LastTouch, PassArrived ...: index, id. ScoreChanged: scorer's id,
                                   // assist's id, 1 for an own goal. Animation: player, clip. Offside: where
                                   // that began at the kick, in centimetres along x
};

/// Degrees that the player can aim to each side of a question's angle, without a buff.
constexpr float SectorHalf = 35;

/// A decision the player has to take. Indexes count through both teams, team 0 first.
struct Question {
    bool shoot = false;   // a shooting chance, else a pass
    Vec3 ball;
    Vec3 suggestion;   // offset from the ball
    float angle = 0;   // aim angle of the best option, degrees
    int player = 0;
    int target = -1;   // suggested receiver
    int frame = 0;
    int sequence = 0;
    int toBeat = -1;   // the opponent whom a feint goes past; none: it is not offered
    bool mayForceShot = false;
    uint32_t offside = 0;      // bit for each player of team 0
    float distanceLimit = 0;   // m
    bool firstTime = false;
};

/// What the player does about it.
struct Reply {
    enum Kind : uint8_t { Pass = 4, PassBack = 6, Shot = 7 };
    Kind kind = Pass;
    Vec3 aim;              // point; of a dive see `Swipe`
    Vec3 toCamera;         // unit vector from the aim
    bool isDive = false;   // three numbers instead of six
    float curve = 0;       // bend, -1 ... 1, with a buff -3 ... 3
    int target = -1;
    int meant = -1;   // whom the aim lies on; the engine finds out
    bool chip = false;
    bool feint = false;
    bool forceShot = false;

    /// A dive, to the right and up on the screen. It travels as [0, -right, up]: the camera stands behind the
    /// goal, where right is -y.
    Vec2 Swipe() const { return {-aim.y, aim.z}; }
    static Reply Dive(Vec2 swipe) { return {.aim = {0, -swipe.x, swipe.y}, .isDive = true}; }
};

/// How a level ended. `reason` and `state` are for tools.
struct Result {
    bool won = false;
    bool offside = false;
    int reason = 0;
    int state = 0;      // last answer: 1 passing, 2 shooting, 3 dribbling
    int opponent = 0;   // id of the last opponent on the ball
};

}   // namespace football
