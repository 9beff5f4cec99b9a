#pragma once

#include "runtime/motion/VirtualCamera.h"

namespace rt {
class Camera;
}

/// Takes the picture after a goal and keeps it on the scorer, until the level is over. In the match scene.
/// He fills the picture between the score and the banner of the goal, before large boards. The engine lets
/// him run to whoever looks at him, so the camera goes back before him and never turns. On its way it passes
/// others: who would come into the picture before him isn't shown.
class CelebrationCamera : public rt::Component {
public:
    static void Describe(rt::Fields<CelebrationCamera>& saved);

    void Active(rt::Object& scorer);   // sic
    void Deactive();                   // sic
    rt::VirtualCamera& Lens() const { return *vcam; }

private:
    void LateUpdate() override;
    float ShownHeight() const;
    void Frame();
    void ClearTheWay(bool isCut);
    rt::Vec3 BestWay() const;

    rt::Ref<rt::VirtualCamera> vcam;
    rt::Ref<rt::Camera> lens;   // that shows what the virtual one sees
    rt::Ref<rt::Object> target;
    rt::Vec3 followed;   // glides after him: he runs in jerks
    rt::Vec3 offset;     // from there to the camera
};
