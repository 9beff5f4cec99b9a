#pragma once

#include <string>
#include <vector>

#include "game/ui/sound/SoundID.h"
#include "runtime/scene/Component.h"

/// Plays the sounds that a timeline's markers name. They end when the cutscene does, also by a tap.
class TimelineSounds : public rt::Component {
public:
    static void Describe(rt::Fields<TimelineSounds>& saved);

    void PlaySound(const std::string& name);
    void StopSounds();

private:
    void Disabled() override { StopSounds(); }

    std::vector<SoundID> played;
};
