#pragma once

#include <vector>

#include "runtime/scene/Component.h"

namespace rt {
class Camera;
}   // namespace rt

/// Hides the props that are near the match's camera or stand between it and the man at the ball. A prop is
/// in the way when the ray meets a `SimpleBounds` on an object of the same name: that box must stay active
/// while the prop is hidden, so it is an object of its own. While another camera films, all are shown.
class AutoHideByDistance : public rt::Component {
public:
    static void Describe(rt::Fields<AutoHideByDistance>& saved);

private:
    void Enabled() override;
    void Disabled() override;
    void ShowAll();
    void MakeRoomFor(const rt::Camera* camera);

    int minDistanceSquare = 900;
    int minDistanceSquareInCelebration = 169;
    std::vector<rt::Ref<rt::Object>> objs;
};
