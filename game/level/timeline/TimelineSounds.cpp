/*
 * Turns the sound name in a timeline marker into a playing sound and remembers it until the
 * timeline ends or the component is disabled.
 */
#include "game/level/timeline/TimelineSounds.h"

#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/ui/sound/SoundEffect.h"

void TimelineSounds::Describe(rt::Fields<TimelineSounds>& saved) {
    saved.Method("PlaySound", &TimelineSounds::PlaySound);
}

void TimelineSounds::PlaySound(const std::string& name) {
    for (int number = 0; number < soundCount; ++number) {
        const auto sound = static_cast<SoundID>(number);
        if (NameOf(sound) != name) continue;
        // Only the first sound since the last stop subscribes; later ones find `played` filled.
        if (played.empty())
            LevelTimelineLoader::Instance().OnTimeLineOver.Add(this, &TimelineSounds::StopSounds);
        played.push_back(sound);
        return SoundEffect::Instance().Play(sound);
    }
    rt::Log::Error("{0}: no sound is called {1}", Owner().Path(), name);
}

void TimelineSounds::StopSounds() {
    // The exchange empties the list first, so a second call stops nothing.
    for (const SoundID sound : std::exchange(played, {})) SoundEffect::Instance().Stop(sound);
}
