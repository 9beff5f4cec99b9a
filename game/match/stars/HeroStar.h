#pragma once

#include "runtime/math/Vec.h"
#include "runtime/scene/Component.h"

namespace PZ {
class PlayerInfo;
}
namespace rt {
class Animator;
class ClipPlayer;
}   // namespace rt

/// Where a star stands. The values are those of level files and of the save.
enum class StarPlace : int {
    Goal,   // in the goal's mouth
    Pitch,
    Player,   // above a man, and moving with him
    Tool,     // on a piece of training gear
};

/// One star or event coin on the pitch. `HeroStarManager` adds it to the copy of a template.
///
/// A free one is taken when the ball comes near. One that a man or the ball carries waits for the manager.
class HeroStar : public rt::Component {
public:
    static constexpr float reach = 1.5f;   // metres from the ball

    void Init(StarPlace place, int index, rt::Vec3 localPosition, PZ::PlayerInfo* player);
    void DoCollect();
    /// The root of a coin stays on the grass.
    rt::Vec3 Middle() const { return Place().Position() + rt::Vec3{0, extra ? position.y : 0, 0}; }

    StarPlace mode = StarPlace::Goal;
    int Index = 0;   // from 1 in the order of the match; 0 the bonus star, -1 the buff's and the table's
    bool Collected = false;
    bool IsCounted = false;          // and stands in the match's sum
    bool DefaultCollected = false;   // in an earlier attempt of the same daily challenge
    rt::Ref<PZ::PlayerInfo> StickToPlayer;
    bool StickToBall = false;
    rt::Ref<rt::Object> BallTransform;
    rt::Vec3 position;
    bool extra = false;   // it is a coin

private:
    void Created() override;
    void Update() override;
    void TurnToCamera();
    void MakeWayForCamera();
    rt::Routine HideAfter(float seconds);

    rt::Ref<rt::ClipPlayer> anim;   // at most one of these two
    rt::Ref<rt::Animator> animator;
    rt::RoutineHandle co;
    float shownSize = 1;   // of its own
};
