/*
 * Rewrites a situation in place, one word of the variant after the other. Mirroring walks the
 * whole JSON tree and picks the sign change by field name or by the shape of a point, while moving
 * touches a fixed set of lists. The pitch is centred on 0, with x along it to ±55 and the side
 * lines at ±36. A moved free kick also has its wall turned, which needs the ball's place from
 * before the move.
 */
#include "tools/contentc/levels/Situation.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>
#include <numbers>
#include <stdexcept>
#include <string>
#include <vector>

#include "runtime/core/Text.h"

namespace content {

namespace {

using nlohmann::json;

constexpr double sideLine = 36;
constexpr double goalLine = 55;
constexpr int starOnPitch = 1;
constexpr double lineZone = 6;   // who stands this near to a goal line belongs to it; so does the ball

void Negate(json& object, const char* field) {
    if (object.contains(field)) object[field] = -object[field].get<double>();
}

// The two ends swap as well as change sign, so that ymin stays the lower one: -10 to 4 becomes -4
// to 10. A missing end counts as the side line. The old ymax is read first because the next line
// overwrites it.
void MirrorArea(json& area) {
    const json high = area.value("ymax", json(sideLine));
    area["ymax"] = -area.value("ymin", -sideLine);
    area["ymin"] = -high.get<double>();
}

/// Of every `size` numbers those at these places change their sign.
void NegateEach(json& numbers, size_t size, std::initializer_list<size_t> places) {
    // With size 4 and place 2, a list of 8 numbers changes at 2 and 6. An incomplete group at the
    // end stays as it is.
    for (size_t first = 0; first + size <= numbers.size(); first += size)
        for (const size_t place : places) numbers[first + place] = -numbers[first + place].get<double>();
}

/// Left and right change places: across is z for points in space, y for points on the ground.
void Mirror(json& value) {
    if (value.is_array())
        for (json& element : value) Mirror(element);
    if (!value.is_object()) return;
    // Asked before x and y, since a point in space may have all three and its y is then the
    // height, which must not change.
    if (value.contains("z")) {
        Negate(value, "z");
        return;
    }
    if (value.contains("x") && value.contains("y")) {
        Negate(value, "y");
        return;
    }
    // Only objects that are no points come here. Fields whose meaning differs from their shape are
    // caught by name, and the rest is walked through in turn. "scale" is left out because its z is
    // a size and not a place.
    for (auto& [name, field] : value.items()) {
        if (name == "TriggerArea")
            MirrorArea(field);
        else if (name == "ForceShootList")
            for (json& area : field) MirrorArea(area);
        else if (name == "Angle")
            field = 180 - field.get<double>();
        else if (name == "BallMovYaw" || name == "ShootCurve")
            field = -field.get<double>();
        else if (name == "CameraStartAngle" && field.get<double>() > 0)   // below 0: none
            field = 360 - field.get<double>();
        else if (name == "rotation") {   // tools turn the other way about x and y
            // By its shape this would pass for a point, and only its z would change. A mirrored
            // turn keeps z and reverses the other two.
            Negate(field, "x");
            Negate(field, "y");
        } else if (name == "movement")
            NegateEach(field, 4, {2});
        else if (name == "rotations")
            NegateEach(field, 3, {0, 1});
        else if (name == "swings")
            NegateEach(field, 4, {0, 1});
        else if (name == "ShootPos")
            Negate(field, "x");
        else if (name != "scale")
            Mirror(field);
    }
}

// Holds the point on the pitch: z 34 moved by 3 stops at 36. A missing coordinate counts as 0 and
// is written out.
void MovePoint(json& point, double along, double across) {
    const double x = point.value("x", 0.0), z = point.value("z", 0.0);
    point["x"] = std::clamp(x + along, -goalLine, goalLine);
    point["z"] = std::clamp(z + across, -sideLine, sideLine);
}

// True beyond 49 m from the middle, at either end.
bool IsOnGoalLine(const json& place) {
    return std::abs(place.value("x", 0.0)) > goalLine - lineZone;
}

/// What a man has been told to do, and where the ball must be for it.
void MoveScripts(json& player, double along, double across, bool ballStays) {
    // Changes only fields that are there, so an area open to one side stays open.
    const auto add = [](json& object, std::initializer_list<const char*> fields, double way) {
        for (const char* field : fields)
            if (object.contains(field)) object[field] = object[field].get<double>() + way;
    };
    for (const char* list : {"NewRunToList", "PassToList", "DribbleToList"}) {
        if (!player.contains(list)) continue;
        for (json& script : player[list]) {
            // The area says where the ball must be, so it moves only when the ball does. The run
            // itself moves in either case.
            if (!ballStays) {
                add(script.at("TriggerArea"), {"xmin", "xmax"}, along);
                add(script.at("TriggerArea"), {"ymin", "ymax"}, across);
            }
            if (script.contains("Position")) MovePoint(script["Position"], along, across);
            if (!script.contains("TargetPosition")) continue;
            // This point lies on the ground, where y is across, and unlike `MovePoint` it is not
            // held inside the pitch.
            add(script["TargetPosition"], {"x"}, along);
            add(script["TargetPosition"], {"y"}, across);
        }
    }
}

/// Round the ball, which has been moved, until it covers the same part of the goal as before.
void TurnWall(json& situation, const json& ballBefore) {
    constexpr double farthest = 9.6;   // m from the ball
    const auto across = [](const json& place) { return place.value("z", 0.0); };
    const auto toGoal = [](const json& place) { return goalLine - place.value("x", 0.0); };
    const json& ball = situation["BallPosition"];
    std::vector<json*> wall;
    double ahead = 0, aside = 0;   // of all its men together
    for (json& player : situation["Team2Players"]) {
        const json& place = player["StartPosition"];
        // Place relative to the ball, x towards the goal at positive x. Summed over the men this
        // gives the direction of the wall's middle; the sums need no division, since only their
        // ratio counts.
        const double x = toGoal(ball) - toGoal(place), z = across(place) - across(ball);
        if (std::hypot(x, z) > farthest) continue;
        wall.push_back(&player);
        ahead += x;
        aside += z;
    }
    if (wall.size() < 2) return;   // a lone man stands in the way of a pass
    // Follows the line from the old ball through the middle of the wall to the goal line. Ball at
    // x 35, z 0 and a wall straight ahead cover z 0.
    const double covered = across(ballBefore) + toGoal(ballBefore) * aside / ahead;
    // The angle from the new ball to that spot, less the wall's present one. With the ball now at
    // z 5 and 20 m to go, atan2(-5, 20) - 0 is about -14 degrees.
    const double turn = std::atan2(covered - across(ball), toGoal(ball)) - std::atan2(aside, ahead);
    for (json* man : wall) {
        (*man)["Angle"] = man->value("Angle", 0.0) - turn * 180 / std::numbers::pi;
        for (const char* name : {"StartPosition", "FormationPosition"}) {
            if (!man->contains(name)) continue;
            json& place = (*man)[name];
            // Turned about the ball, which keeps each man's distance: 9 m straight ahead becomes
            // about 8.7 m ahead and 2.2 m to the side. Both places turn, so that the formation
            // fits the start.
            const double x = toGoal(ball) - toGoal(place), z = across(place) - across(ball);
            place["x"] = ball.value("x", 0.0) + x * std::cos(turn) - z * std::sin(turn);
            place["z"] = across(ball) + x * std::sin(turn) + z * std::cos(turn);
        }
    }
}

void Move(json& situation, double along, double across) {
    // A copy, because the ball itself is moved below and the wall needs the old place.
    const json ballBefore = situation["BallPosition"];
    const bool ballStays = IsOnGoalLine(ballBefore);   // else it may start in the keeper
    for (const char* team : {"Team1Players", "Team2Players"})
        for (json& player : situation[team]) {
            // Men near a goal line and those with Role 0 keep their places, and their scripts too.
            if (IsOnGoalLine(player["StartPosition"]) || player.value("Role", -1) == 0) continue;
            for (const char* place : {"StartPosition", "FormationPosition"})
                if (player.contains(place)) MovePoint(player[place], along, across);
            MoveScripts(player, along, across, ballStays);
        }
    for (const char* list : {"TrainingTools", "OperatorTools", "BuffTools"})
        if (situation.contains(list))
            for (json& tool : situation[list])
                if (tool.contains("position")) MovePoint(tool["position"], along, across);
    for (const std::string star : {"Star0", "Star1"})
        if (situation.value(star + "Type", -1) == starOnPitch)
            MovePoint(situation.at(star + "Position"), along, across);
    if (!ballStays) MovePoint(situation["BallPosition"], along, across);
    // Last, when ball and men have their new places.
    if (situation.value("MatchState", "") == "PlacementFreeKick") TurnWall(situation, ballBefore);
}

double Number(std::string_view word) {
    float number = 0;
    const size_t equals = word.find('=');
    if (equals == word.npos || !rt::TryParse(word.substr(equals + 1), number))
        throw std::invalid_argument("no number in '" + std::string(word) + "'");
    return number;
}

}   // namespace

void MakeVariant(json& situation, std::string_view variant) {
    // Each word works on what the one before has left, so the order counts. A man at z 5 ends at
    // -2 with "mirror across=3", but at -8 with "across=3 mirror".
    for (const std::string& word : rt::Split(variant, ' ')) {
        if (word.empty()) continue;
        if (word == "mirror")
            Mirror(situation);
        else if (word.starts_with("along="))
            Move(situation, Number(word), 0);
        else if (word.starts_with("across="))
            Move(situation, 0, Number(word));
        else if (word.starts_with("harder="))
            situation["Difficulty"] = situation.value("Difficulty", 0.0) + Number(word);
        else if (word.starts_with("worth="))
            situation["OriScore"] = situation["TarScore"] = static_cast<int>(Number(word));
        else
            throw std::invalid_argument("unknown variant '" + word + "'");
    }
}

}   // namespace content
