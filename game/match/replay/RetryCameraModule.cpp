/*
 * Turns the start and end of a rewind into keys over time for four values: the point looked at,
 * the heading, the tilt and the distance. The constructor lays down the keys, and Sample blends
 * them into a camera position. The point looked at comes first, since the length of its path
 * limits the turn.
 */
#include "game/match/replay/RetryCameraModule.h"

#include <algorithm>

#include "game/foundation/Extentions.h"

namespace {

constexpr float _baseHeight = 1;
constexpr float _movingPercent = 0.5f;
constexpr float finalTilt = -0.4363323f;   // radians

// Needs keys that are not empty and rise in time. Before the first and after the last key the end
// value holds. The smooth form starts and stops gently: a share of 0.25 becomes about 0.156.
template <class Value>
Value ValueOfKeys(const std::vector<std::pair<float, Value>>& keys, float time, bool isSmooth = false) {
    const auto after = std::ranges::upper_bound(keys, time, {}, &std::pair<float, Value>::first);
    if (after == keys.begin()) return keys.front().second;
    if (after == keys.end()) return keys.back().second;
    const float share = (time - after[-1].first) / (after->first - after[-1].first);
    return rt::Lerp(after[-1].second, after->second, isSmooth ? share * share * (3 - 2 * share) : share);
}

float HeadingOf(rt::Vec3 direction) {
    return rt::SignedAngle({1, 0, 0}, Common::Extentions::ToXZVector(direction), {0, 1, 0});
}

}   // namespace

RetryCameraModule::RetryCameraModule(const Flight& flight) {
    const rt::Vec3 forward = flight.from.rotation * rt::Vec3{0, 0, 1};
    // How far along the look the base height is reached: from height 11 with a slope of -0.5 it is
    // 20. The bound of -0.05 avoids a division by zero when the camera looks level or up.
    const float distance = (_baseHeight - flight.from.position.y) / std::min(forward.y, -0.05f);
    const rt::Vec3 start = flight.from.position + forward * distance,
                   end{flight.ball.x, 0.11f, flight.ball.z};

    _lookatFrames = {{0, start}};
    // Bends the path towards the player, unless he is so close to the end that a straight line
    // will do.
    if (rt::Length(flight.player - end) > 3) AddCurve(0, start, flight.player, _movingPercent, end);
    _lookatFrames.emplace_back(_movingPercent, end);

    // Angles run on from each other, so that no turn goes the long way round.
    const float now = HeadingOf(forward), most = 2 * GetCameraTargetMoveDistance();
    const float towardsPlayer = HeadingOf(flight.player - flight.ball);
    const float lastTurn = rt::DeltaAngle(towardsPlayer, flight.finalAngle);
    // True when the two turns go in opposite directions.
    _cubicRotate = rt::DeltaAngle(now, towardsPlayer) * lastTurn < 0;
    // The second half may turn 2 degrees for each unit of the path, and the first half takes the
    // rest. With a length of 20 and a last turn of 100, the middle lies 40 before the final angle.
    const float allowed = std::clamp(lastTurn, -most, most);
    const float middle = now + rt::DeltaAngle(now, flight.finalAngle - allowed);
    _horizontalAngleDegFrames = {{0, now}, {_movingPercent, middle}, {1, middle + allowed}};

    _verticalAngleRadFrames = {{0, std::asin(forward.y)}, {_movingPercent, finalTilt}};
    // Puts the camera at the final height: for 5.11 it is -5 / -0.4226, about 11.8. Tilt and
    // distance have no later key, so they hold through the second half.
    _distanceFrames = {{0, distance}, {_movingPercent, (end.y - flight.finalHeight) / std::sin(finalTilt)}};
}

/// The keys between the ends of a quadratic curve, halved for as long as it bends.
void RetryCameraModule::AddCurve(float from, rt::Vec3 start, rt::Vec3 control, float to, rt::Vec3 end) {
    constexpr float cosineOf5Degrees = 0.9962f;
    if (to - from < 0.01f || rt::Length(end - start) < 1 ||
        rt::Dot(rt::Normalized(end - start), rt::Normalized(control - start)) > cosineOf5Degrees)
        return;
    // Splits the curve at its middle into two of the same kind. Time slices stop at 0.01, so half
    // the flight is halved six times at most.
    const float half = (from + to) / 2;
    const rt::Vec3 first = (start + control) / 2, second = (control + end) / 2, middle = (first + second) / 2;
    // First half, middle, second half: this order keeps the keys rising in time.
    AddCurve(from, start, first, half, middle);
    _lookatFrames.emplace_back(half, middle);
    AddCurve(half, middle, second, to, end);
}

RetryCameraModule::CameraFrame RetryCameraModule::Sample(float time) const {
    const float tilt = ValueOfKeys(_verticalAngleRadFrames, time);
    // Heading 0 looks along +x, as HeadingOf measures it.
    const rt::Vec3 forward =
        rt::Quat::Euler(0, ValueOfKeys(_horizontalAngleDegFrames, time, _cubicRotate), 0) *
        rt::Vec3{std::cos(tilt), std::sin(tilt), 0};
    const rt::Vec3 lookAt = ValueOfKeys(_lookatFrames, time);
    return {lookAt, lookAt - forward * ValueOfKeys(_distanceFrames, time)};
}

float RetryCameraModule::GetCameraTargetMoveDistance() const {
    float length = 0;
    for (size_t key = 1; key < _lookatFrames.size(); ++key)
        length += rt::Length(_lookatFrames[key].second - _lookatFrames[key - 1].second);
    return length;
}
