/*
 * Passes each contact of the collider on to one of two events, chosen by whether a trigger is
 * involved.
 */
#include "game/trainmode/PhysicsEventListener.h"

namespace TrainMode {

void PhysicsEventListener::Created() {
    using Event = rt::Callbacks<rt::Contact>;
    const auto forward = [this](Event& from, Event& trigger, Event& collision) {
        // The captured references are to members of this component, so they stay valid after
        // `forward` itself is gone.
        from.Add({this, [&trigger, &collision](const rt::Contact& contact) {
                      (contact.own->isTrigger || contact.other->isTrigger ? trigger : collision)
                          .RaiseGuarded(contact);
                  }});
    };
    rt::Collider& collider = *Get<rt::Collider>();
    forward(collider.Touched, TriggerEnterEvent, CollisionEnterEvent);
    forward(collider.Touching, TriggerStayEvent, CollisionStayEvent);
    forward(collider.Parted, TriggerExitEvent, CollisionExitEvent);
}

}   // namespace TrainMode
