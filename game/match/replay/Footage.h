#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "game/engine/EngineFrame.h"
#include "runtime/math/Vec.h"

namespace Common {
class PlayerBoneHolder;
}

/// What a picture can show of a man: metres, in the scene's axes.
struct Figure {
    rt::Vec3 skull, hips;
    std::array<rt::Vec3, 2> hands, feet;
    rt::Vec3 face;   // where he looks

    /// As he stands in the scene.
    static Figure Of(const Common::PlayerBoneHolder& man);
    /// As large as a man, with his middle there.
    static Figure Round(rt::Vec3 place);
    /// From the nearest of these parts.
    float DistanceTo(rt::Vec3 point) const;
    /// Whether he stands between the two.
    bool Hides(rt::Vec3 point, rt::Vec3 eye) const;
};

/// A clip as plain numbers, for whoever plans its pictures.
///
/// The goal always stands at x = 55: the clip of a penalty that the player has held is turned round.
struct Footage {
    static constexpr float secondsAMoment = 0.01f;
    struct Moment {
        rt::Vec3 ball, velocity;
        std::vector<Figure> men;   // both sides, then the officials
    };
    std::vector<Moment> moments;
    std::array<int, 2> attackers{}, defenders{};   // the first of them, and the one behind the last
    bool isTurned = false;

    static Footage Read(std::span<const EngineFrame> frames, bool isTurned);

    bool IsAttacker(int man) const { return man >= attackers[0] && man < attackers[1]; }
    bool IsDefender(int man) const { return man >= defenders[0] && man < defenders[1]; }
    int Length() const { return static_cast<int>(moments.size()); }
    const Figure& At(int moment, int man) const { return moments[moment].men[man]; }
};

/// How a goal came about. Moments count from the clip's beginning, men as in its footage.
struct GoalStory {
    int pass = -1, passer = -1;    // who gave it to him, if somebody did
    int strike = 0, striker = 0;   // of an own goal the man who has turned it in
    int goal = 0;                  // the ball is over the line, or the keeper has it
    int keeper = -1;               // none when he is far from his goal
    int celebrant = 0;             // who is shown at the end
    bool isSaved = false;

    /// From the strike on.
    bool IsAbout(int man) const { return man == striker || man == keeper || man == celebrant; }
    /// `goal`: when it was in; of a clip that is turned round, it finds out when the ball was held. `scorer`:
    /// who is celebrated for it; -1: who has struck. None without a strike.
    static std::optional<GoalStory> Read(const Footage& footage, int goal, int scorer, bool isOwn = false);
};
