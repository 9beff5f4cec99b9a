// Readers of the play camera, the marks on the pitch and the swipe.

#include <algorithm>

#include "game/foundation/data/Numbers.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardSave.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"

namespace PZ {

using Flag = Flags::CONFIG_NAME;

namespace {

// Where this holds, the automatic camera is on whatever its flags say.
bool HasScoreCamera() {
    return GameDataEffective::Now().ScoreMode && ABTest::DailyChallengeCamera() == 1;
}

bool IsStarTraining() {
    // `Scene` is checked first, so the scene number counts only while a scene is set.
    const GameDataEffective& match = GameDataEffective::Now();
    return match.Scene && GameData::IsTrainingStar(match.MatchSceneId);
}

/// Empty when the list has another length. These are read in every frame of a match, so it takes no memory.
std::string_view PieceOf(std::string_view list, char separator, int count, int place) {
    // The loop below relies on this check: without a separator npos + 1 is 0, nothing would be cut
    // off, and a wrong piece would come back. `place` must be less than `count`.
    if (std::ranges::count(list, separator) != count - 1) return {};
    for (; place > 0; --place) list.remove_prefix(list.find(separator) + 1);
    return list.substr(0, list.find(separator));
}

std::string MainCharacterPart(int place) {
    // The configuration is a temporary string, so the piece is copied before it goes.
    return std::string(PieceOf(ABTest::ReadMarkMainCharacterConfig(), ';', 3, place));
}

/// Between the two numbers of a flag.
bool IsReported(Flag window, int scene) {
    // Both ends are excluded: "5;20" reports scenes 6 to 19. A flag without exactly two elements
    // gives 0 for both ends, and no scene lies between them.
    return ABTest::IntPart(window, ';', 2, 0, 0) < scene && scene < ABTest::IntPart(window, ';', 2, 1, 0);
}

}   // namespace

// --- Camera

bool ABTest::CameraAutoTanInMatch() {
    // The score camera goes before everything else. Otherwise a star training switches this off,
    // even when the duel plan or the flag says yes.
    return HasScoreCamera() ||
           (ReadPvpCameraBool("camera_auto_tan", Flag::CameraAutoTan) && !IsStarTraining());
}
float ABTest::CameraAutoTanAngle() {
    const float angle = ReadPvpCameraFloat("camera_auto_tan_angle", Flag::CameraAutoTanAngle);
    return std::clamp(angle, 0.f, 40.f);   // as every other tilt: beyond it the ball is out of sight
}
bool ABTest::CameraAutoLen() {
    // Neither the duel plan nor a star training has a say here, unlike in the two switches beside
    // it.
    return HasScoreCamera() || ReadBoolFromPrefs(Flag::CameraAutoLen);
}
bool ABTest::CameraAutoModified() {
    return HasScoreCamera() ||
           (ReadPvpCameraBool("camera_auto_modified", Flag::CameraAutoModified) && !IsStarTraining());
}
int ABTest::CameraAutoModifiedPlan() {
    return ReadPvpCameraInt("camera_auto_modified_plan", Flag::CameraAutoModifiedPlan);
}
float ABTest::CameraAngleModifierRatio() {
    // Takes the second of two elements. 0.02 is for a list of another length; an element that is
    // no number gives 0, and a negative one is raised to 0.
    return std::max(0.f, FloatPart(Flag::CameraAngleModifier, ',', 2, 1, 0.02f));
}
rt::Vec3 ABTest::CameraGoalPos() {
    // The list must have five elements though only the first three are used here; with any other
    // length all three coordinates are 0.
    const auto part = [](int index) { return FloatPart(Flag::CameraGoalPos, ';', 5, index, 0); };
    return {part(0), part(1), part(2)};
}
int ABTest::ai_skill_hero_camera_follow(bool hasHeroBuff) {
    // With the buff the flag is not read at all.
    return hasHeroBuff ? VideoCapabilityBuff3() : ReadIntFromPrefs(Flag::ai_skill_hero_camera_follow);
}
float ABTest::BulletTimeRatio() {
    // Must stay a named variable, because PieceOf returns a view into it.
    const std::string list = ReadFromPrefs(Flag::BulletTimeModifier);
    float value = 1;
    // `value == value` is false only for NaN, which `clamp` would let through to the match's
    // speed.
    const bool isNumber = Common::FloatUS::TryParse(PieceOf(list, ',', 2, 0), value) && value == value;
    // The factor can slow the match to a tenth but never speed it up or stop it.
    return isNumber ? std::clamp(value, 0.1f, 1.f) : 1;
}

// --- Marks

std::string ABTest::ReadMarkMainCharacterConfig() {
    // Three elements, as MainCharacterPart expects, so outside the career each mark reads "0".
    if (!GameDataEffective::Now().IsMainLineMatch) return "0;0;0";
    // The flag's own text counts from the first season with awards on.
    return SeasonAwardSave::HasEverActivated()
               ? ReadFromPrefs(Flag::MarkMainCharacter)
               : std::string(abItems[static_cast<size_t>(Flag::MarkMainCharacter)].defaultvalues);
}
bool ABTest::MarkMainCharacterBottom() {
    // A configuration of another length gives an empty piece, which leaves the mark off.
    return MainCharacterPart(0) == "1";
}
bool ABTest::MarkMainCharacterScreen() {
    return MainCharacterPart(1) == "1";
}
int ABTest::MarkMainCharacterNamePlan() {
    return Common::IntUS::Parse(MainCharacterPart(2));
}

// --- The swipe

int ABTest::SlideRangeOnTouch() {
    const std::string_view text = Text(Flag::SlideRangeOnTouch);
    // The flag may hold a switch or a number. Without this step the two words would not parse, and
    // the default would take their place.
    return text == "true" ? 1 : text == "false" ? 0 : ReadIntFromPrefs(Flag::SlideRangeOnTouch);
}
int ABTest::SlideAngleExtra() {
    const GameDataEffective& match = GameDataEffective::Now();
    // Score levels and real duels share a flag of their own.
    return ReadIntFromPrefs(match.ScoreMode || match.RealPvP ? Flag::SlideAngleExtraDigital
                                                             : Flag::SlideAngleExtra);
}
float ABTest::PassRangeIndicatorThreshold() {
    // The flag holds a fraction of 60 m: 0.5 gives 30.
    return ReadFloatFromPrefs(Flag::PassRangeIndicatorThreshold) * 60;
}
bool ABTest::AiDribbling() {
    // Progress must be beyond the first element: with 50 there, it begins at 51. A list of another
    // length counts as 10000, which keeps this off up to that progress.
    return IntPart(Flag::AiDribbling, ';', 3, 0, 10000) < GameProgress::Progress();
}
bool ABTest::RemoteMark() {
    // Goes by the scene of the match, while the reports from RemoteLevelByType on go by the
    // player's progress. The numbers in the flags must be chosen to suit.
    return IsReported(Flag::RemoteMark, GameDataEffective::Now().MatchSceneId);
}
bool ABTest::RemoteSubLevelResult() {
    return IsReported(Flag::RemoteSubLevelResult, GameDataEffective::Now().MatchSceneId);
}
bool ABTest::RemoteSubLevelResultGK() {
    return IsReported(Flag::RemoteSubLevelResultGK, GameDataEffective::Now().MatchSceneId);
}
bool ABTest::RemoteLevelFail() {
    return IsReported(Flag::RemoteLevelFail, GameDataEffective::Now().MatchSceneId);
}
bool ABTest::RemoteSeasonAwardStats() {
    return IsReported(Flag::RemoteSeasonAwardStats, GameDataEffective::Now().MatchSceneId);
}
bool ABTest::RemoteUserTagStats() {
    return IsReported(Flag::RemoteUserTagStats, GameDataEffective::Now().MatchSceneId);
}
bool ABTest::RemoteLevelByType() {
    // The window is laid over the player's progress here, so replaying an earlier scene does not
    // change the answer.
    return IsReported(Flag::RemoteLevelByType, GameProgress::Progress());
}
bool ABTest::RemoteHapticFeedback() {
    return IsReported(Flag::RemoteHapticFeedback, GameProgress::Progress());
}
bool ABTest::RemoteSponsor() {
    return IsReported(Flag::RemoteSponsor, GameProgress::Progress());
}
bool ABTest::RemoteAiDribbling() {
    return IsReported(Flag::RemoteAiDribbling, GameProgress::Progress());
}

}   // namespace PZ
