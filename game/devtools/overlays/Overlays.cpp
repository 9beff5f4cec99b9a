/*
 * Puts figures for developers on screen: frame rates, team strength, core speeds, recent messages
 * and a tip under the pointer; a stopwatch writes to the log instead. The components do not depend
 * on each other. They gather their values in Update, on a schedule of one second or when called,
 * and set the text of a label. One static record holds the global overlay and the start time of
 * the stopwatch.
 */
#include "game/devtools/overlays/Overlays.h"

#include <array>

#include "game/engine/EngineLibrary.h"
#include "game/foundation/AppState.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/match/scene/Match.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/message.pb.h"
#include "game/ui/graphics/AutoGraphicQuality.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Input.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/Camera.h"
#include "runtime/physics/Physics.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Template.h"

namespace {

struct OverlayState {
    rt::Ref<rt::Object> overlay;
    double startTime = 0;
};
rt::Static<OverlayState> overlays;

}   // namespace

void GlobalFPS::Show() {
    // Further calls do nothing while the overlay exists. If the prefab does not load, nothing is
    // stored, so the next call tries again.
    if (overlays->overlay) return;
    const auto model = Common::ResourcesManager::Instance().LoadPrefab("Assets/GameData/UI/DeveloperOverlay");
    if (!model) return;
    overlays->overlay = model->Copy();
    overlays->overlay->Persist();
}

void GlobalFPS::Start() {
    // Both starting values are taken before the first Measure, which would otherwise count from
    // frame 0 and time 0.
    lastFrame = rt::Clock::Frame();
    lastTime = rt::Clock::RealTime();
    Schedule(&GlobalFPS::Measure, 1, 1);
}

void GlobalFPS::Update() {
    const bool isShown = LocalDataBase::Data().cheated();
    Get<rt::UiText>()->SetEnabled(isShown);
    // Only the label and the children are switched, not the object that carries this component, so
    // the check goes on and can show them again.
    for (rt::Object* other : Owner().Children()) other->SetActive(isShown);
}

void GlobalFPS::Measure() {
    // Each exchange hands out the old value and stores the new one, so a measure begins where the
    // last ended. 60 frames in 1.02 seconds show as 58.8; the real time passed is used because the
    // schedule need not be exact.
    const auto frames =
        static_cast<double>(rt::Clock::Frame() - std::exchange(lastFrame, rt::Clock::Frame()));
    const double now = rt::Clock::RealTime(), seconds = now - std::exchange(lastTime, now);
    if (seconds > 0) Get<rt::UiText>()->SetText(rt::Format("FPS: {0:F1}", frames / seconds));
}

void PZ::FpsDisplay::Describe(rt::Fields<FpsDisplay>& saved) {
    saved("fpsMeasuringDelta", &FpsDisplay::fpsMeasuringDelta);
}

void PZ::FpsDisplay::Update() {
    ++m_FrameCount;
    timePassed += rt::Clock::UnscaledDeltaTime();
    // Waits until more than the set time has passed, then shows the average and sets both counters
    // to 0. With the default of 2, 121 frames in 2.01 seconds give 60.2.
    if (timePassed <= fpsMeasuringDelta) return;
    const float rate = static_cast<float>(std::exchange(m_FrameCount, 0)) / std::exchange(timePassed, 0.f);
    Get<rt::UiText>()->SetText(
        rt::Format("FPS: {0:F1} q{1}", rate, Common::AutoGraphicQuality::CurQualityIndex()));
}

void PZ::DisplayFPS::Refresh() {
    const Match* match = AppState::Instance().ShowDebugInfo ? Match::GetMatch() : nullptr;
    std::string line;
    // Both teams are read by index, so fewer than two leave this part out. With no match, or with
    // debug information off, the line stays empty and clears the label.
    if (match && match->GetMatchConfig().team_data_size() >= 2) {
        const auto& teams = match->GetMatchConfig().team_data();
        line = rt::Format("T{0} ({1:F2}) vs T{2} ({3:F2})", teams[0].teamid(), match->TeamAverageProp[0],
                          teams[1].teamid(), match->TeamAverageProp[1]);
    }
    if (match) line += rt::Format(" | Quality {0}", Common::AutoGraphicQuality::CurQualityIndex());
    Get<rt::UiText>()->SetText(line);
}

int CpuInfo::GetFrequency(int index) {
    return EngineLibrary::Football().get_cpu_freq(index);
}

void CpuInfo::Update() {
    if (!rt::Profile::Current().isMobile || rt::Clock::Frame() % 60 != 0) return;
    std::string lines;
    // The 0 that GetFrequency gives past the last core ends the loop, so the number of cores need
    // not be known.
    for (int core = 0; const int megahertz = GetFrequency(core); ++core)
        lines += rt::Format("cpu{0}: {1}MHz\n", core, megahertz);
    Get<rt::UiText>()->SetText(lines);
}

void DisplayDebugInfo::AddDebugInfo(std::string text) {
    lines.push_back(std::move(text));
    if (lines.size() > 10) lines.pop_front();
    std::string shown;
    // Compares addresses, not texts, to find the first line, so a later line with the same words
    // still gets its line break.
    for (const std::string& line : lines) shown += (&line == &lines.front() ? "" : "\n") + line;
    Get<rt::UiText>()->SetText(shown);
}

void TimeRecorder::StartRecord() {
    // Set before the first Record, which therefore logs an elapsed time close to 0. Without a
    // StartRecord, times count from the zero of the clock.
    overlays->startTime = rt::Clock::RealTime();
    Record("StartRecord");
}

void TimeRecorder::Record(std::string_view text) {
    rt::Log::Info("----------------------------------------------------------{0} elapsed: {1} frame {2}",
                  text, static_cast<float>(rt::Clock::RealTime() - overlays->startTime), rt::Clock::Frame());
}

void PlayerDebugInfoProp::Describe(rt::Fields<PlayerDebugInfoProp>& saved) {
    saved("Hint", &PlayerDebugInfoProp::Hint);
    saved("Text", &PlayerDebugInfoProp::Text);
}

void PlayerDebugInfoProp::Update() {
    const rt::Camera* camera = rt::Camera::Main();
    std::array<rt::RayHit, 1> hit;
    const bool isOver = camera &&
                        rt::Physics::RayCast(camera->PixelRay(rt::Input::Pointer()), 400, hit) > 0 &&
                        &hit[0].Target() == &Owner();
    // Goes on only when the pointer enters or leaves. A Text that changes while the tip is up is
    // therefore shown the next time it appears.
    if (isOver == Hint->IsActive()) return;
    Hint->SetActive(isOver);
    if (isOver) Hint->FindBelow("Text")->Get<rt::UiText>()->SetText(Text);
}
