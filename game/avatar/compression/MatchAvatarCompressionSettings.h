#pragma once

#include "game/avatar/compression/MatchAvatarCompression.h"

namespace RuntimeTextureCompression {

/// The mode that a developer has chosen. It is read once, so a new choice counts from the next start.
class MatchAvatarCompressionSettings {
public:
    using Mode = MatchAvatarCompressionMode;
    static constexpr const char* PreferenceKey = "match_avatar_texture_compression_mode";

    /// None while the flag "jersey_texture_limit" is 0; else the developer's choice, or `Auto`.
    static Mode GetMode(bool developerMode);
    /// The same for this save.
    static Mode RequestedMode();
    static bool IsDeveloper();

    static Mode ActiveMode();
    static Mode SelectedMode();
    static bool RestartRequired() { return SelectedMode() != ActiveMode(); }
    static void Select(Mode mode);
    /// Auto, original, ETC2, ASTC.
    static void Cycle();

    static Mode Normalize(int mode);
    static const char* Label(Mode mode);
};

}   // namespace RuntimeTextureCompression
