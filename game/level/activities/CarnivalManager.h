#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/level/activities/ActivityManager.h"
#include "runtime/math/Vec.h"
#include "runtime/scene/Component.h"

namespace EngineMessages {
class MatchConfig;
}
namespace PZ {
class PlayerInfo;
class RunningMatch;
}   // namespace PZ
namespace rt {
class ClipPlayer;
class Template;
}   // namespace rt

/// What a decision lets the player aim at.
struct AimRange {
    static constexpr rt::Vec3 aboveHead{0, 2.5f, 0};
    struct Mate {
        rt::Ref<PZ::PlayerInfo> info;
        rt::Vec3 place;
    };
    rt::Vec3 ball;
    std::function<bool(rt::Vec3)> holds;   // a place that he sees, between the lines
    std::vector<Mate> mates;               // to whom he may pass
};

/// The mask of one level. A free one is taken when the ball comes near; one over a mate's head by a pass to
/// him.
class CarnivalMask : public rt::Component {
public:
    static constexpr float reach = 1.5f;   // metres from the ball
    static void Describe(rt::Fields<CarnivalMask>& saved);

    void Init(rt::Vec3 localPosition, PZ::PlayerInfo* carrier);
    bool IsWithin(const AimRange& range) const;
    void DoCollect();
    /// As it was placed.
    void Restore();

    bool Collected = false;
    bool IsCounted = false;
    rt::Ref<PZ::PlayerInfo> StickToPlayer;
    rt::Ref<rt::Object> BallTransform;

private:
    void Update() override;
    rt::Routine AutoHide();

    rt::Ref<rt::ClipPlayer> animation;
    rt::Vec3 position;
    rt::RoutineHandle hiding;
};

/// The activity that collects: every level holds one mask.
class CarnivalManager : public ActivityManager<CarnivalConfig, CarnivalManager> {
public:
    bool Available() const override { return Activity::Available() && ReachesLevelLimit(); }

    /// At each start of a level that is played. The mask shows with its first decision.
    void GenerateForLevel(const PZ::RunningMatch& match, const EngineMessages::MatchConfig& level);
    /// At each decision: a mask that this one does not let him aim at goes where it does.
    void PlaceFor(const AimRange& range);
    bool IsMaskStickToPlayer(const PZ::PlayerInfo* player) const;
    /// A pass has reached this man, or he has shot at once.
    void TryCollect(int databaseId);

    void ApplyCollection() override;   // for a won level; a second call counts nothing more
    bool CheckCollection() const override;
    void HideLeftOne();
    void Clear() override;

    rt::Ref<CarnivalMask> mask;

private:
    std::shared_ptr<rt::Template> itemTemplate;   // loaded for the first mask
    bool hasRoomInField = false;
};
