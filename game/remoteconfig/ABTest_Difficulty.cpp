// Flags that say when the career adapts to its player.
#include <algorithm>

#include "game/foundation/data/Numbers.h"
#include "game/gamedata/GameData.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"
#include "runtime/math/Vec.h"

namespace PZ {
namespace {

using Name = ABTest::CONFIG_NAME;

bool IsRealCareerMatch() {
    return !CurrentMode().DailyLevels() && !GameData::IsTrainingStar(CurrentMode().MatchSceneId);
}

/// The scene lies between the first two of so many numbers, and has not been won unless replays count.
bool IsInSceneRange(Name range, int parts, bool alsoReplays, char separator = ',') {
    // Both bounds are exclusive, so "10,50" admits scenes 11 to 49. If both come out as 10000, no
    // scene can pass.
    const int scene = CurrentMode().MatchSceneId;
    return ABTest::IntPart(range, separator, parts, 0, 10000) < scene &&
           scene < ABTest::IntPart(range, separator, parts, 1, 10000) &&
           (alsoReplays || scene >= GameProgress::Progress()) && IsRealCareerMatch();
}

int RankForLog(int rank) {
    // Folds the sign into a number that is never negative: 3 stays 3 and -3 becomes 23. The two
    // kinds stay apart as long as no rank is above 20.
    return rank < 0 ? 20 - rank : rank;
}

int SumForLog(float sum) {
    // Negative sums move above 20000, so -150 is logged as 20150. The last cap is still needed
    // after the clamp, because -65535 would otherwise become 85535.
    const int whole = rt::ToIntClamped(std::clamp(sum, -65535.f, 65535.f));
    return std::min(whole < 0 ? 20000 - whole : whole, 65535);
}

}   // namespace

float ABTest::SumLevelStandardDifference() {
    // The text may hold thousands separators, which have to go before parsing; the sample on the
    // next line is read as -1234.5.
    const std::string stored =
        EasySave::GetString(saveKey::sumLevelStandardDifference1, "0");   // "-1,234.500"
    float sum = 0;                                                        // of a damaged text, too
    (void)Common::FloatUS::TryParse(rt::Replace(stored, ",", ""), sum);
    return sum;
}

int ABTest::AutoDifficultyRank4Log() {
    return RankForLog(GetAutoDifficultyRank(1));
}

int ABTest::AutoDifficultyRank4LogMode2() {
    return RankForLog(GetAutoDifficultyRank(2));
}

int ABTest::SumLevelStandardDifference4Log() {
    return SumForLog(SumLevelStandardDifference());
}

int ABTest::SumLevelStandardDifference4LogMode2() {
    // Mode 2 logs the sum of the newest differences, not the single stored sum used above.
    return SumForLog(GetSumLSDByWindow());
}

bool ABTest::AutoDifficultyRange() {
    // A third part of 1 lets won scenes count again: with "10,50,1" scene 12 still qualifies at
    // progress 30, with "10,50,0" it does not.
    return IsInSceneRange(Name::AutoDifficultyRange, 3,
                          IntPart(Name::AutoDifficultyRange, ',', 3, 2, 0) == 1);
}

bool ABTest::RemoteAutoDifficulty() {
    return IsInSceneRange(Name::RemoteAutoDifficulty, 2, false, ';');
}

bool ABTest::AutoDifficultyShortLevelRange() {
    return IsInSceneRange(Name::AutoDifficultyShortLevelRange, 2, false);
}

bool ABTest::IncreaseDifficultyNoInternet() {
    // The flag is the last progress without the increase, so 30 starts it at 31. The network is
    // asked last, only when the other two tests hold.
    return ReadIntFromPrefs(Name::IncreaseDifficultyNoInternet) < GameProgress::Progress() &&
           IsRealCareerMatch() && rt::Profile::NetworkNow() == rt::Profile::Network::None;
}

bool ABTest::AutoDifficultyRewindAvaliable() {
    // Uses the first and the last of five parts: a first part of 40 and a last of 2 ask for
    // progress 40 or more and at least two video rewinds. Unlike the scene ranges above, the lower
    // bound is included.
    return GameProgress::Progress() >= IntPart(Name::AutoDifficultyRewindAvaliable, ',', 5, 0, 10000) &&
           EasySave::GetInt(saveKey::videoRewindCount, 0) >=
               IntPart(Name::AutoDifficultyRewindAvaliable, ',', 5, 4, 1);
}

float ABTest::DifficultyDrop() {
    // The flag counts tenths: 3 gives 0.3, and a negative number gives no drop.
    return static_cast<float>(std::max(0, ReadIntFromPrefs(Name::AutoDifficultyDrop))) * 0.1f;
}

std::pair<int, int> ABTest::LevelDifficultyTeamAI() {
    return {IntPart(Name::LevelDifficultyTeamAI, '|', 2, 0, 0),
            IntPart(Name::LevelDifficultyTeamAI, '|', 2, 1, 0)};
}

}   // namespace PZ
