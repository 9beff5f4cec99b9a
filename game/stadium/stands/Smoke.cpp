#include "game/stadium/stands/Smoke.h"

#include "game/foundation/Later.h"
#include "runtime/core/Statics.h"

Smoke* Smoke::Instance() {
    return nullptr;
}
void Smoke::CheckSmoke() {
    Common::Later("Smoke::CheckSmoke");
}
void Smoke::Enabled() {}
void Smoke::Disabled() {}
void Smoke::Update() {}
