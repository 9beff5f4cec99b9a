/*
 * Puts one man on his place, moves him between waiting and being chosen, and measures how near a
 * ray passes him. `Init` must come first: it makes the model the other methods use, and its id
 * picks the man's own poses from then on.
 */
#include "game/avatar/selection/SelectedPlayer.h"

#include <algorithm>

#include "game/avatar/light/CastPlaneShadow.h"
#include "game/avatar/model/IKLookAtCamera.h"
#include "game/avatar/portrait/MenuFigure.h"
#include "runtime/core/Format.h"
#include "runtime/scene/Registry.h"

void SelectedPlayer::Init(rt::Object& slot, int id) {
    Id = id;
    model = MenuFigure::Create(slot);
    model->Add<CastPlaneShadow>();
    headNode = model->FindBelow("Bip01 Head");
    if (id == 1)
        model->Add<IKLookAtCamera>().actionOn = {"Choose1.pose1_loop"};   // he meets the player's eye
}

void SelectedPlayer::PlayAnimation(AnimationId animation, float share) {
    using enum AnimationId;
    // Both chosen states aim at the same pose; the loops jump to it at `share`, the changes blend
    // over and ignore `share`. For man 3, `pose1_to_pose2` blends to "Choose3.pose2_loop".
    const bool isChosen = animation == pose1_to_pose2 || animation == pose2_loop;
    const std::string pose = rt::Format("Choose{0}.{1}", Id, isChosen ? "pose2_loop" : "pose1_loop");
    if (animation == pose1_loop || animation == pose2_loop)
        MenuFigure::Strike(*model, pose, share);
    else
        MenuFigure::Blend(*model, pose);
}

// Treats the body as ten rounded rods between bones. The ray's direction must have length 1, and
// it counts as a line without ends.
float SelectedPlayer::DistanceTo(const rt::Ray& ray) const {
    struct Limb {
        std::string_view from, to;
        float radius;   // m
    };
    static constexpr Limb limbs[] = {
        {"Bip01 Neck", "Bip01 Head", 0.18f},
        {"Bip01 Pelvis", "Bip01 Neck", 0.17f},
        {"Bip01 L UpperArm", "Bip01 L Forearm", 0.07f},
        {"Bip01 R UpperArm", "Bip01 R Forearm", 0.07f},
        {"Bip01 L Forearm", "Bip01 L Hand", 0.06f},
        {"Bip01 R Forearm", "Bip01 R Hand", 0.06f},
        {"Bip01 L Thigh", "Bip01 L Calf", 0.1f},
        {"Bip01 R Thigh", "Bip01 R Calf", 0.1f},
        {"Bip01 L Calf", "Bip01 L Foot", 0.08f},
        {"Bip01 R Calf", "Bip01 R Foot", 0.08f},
    };
    // Removes the part along the ray, which leaves the shortest way from the ray to the bone.
    const auto besideRay = [&](std::string_view bone) {
        const rt::Vec3 off = model->FindBelow(bone)->Place().Position() - ray.origin;
        return off - ray.direction * Dot(off, ray.direction);
    };
    float least = 1e30f;
    for (const Limb& limb : limbs) {
        const rt::Vec3 from = besideRay(limb.from), way = besideRay(limb.to) - from;
        // The nearest point of the rod. Ends at 0.3 and -0.1 beside the ray give a share of 0.12 /
        // 0.16 = 0.75, which lies on the ray. The lower bound avoids a division by zero when a
        // limb points along it.
        const float share = rt::Clamp01(-Dot(from, way) / std::max(Dot(way, way), 1e-6f));
        least = std::min(least, Length(from + way * share) - limb.radius);
    }
    return std::max(least, 0.f);
}
