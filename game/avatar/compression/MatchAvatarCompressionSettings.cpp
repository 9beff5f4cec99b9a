/*
 * Keeps a developer's mode twice, as it was read in this run and as it was last chosen.
 * RequestedMode works from the first, while Select changes and stores the second, which is why a
 * choice needs a restart.
 */
#include "game/avatar/compression/MatchAvatarCompressionSettings.h"

#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Statics.h"

namespace RuntimeTextureCompression {

namespace {
struct ChosenModes {
    // Const, so the mode cannot change under a running match. Without a saved choice the -1
    // becomes Auto.
    const MatchAvatarCompressionMode activeMode = MatchAvatarCompressionSettings::Normalize(
        rt::Settings::GetInt(MatchAvatarCompressionSettings::PreferenceKey, -1));
    // Must stay below `activeMode`, as members are initialised in this order.
    MatchAvatarCompressionMode selectedMode = activeMode;
};
rt::Static<ChosenModes> chosenModes;
}   // namespace

MatchAvatarCompressionMode MatchAvatarCompressionSettings::GetMode(bool developerMode) {
    // The flag comes first and overrules a developer's choice too.
    return PZ::ABTest::GetJerseyTextureLimit() == 0 ? Mode::Original
           : developerMode                          ? ActiveMode()
                                                    : Mode::Auto;
}

MatchAvatarCompressionMode MatchAvatarCompressionSettings::RequestedMode() {
    return GetMode(IsDeveloper());
}

bool MatchAvatarCompressionSettings::IsDeveloper() {
    return LocalDataBase::Data().cheated();
}

MatchAvatarCompressionMode MatchAvatarCompressionSettings::ActiveMode() {
    return chosenModes->activeMode;
}

MatchAvatarCompressionMode MatchAvatarCompressionSettings::SelectedMode() {
    return chosenModes->selectedMode;
}

void MatchAvatarCompressionSettings::Select(Mode mode) {
    chosenModes->selectedMode = Normalize(static_cast<int>(mode));
    rt::Settings::SetInt(PreferenceKey, static_cast<int>(SelectedMode()));
    rt::Settings::Flush();
}

void MatchAvatarCompressionSettings::Cycle() {
    const Mode mode = SelectedMode();
    // Steps from the saved choice, not the active one, so repeated clicks move on without a
    // restart.
    Select(mode == Mode::Original ? Mode::Etc2
           : mode == Mode::Etc2   ? Mode::Astc
           : mode == Mode::Astc   ? Mode::Auto
                                  : Mode::Original);
}

MatchAvatarCompressionMode MatchAvatarCompressionSettings::Normalize(int mode) {
    // A stored number outside 0 to 2, such as 7, becomes Auto and cannot index past the table in
    // ModeName.
    return mode >= 0 && mode <= 2 ? static_cast<Mode>(mode) : Mode::Auto;
}

const char* MatchAvatarCompressionSettings::Label(Mode mode) {
    return mode == Mode::Original ? "original"
           : mode == Mode::Astc   ? "astc (6×6)"
           : mode == Mode::Etc2   ? "etc2"
                                  : "auto";
}

}   // namespace RuntimeTextureCompression
