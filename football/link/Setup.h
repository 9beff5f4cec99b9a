#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "football/link/Keys.h"
#include "football/play/ball/Passes.h"
#include "football/world/State.h"

/// What the game has asked for: the level's line-up and its settings. Built once for each level; the game may
/// change properties, keys, difficulty and the scripted shot while it runs. Not part of a snapshot.
namespace football {

enum class Property : uint8_t {
    Balance,
    Reaction,
    Acceleration,
    Velocity,
    Stamina,
    Agility,
    ShotPower,
    StandingTackle,
    SlidingTackle,
    BallControl,
    Dribble,
    ShortPass,
    HighPass,
    Header,
    Shot,
    Volley,
    Calmness,
    WorkRate,
    Resilience,
    DefensivePositioning,
    OffensivePositioning,
    Vision,
    Count,
};

struct Area {
    float minX = 0, maxX = 0, minY = 0, maxY = 0;
    bool Holds(const Vec3& point) const {
        return point.x >= minX && point.x <= maxX && point.y >= minY && point.y <= maxY;
    }
};

/// "While the ball is there, do this." The first entry that applies counts, and it beats the player's own
/// mind.
struct Script {
    enum Kind : uint8_t { RunForward, RunTo, Shoot, PassTo, DribbleTo };
    Kind kind = RunForward;
    Area area;
    float speed = -1;         // m/s; 0 or less: his own top speed
    int from = -1, to = -1;   // RunTo: after a pass between these two, -1 any
    int target = -1;          // player to run or pass to; -1: `point`
    Vec3 point;
    float facing = 0;
};

/// One man of the level. All places are in world coordinates, for both teams.
struct PlayerSetup {
    int id = 0;
    int role = 9;          // 0 keeper ... 9 centre forward
    float height = 1.8f;   // m
    Vec3 start, formation;
    float facing = 0;
    std::array<float, int(Property::Count)> properties{};   // 0-1 as sent; read them through `Setup::Level`
    std::vector<Script> scripts;
    std::vector<std::string> startClips;
    std::vector<std::array<float, 6>> cutscene;   // clip, tick, x, y, z, facing
    std::string keyLines;                         // settings that hold for him alone

    // worked out by `Setup::Refresh`
    Keys keys;
    std::array<float, int(Property::Count)> levels{};
    Vec2 inBlock;   // his place between back line 0 and front line 1, and across, -0.5 ... 0.5
};

/// A side of a convex body: points with normal * point > distance are outside.
struct Plane {
    Vec3 normal;
    float distance = 0;
};

/// A shape of a tool, relative to it, engine axes.
struct ToolShape {
    enum Kind : uint8_t { Box, Sphere, Capsule, Mesh };
    Kind kind = Box;
    std::vector<float>
        numbers;   // Box: full edges. Sphere: radius. Capsule: radius, height, axis. Mesh: vertices
    Vec3 position;
    std::array<float, 4> rotation{0, 0, 0, 1};   // x, y, z, w
    std::vector<Plane> hull;                     // of a mesh, worked out by `FindHull`

    float Number(std::size_t i) const { return i < numbers.size() ? numbers[i] : 0; }
};

struct ToolSetup {
    enum Kind : uint8_t { Plain, Goal, VanishesWhenTouched, Falls, FreeBall, StartsAtKick };
    enum Task : uint8_t { NoTask, TouchAll, KnockDownAll };
    int id = 0;
    Kind kind = Plain;
    Task task = NoTask;
    Vec3 position, scale{1, 1, 1};
    std::array<float, 4> rotation{0, 0, 0, 1};
    std::vector<ToolShape> shapes, goals;
    float mass = 0, friction = 0.5f, restitution = 0.5f;
    bool touchable = true, goalable = false, breakable = false, collides = true;
    std::vector<std::array<float, 4>> movement;   // x, y, z, seconds
    std::array<float, 3> rotationSpeed{};         // degrees per second
    std::array<float, 4> swing{};                 // amplitudes in degrees, period

    bool MovesFreely() const { return mass > 0 && movement.empty(); }
};

struct CutsceneBall {
    int tick = 0;
    Vec3 position, velocity, spin;
    float bias = 1;   // share of the new spin
};

struct Setup {
    enum class Mode : uint8_t { Level = 1, Cutscene = 5 };
    enum class Start : uint8_t {
        OpenPlay,
        Lively,
        KickOff,
        ThrowIn = 4,
        FreeKick,
        Corner,
        GoalKick,
        Penalty,
        TestShot,
        FreeKickNoWall,
    };
    Mode mode = Mode::Level;
    Start start = Start::OpenPlay;
    int startTeam = 0;
    uint32_t seed = 1;
    int playerCount[2] = {};
    std::vector<PlayerSetup> players;   // team 0 first
    Vec3 ballPosition{0, 0, 0.11f};
    Vec3 ballVelocity;
    Keys keys;   // "match_difficulty", "goal_shootable", pitch and goal sizes, ...
    int hero = -1;
    bool heroStrengthened = false;
    int lastDitchFrames = 300;
    bool training = false;
    bool novice = false;
    std::array<float, 4> shot{};   // scripted shot: across, height, curve, power
    int ownAnswers = 0;            // so many decisions the engine answers itself
    int startDelay = 0;            // frames in which nobody plays the ball
    int answerLimit = 0;           // 0: none
    int controlled = -1;           // only he gets decisions; -1: all
    std::vector<float> golfTarget;
    std::vector<ToolSetup> tools;
    /// Boards the ball bounces off: end boards at |x| with half-width, side boards at |y| with half-length.
    struct Boards {
        float endX = 0, endHalfWidth = 0, sideY = 0, sideHalfLength = 0, height = 0;
    } boards;
    // cutscene
    int cutsceneFrames = 0;
    std::vector<CutsceneBall> cutsceneBall;
    std::vector<std::vector<std::array<float, 6>>> cutsceneOfficials;
    std::vector<std::pair<int, int>> cutsceneSounds;   // tick, op

    /// A property as it counts now: with difficulty and hero bonus, within 0 and 1.
    float Level(int player, Property property) const { return players[player].levels[int(property)]; }
    bool IsKeeper(int player) const {
        return players[player].role == 0 && (player == 0 || player == playerCount[0]);
    }
    const Keys& KeysOf(int player) const { return players[player].keys; }

    /// Changes one key for everybody who has no value of his own. Unknown keys are kept for `WriteKeys`.
    void SetKey(std::string_view key, std::string_view value);

    /// Every key in force, one `"key" "value"` line each, sorted.
    std::string WriteKeys() const;

    /// Must follow every direct change of properties or keys. Allocates only if the ball's rules have
    /// changed.
    void Refresh();

    // worked out by `Refresh`
    BallRules ballRules;
    std::shared_ptr<const PassTable> passes;

private:
    std::string unknownKeys;   // lines; the last one of a key counts
};

}   // namespace football
