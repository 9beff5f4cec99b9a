#pragma once

#include "runtime/physics/Collider.h"

namespace TrainMode {

/// Tells the contacts of the collider beside it: as triggers when either side is one, else as collisions.
class PhysicsEventListener : public rt::Component {
public:
    rt::Callbacks<rt::Contact> CollisionEnterEvent, CollisionExitEvent, CollisionStayEvent;
    rt::Callbacks<rt::Contact> TriggerEnterEvent, TriggerStayEvent, TriggerExitEvent;

private:
    void Created() override;
};

}   // namespace TrainMode
