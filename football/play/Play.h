#pragma once

#include <array>
#include <cstdint>

#include "football/link/Messages.h"
#include "football/world/Ball.h"

/// The deciding half of the match engine: what it remembers from frame to frame. See `State.h`.
namespace football {

/// What a man is about.
enum class Job : uint8_t {
    Place,    // keeps his place in the team's block
    Run,      // into space, for a pass
    Mark,     // an opponent, goal-side
    Hunt,     // the man with the ball
    Meet,     // goes to play a ball that nobody has
    Carry,    // has the ball
    Keep,     // goal
    Wall,     // in a free kick's wall
    Script,   // the level says where to
    Rest,     // beaten, lying, or nothing to do with this set piece
};

/// The touch he prepares. It is carried out when World reports that foot, head or hands are at the ball.
struct Touch {
    enum Kind : uint8_t {
        None,
        Control,   // the ball becomes his
        Dribble,   // ... and rolls on in front of him
        Kick,      // `reply`: a pass or a shot
        Clear,     // away, wherever there is room
        Tackle,    // off an opponent's feet
        Block,     // a ball that passes by
        Save,
    };
    Kind kind = None;
    bool finishes = false;   // Control: he goes for the goal first time, if the player lets him
    bool wins = true;        // tackles, blocks: decided as they begin, so that the foot goes where it must
    Reply reply;
};

/// One man's plans.
struct Mind {
    Job job = Job::Place;
    Touch touch;
    int8_t mark = -1;       // opponent he marks
    int8_t beats = -1;      // opponent he is dribbling past
    int markedSince = 0;    // frame
    int restsUntil = 0;     // frame; lost a duel or fell
    int meetFrame = 0;      // when he can play the ball; 0: not worked out
    int meetPath = 0;       // the ball's path that this was worked out for
    bool hurries = false;   // to that ball
    int judgedPath = 0;     // keeper: the ball's path that he has made up his mind about
    int triesAgain = 0;     // frame; after a ball he has let slip
    int runsSince = 0;
    int dueFrame = 0;          // of a run: the pass that he has been promised gets there then
    int shieldsUntil = 0;      // frame; keeps the ball until he knows whether he may go past his man
    Vec2 target;               // of a run
    Vec2 heading{1, 0};        // with the ball
    int judgedAnswer = -1;     // frame of the answer whose shot he has seen coming ...
    bool readsShot = false;    // ... and whether he reads the shooter
    float tiredness = 0;       // 0-1, by sprints
    int8_t script = -1;        // running script entry
    int waitsSince = 0;        // frame; on the offside line
    int goesUntil = 0;         // frame; keeps to `heading` with the ball: a script, or past a beaten man
    bool afterwards = false;   // the level is decided for him
    bool shown = false;        // has made his gesture
};

/// Where the ball will be if nobody touches it. Worked out once for each touch, as far as somebody asks.
struct BallPath {
    static constexpr int Longest = 360;
    int number = 0;   // grows with each new path
    int since = 0;    // frame of the touch that it follows
    int start = 0;    // frame of the first point
    int count = 0;
    Ball last;   // after `count` points
    std::array<Vec3, Longest> points;
};

/// The pass or shot under way, from the kick to the next touch.
struct Flight {
    bool open = false;
    bool shot = false;
    bool lofted = false;
    bool cross = false;   // comes into the box at the height of a head
    bool header = false;
    bool chosen = false;     // the player has named the receiver
    bool answered = false;   // it came of an answer
    int8_t from = -1, to = -1;
    int8_t reader = -1;      // opponent who has read the pass: he gets to it, or at once to its receiver
    int8_t airWinner = -1;   // team whose man gets to a cross that two go for; -1: no such duel yet
    int frame = 0;
    int arrives = 0;   // frame in which a pass is at its aim
    Vec3 start, aim;
    uint32_t offside = 0;   // bit for each mate who was offside at the kick
    float offsideLine = 0;
};

/// What the keeper makes of a shot. One decision for each touch of the ball.
struct Save {
    enum Outcome : uint8_t { None, Watched, Beaten, Held, Parried, Turned };
    Outcome outcome = None;
    int8_t keeper = -1;
    int since = 0;       // frame of the kick
    int goalFrame = 0;   // ball on his line
    int start = 0;       // frame in which he begins to move
    int dive = 0;        // frame in which he pushes off
    int frame = 0;       // ball at his hands
    bool standing = false;
    bool misses = false;   // it hits the frame, or goes just wide: he doesn't know that
    Vec3 hands;            // where they will be
};

/// A team's plan, made every tenth frame. Lengths along the pitch count towards the goal it attacks.
struct TeamPlan {
    int8_t chaser = -1;    // goes for a loose ball
    int chaserFrame = 0;   // when he can play it
    float backLine = 0, frontLine = 0;
    float centre = 0, width = 0;
    float offsideLine = 0;   // its men beyond it are offside
};

enum class Phase : uint8_t {
    Idle,   // no level
    Playing,
    Halted,   // at a question, or while the game owes a dive
    Over,     // the game knows how it ended; players walk and celebrate
};

/// Why a level is lost, for tools.
enum class Cause : uint8_t {
    None,
    Tackled,
    Intercepted,
    KickedAway,
    OwnKickOut,
    DribbledOut,
    Offside,
    KeeperHolds,
    KeeperParries,
    ForbiddenTool,
    Unreachable,
    NotCollected,
    NotKnockedDown,
    Other,
};

/// The level as the rules see it.
struct Play {
    Phase phase = Phase::Idle;
    Question question;   // the open one, or the last
    Result result;

