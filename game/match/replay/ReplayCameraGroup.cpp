#include "game/match/replay/ReplayCameraGroup.h"

void ReplayCameraGroup::Describe(rt::Fields<ReplayCameraGroup>&) {}
std::string ReplayCameraGroup::StartReplayCamera(bool, bool) {
    return {};
}
void ReplayCameraGroup::UpdateCamera() {}
void ReplayCameraGroup::StopRelayCamera() {}
void ReplayCameraGroup::Start() {}
