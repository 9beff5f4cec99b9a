#pragma once

namespace PZ {

/// What the features know of the application as a whole. Its root, `Pitchcraft`, stands above them all.
class AppState {
public:
    static AppState& Instance();

    void SetTargetFrameRate(int framesPerSecond);
    float GetInvertFrameRate() const { return _invertFrameRate; }   // seconds a frame
    static bool IsHighEndDevice();

    bool ShowDebugInfo = false;
    bool GameReady = false;     // the first scene opens; from now on time away counts
    int JustWatchedVideo = 0;   // set by the ads
    int IdleSeconds = 0;        // since the start: away, and not for an ad
    int BackStageSeconds = 0;   // since the start: away, for whatever reason
    bool ShowingAd = false;     // set by the ads

    static constexpr bool DebugLevels = false;
    static constexpr bool EnableHeroStar = true;

private:
    float _invertFrameRate = 1 / 60.f;
};

}   // namespace PZ
