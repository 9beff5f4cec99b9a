/*
 * Follows one finger from frame to frame and draws its way with the SwipeStroke on the same
 * object. LateUpdate keeps the order: fade the old trail, pick the touch, add its point, note the
 * end, paint. startTime is when the touch ended; while it is set the trail fades, and the next
 * point begins a new one. Points are kept either in the world or on a flat picture 10 units high,
 * as isOnGrass says, and become pixels only when painted.
 */
#include "game/match/input/marks/TouchTrail.h"

#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/marks/SwipeStroke.h"
#include "game/match/scene/Match.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Screen.h"
#include "runtime/physics/Physics.h"

namespace {

constexpr float trailScreenHeight = 10;
constexpr float m_MinVertexDistance = 0.1f, POSITION_TOLERANCE = 0.01f;

std::optional<rt::Vec3> PointOverGrass(rt::Vec2 pixel, const rt::Camera& camera) {
    const rt::Ray ray = camera.PixelRay(pixel);
    std::array<rt::RayHit, 5> hits;
    // The first hit in the list with "ground" in its name counts, and its point is drawn 0.3 m
    // back along the ray.
    for (const rt::RayHit& hit :
         std::span(hits).first(static_cast<size_t>(rt::Physics::RayCast(ray, 400, hits))))
        if (hit.Target().Name().find("ground") != std::string::npos) return hit.point - ray.direction * 0.3f;
    return std::nullopt;
}

}   // namespace

void TouchTrail::Created() {
    stroke = Get<SwipeStroke>();
    isOnGrass = PZ::ABTest::Line3D();
}

void TouchTrail::Clear() {
    m_positions.clear();
    startTime.reset();
    if (stroke) stroke->SetEnabled(false);
}

void TouchTrail::LateUpdate() {
    using State = PZ::BallDestInput::INPUT_STATE;
    const PZ::Match* match = PZ::Match::GetMatch();
    const PZ::PitchcraftCamera* play = PZ::PitchcraftCamera::Instance();
    if (!match || !play) return;
    const rt::Camera& camera = *play->ControlCamera;
    const State state = match->ballDestInput->InputStep();
    const bool isSwiping = match->ballDestInput->IsSwiping();

    // Set before Fade, which chooses its speed by it.
    isOff = state != State::SAVE_PENALTY && match->ballDestInput->GoesNowhere();
    stroke->SetOff(isOff);
    Fade();
    const rt::Touch touch = FollowedTouch(state == State::KICK_BALL);
    const bool isEnd = touch.phase == rt::Touch::Phase::Ended || touch.phase == rt::Touch::Phase::Cancelled;
    // In a slow frame much of a swipe may come with its end.
    const bool isLifted =
        touch.phase == rt::Touch::Phase::Ended && slide && !startTime && !m_positions.empty();
    // isLifted must be worked out before this, as it asks whether the finger was sliding until
    // now. A resting finger leaves the answer as it was.
    if (touch.phase != rt::Touch::Phase::Stationary) slide = !isEnd;
    if (isLifted || (slide && isSwiping)) Add(touch.position, camera);
    // Must follow Add: with startTime already set, Add would clear the trail and keep only the
    // last point.
    if (isEnd && !startTime) startTime = rt::Clock::GameTime();
    _lastTouch = touch.position;
    stroke->SetBehind(state == State::KICK_BALL ? std::optional(match->GetBallPos()) : std::nullopt);
    Paint(camera, state != State::SAVE_PENALTY);
}

void TouchTrail::Fade() {
    if (!startTime) return;
    // The trail is gone after 0.5 s or 0.05 s. At speed 2, its alpha is 0.6 when 0.2 s have
    // passed.
    const float fadeSpeed = isOnGrass || isOff ? 2 : 20;   // a second
    const float alpha = 1 - static_cast<float>(rt::Clock::GameTime() - *startTime) * fadeSpeed;
    stroke->SetAlpha(rt::Clamp01(alpha));
    if (alpha <= 0) Clear();
}

/// A cancelled one when none counts.
rt::Touch TouchTrail::FollowedTouch(bool isKicking) const {
    std::optional<rt::Touch> nearest;
    for (const rt::Touch& touch : rt::Input::Playing()) {
        if (!isKicking && !rt::Screen::IsAwayFromEdges(touch.position)) continue;
        // With several fingers down, the one nearest to the last place is taken for the same
        // finger.
        if (!nearest || Length(touch.position - _lastTouch) < Length(nearest->position - _lastTouch))
            nearest = touch;
    }
    return nearest.value_or(rt::Touch{.phase = rt::Touch::Phase::Cancelled});
}

void TouchTrail::Add(rt::Vec2 pixel, const rt::Camera& camera) {
    if (startTime) Clear();
    stroke->SetAlpha(1);
    // In a picture 1000 pixels high, 500 becomes 5, and the least distance of 0.1 is 10 pixels.
    const rt::Vec2 flat = pixel * (trailScreenHeight / camera.PictureSize().y);
    const auto point = isOnGrass ? PointOverGrass(pixel, camera) : rt::Vec3{flat.x, flat.y, 0};
    if (!point) return;
    // The point goes in twice: the first stays as the start, the second moves with the finger.
    if (m_positions.empty()) return m_positions.assign(2, *point);
    // The last point is the finger; it is left behind when it has come far enough from the one before.
    const size_t tip = m_positions.size() - 1;
    if (Length(*point - m_positions[tip]) > POSITION_TOLERANCE) m_positions[tip] = *point;
    if (Length(*point - m_positions[tip - 1]) <= m_MinVertexDistance) return;
    // Smooths the point before the finger by its neighbours: 0, 1 and a finger at 3 give (2 + 0 +
    // 3) / 4 = 1.25. From three points on only, so that the start stays put.
    if (tip >= 2) m_positions[tip - 1] = (m_positions[tip - 1] * 2 + m_positions[tip - 2] + *point) / 4;
    // The old tip stays behind from here on, and this copy becomes the finger's point.
    m_positions.push_back(*point);
}

void TouchTrail::Paint(const rt::Camera& camera, bool isKick) {
    if (m_positions.empty()) return;
    const rt::View view = camera.Seen();
    std::vector<rt::Vec2> pixels;
    for (const rt::Vec3 point : m_positions) {
        const rt::Vec3 seen = isOnGrass ? view.ToPixels(point) : point * (view.size.y / trailScreenHeight);
        if (seen.z >= 0) pixels.push_back({seen.x, seen.y});
    }
    stroke->SetPoints(pixels, view, isKick);
}
