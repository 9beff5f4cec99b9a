#pragma once

namespace PZ {

/// What the features know of the application as a whole. Its root, `Pitchcraft`, stands above them all.
class AppState {
public:
    static AppState& Instance();

    static bool IsHighEndDevice();

    bool ShowDebugInfo = false;
    bool GameReady = false;     // the first scene opens; from now on time away counts
    int JustWatchedVideo = 0;   // set by the ads
    int IdleSeconds = 0;        // since the start: away, and not for an ad
    int BackStageSeconds = 0;   // since the start: away, for whatever reason
    bool ShowingAd = false;     // set by the ads

    static constexpr bool DebugLevels = false;
    static constexpr bool EnableHeroStar = true;
};

}   // namespace PZ
