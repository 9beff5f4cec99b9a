#include "game/match/cameras/MatchPicture.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/Extentions.h"
#include "game/level/Court.h"
#include "game/match/cameras/CelebrationCamera.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/replay/Footage.h"
#include "game/match/scene/Match.h"
#include "game/match/stars/HeroStar.h"
#include "game/protocol/level_generated.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Renderer.h"
#include "runtime/tween/Ease.h"

namespace PZ {
namespace {

void PlaceAt(rt::VirtualCamera& camera, const rt::View& view) {
    camera.Place().SetPositionAndRotation(view.position, view.rotation);
    camera.fieldOfView = view.fieldOfView;
}

rt::View Seen() {
    return PitchcraftCamera::Instance()->ControlCamera->Seen();
}

/// Where everybody stands now, and where he will when the frames that wait are through.
std::vector<rt::Vec3> PlacesOfMen(const Match& match) {
    std::vector<rt::Vec3> places;
    for (int number = -Match::officialCount; const auto* man = match.GetMan(number); ++number)
        if (man->Owner().IsActive())
            places.push_back(Common::Extentions::ToXZVector(man->Place().Position()));
    if (const EngineFrame frame = match.remoteMatch->NewestFrame()) {
        const Footage newest = Footage::Read({&frame, 1}, false);
        for (const Figure& man : newest.moments[0].men)
            places.push_back(Common::Extentions::ToXZVector(man.hips));
    }
    return places;
}

/// So far along this from the eye a point lies above the picture's lower edge.
rt::Vec3 LowerEdge(const rt::View& view) {
    return view.rotation * rt::Vec3{0, 1, std::tan(view.fieldOfView / 2 * Yaw::Radians)};
}

/// How much of its way an eye may go until the lower edge of the picture comes to somebody's feet.
float ShareWithWholeMen(const Match& match, rt::View view, rt::Vec3 way) {
    constexpr float room = 0.5f;   // m
    const rt::Vec3 from = view.position;
    const rt::Vec3 edge = LowerEdge(view);
    const float sinks = Dot(way, edge);
    float share = 1;
    for (const rt::Vec3 feet : PlacesOfMen(match)) {
        const float height = Dot(feet - from, edge);
        if (height < 0 || height - room >= share * sinks) continue;
        const float most = std::max(height - room, 0.f) / sinks;
        view.position = from + way * most;
        const float across = view.ToViewport(feet).x;
        if (across > 0 && across < 1) share = most;
    }
    return share;
}

}   // namespace

void MatchPicture::Give(Of whose) {
    constexpr int parked = 1, live = 11;   // the play camera has 10
    if (shown == Of::Scorer) match.celebrationCamera->Deactive();
    shown = whose;
    cameFromShot = false;
    while (!hidden.empty()) SetHidden(*hidden.begin(), false);
    ShowStars(whose != Of::Miss && whose != Of::Scorer);

    PitchcraftCamera& play = *PitchcraftCamera::Instance();
    const LevelView level = GameView::CurrentLevelData();
    const bool isFixed = level.Level() && level.Level()->CameraConstant();
    play.SetEnabled(whose == Of::Play && !isFixed);
    play.ControlCamera->SetEnabled(whose != Of::Others);
    play.CameraBrain->SetEnabled(whose != Of::Others);
    match.mainVCam->SetEnabled(whose != Of::Others);
    match.shootVCam->priority = whose == Of::Shot ? live : parked;
    match.failVCam->priority = whose == Of::Miss ? live : parked;
    match.celebrationCamera->Lens().priority = whose == Of::Scorer ? live : parked;
}

/// Those that nobody has taken are not for now.
void MatchPicture::ShowStars(bool areShown) {
    for (const rt::Ref<rt::Renderer>& part : std::exchange(hiddenStars, {}))
        if (part) part->SetEnabled(true);
    if (areShown) return;
    for (const HeroStar* star : match.Owner().AllBelow<HeroStar>())
        for (rt::Renderer* part : star->Owner().AllBelow<rt::Renderer>())
            if (!star->Collected && part->IsEnabled())
                part->SetEnabled(false), hiddenStars.emplace_back(part);
}

void MatchPicture::SwitchToPzCamera() {
    promised.Stop();
    shot.Stop();
    Give(Of::Play);
}

void MatchPicture::FollowBall() {
    // Some news of a lost level come after its picture.
    if (promised.IsRunning() || match.remoteMatch->GamePhase == GamePhase::WaitUserRetry) return;
    if (shown == Of::Play) PitchcraftCamera::Instance()->OnTouch();
    if (shown != Of::Shot) return;
    Give(Of::Play);
    cameFromShot = true;
    PitchcraftCamera::Instance()->StayAtGoal();
}

void MatchPicture::SwitchToShootCamera(rt::Vec3 target) {
    shot.Stop();
    shot = match.StartCoroutine(FilmShot(target));
}

rt::Routine MatchPicture::FilmShot(rt::Vec3 target) {
    constexpr float goalLine = 55;   // m
    co_await rt::Until([this] { return match.FrameCount >= match.ballDestInput->heroTimeFrameCount; });
    if (shown != Of::Play) co_return;
    PlaceAt(*match.shootVCam, Seen());
    Give(Of::Shot);
    // It waits for the run-up of a set piece, or it would pass the ball.
    const rt::Vec3 rest = match.GetBallPos();
    co_await rt::Until([&] { return rt::Length(match.GetBallPos() - rest) > 0.2f || shown != Of::Shot; });
    if (shown != Of::Shot) co_return;
    // A ball that is aimed over the bar has its target far behind the stand.
    const rt::View view = Seen();
    const rt::Vec3 from = view.position;
    rt::Vec3 way =
        (target - from) * 0.2f * rt::Clamp01((goalLine - from.x) / std::max(target.x - from.x, 1.f));
    // No nearer than the picture holds the goal
    const Look nearest{from + way, view.rotation * rt::Vec3{0, 0, 1}, view.fieldOfView};
    if (const auto back = WayForGoalAnd(Court::GoalCenter, nearest, view.size.x / view.size.y))
        way = way * std::max(1 - (*back)[2] / std::max(rt::Length(way), 0.1f), 0.f);
    constexpr float perSecond = 5;
    float share = ShareWithWholeMen(match, view, way);
    for (float seconds = 0; shown == Of::Shot; co_await rt::NextFrame()) {
        const float passed = rt::Clock::DeltaTime();
        seconds = std::min(seconds + passed, 1.f);
        share = rt::Lerp(share, ShareWithWholeMen(match, view, way), rt::Clamp01(perSecond * passed));
        match.shootVCam->Place().SetPosition(from + way * (share * rt::Eased(rt::Ease::InCubic, seconds)));
    }
}

void MatchPicture::SwitchToFaileCamera(const rt::View& view) {
    PlaceAt(*match.failVCam, view);
    Give(Of::Miss);
}

void MatchPicture::SwitchToScorer(rt::Object& man) {
    Give(Of::Scorer);
    match.celebrationCamera->Active(man);
}

void MatchPicture::LeaveToOthers() {
    Give(Of::Others);
}

void MatchPicture::StandStill() {
    PitchcraftCamera::Instance()->SetEnabled(false);
}

void MatchPicture::SetHidden(int man, bool isHidden) {
    const auto* one = match.GetMan(man);   // none: the next level has fewer men
    if (isHidden ? !one || !one->Owner().IsActive() : hidden.erase(man) == 0) return;
    if (isHidden) hidden.insert(man);
    if (one) one->Owner().SetActive(!isHidden);
}

/// Until that cut nobody comes into the picture from below: they walk back, with their heads down.
void MatchPicture::Promise(rt::Routine show) {
    const rt::View view = Seen();
    for (int number = -Match::officialCount; const auto* man = match.GetMan(number); ++number) {
        const rt::Vec3 feet = Common::Extentions::ToXZVector(man->Place().Position()), reach{0.9f, 0, 0.9f};
        if (Dot(feet - view.position, LowerEdge(view)) < 0 &&
            !view.Sees({feet - reach, feet + reach + rt::Vec3{0, 2.3f, 0}}))
            SetHidden(number, true);
    }
    promised.Stop();
    promised = match.StartCoroutine(std::move(show));
}

}   // namespace PZ
