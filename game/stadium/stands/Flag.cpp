#include "game/stadium/stands/Flag.h"

#include "game/foundation/Later.h"
#include "runtime/core/Statics.h"

void Flag::Describe(rt::Fields<Flag>&) {}
std::pair<Flag::Picture, Flag::Picture> Flag::GetNationFlags(std::string_view, std::string_view) {
    return GetNationFlags();
}
std::pair<Flag::Picture, Flag::Picture> Flag::GetNationFlags() {
    Common::Later("Flag::GetNationFlags");
    return {};
}
void Flag::Enabled() {}
void Flag::Disabled() {}
void Flag::Update() {}
