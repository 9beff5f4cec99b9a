/*
 * Strings small balls along a figure's trunk, arms and legs, and tests whether a ray from the eye
 * meets one of them.
 */
#include "tools/robot/measures/Bodies.h"

#include <algorithm>

namespace robot {

std::vector<BodyPart> BodyOf(const Figure& man) {
    constexpr int parts = 10;
    const rt::Vec3 neck = rt::Lerp(man.hips, man.skull, 0.75f);
    std::vector<BodyPart> body{{man.skull, 0.13f}};
    const auto add = [&](rt::Vec3 from, rt::Vec3 to, float radius) {
        // Both ends get a ball: eleven for each limb.
        for (int part = 0; part <= parts; ++part)
            body.push_back({rt::Lerp(from, to, static_cast<float>(part) / parts), radius});
    };
    add(man.hips, neck, 0.18f);
    for (const rt::Vec3 hand : man.hands) add(neck, hand, 0.06f);
    for (const rt::Vec3 foot : man.feet) add(man.hips, foot, 0.08f);
    return body;
}

bool Hides(const std::vector<BodyPart>& bodies, rt::Vec3 eye, rt::Vec3 sight) {
    return std::ranges::any_of(bodies, [&](const BodyPart& part) {
        const rt::Vec3 way = part.middle - eye;
        const float along = Dot(way, sight);
        // `along` is negative for a ball behind the eye, which hides nothing.
        return along > 0 && Length(way - sight * along) < part.radius;
    });
}

}   // namespace robot
