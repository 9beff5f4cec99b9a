#include "game/engine/MatchSettings.h"

#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/MatchKind.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"

namespace {

using PZ::ABTest;
using Flag = ABTest::CONFIG_NAME;

constexpr const char* heroKeys[] = {"ai_pass_weight", "ai_pass_minimum", "idealShotDistance", "min_shot_odds",
                                    "max_shot_odds"};

/// "a|b,a|b,...": the second number of each pair is the hero's. Any other number of pairs counts as none.
std::vector<std::pair<std::string, float>> HeroLines(const std::string& text) {
    const std::vector<std::string> pairs = rt::Split(text, ',');
    if (pairs.size() != std::size(heroKeys)) return {};
    std::vector<std::pair<std::string, float>> lines;
    for (size_t i = 0; i < pairs.size(); ++i) {
        const std::vector<std::string> values = rt::Split(pairs[i], '|');
        float hero = -1;
        if (values.size() == 2 && rt::TryParse(values[1], hero)) lines.emplace_back(heroKeys[i], hero);
    }
    return lines;
}

/// Until penalties have a table: anywhere in the goal, at middling power.
std::vector<float> DrawPenaltyShot() {
    rt::Random& chance = rt::Random::Shared();
    return {chance.Float(-3, 3), chance.Float(0, 2), 0, 0.5f};
}

}   // namespace

MatchSettings CurrentMatchSettings() {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    const bool isDuel = match.RealPvP;
    MatchSettings settings;
    settings.aiMarkSupport = ABTest::AiMarkSupport();
    settings.aiCurveBall = ABTest::AiCurveBall();
    settings.headingBallDirectionLimit = ABTest::HeadingBallDirectionLimit();
    settings.fixShotDirection = ABTest::FixShotDirection();
    settings.newRuntoOffsideTime = ABTest::NewRuntoOffsideTime();
    settings.aiExtraReactionTimeMs = ABTest::ai_extra_reaction_time_ms();
    settings.aiLessTackle = ABTest::ReadBoolFromPrefs(isDuel ? Flag::PvpAiLesstackle : Flag::ai_lesstackle);
    settings.enableLastDitch =
        ABTest::ReadBoolFromPrefs(isDuel ? Flag::PvpEnableLastDitch : Flag::enable_last_ditch);
    settings.enableNewDeflectDirection = ABTest::enable_new_deflect_direction();
    settings.enablePlayerStrolls = ABTest::enable_player_strolls();
    settings.animationVersion = ABTest::animation_version();
    settings.followupShootRadius = ABTest::ai_skill_followup_shoot_radius();
    settings.heroTackleRadius = ABTest::ai_skill_hero_tackle_radius();
    settings.aiGkmoveNew = ABTest::ai_gkmove_new();
    settings.gkSaveSpeedupMaxRate = ABTest::gk_save_speedup_max_rate();
    settings.heroLines =
        HeroLines(ABTest::ReadFromPrefs(isDuel ? Flag::PvpAiMatchconfig : Flag::AiMatchconfig));
    settings.isTraining = PZ::GameData::IsTraining(match.MatchSceneId);
    settings.inInstance = match.InInstance;
    settings.realPvP = isDuel;
    settings.penaltyShot = DrawPenaltyShot();
    settings.cheated = LocalDataBase::Data().cheated();
    return settings;
}
