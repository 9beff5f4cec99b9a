#include <cstdio>
#include <cstdlib>
#include <functional>
#include <cstring>

#include "football/Gait.h"
#include "tools/sheet/Picture.h"

using namespace football;

int main(int argc, char** argv) {
    const float speed = argc > 1 ? std::atof(argv[1]) : 3;
    const float yaw = argc > 2 ? std::atof(argv[2]) : 90;
    const int every = argc > 3 ? std::atoi(argv[3]) : 5;
    const int from = argc > 4 ? std::atoi(argv[4]) : 150;
    const float course = argc > 5 ? std::atof(argv[5]) : 0;   // degrees off the facing
    const int columns = 12, rows = 2, cw = 150, ch = 230;
    sheet::Picture picture(columns * cw, rows * ch);
    Stride stride;
    Motion motion;
    StandStill(stride, motion);
    int cell = 0;
    for (int frame = 0; cell < columns * rows; ++frame) {
        const Vec2 wanted = Turn(FacingDirection(0), Radians(course)) * speed;
        const Vec2 change = Limit(wanted - motion.velocity, 0.055f);
        stride.acceleration += (change * 100 - stride.acceleration) * 0.11f;
        motion.velocity += change;
        motion.root += Raise(motion.velocity * 0.01f, 0);
        StepFeet(stride, motion);
        if (frame < from || (frame - from) % every) continue;
        const Posture posture = GaitPosture(stride, motion, frame);
        FootTarget feet[2];
        FeetTargets(stride, motion, posture, feet);
        const Pose pose = SolvePose(posture, motion.root, motion.facing, motion.height, feet);
        std::vector<sheet::Solid> solids;
        sheet::AddMan(solids, pose, 1.8f, {0.85f, 0.25f, 0.2f});
        picture.Draw(cell % columns * cw, cell / columns * ch, cw, ch, {motion.root + Vec3{0, 0, 0.95f}, yaw, 8, 2.2f}, solids);
        ++cell;
    }
    picture.Save("/tmp/ew/sheet.png");
}
