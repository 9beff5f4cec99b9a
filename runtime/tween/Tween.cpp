#include "runtime/tween/Tween.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Frame.h"

namespace rt {

namespace {

/// Frame times do not add up exactly: 0.1 s three times must end a motion of 0.3 s.
constexpr double slack = 1e-6;

struct Motion;

/// A place on the time line of a sequence: a motion, or a callback.
struct Part {
    double start = 0;
    Motion* motion = nullptr;
    std::function<void()> callback;
    bool isPassed = false;   // the callback has run in this turn
};

struct Motion {
    uint32_t index = 0;
    bool isAlive = true;
    bool isPaused = false;
    bool isPart = false;   // driven by its sequence
    bool isUnscaled = false;
    bool hasTarget = false;
    bool hasBegun = false;
    Ref<Referable> target;

    double delay = 0;
    double duration = 0;   // of one turn
    double time = 0;       // since it was started, delay included
    int loops = 1;         // -1 = endless
    int turns = 0;         // finished
    Tween::Loop loop = Tween::Loop::Restart;

    Ease ease = Ease::OutQuad;
    float overshoot = defaultOvershoot;
    std::optional<Curve> curve;

    std::function<void()> begin, onComplete, onUpdate, onLoop;
    std::function<void(float)> apply;

    bool isSequence = false;
    std::vector<Part> parts;   // by start
    double partTime = -1;      // where the parts stand in this turn; -1 = before all

