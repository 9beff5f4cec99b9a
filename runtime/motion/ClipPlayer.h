#pragma once

#include "runtime/motion/Animated.h"

namespace rt {

/// Plays clips on its object and everything below it, one at a time.
class ClipPlayer : public Animated {
public:
    static void Describe(Fields<ClipPlayer>& saved);

    std::vector<std::shared_ptr<Clip>> clips;   // the first is the default
    bool playOnLoad = true;
    float speed = 1;

    /// From its beginning. By file name without folder and ending; none: the default. False when it is
    /// missing.
    bool Play(std::string_view name = {});
    void Stop();      // where it is
    void Restart();   // the present clip
    bool IsPlaying() const { return playing; }
    /// Of the clip that plays, or of one by name; -1 when it is missing.
    float Length(std::string_view name = {}) const;

    void Advance(float seconds) override;

private:
    void Enabled() override;
    std::shared_ptr<Clip> Find(std::string_view name) const;

    ClipRun run;
    bool playing = false;
    std::vector<Clip::Event> passed;
};

/// "fade" for "motions/fade.json".
std::string_view ClipName(const Clip& clip);

}   // namespace rt
