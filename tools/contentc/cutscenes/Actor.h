#pragma once

#include <functional>

#include "football/bodies/Gait.h"
#include "tools/contentc/cutscenes/Script.h"

namespace content::cutscene {

/// Plays one role: the match engine's gait moves his legs, and the gestures lie on top.
class Actor {
public:
    static constexpr float runUp = 1;   // seconds that he plays before time 0, to be under way by then
    /// Where a man's head or a prop is now.
    using Find = std::function<football::Vec3(const std::string& name)>;

    explicit Actor(const Role& role);

    /// One frame of the engine.
    void Step(float time, const Find& find);
    using Others = std::function<const Actor&(const std::string& name)>;
    /// Brings his right hand to that of the man whom he greets.
    void Greet(float time, const Others& other);
    /// Brings each hand to where he lays it.
    void Touch(float time, const Others& other);

    const Role& role;
    football::Pose pose;
    std::optional<float> smile;   // none: his own face

    football::Vec2 Position() const { return position; }
    football::Vec2 Ahead() const { return football::FacingDirection(football::Degrees(facing)); }
    football::Joints Body() const { return {pose, football::RestHeight}; }

private:
    struct Shown {
        football::Posture posture;
        football::FootTarget feet[2];
    };

    void TakeCues(float time);
    void Steer();
    void Face(const Find& find, bool atOnce);
    void Look(const Find& find);
    Shown Show(const Cue* gesture, float time, const football::Motion& motion) const;
    float Weight(size_t gesture, float time) const;
    std::optional<float> FacingTo(const Aim& aim, const Find& find) const;

    size_t nextCue = 0;
    const Cue* move = nullptr;
    size_t nextMark = 0;
    Aim turn, look;
    std::vector<const Cue*> gestures;     // so far; each blends in over those before
    std::vector<const Cue*> touches[2];   // the same, of either arm

    football::Vec2 position, velocity;
    float facing = 0, turnRate = 0;   // as the engine counts them
    football::Stride stride;
    bool hasBegun = false;
};

}   // namespace content::cutscene
