#pragma once

#include "runtime/draw/Camera.h"

namespace PZ {
class Match;
}

/// What the picture of a match holds now.
namespace robot {

const rt::Camera& Eye();
/// Whose picture one sees, also in a cutscene or a replay.
const rt::Camera& ShownEye();
/// Or a decision, and neither a cutscene nor a replay.
bool ShowsPlay(const PZ::Match& match);
/// `margin`: share of the picture's width and height that stays free round the place.
bool IsInPicture(rt::Vec3 place, float margin);
/// Its width through its height.
float Shape();
struct SeenGoal {
    int posts = 0;     // in the picture
    float width = 0;   // as a share of the picture's height
    bool IsWhole() const { return posts == 2; }
};
SeenGoal Goal();
/// How high he is, as a share of the picture's.
float HeightOfMan(rt::Vec3 place);
float ShareOfLawn();
/// The largest share of the picture that one thing covers which stands near the eye.
float ShareOfThingBefore();
/// Of its nearest post or bar that one sees, as a share of the picture's height.
float ThicknessOfGoalFrame();
/// A star that hangs there is cut by an edge.
bool CutsStar();
float ShareBesideCourt();   // it looks past the court there: never from before the boards

}   // namespace robot
