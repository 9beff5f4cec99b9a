/*
 * Swaps a whole prop for its pieces and back. Created records the pose of each piece at rest,
 * Broken shows the pieces and starts their flight, and Reset restores the recorded poses. The
 * poses are matched by child index, so the children of brokenObj must keep their number and order.
 */
#include "game/match/tools/BrokenTool.h"

#include <cmath>

#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"

namespace {

/// In a low arc onto the grass, where it comes to lie flat. The same every time, so that a replay shows the
/// same.
void Scatter(rt::Object& piece, int number) {
    const rt::Vec3 from = piece.Place().LocalPosition();
    // The heading is in radians, hence the factor 57 below for degrees. Piece 1 from a height of 1
    // flies 0.9 far at 2.4 radians, about 137 degrees.
    const float heading = 2.4f * static_cast<float>(number), reach = 0.5f + 0.4f * from.y;
    const rt::Vec3 to{from.x + reach * std::sin(heading), 0.05f, from.z + reach * std::cos(heading)};
    rt::AnimateNumber(&piece, 0, 1, 0.5f, [&piece, from, to, heading](float share) {
        piece.Place().SetLocalPosition(rt::Lerp(from, to, share) + rt::Vec3{0, 2 * share * (1 - share), 0});
        piece.Place().SetLocalEuler(rt::Vec3{90, heading * 57, 0} * share);
    }).SetEase(rt::Ease::Linear);
}

}   // namespace

void BrokenTool::Describe(rt::Fields<BrokenTool>& saved) {
    saved("unbrokenObj", &BrokenTool::unbrokenObj);
    saved("brokenObj", &BrokenTool::brokenObj);
}

void BrokenTool::Created() {
    for (const rt::Object* piece : brokenObj->Children()) {
        positions.push_back(piece->Place().LocalPosition());
        rotations.push_back(piece->Place().LocalRotation());
    }
    brokenObj->SetActive(false);
    unbrokenObj->SetActive(true);
}

void BrokenTool::Broken() {
    if (!unbrokenObj->IsActive()) return;
    unbrokenObj->SetActive(false);
    brokenObj->SetActive(true);
    for (int piece = 0; piece < brokenObj->ChildCount(); ++piece) Scatter(brokenObj->Child(piece), piece);
}

void BrokenTool::Reset() {
    if (!brokenObj->IsActive()) return;
    brokenObj->SetActive(false);
    unbrokenObj->SetActive(true);
    for (int number = 0; number < brokenObj->ChildCount(); ++number) {
        rt::Object& piece = brokenObj->Child(number);
        // A tween still running would overwrite the pose restored below.
        rt::Tweens::KillOf(piece);
        piece.Place().SetLocalPosition(positions[number]);
        piece.Place().SetLocalRotation(rotations[number]);
    }
}
