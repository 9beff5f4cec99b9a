/*
 * Changes situations by variant texts and checks the resulting places, angles and limits. The
 * first test compares single fields with worked-out values; the second moves a free kick and
 * measures where the lines from the ball past the wall meet the goal line. MakeVariant() changes
 * the json it is given, so the tests copy the situation before each call.
 */
#include "tools/contentc/levels/Situation.h"

#include <gtest/gtest.h>

#include <cmath>
#include <nlohmann/json.hpp>
#include <stdexcept>

using content::MakeVariant;
using nlohmann::json;

TEST(Situation, VariantsMoveEverythingThatHasAPlace) {
    // The first of Team2Players stands at 54 without a role, the second has Role 0 but stands at
    // 48; both are expected to stay put.
    const json situation = json::parse(R"({
        "BallPosition": {"x": 30, "y": 0.11, "z": -8}, "BallMovYaw": 20, "Difficulty": 0.1,
        "CameraStartAngle": 30,
        "Team1Players": [{"StartPosition": {"x": -50, "y": 0, "z": 0}, "Angle": -90},
                         {"StartPosition": {"x": 29, "y": 0, "z": -8}, "Angle": -60,
                          "PassToList": [{"TriggerArea": {"ymin": 2, "ymax": 9}}]}],
        "Team2Players": [{"StartPosition": {"x": 54, "y": 0, "z": 1}},
                         {"Role": 0, "StartPosition": {"x": 48, "y": 0, "z": 0}}],
        "TrainingTools": [{"position": {"x": 5, "y": 1, "z": 3}, "rotation": {"x": 10, "y": 20, "z": 30},
                           "scale": {"x": 1, "y": 1, "z": 2}, "movement": [1, 2, 3, 4]}],
        "OperatorTools": [{"id": 2}]})");
    struct Case {
        const char* variant;
        const char* field;
        double value;
    };
    // Mirroring turns z round: -8 becomes 8. A man's angle is taken from 180, so -60 gives 240,
    // and the trigger limits 2 and 9 become -9 and -2, changing places so that ymin stays the
    // smaller. In "mirror across=3" the mirror comes first: 3, -3, 0; the other way round it would
    // end at -6.
    const Case cases[] = {
        {"mirror", "/BallPosition/z", 8},
        {"mirror", "/BallMovYaw", -20},
        {"mirror", "/CameraStartAngle", 330},   // below 0 would be none
        {"mirror", "/Team1Players/1/Angle", 240},
        {"mirror", "/Team1Players/1/PassToList/0/TriggerArea/ymin", -9},
        {"mirror", "/Team1Players/1/PassToList/0/TriggerArea/ymax", -2},
        {"mirror", "/TrainingTools/0/rotation/y", -20},
        {"mirror", "/TrainingTools/0/rotation/z", 30},
        {"mirror", "/TrainingTools/0/scale/z", 2},
        {"mirror", "/TrainingTools/0/movement/2", -3},
        {"along=-4", "/BallPosition/x", 26},
        {"along=-4", "/Team1Players/1/StartPosition/x", 25},
        {"along=-4", "/Team2Players/0/StartPosition/x", 54},   // keepers stay
        {"across=4", "/Team2Players/1/StartPosition/z", 0},    // also off their line
        {"mirror across=3", "/TrainingTools/0/position/z", 0},
        {"harder=0.3", "/Difficulty", 0.4},
    };
    for (const auto& [variant, field, value] : cases) {
        json changed = situation;
        MakeVariant(changed, variant);
        EXPECT_NEAR(changed.at(json::json_pointer(field)).get<double>(), value, 1e-6)
            << variant << " " << field;
    }
    json rebound = situation;   // a ball at the goal keeps its place, as the keeper does
    rebound["BallPosition"] = {{"x", 54}, {"y", 0.6}, {"z", 0.4}};
    MakeVariant(rebound, "along=-1 across=0.6");
    EXPECT_EQ(rebound["BallPosition"]["x"], 54);
    EXPECT_EQ(rebound["BallPosition"]["z"], 0.4);
    EXPECT_NEAR(rebound["Team1Players"][1]["StartPosition"]["z"].get<double>(), -7.4, 1e-6);

    json changed = situation;
    EXPECT_THROW(MakeVariant(changed, "backwards"), std::invalid_argument);
}

TEST(Situation, AWallCoversTheSamePartOfTheGoalWhereverItsBallIsMoved) {
    const json situation = json::parse(R"({
        "MatchState": "PlacementFreeKick", "BallPosition": {"x": 33, "y": 0.11, "z": -4},
        "Team1Players": [],
        "Team2Players": [{"Role": 0, "StartPosition": {"x": 54, "y": 0, "z": 1}},
                         {"StartPosition": {"x": 42.4, "y": 0, "z": -4}, "Angle": 90},
                         {"StartPosition": {"x": 42.3, "y": 0, "z": -2.6}, "Angle": 81}]})");
    // Follows the line from the ball past the man to x = 55 and returns its z there. Unmoved, man
    // 2 is 9.3 ahead of the ball and 1.4 aside, so the line ends at -4 + 1.4 / 9.3 * 22, about
    // -0.7.
    const auto covered = [](const json& moved, int man) {   // of the goal line
        const json &ball = moved["BallPosition"], &place = moved["Team2Players"][man]["StartPosition"];
        const double x = ball["x"], z = ball["z"], ahead = place["x"].get<double>() - x,
                     aside = place["z"].get<double>() - z;
        EXPECT_NEAR(std::hypot(ahead, aside), 9.4, 0.1);
        EXPECT_NEAR(moved["Team2Players"][man]["Angle"], 90 - std::atan2(aside, ahead) * 57.3, 1);
        return z + aside / ahead * (55 - x);
    };
    // Shifting the wall along with the ball would not do: with across=-9 the line past man 1 would
    // end at -13 instead of -4. The empty variant holds the unmoved situation to the same limits.
    for (const char* variant : {"", "across=-9", "across=5 along=-2", "along=3"}) {
        json moved = situation;
        MakeVariant(moved, variant);
        EXPECT_NEAR(covered(moved, 1), -4, 0.6) << variant;
        EXPECT_NEAR(covered(moved, 2), -0.7, 0.6) << variant;
    }
}
