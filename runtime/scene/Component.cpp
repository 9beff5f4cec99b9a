/*
 * Passes a component's switching and destruction on to the `World`, and changes only the
 * component's own flag itself.
 */
#include "runtime/scene/Component.h"

#include "runtime/scene/World.h"

namespace rt {

Component::~Component() = default;

void Component::SetEnabled(bool wanted) {
    if (enabledSelf == wanted) return;
    // Set before the world is told, so code run by the switch sees the new state.
    enabledSelf = wanted;
    if (!wasCreated) return;   // whoever creates it enables it too
    if (wanted)
        World::Get().SwitchOn(*this);
    else
        World::Get().SwitchOff(*this);
}

void Component::Destroy() {
    World::Get().RequestDestroy(*this);
}

void Component::DestroyNow() {
    World::Get().DestroyNow(*this);
}

}   // namespace rt
