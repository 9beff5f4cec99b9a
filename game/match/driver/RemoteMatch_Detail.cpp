/*
 * Raises the men of a playing cutscene to the finest bodies, puts everybody back for play, and
 * logs how fast pictures are drawn. Raising begins with a full release, so nobody from an earlier
 * cutscene stays at that level. It goes by what the current director binds, while the release goes
 * by the match's own slots.
 */
#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/light/CastPlaneShadowFixed.h"
#include "game/avatar/model/PlayerLODController.h"
#include "game/foundation/log/EventLog.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/Match.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/graphics/MeasureFrameTime.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/Quality.h"
#include "runtime/motion/Director.h"

namespace PZ {

void RemoteMatch::CheckForceLOD3() {
    CancelForceLOD3();
    const rt::Director* director = LevelTimelineLoader::Instance().CurrentDirector();
    if (!director) return;
    for (const rt::Object* actor : director->BoundObjects()) {
        if (!actor) continue;
        if (auto* detail = actor->GetBelow<PlayerLODController>()) detail->ForceChangeLOD3();
        if (auto* shadow = actor->Get<CastPlaneShadowFixed>()) shadow->SetupShadowRootBoneForTimeline();
    }
}

// Needs no director, so it also works once the cutscene is gone. Empty slots are skipped, and a
// man may lack either component.
void RemoteMatch::CancelForceLOD3() {
    const auto release = [](const Common::PlayerBoneHolder* man) {
        if (!man) return;
        if (auto* detail = man->Owner().GetBelow<PlayerLODController>(true)) detail->CancelForceLOD3();
        if (auto* shadow = man->Get<CastPlaneShadowFixed>()) shadow->SetupShadowRootBoneForMatch();
    };
    for (int team = 0; team < Match::teamCount; ++team)
        for (int slot = 0; slot < Match::teamPlayerCount; ++slot) release(_match.GetPlayer(team, slot));
    for (int index = 0; index < Match::officialCount; ++index) release(_match.GetOfficial(index));
}

void RemoteMatch::LogFPS() const {
    const auto* meter = PitchcraftCamera::Instance()->Get<MeasureFrameTime>();
    // Without a meter on the camera, or with extra logging off, nothing is sent. The engine's rate
    // is still 0 before a game over has told it.
    if (!meter || !ABTest::ExtraLog()) return;
    EventLog::LogEvent("Performance4",
                       {{rt::Format("graphic_lv{0}", rt::Quality::Level()), meter->GetAvgFrameTime()},
                        {"gpu", rt::Profile::Current().gpuName},
                        {"ai_fps", double{_aiFPS}}});
}

}   // namespace PZ
