#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "game/engine/ScoreGates.h"
#include "game/stadium/MatchPicture.h"

/// What a level puts on the pitch besides men and ball: gates with their numbers, pick-ups, training tools.
/// Everything is in scene axes.
class LevelObjects {
public:
    LevelObjects() = default;
    explicit LevelObjects(const PZLevel::LevelData& level);

    /// Takes the tools from a frame of the match engine: they may move or break.
    void Show(std::span<const std::byte> frame);
    /// True when the ball has just collected a pick-up.
    bool BallMoved(rt::Vec3 ball);

    /// Into the target in use, after the men: gates that count no more are left out.
    void Draw(const rt::View& view, const ScoreGates& score, MatchPicture& picture);

private:
    struct Tool {
        int type = 0;
        rt::Vec3 place;
        rt::Quat rotation;
        rt::Vec3 scale{1, 1, 1};
        bool isBroken = false;
    };
    struct PickUp {
        rt::Vec3 place;
        const char* sign = "";
        bool isTaken = false;
    };
    void DrawTools(const rt::View& view, MatchPicture& picture) const;
    void DrawSign(const rt::View& view, rt::Vec3 foot, const std::string& words, const Ink& ink,
                  MatchPicture& picture);

    std::vector<Tool> tools;
    std::vector<PickUp> pickUps;
    rt::Batch signs;
};
