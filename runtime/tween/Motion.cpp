/*
 * Drives motions frame by frame. Advance moves the time of those that live, are not paused and are
 * no parts; MoveTo turns that time into finished turns and a share of the current one, and Show
 * eases the share for `apply` or hands it to the parts of a sequence, which are moved the same
 * way. Ending only clears isAlive. The memory goes in Sweep, once `depth` says that no running
 * call holds pointers to motions.
 */
#include "runtime/tween/Motion.h"

#include <cmath>
#include <utility>

#include "runtime/core/Clock.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Frame.h"

namespace rt::tweening {

namespace {

/// Frame times do not add up exactly: 0.1 s three times must end a motion of 0.3 s.
constexpr double slack = 1e-6;

/// A failing callback is logged and ends only itself.
template <class Function, class... Values>
bool Guarded(const Function& function, Values... values) {
    if (!function) return true;
    try {
        function(values...);
        return true;
    } catch (...) {
        detail::LogListenerError();
        return false;
    }
}

bool IsOn(const Motion& motion, const Referable& target) {
    const Referable* own = motion.target.Get();
    if (own == &target) return true;
    const auto* component = dynamic_cast<const Component*>(own);
    return component && &component->Owner() == &target;
}

}   // namespace

int Motion::TurnsAt(double position) const {
    if (duration <= 0) return loops < 0 ? turns + 1 : loops;   // endless and without length: once a frame
    // With a duration of 0.3, a position of 0.2999999 already counts as one finished turn.
    const double finished = std::floor((position + slack) / duration);
    return int(loops < 0 ? finished : std::min(finished, double(loops)));
}

void Motion::MoveTo(double newTime) {
    const double position = newTime - delay;
    time = newTime;
    if (position < 0) return;
    if (!hasBegun) {
        hasBegun = true;
        isAlive &= Guarded(begin);
    }
    // A long frame may finish several turns. A sequence is shown to the end of each and rewound if
    // another follows; a plain motion only counts them, as nobody sees the states between.
    for (const int wanted = TurnsAt(position); isAlive && turns < wanted;) {
        if (isSequence) Show(1, turns);   // nothing on its time line may be jumped over
        ++turns;
        if (isSequence && !HasEnded()) Rewind();
    }
    if (!isAlive) return;
    if (HasEnded()) {
        // The last turn decides where it stops: after two turns back and forth that is the start.
        // A sequence was already shown at its end by the loop.
        if (!isSequence) Show(1, turns - 1);
    } else {
        Show(duration > 0 ? std::clamp((position - turns * duration) / duration, 0.0, 1.0) : 1, turns);
    }
    if (isAlive) Guarded(onUpdate);
}

void Motion::Show(double share, int turn) {
    if (loop == Tween::Loop::BackAndForth && turn % 2 == 1) share = 1 - share;
    if (isSequence) return ShowParts(share * duration);
    const float eased = curve ? curve->At(float(share)) : Eased(ease, float(share), overshoot);
    // With &= a Kill from within the callback stays in force.
    isAlive &= Guarded(apply, eased);   // one that fails would fail in every frame
}

void Motion::AddPart(Part part) {
    const double end = part.start + (part.motion ? part.motion->Total() : 0);
    duration = std::max(duration, end);
    // Parts with the same start keep the order in which they were added.
    const auto behind = std::upper_bound(parts.begin(), parts.end(), part.start,
                                         [](double start, const Part& other) { return start < other.start; });
    parts.insert(behind, std::move(part));
}

void Motion::ShowParts(double newPartTime) {
    const bool isForth = newPartTime >= std::exchange(partTime, newPartTime);
    for (size_t place = 0; place < parts.size() && isAlive; ++place) {
        // Going back, the parts run from last to first, so where several move the same value the
        // earliest has the last word.
        Part& part = parts[isForth ? place : parts.size() - 1 - place];
        if (part.callback) {
            // Passing the start forwards runs the callback; going back behind it only clears the
            // mark, so the next way forth runs it again.
            const bool wasPassed = std::exchange(part.isPassed, part.start <= newPartTime + slack);
            if (part.isPassed && !wasPassed) Guarded(part.callback);
            continue;
        }
        Motion& motion = *part.motion;
        const double local = newPartTime - part.start;
        // Forwards, this skips what has not started or has already ended, so onComplete does not
        // run again on later steps; backwards, what never began.
        const bool isUntouched = isForth ? local < -slack || motion.HasEnded() : !motion.hasBegun;
        if (isUntouched || !motion.isAlive || (motion.hasTarget && !motion.target)) continue;
        // MoveTo only counts turns up, so a way back must count anew from 0.
        if (!isForth) motion.turns = 0;
        motion.MoveTo(std::clamp(local, 0.0, motion.Total()));
        if (isForth && motion.isAlive && motion.HasEnded()) Guarded(motion.onComplete);
    }
}

/// Before a new turn, the parts return to where the first one found them.
void Motion::Rewind() {
    if (loop == Tween::Loop::BackAndForth) return;
    // Lies before every time of a turn, so the next step counts as forwards.
    partTime = -1;
    for (auto part = parts.rbegin(); part != parts.rend(); ++part) {
        part->isPassed = false;
        if (!part->motion) continue;
        Motion& motion = *part->motion;
        motion.turns = 0;
        if (motion.isSequence)
            motion.Rewind();
        else if (motion.hasBegun && motion.isAlive && (!motion.hasTarget || motion.target))
            Guarded(motion.apply, 0.0f);
    }
}

// The table

Table::Table() {
    Frame::On(Step::Tweens, [this] { Advance(); });
}

Motion& Table::Add() {
    if (freePlaces.empty()) {
        freePlaces.push_back(static_cast<uint32_t>(places.size()));
        places.emplace_back();
    }
    const uint32_t index = freePlaces.back();
    freePlaces.pop_back();
    // Motions lie on the heap, so pointers to them stay valid when `places` grows.
    places[index].motion = std::make_unique<Motion>();
    places[index].motion->index = index;
    return *places[index].motion;
}

// Collects first and works after, as `work` may add or kill motions. Added ones wait for the next
// call, killed ones are skipped, and none is freed before the outermost call ends.
void Table::ForAll(const Referable* target, const std::function<void(Motion&)>& work) {
    std::vector<Motion*> chosen;
    for (const Place& place : places)
        if (place.motion && place.motion->isAlive && !place.motion->isPart &&
            (!target || IsOn(*place.motion, *target)))
            chosen.push_back(place.motion.get());
    ++depth;
    for (Motion* motion : chosen)
        if (motion->isAlive) work(*motion);
    if (--depth == 0) Sweep();
}

void Table::Advance() {
    ForAll(nullptr, [](Motion& motion) {
        if (motion.hasTarget && !motion.target) {
            // Ends without onComplete, and before `apply` could touch what is gone.
            motion.isAlive = false;
            return;
        }
        if (motion.isPaused) return;
        motion.MoveTo(motion.time + (motion.isUnscaled ? Clock::UnscaledDeltaTime() : Clock::DeltaTime()));
        if (!motion.isAlive || !motion.HasEnded()) return;
        motion.isAlive = false;   // before the callback, which may begin it anew
        Guarded(motion.onComplete);
    });
}

void Table::Complete(Motion& motion) {
    if (motion.loops < 0 || (motion.hasTarget && !motion.target)) return;
    ++depth;
    motion.MoveTo(motion.Total());
    // A callback that failed or killed the motion on the way has ended it already; then onComplete
    // is left out.
    if (std::exchange(motion.isAlive, false)) Guarded(motion.onComplete);
    if (--depth == 0) Sweep();
}

void Table::Kill(Motion& motion) {
    motion.isAlive = false;
    for (const Part& part : motion.parts)
        if (part.motion) Kill(*part.motion);
}

/// Frees what has ended. The parts of a sequence go one sweep later.
void Table::Sweep() {
    for (Place& place : places) {
        if (!place.motion || place.motion->isAlive || place.motion->isPart) continue;
        const std::unique_ptr<Motion> ended = std::move(place.motion);
        // Handles with the old generation no longer find this place, which may soon hold another
        // motion.
        ++place.generation;
        freePlaces.push_back(ended->index);
        for (const Part& part : ended->parts)
            if (part.motion) part.motion->isPart = part.motion->isAlive = false;
    }
}

}   // namespace rt::tweening
