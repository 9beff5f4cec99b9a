#pragma once

#include "runtime/draw/Camera.h"

/// Chooses how finely a player is drawn, five times a second: 0 near, 1, 2 far. Players in the middle of the
/// picture keep their detail longer, and better devices keep it farther. `Highest` is only ever forced, for
/// cutscenes. `PlayerLODMatch` or `PlayerLODTimeline` applies the choice.
class PlayerLODController : public rt::Component {
public:
    static constexpr int Highest = 3;
    static void Describe(rt::Fields<PlayerLODController>& saved);

    void ForceChangeLOD3();
    void CancelForceLOD3();
    /// Holds only while the component is disabled.
    void SetCurrentLevel(int level);
    /// -1 before the first choice.
    int CurrentLevel() const { return _curLevel; }

    rt::Callbacks<int> OnSetLodLevel;

    static rt::Vec3 RayPlaneIntersection(const rt::Ray& ray, rt::Vec3 planePoint, rt::Vec3 planeNormal);

private:
    void Update() override;
    int LevelByDistance() const;
    float calulateDistOffset(const rt::View& view) const;   // sic

    int _curLevel = -1;
    bool ForceLOD3 = false;
    rt::Ref<rt::Camera> mainCam;
    float dt = 0;
    bool distOffsetSwitch = true;
    int debugQualityIdx = 5;
    bool isDebug = false;
};
