#pragma once

#include <array>
#include <cstddef>

#include "game/engine/EngineFrame.h"
#include "runtime/scene/Component.h"

namespace PZ {
class Match;
}

/// A coarse picture of a level for the server: ball and players, a byte for each coordinate, about once a
/// second. Only in the scenes that the flag "match_record" names. It sits beside `PZ::Match`.
class MatchThumbnail : public rt::Component {
public:
    static void Describe(rt::Fields<MatchThumbnail>& saved);

    /// Every frame of normal play.
    void UpdateFrame(const EngineFrame& frame);

    /// From 1.05 times `scale` on either side to 0 and 255; beyond that it wraps.
    static std::byte Float2Byte(float value, float scale);
    /// Of the current level; -1 when the tables do not know it.
    static int SceneOfLevel();

private:
    static constexpr int presetframebufLength = 47;   // the ball and 22 players
    static constexpr float CourtHalfLength = 55, CourtHalfWidth = 36, MaxBallHeight = 40;

    void Created() override;
    void OnLevelStart(int levelId);
    void OnLevelSucceed(int levelId);
    void UpdatePlayerTransform(const EngineFrame& frame, int offset);

    rt::Ref<PZ::Match> match;
    bool _record = false;
    double _lastTime = 0, _frameinterval = 1;   // real seconds
    std::array<std::byte, presetframebufLength> _framebuf{};
    int framebufLength = 0;
};
