#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "game/match/replay/ShotPlan.h"
#include "game/match/replay/Sight.h"

/// What one shot of a replay is to show.
struct ShotWish {
    ReplayShot::Kind kind;
    std::vector<float> moments;        // of each picture
    int man = 0;                       // who fills the picture
    float height = 0.5f;               // his, as a share of it
    float longest = 14, widest = 30;   // lenses, degrees
    float face = 0;                    // worth of seeing it
};

/// Knows of any single picture of a goal where it has to look, and what it is worth.
class PictureJudge {
public:
    PictureJudge(const Footage& footage, const GoalStory& story, float aspect,
                 const ReplaySurroundings& around);

    static bool MayStandAt(const ShotWish& wish, rt::Vec3 eye, const Footage::Moment& now);
    /// The longest lens that holds what must be seen, and shows him no larger than wished.
    Aim AimAt(const ShotWish& wish, rt::Vec3 eye, const Footage::Moment& now) const;
    /// `towardsTouch`: by how much it counts more than elsewhere that nothing hides man and ball.
    float WorthOf(const ShotWish& wish, rt::Vec3 eye, const Footage::Moment& now, float towardsTouch) const;

    Sight SightOf(const ReplayPicture& picture) const;
    /// How much goes wrong that must not in any picture: the ball is not seen on its way, or seems to miss
    /// the goal; the striker is not in it before his kick; nobody is large. `ofMen` counts for each man the
    /// pictures in which he stands before the ball, or is larger than they whom it is about.
    int FaultsOf(const ReplayPicture& picture, const ShotWish& wish, const Footage& footage,
                 std::span<int> ofMen) const;

    std::vector<int> hidden;   // men who are not drawn

private:
    /// What a picture has to hold.
    struct Held {
        std::array<rt::Vec3, 12> points;
        int count = 0;
        void Add(rt::Vec3 point) { points[count++] = point; }
        void AddMan(const Figure& man);
    };
    /// What stands before those who count.
    struct Front {
        bool hidesMan = false, hidesBall = false;
        int parts = 0;    // men of whom one sees a bust, or a body without a head
        float area = 0;   // of backs and heads that nobody wants to see
    };

    Held HeldBy(const ShotWish& wish, rt::Vec3 eye, const Footage::Moment& now) const;
    float HeightOf(const ShotWish& wish, const Sight& sight, const Footage::Moment& now) const;
    float ShareOutside(const Held& held, const Sight& sight) const;
    std::optional<Front> FrontOf(const ShotWish& wish, const Sight& sight, const Footage::Moment& now) const;
    static float WorthOfWay(const Sight& sight, const Outline& striker);

    const GoalStory& story;
    const float aspect;
    const ReplaySurroundings& around;
    float post;        // z of the one that the ball goes to
    bool isSetPiece;   // he runs up to a ball that lies still
};
