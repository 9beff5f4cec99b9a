#pragma once

#include "game/avatar/PlayerBoneHolder.h"

/// Writes a posture down as one would tell it: where the limbs point. x = his left, y = up, z = forwards.
struct Posture {
    rt::Vec3 hips{0, 0, 0};   // moved from their rest height
    rt::Vec3 bodyRight{-1, 0, 0}, bodyUp{0, 1, 0};
    rt::Vec3 chestRight{-1, 0, 0}, chestUp{0, 1, 0};
    rt::Vec3 headUp{0, 1, 0}, headForward{0, 0, 1};
    struct Side {
        rt::Vec3 upperArm{0, -1, 0}, forearm{0, -1, 0};
        rt::Vec3 thigh{0, -1, 0}, shin{0, -1, 0}, foot{0, 0, 1};
    };
    Side right, left;
};

/// Stands him on the pitch, on his lower foot. `facing`: degrees, 0 = he looks along -z, 90 = towards -x.
void Pose(Common::PlayerBoneHolder& man, const Posture& posture, rt::Vec3 position, float facing);

namespace postures {
extern const Posture Stand, Run, Ready, Lunge, Keeper, WindUp, Point, Cheer;
}
