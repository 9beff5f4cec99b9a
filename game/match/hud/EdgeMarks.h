#pragma once

#include <optional>
#include <span>

#include "runtime/math/Vec.h"
#include "runtime/scene/Component.h"

namespace PZ {

class Match;

/// Marks at the edges of the screen that point to what the camera does not see: goal, hero, free mates. A tap
/// on the goal's or a mate's turns the camera there.
/// The second child of a mark is its arrow; the third of a mate's mark tells that there are several.
class EdgeMarks : public rt::Component {
public:
    static void Describe(rt::Fields<EdgeMarks>& saved);

    void Follow(Match& match);
    void Hide();
    /// Points the mark from `target` to the middle of the first two `poses`, unless any of them is seen.
    static void UpdateMarkHint(std::span<const rt::Vec3> poses, rt::Vec3 target, rt::Object& mark);

private:
    void FollowMates(Match& match, rt::Vec3 from);
    bool IsTapped(const rt::Object& mark);

    rt::Ref<rt::Object> markGate, markHero, markTeammateL, markTeammateR;

    struct Press {
        const rt::Object* mark = nullptr;
        int touch = 0;
        double time = 0;
    };
    std::optional<Press> pressed;   // the last mark that was
};

}   // namespace PZ
