/*
 * Changes the strength of a team's players by going through their properties and sending a message
 * for each new value. The passes share Send, which asks a rule for the value, applies the boost's
 * deduction and works out the averages; the public methods differ in their rules. `keeper` is held
 * by reference and links two of them: MutatePlayerProperty fills it and MutatePlayerPropertyById
 * builds on it, so the team's pass has to come first. Shift is plain arithmetic and sends nothing.
 */
#include "game/match/controller/TeamStrength.h"

#include <algorithm>

#include "game/engine/Connection.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"

namespace PZ {
namespace {

constexpr int propertyCount = 22;
constexpr float strongestKeeper = 0.8f;

bool IsOpposingKeeper(int teamId, int slot) {
    return teamId == 1 && slot == 0;
}

float Tenths(int level) {
    return static_cast<float>(level) / 10;
}

/// The limits come from flags and may cross.
float Within(float value, float least, float most) {
    // std::clamp must not be given crossed limits. Here, with 0.6 as least and 0.4 as most, 0.5
    // becomes 0.6 and 0.7 becomes 0.4.
    return value < least ? least : std::min(value, most);
}

}   // namespace

void TeamStrength::Send(int teamId, const Rule& rule) {
    const EngineMessages::MatchConfig& config = match.GetMatchConfig();
    if (teamId < 0 || teamId >= config.team_data_size()) return;
    const auto& players = config.team_data(teamId).players();
    // Player ids run on from team 0 to team 1: with 11 players in team 0, slot 3 of team 1 is 14.
    const int firstId = teamId * config.team_data(0).players_size();
    const bool isWeakened = teamId == 1 && BallDestInput::EnableCapabilityUp();
    EngineMessages::FloatValues update;
    update.mutable_values()->Resize(3, 0);
    float teamSum = 0;
    for (int slot = 0; slot < players.size(); ++slot) {
        float sum = 0;
        for (int property = 0; property < propertyCount; ++property) {
            const auto listed = players[slot].properties().find(property);
            const float configured =
                listed != players[slot].properties().end() ? listed->second : players[slot].base_stat();
            std::optional<float> value = rule(slot, property, configured);
            // Comes after the rule, so the tenth is also taken from a value that the rule has
            // capped. Slot 0, the keeper, is spared.
            if (value && isWeakened && slot != 0) value = std::max(*value - Tenths(1), 0.f);
            // A player whom the rule leaves out still counts in the averages, with his configured
            // value.
            sum += value.value_or(configured);
            if (!value) continue;
            update.set_values(0, static_cast<float>(firstId + slot));
            update.set_values(1, static_cast<float>(property));
            update.set_values(2, *value);
            Common::Connection::Instance().WriteMessage(OpCode::CsUpdatePlayerProperty, update);
        }
        match.ShowAverageProperty(teamId, slot, sum / propertyCount);
        teamSum += sum / propertyCount;
    }
    if (!players.empty()) match.TeamAverageProp[teamId] = teamSum / static_cast<float>(players.size());
}

void TeamStrength::ApplyTeamBoost() {
    if (!BallDestInput::EnableCapabilityUp()) return;
    // The configured value is handed back as it is, and Send takes the tenth off. The keeper gets
    // no message.
    Send(1, [](int slot, int, float configured) { return slot ? std::optional(configured) : std::nullopt; });
}

void TeamStrength::MutatePlayerProperty(int level, int teamId, float max, bool includeKeeper) {
    if (level == 0) return;
    Send(teamId, [&](int slot, int property, float configured) {
        const bool isRemembered = IsOpposingKeeper(teamId, slot);
        const float value = slot == 0 && !includeKeeper
                                ? configured
                                : Within(configured + Tenths(level), 0, isRemembered ? strongestKeeper : max);
        // Remembered even when `includeKeeper` is false and the value is unchanged. Otherwise 0.6
        // raised by level 3 stops at 0.8 for this keeper, whatever `max` says.
        if (isRemembered) keeper[property] = value;
        return value;
    });
}

bool TeamStrength::MutatePlayerPropertyById(int level, int teamId, int playerId, float keeperMax) {
    bool hasChanged = false;
    Send(teamId, [&](int slot, int property, float configured) -> std::optional<float> {
        if (slot != playerId) return std::nullopt;
        const bool isKeeper = IsOpposingKeeper(teamId, slot);
        // The result is not written back to `keeper`, so repeated calls do not add up. A
        // remembered 0.7 with level 2 and a `keeperMax` of 0.85 gives 0.85.
        const float base = isKeeper && keeper.contains(property) ? keeper[property] : configured;
        const float value = Within(base + Tenths(level), 0, isKeeper ? keeperMax : 1);
        hasChanged |= value != base;
        return value;
    });
    return hasChanged;
}

void TeamStrength::ResetPlayerProperty(int level, int teamId) {
    Send(teamId, [&](int slot, int, float) {
        // The configuration is ignored: level 5 sets every property to 0.5.
        return Within(Tenths(level), 0, IsOpposingKeeper(teamId, slot) ? strongestKeeper : 1);
    });
}

void TeamStrength::RegulateDCPlayerProperty(int tier) {
    constexpr float regulateDict[] = {0.5f, 0.4f, 0.3f, 0.2f, 0.1f};   // by tier; the higher ones get nothing
    const float boost = tier >= 0 && tier < std::ssize(regulateDict) ? regulateDict[tier] : 0;
    const bool isDaily = CurrentMode().DailyChallenge;
    const float mostKeeper =
        isDaily ? ABTest::DailyChallengeDifficultyLimitMaxGK() : ABTest::WomenInstanceDifficultyLimitMaxGK();
    const float mostOther = isDaily ? ABTest::DailyChallengeDifficultyLimitMaxOppo()
                                    : ABTest::WomenInstanceDifficultyLimitMaxOppo();
    const float leastOwn =
        isDaily ? ABTest::DailyChallengeDifficultyLimitMinMy() : ABTest::WomenInstanceDifficultyLimitMinMy();

    float overflow = 0;   // of the very last value
    // Runs even without a boost, since the values still have to be brought within the limits.
    Send(1, [&](int slot, int, float configured) {
        const float most = slot == 0 ? mostKeeper : mostOther;
        overflow = configured + boost - most;
        return Within(configured + boost, 0.1f, most);
    });
    // If the last value is 0.7, the boost 0.5 and the limit 0.9, then 0.3 is left over and comes
    // off each property of the own team.
    if (overflow > 0)
        Send(0, [&](int, int, float configured) { return Within(configured - overflow, leastOwn, 1); });
}

std::pair<int, int> TeamStrength::Shift(int own, int opponent, int wanted) {
    constexpr int strongest = 11, widestGap = 13;
    // The gap is 11 for equal teams, so the clamp allows opponents from 11 weaker to 2 stronger. A
    // gap that is already wider shrinks even when `wanted` is 0: 0 against 11 gives +9 and 0.
    const int gap = opponent - own + strongest;
    const int shift = std::clamp(gap + wanted, 0, widestGap) - gap;
    int newOwn = own, newOpponent = opponent;
    int& raised = shift >= 0 ? newOpponent : newOwn;
    int& lowered = shift >= 0 ? newOwn : newOpponent;
    raised += std::abs(shift);
    // What one team cannot take above 11 is taken from the other. For 10 against 10 and `wanted`
    // 2, the opponents would reach 12, so the result is -1 for the own team and +1 for the
    // opponents.
    lowered -= std::max(raised - strongest, 0);
    return {std::clamp(newOwn, 0, strongest) - own, std::clamp(newOpponent, 0, strongest) - opponent};
}

}   // namespace PZ
