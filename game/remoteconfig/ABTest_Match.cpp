// Readers of the match engine's settings and of the match's speed.

#include "game/foundation/data/Numbers.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"

namespace PZ {

bool ABTest::ai_lesstackle() {
    // The PvP variant is chosen by RealPvP here and in the next reader, while AiMatchconfig goes
    // by InPvP; the two conditions are not interchangeable.
    return ReadBoolFromPrefs(CurrentMode().RealPvP ? CONFIG_NAME::PvpAiLesstackle
                                                   : CONFIG_NAME::ai_lesstackle);
}

bool ABTest::enable_last_ditch() {
    return ReadBoolFromPrefs(CurrentMode().RealPvP ? CONFIG_NAME::PvpEnableLastDitch
                                                   : CONFIG_NAME::enable_last_ditch);
}

std::vector<std::pair<float, float>> ABTest::AiMatchconfig() {
    const CONFIG_NAME flag = CurrentMode().InPvP ? CONFIG_NAME::PvpAiMatchconfig : CONFIG_NAME::AiMatchconfig;
    std::vector<std::pair<float, float>> pairs;
    for (const std::string& item : rt::Split(Text(flag), ',')) {
        const std::vector<std::string> halves = rt::Split(item, '|');
        // A skipped item leaves no gap, so later pairs move up: "1|2,5,3|4" gives two pairs, and
        // 3|4 is the second.
        if (halves.size() != 2) continue;
        auto& [forAll, forHero] = pairs.emplace_back();
        Common::FloatUS::TryParse(halves[0], forAll);
        Common::FloatUS::TryParse(halves[1], forHero);
    }
    return pairs;
}

// --- The speed of the match

/// At others it would stand still, or be over in a frame.
static bool CanPlayAt(float scale) {
    // Both ends are allowed. NaN fails the comparisons and is refused as well.
    return scale >= 0.1f && scale <= 100;
}

float ABTest::TimeScale() {
    constexpr CONFIG_NAME flag = CONFIG_NAME::TimeScale;
    const float scale = ReadFloatFromPrefs(flag);
    // The built-in default is used as it stands, without a second range check, so it has to be
    // playable itself.
    return CanPlayAt(scale) ? scale
                            : Common::FloatUS::Parse(abItems[static_cast<size_t>(flag)].defaultvalues);
}

float ABTest::TimeScaleHerobuff(bool hasHeroBuff) {
    const float scale =
        hasHeroBuff ? VideoCapabilityBuff4() : ReadFloatFromPrefs(CONFIG_NAME::TimeScaleHerobuff);
    // An unplayable value, such as 0, means the ordinary speed of the match, which has its own
    // fallback to the built-in default.
    return CanPlayAt(scale) ? scale : TimeScale();
}

}   // namespace PZ
