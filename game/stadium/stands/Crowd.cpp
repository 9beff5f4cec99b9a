#include "game/stadium/stands/Crowd.h"

#include "game/foundation/Later.h"
#include "runtime/core/Statics.h"

static rt::Static<bool> allMine;
void Crowd::Describe(rt::Fields<Crowd>&) {}
Crowd* Crowd::Instance() {
    return nullptr;
}
bool& Crowd::AllMine() {
    return *allMine;
}
void Crowd::ActiveCelebration(bool, bool) {
    Common::Later("Crowd::ActiveCelebration");
}
void Crowd::Enabled() {}
void Crowd::Disabled() {}
void Crowd::Update() {}
