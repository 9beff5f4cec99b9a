/*
 * Chains a pose's relative bone turns from the root outwards into world positions and turns.
 */
#include "football/bodies/Pose.h"

namespace football {

Joints::Joints(const Pose& pose, float height) : scale(height / RestHeight) {
    at[Root] = pose.place;
    turned[Root] = pose.bones[Root];
    // A parent's number is lower than its child's, so its values are ready in time.
    for (int bone = Hips; bone < BoneCount; ++bone) {
        const int parent = BoneParent[bone];
        at[bone] = at[parent] + turned[parent] * ((RestJoint[bone] - RestJoint[parent]) * scale);
        turned[bone] = turned[parent] * pose.bones[bone];
    }
}

}   // namespace football
