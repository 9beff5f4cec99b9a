#pragma once

#include <optional>
#include <vector>

#include "runtime/device/Input.h"
#include "runtime/scene/Component.h"

class SwipeStroke;
namespace rt {
class Camera;
}

/// Paints the finger's whole way while the player kicks or dives: all of it bends the ball. When the finger
/// is lifted it fades. With the flag `Line3D` it lies on the grass, else on the screen.
class TouchTrail : public rt::Component {
public:
    void Clear();
    int PointCount() const { return static_cast<int>(m_positions.size()); }

private:
    void Created() override;
    void Enabled() override { Clear(); }
    void Disabled() override { Clear(); }
    void LateUpdate() override;   // when the camera stands

    void Fade();
    rt::Touch FollowedTouch(bool isKicking) const;
    void Add(rt::Vec2 pixel, const rt::Camera& camera);
    void Paint(const rt::Camera& camera, bool isKick);

    rt::Ref<SwipeStroke> stroke;
    bool isOnGrass = false;
    bool isOff = false;                  // it would kick nothing
    std::vector<rt::Vec3> m_positions;   // in the world, or on a screen that is 10 high
    std::optional<double> startTime;     // of the fade, game time
    bool slide = false;                  // a finger is down
    rt::Vec2 _lastTouch;
};
