#include "game/match/windows/rewind/UI_MissPicture.h"

#include <algorithm>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/Extentions.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/input/marks/SwipeStroke.h"
#include "game/match/replay/AnalogGlitch.h"
#include "game/match/replay/MissStory.h"
#include "game/match/replay/MissView.h"
#include "game/match/scene/Match.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Camera.h"
#include "runtime/motion/Animated.h"
#include "runtime/motion/Clip.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiBox.h"

/// The men stand already.
static MissMotif MotifOf(const PZ::Match& match, const MissStory& story) {
    const PZ::BallDestInput& input = *match.ballDestInput;
    const bool isConceded = PZ::GameDataEffective::Now().SavePenalty;
    const bool wasShot = input.CurrentInput && input.LastInput->func() == EngineMessages::SHOT;
    const int man = isConceded ? 0 : story.kicker,
              mate = input.CurrentInput ? input.CurrentInput->targetid() : -1;
    MissMotif motif{.man = Figure::Of(*match.GetPlayerById(man)),
                    .way = story.way,
                    .goalAt = isConceded ? -Court::pitchHalfW
                              : wasShot  ? Court::pitchHalfW
                                         : 0,
                    .isConceded = isConceded};
    const std::vector<Figure> men = Footage::Read({&story.end, 1}, false).moments[0].men;
    for (const int taker : story.takers) motif.takers.push_back(men[taker]);
    motif.isHeld = story.isHeld;
    motif.end = story.isHeld ? men[story.takers.back()] : Figure::Round(story.way.back());
    for (int other = 0; other < std::ssize(men); ++other)
        if (other != man && std::ranges::count(story.takers, other) == 0) motif.others.push_back(men[other]);
    if (!isConceded && mate >= 0) motif.mate = men[mate].hips;
    if (const auto& seen = PZ::PitchcraftCamera::Instance()->Framed(); seen && !isConceded) {
        constexpr float straight = 6;   // degrees to either side
        const float aside = rt::DeltaAngle(seen->yaw, Yaw::Of(story.way.back() - story.way.front()));
        motif.leans = std::abs(aside) < straight ? 0 : std::copysign(1.f, aside);
    }
    return motif;
}

void UI_MissPicture::Describe(rt::Fields<UI_MissPicture>& saved) {
    saved("swipe", &UI_MissPicture::swipe);
    saved("sheet", &UI_MissPicture::sheet);
}

void UI_MissPicture::Enabled() {
    PZ::PitchcraftCamera* camera = PZ::PitchcraftCamera::Instance();
    if (camera && PZ::Match::GetMatch()) blue = camera->Owner().Add<AnalogGlitch>();
}

void UI_MissPicture::LateUpdate() {
    constexpr float driftPerSecond = 1.5f;
    PZ::Match* match = PZ::Match::GetMatch();
    if (!blue || !match || !match->remoteMatch) return;
    if (!std::exchange(isStaged, true)) Stage(*match);   // now the sheet has its height
    shownFor += rt::Clock::UnscaledDeltaTime();
    blue->colorDrift = rt::Clamp01(driftPerSecond * shownFor);
    if (match->remoteMatch->GamePhase == PZ::GamePhase::WaitUserRetry) return DrawBall();
    swipe->SetEnabled(false);   // the rewind has begun while the sheet slides away
}

void UI_MissPicture::Stage(PZ::Match& match) {
    const auto& asked = match.ballDestInput->CurrentInput;   // none when the level was lost before
    const ReplayManager& recorded = ReplayManager::Instance();
    const MissStory story = MissStory::Read(recorded.GetBuffer(false), recorded.Touches(),
                                            asked ? asked->playerid() : -1, match.gameView->MissFrame);
    if (story.kicker < 0) return;
    way = story.way;
    isOut = !story.isHeld;

    match.remoteMatch->ClearGameBuffer();   // the last frames of play would still move them
    match.ShowStill(story.end);
    if (!PZ::GameDataEffective::Now().SavePenalty) HoldHead(match, story);
    const PZ::GameView& view = *match.gameView;
    for (const int taker : story.takers) red.emplace_back(match.GetPlayerById(taker)->Owner());
    if (view.FailType == PZ::GameView::MatchFailType::OBSTACLES && view.PropFrame > 0)
        red.emplace_back(match.tools->GetTool(match.tools->GetNearestToolsId()));
    PrintInRed(true);
    const rt::Vec2 screen = PZ::PitchcraftCamera::Instance()->ControlCamera->PictureSize();
    const rt::View best = MissViewOf(MotifOf(match, story), screen.x / screen.y, CoveredShare());
    match.picture.SwitchToFaileCamera(best);
}

/// Where he has kicked.
void UI_MissPicture::HoldHead(PZ::Match& match, const MissStory& story) {
    const auto clip =
        Common::ResourcesManager::Instance().Load<rt::Clip>("Assets/GameData/Player/Poses/miss.clip");
    Common::PlayerBoneHolder* man = match.GetPlayerById(story.kicker);
    if (!clip || !man) return;
    const Figure then = Footage::Read({&story.kick, 1}, false).moments[0].men[story.kicker];
    rt::ClipRun(man->Owner(), clip).Apply();
    const rt::Vec3 place = Common::Extentions::ToXZVector(then.hips);
    const float turn = rt::SignedAngle(Common::Extentions::ToXZVector(man->Forward()),
                                       Common::Extentions::ToXZVector(way.back()) - place, {0, 1, 0});
    man->Place().SetPositionAndRotation(place, rt::Quat::Euler(0, turn, 0) * man->Place().Rotation());
}

/// Near and far men, their hair and all that they wear have renderers of their own.
void UI_MissPicture::PrintInRed(bool on) {
    for (const rt::Ref<rt::Object>& one : red)
        for (rt::Renderer* part : one ? one->AllBelow<rt::Renderer>(true) : std::vector<rt::Renderer*>())
            part->block.SetNumber("_SingledOut", on);
}

/// By the sheet, where that is highest.
float UI_MissPicture::CoveredShare() const {
    const auto corners = rt::UiBox::Of(*sheet).WorldCorners();
    return (corners[1].y - corners[0].y) / rt::Canvas::ScreenSize().y;
}

void UI_MissPicture::DrawBall() {
    constexpr float begins = 0.2f, lasts = 0.25f;   // seconds
    const rt::Camera& camera = *PZ::PitchcraftCamera::Instance()->ControlCamera;
    const float share = rt::Clamp01((shownFor - begins) / lasts);
    std::vector<rt::Vec2> points;
    for (const rt::Vec3 point : std::span(way).first(static_cast<size_t>(share * float(way.size()))))
        if (const rt::Vec3 seen = camera.WorldToPixels(point); seen.z > 0) points.push_back({seen.x, seen.y});
    swipe->SetPoints(points, camera.PictureSize(), isOut && share == 1);
}

void UI_MissPicture::Disabled() {
    if (blue) blue->Destroy();
    PrintInRed(false);
}
