/*
 * Turns the rules text that is compiled in into one constant object, which all callers of `Get`
 * share; a missing key throws.
 */
#include "server/topics/duels/DuelRules.h"

#include <nlohmann/json.hpp>

#include "runtime/core/Text.h"

namespace server {

namespace {

constexpr const char* duelRulesText =
#include "server/rules.inc"
    ;

DuelRules ReadDuelRules() {
    const auto file = nlohmann::json::parse(duelRulesText);
    DuelRules rules;
    file.at("seconds").get_to(rules.seconds);
    file.at("levels").get_to(rules.levels);
    file.at("goalWorth").get_to(rules.goalWorth);
    for (int cell = 1; cell <= DuelRules::Cells; ++cell) {
        const std::string gate = file.at("gates").at(cell - 1);
        // The first character tells the kind, the rest is the number: "x3" multiplies by 3, "+5"
        // adds 5. Cells count from 1, both lists from 0.
        rules.gates[cell - 1] = {cell, gate.starts_with('x'), rt::ToInt(gate.substr(1))};
    }

    const auto& computer = file.at("computer");
    computer.at("secondsALevel").get_to(rules.secondsALevel);
    computer.at("goalChanceOfTier").get_to(rules.goalChance);
    computer.at("gateChanceOfTier").get_to(rules.gateChance);

    const auto& ladder = file.at("ladder");
    ladder.at("pointsForWin").get_to(rules.pointsForWin);
    ladder.at("pointsForPlayingOn").get_to(rules.pointsForPlayingOn);
    ladder.at("pointsAStarOfTier").get_to(rules.pointsAStar);
    return rules;
}

}   // namespace

const DuelRules& DuelRules::Get() {
    // Read at the first call; if that throws, the next call reads again.
    static const DuelRules rules = ReadDuelRules();
    return rules;
}

}   // namespace server