    // who has the ball
    int8_t owner = -1;   // man with the ball under control
    int8_t lastToucher = -1;
    int8_t side = 0;   // team that has the ball or had it last
    int ownedSince = 0;
    int touchFrame = 0;   // of the last touch
    int firstKick = 0;    // frame of the first kick of the level
    Flight flight;
    int8_t assist = -1;    // who passed to the man on the ball
    int8_t shooter = -1;   // of team 0, whose shot is still alive after a save or a deflection
    bool shotOnTarget = false;
    bool shotTurned = false;   // a man in its way, not the keeper, was the last to touch the shot
    bool parried = false;      // the keeper has touched the shot, nobody has the ball yet
    Save save;
    BallPath path;
    TeamPlan teams[2];

    // questions
    int answers = 0;      // of the player
    int ownAnswers = 0;   // given by the engine itself
    int answerFrame = 0;
    int lastAnswer = 0;   // as `Result::state`
    bool asked = false;   // the man on the ball has had his question
    Vec2 looks;           // middle of the sector that he would get
    int readySince = 0;   // frame in which he could have been asked, had nobody hidden him
    bool askSoon = false;
    bool clipsDue = false;   // the game wants to know what everybody is doing
    int8_t answering = -1;   // man who carries out the answer, until his foot meets the ball

    // how the level goes on
    Cause cause = Cause::None;
    int causeFrame = 0;
    int clearedFrame = 0;    // team 1 has kicked the ball away, and it may still fall to team 0; 0: no
    int lastDitchEnd = 0;    // frame; 0: not running
    int lastDitchTime = 0;   // frames spent in last-ditch since the answer
    int decidedFrame = 0;    // won or lost
    int endFrame = 0;        // op 1011 comes then; 0: not decided
    bool won = false;
    int goalFrame = 0;
    int8_t scorer = -1;
    int stillSince = 0;   // the ball lies still or out of everybody's reach
    Vec3 ballBefore;      // where the ball was a frame ago
    bool ballOut = false;
    bool inNet = false;
    bool ballIn = false;   // has been on the pitch
    bool netTouched = false;
    uint64_t toolsDone = 0;   // bit for each tool that has been touched or knocked down
    bool setPiece = false;    // nobody but the taker may play the ball yet
    int8_t burst = -1;        // hero burst running
    int burstEnd = 0;

    // penalty save
    int8_t taker = -1;
    bool takerStarted = false;
    bool diveGiven = false;
    Vec3 dive;   // direction in screen pixels
    int shotFrame = 0;

    // celebration
    int celebration = -1;   // type; -1: the game has not said yet
    Vec2 toCamera;          // where the scorer runs at first, to be seen
    Vec2 celebrationPlace;
    uint32_t celebrating = 0;   // bit for each man

    int now = 0;   // frame

    // Told to the game after this frame. Emptied when the next one begins.
    int reportCount = 0;
    std::array<Report, 80> reports;
    std::array<int, 64> lastSound{};   // frame in which op 2000 + i was told last

    void Tell(Op op, std::initializer_list<int> values = {});
};

}   // namespace football
