#include "game/foundation/EventLog.h"
#include "game/foundation/Later.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/Match.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/graphics/MeasureFrameTime.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/Quality.h"

namespace PZ {

void RemoteMatch::CheckForceLOD3() {
    CancelForceLOD3();
    Common::Later("PlayerLODController::ForceChangeLOD3");
}

void RemoteMatch::CancelForceLOD3() {
    Common::Later("PlayerLODController::CancelForceLOD3");
}

void RemoteMatch::LogFPS() const {
    const auto* meter = PitchcraftCamera::Instance()->Get<MeasureFrameTime>();
    if (!meter || !ABTest::ExtraLog()) return;
    EventLog::LogEvent("Performance4",
                       {{rt::Format("graphic_lv{0}", rt::Quality::Level()), meter->GetAvgFrameTime()},
                        {"gpu", rt::Profile::Current().gpuName},
                        {"ai_fps", double{_aiFPS}}});
}

}   // namespace PZ
