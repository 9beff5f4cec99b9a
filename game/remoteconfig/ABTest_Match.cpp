// Readers of the match engine's settings and of the match's speed.

#include "game/foundation/data/Numbers.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"

namespace PZ {

bool ABTest::ai_lesstackle() {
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
        if (halves.size() != 2) continue;
        auto& [forAll, forHero] = pairs.emplace_back();
        Common::FloatUS::TryParse(halves[0], forAll);
        Common::FloatUS::TryParse(halves[1], forHero);
    }
    return pairs;
}

float ABTest::TimeScaleHerobuff(bool hasHeroBuff) {
    return hasHeroBuff ? VideoCapabilityBuff4() : ReadFloatFromPrefs(CONFIG_NAME::TimeScaleHerobuff);
}

}   // namespace PZ
