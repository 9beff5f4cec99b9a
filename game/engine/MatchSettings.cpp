/*
 * Takes a snapshot of remote flags, match context and save into one MatchSettings value. A flag
 * that changes later doesn't reach settings already taken; they have to be asked for again. The
 * one exception is drawPenalty, which is a function and fetches its shot when it is called.
 */
#include "game/engine/MatchSettings.h"

#include <algorithm>

#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"

namespace {

constexpr int newestAnimations = 100;   // far more than there are; each becomes a word of the configuration

using PZ::ABTest;

// Keys and values come from two lists and belong together by index alone. With differing counts,
// say 3 keys and 2 values, a value could land on the wrong key, so no line is given. A value of -1
// is passed on as it is.
std::vector<std::pair<std::string, float>> HeroLines() {
    const auto pairs = ABTest::AiMatchconfig();
    if (pairs.size() != ABTest::AiMatchconfigKeys.size()) return {};
    std::vector<std::pair<std::string, float>> lines;
    for (size_t key = 0; key < pairs.size(); ++key)
        lines.emplace_back(ABTest::AiMatchconfigKeys[key], pairs[key].second);
    return lines;
}

}   // namespace

MatchSettings CurrentMatchSettings() {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    MatchSettings settings;
    settings.aiMarkSupport = ABTest::AiMarkSupport();
    settings.aiCurveBall = ABTest::AiCurveBall();
    settings.headingBallDirectionLimit = ABTest::HeadingBallDirectionLimit();
    settings.fixShotDirection = ABTest::FixShotDirection();
    settings.newRuntoOffsideTime = ABTest::NewRuntoOffsideTime();
    settings.aiExtraReactionTimeMs = ABTest::ai_extra_reaction_time_ms();
    settings.aiLessTackle = ABTest::ai_lesstackle();
    settings.enableLastDitch = ABTest::enable_last_ditch();
    settings.enableNewDeflectDirection = ABTest::enable_new_deflect_direction();
    settings.enablePlayerStrolls = ABTest::enable_player_strolls();
    // A flag of 250 becomes 100, one of 7 stays 7.
    settings.animationVersion = std::min(ABTest::animation_version(), newestAnimations);
    settings.followupShootRadius = ABTest::ai_skill_followup_shoot_radius();
    settings.heroTackleRadius = ABTest::ai_skill_hero_tackle_radius();
    settings.aiGkmoveNew = ABTest::ai_gkmove_new();
    settings.gkSaveSpeedupMaxRate = ABTest::gk_save_speedup_max_rate();
    settings.heroLines = HeroLines();
    settings.isTraining = PZ::GameData::IsTraining(match.MatchSceneId);
    settings.inInstance = match.InInstance;
    settings.realPvP = match.RealPvP;
    // Captures nothing, so it may outlive this call. The numbers go out by position: aim x, aim y,
    // curve, power.
    settings.drawPenalty = [](int levelId) {
        const auto shot = PZ::GameData::GetPenaltyLevelConfig(levelId);
        return std::vector{shot.aim.x, shot.aim.y, shot.curve, shot.power};
    };
    settings.cheated = LocalDataBase::Data().cheated();
    return settings;
}
