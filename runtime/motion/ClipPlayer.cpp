/*
 * Picks a clip by its file name, runs it on the owner through a `ClipRun` and hands the events it
 * passed back to the owner. `Play` and `Restart` replace the run and set `playing`; `Advance`
 * works just while that flag is set, and `Stop` merely clears it, so the run keeps its place.
 */
#include "runtime/motion/ClipPlayer.h"

#include <algorithm>

namespace rt {

std::string_view ClipName(const Clip& clip) {
    std::string_view name = clip.Path();
    name = name.substr(name.rfind('/') + 1);   // npos + 1 = 0
    return name.substr(0, name.find('.'));
}

void ClipPlayer::Describe(Fields<ClipPlayer>& saved) {
    saved("clips", &ClipPlayer::clips);
    saved("playOnLoad", &ClipPlayer::playOnLoad);
    saved("speed", &ClipPlayer::speed);
}

void ClipPlayer::Enabled() {
    Animated::Enabled();
    if (playOnLoad && !clips.empty()) Play();
}

std::shared_ptr<Clip> ClipPlayer::Find(std::string_view name) const {
    // Empty slots are skipped, so an empty name finds the first clip that is really there.
    for (const auto& clip : clips)
        if (clip && (name.empty() || ClipName(*clip) == name)) return clip;
    return nullptr;
}

bool ClipPlayer::Play(std::string_view name) {
    const auto clip = Find(name);
    if (!clip) return false;
    run = ClipRun(Owner(), clip);
    playing = true;
    return true;
}

void ClipPlayer::Stop() {
    playing = false;
}

void ClipPlayer::Restart() {
    if (!run) return;
    run = ClipRun(Owner(), run.Shared());
    playing = true;
}

float ClipPlayer::Length(std::string_view name) const {
    if (name.empty() && run) return run.Played().Length();
    const auto clip = Find(name);
    return clip ? clip->Length() : -1;
}

void ClipPlayer::Advance(float seconds) {
    if (!playing) return;
    passed.clear();
    run.Advance(seconds * speed, passed);
    run.Apply();
    if (run.HasEnded()) playing = false;   // first, since an event may play the next one
    // Handed over as a copy: a called method may advance this player again, which clears `passed`.
    DeliverEvents(Owner(), std::vector(passed));
}

}   // namespace rt
