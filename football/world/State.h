#pragma once

#include <array>
#include <cstdint>

#include "football/play/Play.h"
#include "football/world/Ball.h"
#include "football/world/World.h"

/// Everything that changes while a level is played. No pointers: a copy is a snapshot.
///
/// Two halves meet here. "Football" decides (players' minds, rules, questions to the game), "World" moves
/// (bodies, ball, nets, tools). One step of 0.01 s, `Match::Step`, always runs in this order:
///
///   1. Think       Football  reads the state, writes each player's `Intent`
///   2. MoveBodies  World     carries the intents out
///   3. MoveBall    World     flight, hands, posts, nets, boards, tools, bodies; then nets and tools
///   themselves
///   4. Judge       Football  reads the events of 2 and 3, gives a kicked ball its new momentum, tells the
///   game
///
/// What the game may change during play (properties, keys, difficulty) is in `Setup`, not here, so that a
/// rewind keeps the newest settings.
namespace football {

constexpr int MaxPlayers = 22;

/// What a player does besides running. One action at a time; World plays the clip that fits.
enum class Action : uint8_t {
    None,
    // with a foot or the head; `contactFrame`, `contact` and `aim` count
    ShortPass,
    LongPass,
    Shot,
    Chip,
    Volley,
    Control,   // first touch: the ball dies at his feet
    Dribble,   // a touch while running
    Header,
    DivingHeader,
    BicycleKick,
    StandingTackle,
    SlidingTackle,
    // with the hands
    ThrowIn,   // starts with the ball in both hands, leaves them at the contact
    Catch,     // on his feet
    Parry,     // on his feet
    Dive,      // ends on his feet again; hands at `contact` in `contactFrame`
    KeeperThrow,
    KeeperKick,   // out of the hands
    // whole body, no contact: `contactFrame` is the frame in which it begins
    Stumble,
    Fall,   // lies until `Intent::upFrame`
    WallJump,
    CheerRun,
    CheerStand,
    CheerKnees,
    Dejected,
    CheerWave,
    KeeperSets,   // before a penalty
    Leap,         // for a high ball that another gets; as with WallJump he is highest in `contactFrame`
};

/// How a man holds his arms while he waits.
enum class Stance : uint8_t { Free, Wall, ThrowIn };

/// Football writes it, at any time; World carries it out from the next movement on and never changes it,
/// except that it sets `action` back to None when the action is over.
struct Intent {
    Vec3 point;            // where to run; z unused
    float speed = 0;       // m/s, the most he may run on the way; World keeps to his acceleration
    float facing = 0;      // facing angle, degrees; counts when `faces`
    bool faces = false;    // false: he looks where he runs
    bool arrives = true;   // false: runs through the point at full speed
    Stance stance = Stance::Free;
    Action action = Action::None;
    bool runsUp = false;    // to a ball that lies still: all his steps until the contact belong to the kick
    int contactFrame = 0;   // number of the frame in which foot, head or hands meet the ball
    int upFrame = 0;        // when he may stand up after a fall
    Vec3 contact;           // where the ball's centre will be then
    Vec3 incoming;          // direction in which it flies then, if that is known
    Vec3 aim;               // horizontal unit vector: where the ball will leave to
    bool inVain = false;    // his hands stay stretched out: they won't get to the ball
};

/// World writes these during a step, Football reads them at its end.
struct Event {
    enum Kind : uint8_t {
        Contact,      // an action's contact frame: `player`'s foot, head or hands are at the ball, or `miss`
                      // away
        BodyHit,      // the ball bounced off `player`; World has changed its momentum already
        Collision,    // two men ran into each other: `player`, `other`
        Clip,         // `player` begins the clip `other`
        Bounce,       // ball on the grass, `speed` m/s downwards
        Woodwork,     // post or bar
        Net,          // ball touches a net; `other` is 0 for the goal at +x, 1 at -x
        Board,        // boards behind the lines
        ClosedGoal,   // the closed mouth at +x
        ToolTouch,    // ball touches tool `other`
        ToolGoal,     // ball enters a goal of tool `other`
        ToolFell,     // tool `other` tilts more than 45 degrees
    };
    Kind kind = Contact;
    int8_t player = -1;
    int16_t other = -1;
    float speed = 0;   // m/s, of the contact
    float miss = 0;    // m
    Vec3 where;        // ball's centre
};

struct Player {
    // World writes
    Vec3 position;   // root; z is 0 on the grass
    Vec3 velocity;
    float facing = 0;   // facing angle, degrees
    bool onFeet = true;
    Body body;   // World's own: stride, feet, clip
    // Football writes
    Intent intent;
    int ballPassesUntil = 0;   // frame; he is beaten: the ball gets past his legs
    int touchFrame = -100;     // of his last touch
    Mind mind;                 // Football's own
};

struct State {
    int frame = 0;         // number of the last finished frame; the first is 1
    uint64_t random = 1;   // see `Random.h`
    Ball ball;
    int8_t inHands = -1;   // player who holds the ball; World keeps it between his hands
    int8_t playerCount[2] = {};
    std::array<Player, MaxPlayers> players;   // team 0 first
    std::array<Player, 3> officials;          // referee, then one on each side line
    Nets nets;
    Tools tools;
    Play play;   // Football's own

    // Events of the running step. Emptied at its start.
    int eventCount = 0;
    std::array<Event, 64> events;

    int Count() const { return playerCount[0] + playerCount[1]; }
    int TeamOf(int player) const { return player < playerCount[0] ? 0 : 1; }
    int First(int team) const { return team == 0 ? 0 : playerCount[0]; }
    int End(int team) const { return team == 0 ? playerCount[0] : Count(); }
    void Tell(const Event& event) {
        if (eventCount < static_cast<int>(events.size())) events[eventCount++] = event;
    }
};

}   // namespace football
