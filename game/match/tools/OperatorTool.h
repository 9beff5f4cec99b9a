#pragma once

#include <optional>

#include "game/engine/ScoreGates.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"

namespace rt {
class UiImage;
}

/// A gate of a score level: "+3" or "×2" on the pitch or over a player. It changes the score once, when the
/// ball passes through it or its player touches the ball.
class OperatorTool : public rt::Component {
public:
    static void Describe(rt::Fields<OperatorTool>& saved);

    /// `id` -1: a circle, below that a rectangle, else the player who carries it. `angles` turn one on the
    /// pitch.
    void InitText(int id, float param, PZLevel::OperatorType type, int value, rt::Vec3 angles = {});
    /// False while the ball has not come through. Listeners get a sign of their own.
    bool TryOperate(int score, bool withSound);
    /// As if nobody had come through.
    void TakeBack();
    bool RaisesScore() const;
    int ScoreAfter(int score) const { return ScoreAfterGate(score, operatorType, operatorValue); }
    bool IsCrossed(rt::Vec3 from, rt::Vec3 to) const { return Id < 0 && area.IsCrossed(from, to); }

    int Id = -1;
    bool Operated = false;
    rt::Callbacks<int, rt::Object*> OnScoreChanged;   // the new score, and the sign

private:
    void LateUpdate() override;
    bool CheckInArea();
    void Show(bool shown);

    rt::Ref<rt::Object> textMesh;          // the sign, alone on a canvas in the world
    rt::Ref<rt::UiImage> spriteRenderer;   // the area; none over a player
    PZLevel::OperatorType operatorType{};
    int operatorValue = 0;
    GateArea area;
    std::optional<rt::Vec3> lastCheckBallPos;
};
