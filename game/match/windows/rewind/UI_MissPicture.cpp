#include "game/match/windows/rewind/UI_MissPicture.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/Extentions.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/marks/SwipeStroke.h"
#include "game/match/replay/AnalogGlitch.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/scene/Match.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Camera.h"
#include "runtime/motion/Clip.h"

namespace {

constexpr float degrees = 57.29578f;

rt::Vec3 Level(rt::Vec3 way) {
    return rt::Normalized(rt::Vec3{way.x, 0, way.z});
}

rt::Vec3 PointOf(const flatbuffers::Vector<float>& numbers, flatbuffers::uoffset_t place) {
    return Common::Extentions::ToSceneVector(
        {numbers[3 * place], numbers[3 * place + 1], numbers[3 * place + 2]});
}

struct Kick {
    std::vector<rt::Vec3> way;     // of the ball, until somebody or something has turned it
    std::optional<rt::Vec3> man;   // where he stood
};

/// It comes shortly after the decision. `player`: his place among all.
Kick LastKick(int player) {
    constexpr size_t step = 4, soon = 30;   // frames of 0.01 s; steps
    std::vector<rt::Vec3> places;
    const auto frames = ReplayManager::Instance().GetBuffer(false);
    for (size_t frame = 0; frame < frames.size(); frame += step) {
        places.push_back(PointOf(*frames[frame]->BallPosRotation(), 0));
    }
    const auto speed = [&](size_t place) { return rt::Length(places[place + 1] - places[place]); };
    float fastest = 0;
    for (size_t place = 0; place + 1 < std::min(places.size(), soon); ++place)
        fastest = std::max(fastest, speed(place));
    size_t kick = 0;
    while (kick + 1 < places.size() && speed(kick) < fastest / 2) ++kick;
    size_t end = kick + 1;
    while (end + 1 < places.size() && places[end].x < Court::pitchHalfW + 1 &&
           speed(end) > speed(end - 1) / 2 && speed(end) < 1.5f * fastest &&
           rt::Dot(Level(places[end] - places[end - 1]), Level(places[end + 1] - places[end])) > 0.8f)
        ++end;
    if (end >= places.size()) return {};
    const auto* men = frames[kick * step]->PlayerPos();
    const auto number = static_cast<flatbuffers::uoffset_t>(player);
    return {{places.begin() + static_cast<ptrdiff_t>(kick), places.begin() + static_cast<ptrdiff_t>(end) + 1},
            men && 3 * number + 2 < men->size() ? std::optional(PointOf(*men, number)) : std::nullopt};
}

/// Behind him, so near that he is always as large, with a lens that shows the goal over two thirds of the
/// width. From a far man the camera goes back and narrows its lens.
rt::View BehindHim(rt::Vec3 man, rt::Vec3 goal, float aside) {
    constexpr float height = 2.85f, halfPicture = 1.87f;   // m; the second at his distance
    constexpr float headInPicture = 0.24f;                 // above the middle, of half its height
    const rt::Vec3 ahead = Level(goal - man), right{ahead.z, 0, -ahead.x};
    float back = std::clamp(0.234f * rt::Length(goal - man), 3.f, 10.f);
    const auto isInside = [&] {
        const rt::Vec3 place = man - ahead * back;
        return std::abs(place.x) < Court::pitchHalfW + 3.5f && std::abs(place.z) < Court::pitchHalfH + 2.5f;
    };
    while (back > 3 && !isInside()) back -= 0.5f;
    const float half = halfPicture / back;
    const float down = std::atan((height - 1.8f) / back) + std::atan(headInPicture * half);
    const rt::Vec3 place = man - ahead * back + right * aside;
    return {.position = {place.x, height, place.z},
            .rotation = rt::Quat::LookRotation(ahead) * rt::Quat::Euler(down * degrees, 0, 0),
            .fieldOfView = 2 * std::atan(half) * degrees};
}

}   // namespace

void UI_MissPicture::Describe(rt::Fields<UI_MissPicture>& saved) {
    saved("swipe", &UI_MissPicture::swipe);
}