    void MoveTo(double newTime);
    void AddPart(Part part);
    bool HasEnded() const { return loops >= 0 && turns >= loops; }
    double Total() const { return delay + duration * std::max(loops, 1); }

private:
    void Show(double shareOfTurn, int turn);
    void ShowParts(double newPartTime);
    void Rewind();
    int TurnsAt(double position) const;
};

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

int Motion::TurnsAt(double position) const {
    if (duration <= 0) return loops < 0 ? turns + 1 : loops;   // endless and without length: once a frame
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
    for (const int wanted = TurnsAt(position); isAlive && turns < wanted;) {
        if (isSequence) Show(1, turns);   // nothing on its time line may be jumped over
        ++turns;
        Guarded(onLoop);
        if (isSequence && !HasEnded()) Rewind();
    }
    if (!isAlive) return;
    if (HasEnded()) {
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
    isAlive &= Guarded(apply, eased);   // one that fails would fail in every frame
}

void Motion::AddPart(Part part) {
    const double end = part.start + (part.motion ? part.motion->Total() : 0);
    duration = std::max(duration, end);
    const auto behind = std::upper_bound(parts.begin(), parts.end(), part.start,
                                         [](double start, const Part& other) { return start < other.start; });
    parts.insert(behind, std::move(part));
}

void Motion::ShowParts(double newPartTime) {
    const bool isForth = newPartTime >= std::exchange(partTime, newPartTime);
    for (size_t place = 0; place < parts.size() && isAlive; ++place) {
        Part& part = parts[isForth ? place : parts.size() - 1 - place];
        if (part.callback) {
            const bool wasPassed = std::exchange(part.isPassed, part.start <= newPartTime + slack);
            if (part.isPassed && !wasPassed) Guarded(part.callback);
            continue;
        }
        Motion& motion = *part.motion;
        const double local = newPartTime - part.start;
        const bool isUntouched = isForth ? local < -slack || motion.HasEnded() : !motion.hasBegun;
        if (isUntouched || !motion.isAlive || (motion.hasTarget && !motion.target)) continue;
        if (!isForth) motion.turns = 0;
        motion.MoveTo(std::clamp(local, 0.0, motion.Total()));
        if (isForth && motion.isAlive && motion.HasEnded()) Guarded(motion.onComplete);
    }
}

/// Before a new turn, the parts return to where the first one found them.
void Motion::Rewind() {
    if (loop == Tween::Loop::BackAndForth) return;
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

struct Table {
    Table() {
        Frame::On(Step::Tweens, [this] { Advance(); });
    }

    Motion* Find(uint32_t index, uint32_t generation) const {
        const bool isKnown = index > 0 && index < places.size() && places[index].generation == generation;
        Motion* motion = isKnown ? places[index].motion.get() : nullptr;
        return motion && motion->isAlive ? motion : nullptr;
    }
    Motion& Add();
    void Advance();
    void Complete(Motion& motion);
    void Kill(Motion& motion);
    void Sweep();
    /// Runs `work` on those that live now and are not parts.
    template <class Work>
    void ForAll(const Referable* target, Work work);

    struct Place {
        std::unique_ptr<Motion> motion;
        uint32_t generation = 0;
    };
    std::vector<Place> places = std::vector<Place>(1);   // place 0 is never used
    std::vector<uint32_t> freePlaces;
    int depth = 0;   // calls that hold pointers to motions
};
Static<Table> table;

Motion& Table::Add() {
    if (freePlaces.empty()) {
        freePlaces.push_back(static_cast<uint32_t>(places.size()));
        places.emplace_back();
    }
    const uint32_t index = freePlaces.back();
    freePlaces.pop_back();
    places[index].motion = std::make_unique<Motion>();
    places[index].motion->index = index;
    return *places[index].motion;
}

bool IsOn(const Motion& motion, const Referable& target) {
    const Referable* own = motion.target.Get();
    if (own == &target) return true;
    const auto* component = dynamic_cast<const Component*>(own);
    return component && &component->Owner() == &target;
}

template <class Work>
void Table::ForAll(const Referable* target, Work work) {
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
        ++place.generation;
        freePlaces.push_back(ended->index);
        for (const Part& part : ended->parts)
            if (part.motion) part.motion->isPart = part.motion->isAlive = false;
    }
}

Motion* Find(uint32_t index, uint32_t generation) {
    return table->Find(index, generation);
}

}   // namespace

// Handles

Tween Tween::SetEase(Ease ease, float overshoot) {
    if (Motion* motion = Find(index, generation)) {
        motion->ease = ease;
        motion->overshoot = overshoot;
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
Tween Tween::OnLoop(std::function<void()> callback) {
    if (Motion* motion = Find(index, generation)) motion->onLoop = std::move(callback);
    return *this;
}

void Tween::Kill() {
    if (Motion* motion = Find(index, generation)) table->Kill(*motion);
}
void Tween::Complete() {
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
float Tween::Elapsed() const {
    const Motion* motion = Find(index, generation);
    return motion ? float(std::max(motion->time - motion->delay, 0.0)) : 0;
}
float Tween::Duration() const {
    const Motion* motion = Find(index, generation);
    return motion ? float(motion->duration) : 0;
}

// Sequences

Sequence::Sequence() : Tween(Tweens::Start(nullptr, 0, {}, {})) {
    Motion* motion = Find(index, generation);
    motion->isSequence = true;
    motion->ease = Ease::Linear;
}

Sequence& Sequence::Append(Tween tween) {
    return Insert(Duration(), tween);
}
Sequence& Sequence::Join(Tween tween) {
    return Insert(lastStart, tween);
}

Sequence& Sequence::Insert(float seconds, Tween tween) {
    Motion* sequence = Find(index, generation);
    Motion* motion = Find(tween.index, tween.generation);
    if (!sequence || !motion || motion->isPart) return *this;
    motion->isPart = true;
    if (motion->loops < 0) motion->loops = 1;   // nothing could come after an endless part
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
    table->ForAll(&target, [](Motion& motion) { motion.isPaused = true; });
}
void Tweens::PlayOf(const Referable& target) {
    table->ForAll(&target, [](Motion& motion) { motion.isPaused = false; });
}
bool Tweens::IsMoving(const Referable& target) {
    bool isMoving = false;
    table->ForAll(&target, [&](const Motion& motion) { isMoving |= !motion.isPaused; });
    return isMoving;
}
void Tweens::KillAll() {
    table->ForAll(nullptr, [](Motion& motion) { table->Kill(motion); });
}
void Tweens::CompleteAll() {
    table->ForAll(nullptr, [](Motion& motion) { table->Complete(motion); });
}

}   // namespace rt
