#pragma once

#include <span>
#include <string>

#include "runtime/math/Vec.h"

namespace EngineMessages {
class CineAnimData;
class CineBallTouch;
}   // namespace EngineMessages

/// Collects the play since the last decision, and sends it to the server as a cutscene when a scene's levels
/// have been lost often enough. Off unless the flag "failure_upload_threshold" is below 100; then no call
/// does anything.
class DebugCineData {
public:
    /// What only the match knows of a lost play.
    struct Loss {
        int levelId = 0;
        int frame = 0;
        int team1DatabaseId = 0, team2DatabaseId = 0, heroId = 0;
        float cameraFov = 0;
        std::span<const rt::Vec2> swipe;
    };

    static bool Enabled();

    static void Init();    // a new scene: failures count anew
    static void Reset();   // a new decision
    static void AddBallTouch(const EngineMessages::CineBallTouch& touch);
    static void AddAnimation(const EngineMessages::CineAnimData& animation);
    static void SetCameraPos(rt::Vec3 position);

    /// The running match has lost this level.
    static void Save(int levelId);
    static void Save(const Loss& loss);

private:
    static void SendToServer(int levelId, std::string bytes);
};
