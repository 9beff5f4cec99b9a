#include "tools/contentc/cutscenes/Spots.h"

#include <algorithm>

namespace content::cutscene {
namespace {

using namespace football;

/// For the palm, in the axes of its bone: x to his left, -y ahead, z up. A second bone is its twin.
struct Spot {
    std::string_view name;
    Bone bone, twin;
    Vec3 place;
    bool isSided = false;
};
constexpr Spot spots[] = {
    {"lips", Head, Head, {0, -.15f, .09f}},           {"chin", Head, Head, {-.05f, -.14f, -.02f}},
    {"brow", Head, Head, {.08f, -.12f, .21f}, true},  {"crown", Head, Head, {.05f, 0, .37f}, true},
    {"cheek", Head, Head, {.12f, -.05f, .12f}, true}, {"heart", Chest, Chest, {.07f, -.17f, .20f}},
    {"belly", Chest, Chest, {0, -.17f, 0}},           {"back", Chest, Chest, {0, .16f, .24f}},
    {"shoulder", LeftArm, RightArm, {0, .02f, .09f}}, {"hand", LeftHand, RightHand, {0, 0, .03f}},
    {"knee", LeftShin, RightShin, {0, -.07f, .04f}},  {"boot", LeftFoot, RightFoot, {0, -.08f, .03f}},
};

const Spot* SpotCalled(std::string_view name) {
    const auto found = std::ranges::find(spots, name, &Spot::name);
    return found == std::end(spots) ? nullptr : found;
}

}   // namespace

Vec3 PalmOf(const Joints& body, Bone hand) {
    return body.at[hand] + Unit(body.at[hand] - body.at[hand - 1]) * 0.08f;
}

bool IsSpot(std::string_view name) {
    return SpotCalled(name);
}

Vec3 SpotOn(const Joints& body, std::string_view name, int arm, Vec3 from) {
    const Spot& spot = *SpotCalled(name);
    const Bone bone =
        Distance(body.at[spot.twin], from) < Distance(body.at[spot.bone], from) ? spot.twin : spot.bone;
    Vec3 place = spot.place;
    if (spot.isSided && arm == 1) place.x = -place.x;
    // A hand on a shoulder lies level, however the arm below it hangs
    const Quat turned = bone == LeftArm || bone == RightArm ? body.turned[Chest] : body.turned[bone];
    return body.at[bone] + turned * place;
}

}   // namespace content::cutscene
