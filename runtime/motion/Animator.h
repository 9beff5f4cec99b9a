#pragma once

#include <map>

#include "runtime/motion/Animated.h"

namespace rt {

/// Plays named states, one on each layer; higher layers move what lower ones have moved.
class Animator : public Animated {
public:
    struct State {
        std::string name;
        std::shared_ptr<Clip> clip;
        int layer = 0;
        float speed = 1;
        static void Describe(Fields<State>& saved);
    };
    struct Info {
        std::string name;   // empty: nothing plays
        float length = 0;
        float normalizedTime = 0;   // grows beyond 1; whole numbers count loops
        bool isInTransition = false;
    };
    static void Describe(Fields<Animator>& saved);

    std::vector<State> states;   // the first of each layer plays at the start
    float speed = 1;
    bool firesEvents = true;
    bool animatesUnseen = true;   // else nodes rest while no camera sees them; times and events go on
    bool movesByRoot = false;     // the clip's way of the object itself adds up instead of starting anew

    /// At a share of its length. False, and one log line, when there is no such state.
    bool Play(std::string_view state, int layer = 0, float normalizedTime = 0);
    /// Blends over a share of the present clip's length.
    bool CrossFade(std::string_view state, float share, int layer = 0, float normalizedTime = 0);
    Info StateOf(int layer = 0) const;
    float ClipLength(std::string_view clip) const;   // by name; -1 when it is missing

    /// With 0 s it only sets the pose, so that it can be read at once.
    void Advance(float seconds) override;

private:
    struct Layer {
        std::string state;
        ClipRun run, before;   // `before` fades out
        float speed = 1, beforeSpeed = 1;
        float faded = 0, fade = 0;   // seconds
    };

    void Enabled() override;
    void BecameVisible() override { isSeen = true; }
    void BecameInvisible() override { isSeen = false; }
    const State* Find(std::string_view state, int layer) const;
    void Begin(Layer& layer, const State& state, float normalizedTime);
    void Pose(Vec3 rootStep);

    std::map<int, Layer> layers;
    std::vector<Clip::Event> passed;
    bool isSeen = true;
};

/// Makes clip players, animators and virtual cameras known to templates, and clips loadable.
void RegisterMotion();

}   // namespace rt
