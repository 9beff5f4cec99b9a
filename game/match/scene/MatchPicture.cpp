/*
 * Decides who films the match and what must be out of sight meanwhile. Each switch of the picture
 * goes through `Give`, which first undoes what the last one left behind (glide, celebration,
 * hidden men and stars) and then sets the cameras for the new holder. Whatever a shot hides or
 * moves for itself must therefore come after its switch. A promised show runs as a coroutine on
 * the match and may cut later.
 */
#include "game/match/scene/MatchPicture.h"

#include <cmath>
#include <utility>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/Extentions.h"
#include "game/match/cameras/CelebrationCamera.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/scene/Match.h"
#include "game/match/stars/HeroStar.h"
#include "game/match/state/MatchLevels.h"
#include "game/protocol/level_generated.h"
#include "game/stadium/stands/Crowd.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Renderer.h"

namespace PZ {
namespace {

void PlaceAt(rt::VirtualCamera& camera, const rt::View& view) {
    camera.Place().SetPositionAndRotation(view.position, view.rotation);
    camera.fieldOfView = view.fieldOfView;
}

rt::View Seen() {
    return PitchcraftCamera::Instance()->ControlCamera->Seen();
}

/// So far along this from the eye a point lies above the picture's lower edge.
rt::Vec3 LowerEdge(const rt::View& view) {
    // Tilts the camera's up axis forward by the tangent of half the field of view. At 60 degrees
    // that is 0.58: a point 10 m ahead and 5 m down gives about 0.8, still above the edge, and one
    // 6 m down gives about -0.2, below it.
    return view.rotation * rt::Vec3{0, 1, std::tan(view.fieldOfView / 2 * Yaw::Radians)};
}

/// `isInTheWay` is told where his feet are.
void HideMen(Match& match, const auto& isInTheWay) {
    // Numbers start at minus `officialCount`, and the first one without a man ends the loop.
    for (int number = -Match::officialCount; const auto* man = match.GetMan(number); ++number)
        if (isInTheWay(Common::Extentions::ToXZVector(man->Place().Position())))
            match.picture.SetHidden(number, true);
}

}   // namespace

void MatchPicture::Give(Of whose) {
    constexpr int parked = 1, live = 11;   // the play camera has 10
    glide.Stop();
    if (shown == Of::Scorer) match.celebrationCamera->Deactive();
    shown = whose;
    while (!hidden.empty()) SetHidden(*hidden.begin(), false);
    ShowStars(whose != Of::Miss && whose != Of::Scorer);

    PitchcraftCamera& play = *PitchcraftCamera::Instance();
    const LevelView level = MatchLevels::CurrentLevelData();
    const bool isFixed = level.Level() && level.Level()->CameraConstant();
    play.SetEnabled(whose == Of::Play && !isFixed);
    play.ControlCamera->SetEnabled(whose != Of::Others);
    play.CameraBrain->SetEnabled(whose != Of::Others);
    match.mainVCam->SetEnabled(whose != Of::Others);
    // The highest priority films: 11 beats the play camera's 10, and when both are parked at 1 the
    // play camera has the picture again.
    match.failVCam->priority = whose == Of::Miss ? live : parked;
    match.celebrationCamera->Lens().priority = whose == Of::Scorer ? live : parked;
}

/// Those that nobody has taken are not for now.
void MatchPicture::ShowStars(bool areShown) {
    // Gives back the earlier stars before hiding anew; otherwise two hiding switches in a row
    // would find them disabled, not note them, and lose them for good.
    for (const rt::Ref<rt::Renderer>& part : std::exchange(hiddenStars, {}))
        if (part) part->SetEnabled(true);
    if (areShown) return;
    for (const HeroStar* star : match.Owner().AllBelow<HeroStar>())
        for (rt::Renderer* part : star->Owner().AllBelow<rt::Renderer>())
            if (!star->Collected && part->IsEnabled())
                part->SetEnabled(false), hiddenStars.emplace_back(part);
}

// Cancels a promised show as well, so that it cannot cut in on play later. The other switches
// leave it running.
void MatchPicture::SwitchToPzCamera() {
    promised.Stop();
    Give(Of::Play);
}

void MatchPicture::SwitchToFaileCamera(const rt::View& view) {
    PlaceAt(*match.failVCam, view);
    Give(Of::Miss);
}

/// A full stand, and the boards before it.
void MatchPicture::SwitchToFans(bool areHosts) {
    constexpr rt::Vec3 hosts{26, 0, 44}, pitch{10, 0, 0};
    constexpr float away = 19, eyeHeight = 2, seatHeight = 4;   // m
    Crowd* crowd = Crowd::Instance();
    const rt::Vec3 guests = crowd ? crowd->MiddleOf(Crowd::Away) : rt::Vec3{},
                   seats = areHosts || guests == rt::Vec3{} ? hosts : guests;
    // For the hosts' stand this puts the eye near (19.5, 2, 26.1), 19 m from the seats towards the
    // pitch, looking slightly up.
    const rt::Vec3 eye = seats + rt::Normalized(pitch - seats) * away + rt::Vec3{0, eyeHeight, 0};
    SwitchToFaileCamera({.position = eye,
                         .rotation = rt::Quat::LookRotation(seats + rt::Vec3{0, seatHeight, 0} - eye),
                         .fieldOfView = 34});
    HideMen(match, [](rt::Vec3) { return true; });   // they stroll past the lens
    if (crowd) crowd->Cheer(areHosts ? Crowd::Home : Crowd::Away);
    glide = match.StartCoroutine(GlideAlongFans());
}

/// Until somebody else has the picture.
rt::Routine MatchPicture::GlideAlongFans() {
    constexpr rt::Vec3 speed{2.5f, 0, 0.6f};   // m/s, to the side and closer
    for (;;) {
        co_await rt::NextFrame();
        rt::Transform& eye = match.failVCam->Place();
        eye.SetPosition(eye.Position() + eye.Rotation() * speed * rt::Clock::DeltaTime());
    }
}

void MatchPicture::SwitchToScorer(rt::Object& man) {
    // Must precede `Active`: if a scorer is on show already, `Give` deactivates the celebration
    // camera and would end the new shot.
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
    // A man who is already inactive is not noted, so he is not switched on later by mistake. When
    // showing, the number is erased even if its man is gone, which lets the loop in `Give` end.
    if (isHidden ? !one || !one->Owner().IsActive() : hidden.erase(man) == 0) return;
    if (isHidden) hidden.insert(man);
    if (one) one->Owner().SetActive(!isHidden);
}

/// Until that cut nobody comes into the picture from below: they walk back, with their heads down.
void MatchPicture::Promise(rt::Routine show) {
    const rt::View view = Seen();
    HideMen(match, [&](rt::Vec3 feet) {
        constexpr rt::Vec3 reach{0.9f, 0, 0.9f}, head{0, 2.3f, 0};
        // Being below the edge is not enough: a box 1.8 m wide and 2.3 m high round his feet must
        // be out of view too, so nobody vanishes while his head still shows.
        return Dot(feet - view.position, LowerEdge(view)) < 0 &&
               !view.Sees({feet - reach, feet + reach + head});
    });
    promised.Stop();
    promised = match.StartCoroutine(std::move(show));
}

}   // namespace PZ
