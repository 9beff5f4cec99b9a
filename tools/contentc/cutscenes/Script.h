#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "football/bodies/Motions.h"

/// A cutscene as it is written in `assets/cutscenes/`; `docs/cutscenes.md` explains the lines.
///
/// Places are on the stage, in the match engine's axes: x to the audience's right, y into the depth, z up.
/// Angles are degrees: 0 faces the audience, 90 its right. Times are seconds from the start of their take.
namespace content::cutscene {

/// A man, a prop or a direction; nothing when both are empty.
struct Aim {
    std::string name;
    std::optional<float> angle;
};

enum class Grip { Both, Right, Left, Hip, Cradle, Feet, Whirl, Staff };

/// What a man begins to do at one moment. It lasts until the next cue of its kind.
struct Cue {
    enum class Kind { Move, Turn, Look, Gesture, Face, Hold, Touch };
    Kind kind = Kind::Move;
    float time = 0;

    float speed = 0;   // m/s
    std::vector<football::Vec2> marks;

    Aim aim;   // of a turn or look; whose hand a gesture meets; what is held; who is touched

    std::vector<football::Clip> clips;   // laid over each other; none: at rest
    float meetingHeight = 0;             // of the two hands

    float smile = 0;

    Grip grip = Grip::Both;
    float arcHeight = 0, arcSeconds = 0.25f;   // of the prop's way into that grip

    int arm = 1;        // that touches; 0 is the left one
    std::string spot;   // of the body, see `SpotOn`
    bool rubs = false;
};

struct Role {
    std::string name;   // of its track
    int line = 0;
    football::Vec2 mark;
    float floor = 0;         // height of what he stands on
    float habit = 0.5f;      // his own way of moving
    std::vector<Cue> cues;   // by time
};

struct Prop {
    std::string path;   // "myflag/flag": the first part is the root that the track moves
    int line = 0;
    std::string form;
    float size = 1;   // m
    football::Vec3 place;
    std::optional<float> angle;          // none: it faces the lens
    float riseAt = 0, riseSeconds = 0;   // it unrolls upwards

    std::string Root() const { return path.substr(0, path.find('/')); }
};

struct Shot {
    enum class Size { Chest, Knees, Whole, Group, Wide };
    int line = 0;
    float time = 0;
    Size size = Size::Whole;
    std::vector<std::string> subjects;
    float angle = 0;                      // from where
    float tilt = 0;                       // degrees from above
    float orbit = 0;                      // degrees that it goes round during the shot
    float aside = 0;                      // m that it aims to the right of the subject
    float raise = 0;                      // and above him
    float nearFrom = 1, nearTo = 0.94f;   // its distance, as shares of what the size asks
    bool pushes = false;                  // fast at first
    bool leans = false;
    bool stands = false;   // does not travel with the subject
};

struct Marker {
    int line = 0;
    float time = 0;
    std::string name;
    football::Vec3 place;   // of an effect
};

struct Stage {
    football::Vec2 at;   // x and z of the pitch
    float view = 0;      // the audience looks along it: 0 is +z, 90 is +x
};

struct Take {
    float start = 0, seconds = 0;
    std::string group;   // empty: it follows the take before
    Stage stage;
    std::vector<Role> roles;
    std::vector<Prop> props;
    std::vector<Shot> shots;   // by time
    std::vector<Marker> sounds, effects;
};

struct Script {
    std::string file;
    int line = 0;
    std::string name;
    std::string folder;   // below the folder of all timelines
    float seconds = 0;
    float bandTop = 0.10f, bandBottom = 0.86f;   // what windows leave free, from the top
    std::string poster;                          // ink of the backdrop that stands in for a stadium
    bool isOwn = false;                          // dresses its own figures instead of taking the match's
    bool hasParts = false;                       // its takes are chosen one by one
    bool isMenuLoop = false;
    bool isClip = false;      // one man for an animator
    bool isCrowded = false;   // men may touch
    std::vector<Take> takes;

    /// Where it ships, without an ending.
    std::string Path() const;
};

/// Throws `rt::DataError` with file and line, also for a name that nothing has.
std::vector<Script> ReadScripts(std::string_view text, const std::string& file,
                                const football::Motions& gestures);

}   // namespace content::cutscene