void UI_MissPicture::Enabled() {
    PZ::PitchcraftCamera* camera = PZ::PitchcraftCamera::Instance();
    PZ::Match* match = PZ::Match::GetMatch();
    if (!camera || !match) return;
    blue = camera->Owner().Add<AnalogGlitch>();
    const auto& input = match->ballDestInput->CurrentInput;
    const bool isKeeper = PZ::GameDataEffective::Now().SavePenalty;
    Common::PlayerBoneHolder* man = isKeeper ? match->GetPlayer(0, 0)
                                    : input  ? match->GetPlayerById(input->playerid())
                                             : nullptr;
    if (man) Stage(*match, *man);
}

void UI_MissPicture::Stage(PZ::Match& match, Common::PlayerBoneHolder& him) {
    const bool isKeeper = PZ::GameDataEffective::Now().SavePenalty;
    man = him;
    const Kick kick = isKeeper ? Kick() : LastKick(him.Get<PZ::PlayerInfo>()->PlayerId);
    way = kick.way;
    place = kick.man.value_or(him.Place().Position());   // he has run on since
    place.y = 0;
    const rt::Vec3 goal = isKeeper ? place - rt::Vec3{8, 0, 0} : BeyondHim();
    const rt::Vec3 ahead = Level(goal - place);
    facing = isKeeper ? -ahead : ahead;
    if (const auto clip =
            Common::ResourcesManager::Instance().Load<rt::Clip>("Assets/GameData/Player/Poses/miss.clip"))
        pose = rt::ClipRun(him.Owner(), clip);

    // He stands on the side that the ball has left free.
    const rt::Vec3 right{ahead.z, 0, -ahead.x};
    const float side = !way.empty() && rt::Dot(way.back() - place, right) < 0 ? -1.f : 1.f;
    match.picture.SwitchToFaileCamera(BehindHim(place, goal, 0.36f * side));
}

/// The goal, unless his ball went to a side where it would not be seen.
rt::Vec3 UI_MissPicture::BeyondHim() const {
    constexpr float seen = 16;   // degrees to either side
    if (way.empty()) return Court::GoalCenter;
    const rt::Vec3 end{way.back().x, 0, way.back().z};
    const float aside = rt::SignedAngle(Level(Court::GoalCenter - place), Level(end - place), {0, 1, 0});
    return std::abs(aside) < seen ? Court::GoalCenter : end;
}

void UI_MissPicture::LateUpdate() {
    constexpr float driftPerSecond = 1.5f;
    shownFor += rt::Clock::UnscaledDeltaTime();
    if (blue) blue->colorDrift = rt::Clamp01(driftPerSecond * shownFor);
    const PZ::Match* match = PZ::Match::GetMatch();
    const bool isWaiting =
        match && match->remoteMatch && match->remoteMatch->GamePhase == PZ::GamePhase::WaitUserRetry;
    if (swipe) swipe->SetEnabled(false);   // the rewind has begun while the sheet slides away
    if (!isWaiting || !man) return;
    if (pose) HoldHead();
    if (swipe) DrawBall();
}

/// The last frames may still move him, so it is done again in each.
void UI_MissPicture::HoldHead() {
    pose.Apply();
    const float turn = rt::SignedAngle(Level(man->Forward()), facing, {0, 1, 0});
    man->Place().SetPositionAndRotation(place, rt::Quat::Euler(0, turn, 0) * man->Place().Rotation());
}

void UI_MissPicture::DrawBall() {
    constexpr float begins = 0.2f, lasts = 0.25f;   // seconds
    const PZ::PitchcraftCamera* play = PZ::PitchcraftCamera::Instance();
    if (!play) return;
    const rt::Camera& camera = *play->ControlCamera;
    const float share = rt::Clamp01((shownFor - begins) / lasts);
    std::vector<rt::Vec2> points;
    for (const rt::Vec3 point : std::span(way).first(static_cast<size_t>(share * float(way.size()))))
        if (const rt::Vec3 seen = camera.WorldToPixels(point); seen.z > 0) points.push_back({seen.x, seen.y});
    swipe->SetBehind(place);   // he stands before it
    swipe->SetPoints(points, camera.PictureSize(), false);
}

void UI_MissPicture::Disabled() {
    if (blue) blue->Destroy();
}
