#pragma once

#include <memory>
#include <vector>

#include "runtime/motion/Animated.h"
#include "runtime/motion/Timeline.h"

namespace rt {

class SkinnedMeshRenderer;

/// Plays a `Timeline` on the objects bound to its tracks. They may be replaced, or end, at any time.
///
/// Its graph is the list of nodes that the tracks move. It is built when needed and after a new binding.
class Director : public Animated {
public:
    enum class Wrap {
        Hold,   // keeps the last pose
        Loop,
        None,     // stops
        Linger,   // lives on: the last second, to and fro, without a halt
    };
    static void Describe(Fields<Director>& saved);

    std::shared_ptr<Timeline> timeline;
    Wrap wrap = Wrap::Hold;
    float initialTime = 0;   // where `Play` begins
    bool isManual = false;   // only `Evaluate` moves its time
    bool playsOnLoad = false;

    float Duration() const { return timeline ? timeline->duration : 0; }
    float Time() const { return time; }
    void SetTime(float seconds) { time = seconds; }   // passes no markers; seen at the next evaluation

    void Play();   // from the initial time; after a pause from where it is
    void Pause();
    void Stop();   // faces get their own expression back; everything else stays where it is
    bool IsPlaying() const { return state == State::Playing; }

    /// Moves the time, shows that moment and calls the markers that were passed.
    void Evaluate(float seconds = 0);
    void Advance(float seconds) override;

    bool IsGraphValid() const { return isGraphValid; }
    void RebuildGraph();

    /// Tracks by their place in the timeline.
    int TrackCount() const { return timeline ? static_cast<int>(timeline->tracks.size()) : 0; }
    Timeline::Track& TrackAt(int track) const { return timeline->tracks.at(track); }
    Object* Bound(int track) const;
    void Bind(int track, Object* object);
    /// All that are bound, each once, in the order of the tracks.
    std::vector<Object*> BoundObjects() const;

private:
    enum class State { Stopped, Playing, Paused };
    struct Moved {
        const Timeline::Track* track;
        const Timeline::Channel* channel;
        Ref<Object> node;
    };
    struct Shaped {
        const Timeline::Track* track;
        const Timeline::Channel* channel;
        Ref<SkinnedMeshRenderer> renderer;
        int shape;
        float ownWeight;
    };

    void Enabled() override;
    void Disabled() override;
    void AddShapes(const Timeline::Track& track, const Timeline::Channel& channel, Object& bound);
    void DropGraph();
    void Show(const Moved& moved, float shown) const;
    float ShownTime() const;
    void CallMarkers(float from, float to);

    std::vector<Ref<Object>> bindings;   // one for each track
    std::vector<Moved> moved;
    std::vector<Shaped> shaped;
    State state = State::Stopped;
    float time = 0;
    bool isGraphValid = false;
};

}   // namespace rt
