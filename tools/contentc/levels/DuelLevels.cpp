/*
 * Reads the level ids and the worth of a goal from the server's rules once, in the constructor,
 * and then tests single levels against them. The caller takes the ids from `All` and passes a
 * level of that set to `Check`, as finished JSON with its variant applied.
 */
#include "tools/contentc/levels/DuelLevels.h"

#include <nlohmann/json.hpp>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"

namespace content {

DuelLevels::DuelLevels(Job& job) {
    try {
        const auto rules = nlohmann::json::parse(job.Read(File));
        rules.at("levels").get_to(handedOut);
        rules.at("fallbackLevelsOfTier").get_to(fallbackOfTier);
        rules.at("goalWorth").get_to(goalWorth);
    } catch (const nlohmann::json::exception& error) {
        throw rt::DataError(File, error.what());
    }
}

std::vector<int> DuelLevels::All() const {
    std::vector<int> all = handedOut;
    for (const std::vector<int>& tier : fallbackOfTier) all.insert(all.end(), tier.begin(), tier.end());
    return all;
}

void DuelLevels::Check(int id, const nlohmann::json& level) const {
    // A missing score counts as 0. With goalWorth 2 both fields must be 2, which the variant word
    // worth=2 sets together.
    if (level.value("OriScore", 0) != goalWorth || level.value("TarScore", 0) != goalWorth)
        throw rt::DataError(File, rt::Format("level {0} needs the variant worth={1}", id, goalWorth));
    if (level.contains("OperatorTools"))
        throw rt::DataError(File, rt::Format("level {0} has gates: in a duel they are the server's", id));
}

}   // namespace content
