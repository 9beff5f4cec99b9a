#pragma once

#include <array>

#include "football/world/Ball.h"

namespace TrainMode {

using football::Vec3;   // the match's axes: x along the pitch, y across, z up

struct BallSpatialInfo {
    Vec3 position;
    Vec3 momentum;   // m/s
    Vec3 spin;       // rad/s
    // Of the step that led here
    bool woodwork = false;
    bool ballTouchesNet = false;
    bool ballIsInGoal = false;   // now or before
};

/// The practice's ball, which always knows its next three seconds: a ring of states, 10 ms apart. It flies as
/// the match's does; posts, nets and the goal test are its own. Never allocates.
class Ball {
public:
    static constexpr int ballPredictionSize_ms = 3000;
    static constexpr int stateCount = ballPredictionSize_ms / 10;

    const BallSpatialInfo& GetPrediction(int index) const { return predictions[Slot(index)]; }
    const BallSpatialInfo& GetSpatialInfo() const { return GetPrediction(0); }
    Vec3 GetPosition() const { return GetSpatialInfo().position; }
    football::Quat GetRotation() const { return rotation; }
    /// A time outside the ring reads its nearer end.
    Vec3 Predict(int predictTime_ms) const;
    bool BallIsInGoal() const { return GetSpatialInfo().ballIsInGoal; }
    bool BallTouchNet() const { return GetSpatialInfo().ballTouchesNet; }

    /// Kicks it and foresees its way at once.
    void Touch(Vec3 targetMomentum, float radianX, float radianY, float radianZ, float bias);
    // After these the way is foreseen by the next `Touch` or `Process`.
    /// Radians a second, about -x, y and z. `bias` 1 replaces the spin, 0 keeps it.
    void SetRotation(float radianX, float radianY, float radianZ, float bias);
    void SetPosition(Vec3 target);      // at rest
    void ChangeMometum(Vec3 mometum);   // sic
    void SetGravity(float gravity) { rules.gravity = gravity; }

    /// 10 ms on.
    void Process();

    /// The way from `last` to `curr` passes through the mouth of either goal.
    static bool CheckForGoal(Vec3 last, Vec3 curr);
    /// The nets brake a ball that is behind the goal line, to `kept` of its speed, and push it back. True
    /// when one did.
    static bool PushByNet(Vec3 position, Vec3& momentum, bool isInGoal, float kept);

private:
    size_t Slot(int index) const { return static_cast<size_t>((spatialIndex + index) % stateCount); }
    BallSpatialInfo& Current() { return predictions[Slot(0)]; }
    void CalculatePrediction();
    void CalculatePrediction(const BallSpatialInfo& prev, BallSpatialInfo& next) const;

    football::BallRules rules;
    football::Quat rotation;
    int dirtyFrame = 1;     // the first state that is not up to date
    int spatialIndex = 0;   // slot of the present
    std::array<BallSpatialInfo, stateCount> predictions;
};

}   // namespace TrainMode
