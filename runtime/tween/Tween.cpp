/*
 * Carries out calls on tween handles and builds sequences. A handle holds only an index and a
 * generation: each call looks the motion up in the shared table and falls through when none is
 * found, so a handle may outlive its motion. Setters write straight into the motion and hand back
 * an equal handle for chaining. A sequence is a motion too, started without target or functions of
 * its own, and takes other motions and callbacks as timed parts.
 */
#include "runtime/tween/Tween.h"

#include <algorithm>

#include "runtime/core/Statics.h"
#include "runtime/tween/Motion.h"

namespace rt {

using tweening::Motion;

namespace {

Static<tweening::Table> table;

Motion* Find(uint32_t index, uint32_t generation) {
    return table->Find(index, generation);
}

}   // namespace

// Handles

Tween Tween::SetEase(Ease ease, float overshoot) {
    if (Motion* motion = Find(index, generation)) {
        motion->ease = ease;
        motion->overshoot = overshoot;
        // A curve set earlier goes, so that the ease named last is the one that counts.
        motion->curve.reset();
    }
    return *this;
}
Tween Tween::SetEase(Curve curve) {
    if (Motion* motion = Find(index, generation)) motion->curve = std::move(curve);
    return *this;
}
Tween Tween::SetLoops(int count, Loop loop) {
    if (Motion* motion = Find(index, generation)) {
        // Any negative count becomes -1, endless, and 0 becomes one turn: -5 gives -1, 3 stays 3.
        motion->loops = count < 0 ? -1 : std::max(count, 1);
        motion->loop = loop;
    }
    return *this;
}
Tween Tween::SetDelay(float seconds) {
    if (Motion* motion = Find(index, generation)) motion->delay = seconds;
    return *this;
}
Tween Tween::SetUnscaled(bool isUnscaled) {
    if (Motion* motion = Find(index, generation)) motion->isUnscaled = isUnscaled;
    return *this;
}
Tween Tween::SetTarget(const Referable& target) {
    if (Motion* motion = Find(index, generation)) {
        motion->target = const_cast<Referable&>(target);
        motion->hasTarget = true;
    }
    return *this;
}
Tween Tween::OnComplete(std::function<void()> callback) {
    if (Motion* motion = Find(index, generation)) motion->onComplete = std::move(callback);
    return *this;
}
Tween Tween::OnUpdate(std::function<void()> callback) {
    if (Motion* motion = Find(index, generation)) motion->onUpdate = std::move(callback);
    return *this;
}

void Tween::Kill() {
    if (Motion* motion = Find(index, generation)) table->Kill(*motion);
}
void Tween::Complete() {
    // A part is left alone, since its sequence drives it.
    if (Motion* motion = Find(index, generation); motion && !motion->isPart) table->Complete(*motion);
}
void Tween::Pause() {
    if (Motion* motion = Find(index, generation)) motion->isPaused = true;
}
void Tween::Play() {
    if (Motion* motion = Find(index, generation)) motion->isPaused = false;
}
bool Tween::IsAlive() const {
    return Find(index, generation);
}
bool Tween::IsPlaying() const {
    const Motion* motion = Find(index, generation);
    return motion && !motion->isPaused;
}
float Tween::Duration() const {
    const Motion* motion = Find(index, generation);
    return motion ? float(motion->duration) : 0;
}

// Sequences

Sequence::Sequence() : Tween(Tweens::Start(nullptr, 0, {}, {})) {
    Motion* motion = Find(index, generation);
    motion->isSequence = true;
    // Takes the place of the default OutQuad, which would bend the timing of the parts.
    motion->ease = Ease::Linear;
}

Sequence& Sequence::Append(Tween tween) {
    // The length so far is where the part starts: after `AppendPause(0.5f)` on an empty sequence,
    // the next tween starts at 0.5.
    return Insert(Duration(), tween);
}
Sequence& Sequence::Join(Tween tween) {
    return Insert(lastStart, tween);
}

Sequence& Sequence::Insert(float seconds, Tween tween) {
    Motion* sequence = Find(index, generation);
    Motion* motion = Find(tween.index, tween.generation);
    // A motion belongs to one sequence at most. Adding it again, or adding an ended one, changes
    // nothing, `lastStart` included.
    if (!sequence || !motion || motion->isPart) return *this;
    motion->isPart = true;
    if (motion->loops < 0) motion->loops = 1;   // nothing could come after an endless part
    // Kept in this object, not in the motion, so a copied `Sequence` joins by its own last start.
    // Callbacks and pauses leave it as it is: `Join` after them still starts with the last tween.
    lastStart = seconds;
    sequence->AddPart({seconds, motion, {}});
    return *this;
}

Sequence& Sequence::AppendPause(float seconds) {
    if (Motion* sequence = Find(index, generation)) sequence->duration += seconds;
    return *this;
}

Sequence& Sequence::AppendCallback(std::function<void()> callback) {
    return InsertCallback(Duration(), std::move(callback));
}

Sequence& Sequence::InsertCallback(float seconds, std::function<void()> callback) {
    if (Motion* sequence = Find(index, generation))
        sequence->AddPart({seconds, nullptr, std::move(callback)});
    return *this;
}

// All

Tween Tweens::Start(const Referable* target, float seconds, std::function<void()> begin,
                    std::function<void(float)> apply) {
    Motion& motion = table->Add();
    motion.duration = std::max(seconds, 0.0f);
    motion.begin = std::move(begin);
    motion.apply = std::move(apply);
    const Tween handle(motion.index, table->places[motion.index].generation);
    return target ? Tween(handle).SetTarget(*target) : handle;
}

void Tweens::KillOf(const Referable& target) {
    table->ForAll(&target, [](Motion& motion) { table->Kill(motion); });
}
void Tweens::CompleteOf(const Referable& target) {
    table->ForAll(&target, [](Motion& motion) { table->Complete(motion); });
}
void Tweens::PauseOf(const Referable& target) {
    // Reaches only motions that exist now; `Play` on a handle lets its motion go on.
    table->ForAll(&target, [](Motion& motion) { motion.isPaused = true; });
}

}   // namespace rt
