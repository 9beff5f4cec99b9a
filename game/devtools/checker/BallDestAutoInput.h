#pragma once

#include <vector>

#include "runtime/scene/Component.h"

namespace Common {
class GameMessage;
}

/// Beside a match's input: shoots at a grid of points on the goal, one for each attempt, and rewinds after
/// each. Its panel shows which points score from where the level lets him shoot. The developer panel switches
/// it on for the next match.
class BallDestAutoInput : public rt::Component {
public:
    static constexpr int columns = 20, rows = 11;

    /// Row by row from the grass: 1 scored, -1 failed, 0 not tried.
    const std::vector<int>& Results() const { return rets; }

    bool working = false;
    bool autoIncrement = true;
    int hitIndex = 0;

private:
    void Start() override;
    void Update() override;
    void Destroyed() override;
    void ReceiveMessage(const Common::GameMessage& message);
    void Draw();

    std::vector<rt::Vec3> targetPoints;
    std::vector<int> rets;
    bool isInFlight = false;   // only the first result of a shot counts
    rt::Rect panel{40, 320, 590, 830};
};
