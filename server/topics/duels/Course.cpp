/*
 * Derives a duel's course and a computer opponent's goals from seeds, so that the same seeds and
 * rules give the same game again.
 */
#include "server/topics/duels/Course.h"

#include "runtime/core/Random.h"

namespace server {

Course::Course(uint32_t seed) {
    const DuelRules& rules = DuelRules::Get();
    rt::Random chance(seed);
    for (const int id : rules.levels) levels.push_back({id, chance.Pick(rules.gates)});
    chance.Shuffle(std::span(levels));
}

ComputerGame::ComputerGame(const Course& course, int tier, uint32_t seed) {
    const DuelRules& rules = DuelRules::Get();
    rt::Random chance(seed);
    double second = 0;
    for (int index = 0;; ++index) {
        second += chance.Float(rules.secondsALevel[0], rules.secondsALevel[1]);
        if (second > rules.seconds) break;
        // Both chances are drawn even when no goal falls, so each level uses up the same draws.
        // `tier` counts from 1.
        const bool scores = chance.Float() < rules.goalChance.at(tier - 1);
        const bool hitsGate = chance.Float() < rules.gateChance.at(tier - 1);
        if (scores)
            goals.push_back(
                {second, hitsGate ? course.At(index).gate.Apply(rules.goalWorth) : rules.goalWorth});
    }
}

int ComputerGame::ScoreAfter(double seconds) const {
    int score = 0;
    for (const Goal& goal : goals)
        if (goal.second <= seconds) score += goal.worth;
    return score;
}

}   // namespace server
