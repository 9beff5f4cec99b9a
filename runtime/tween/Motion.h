#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "runtime/tween/Tween.h"

// What stands behind the handles in Tween.h.

namespace rt::tweening {

struct Motion;

/// A place on the time line of a sequence: a motion, or a callback.
struct Part {
    double start = 0;
    Motion* motion = nullptr;
    std::function<void()> callback;
    bool isPassed = false;   // the callback has run in this turn
};

/// One running motion, or a sequence of them.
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

    std::function<void()> begin, onComplete, onUpdate;
    std::function<void(float)> apply;

    bool isSequence = false;
    std::vector<Part> parts;   // by start
    double partTime = -1;      // where the parts stand in this turn; -1 = before all

    /// Shows it at this time; callbacks on the way run.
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

/// All motions that live.
struct Table {
    Table();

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
    void ForAll(const Referable* target, const std::function<void(Motion&)>& work);

    struct Place {
        std::unique_ptr<Motion> motion;
        uint32_t generation = 0;
    };
    std::vector<Place> places = std::vector<Place>(1);   // place 0 is never used
    std::vector<uint32_t> freePlaces;
    int depth = 0;   // calls that hold pointers to motions
};
}   // namespace rt::tweening
