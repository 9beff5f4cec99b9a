/*
 * Chooses a random level for a tier from a table read out of a CSV file, and remembers the chosen
 * ids so that a duel does not see them twice. Pick widens its search step by step, from the wanted
 * tier to the duel's own and then to the whole table. The ids are shared by all picks until
 * ResetForMatch, or a tier that has run out, clears them.
 */
#include "game/duel/PvpFallbackLevels.h"

#include <algorithm>
#include <map>
#include <set>

#include "game/duel/PvpNet.h"
#include "game/engine/LoadLevelData.h"
#include "game/foundation/data/Csv.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Error.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace {

struct FallbackTable {
    FallbackTable() {
        const std::string file =
            Common::Util::FileName("gamedata/{0}/levels_pvp_fallback.csv", PZ::ABTest::ABPlan());
        if (!Common::Util::IsCsvExist(file)) {
            rt::Log::Error("[PvP] levels_pvp_fallback.csv not found: {0}", file);
            return;
        }
        // Rows with fewer than two columns, with text that is no number or with an id below 1 are
        // skipped without a word. A level listed twice stays twice and is more likely to be drawn.
        for (const auto& row : Common::Util::ReadCsv(file, true))
            if (int tier = 0, id = 0;
                row.size() >= 2 && rt::TryParse(row[0], tier) && rt::TryParse(row[1], id) && id > 0)
                levelsByTier[tier].push_back(id);
    }

    std::map<int, std::vector<int>> levelsByTier;
};
rt::Static<FallbackTable> fallbackTable;
rt::Static<std::set<int>> usedLevelIds;

bool IsLateInDuel() {
    const PvpSessionData& session = PvpNet::Session();
    // Before the first state there is no remaining time to go by, so the duel counts as not late.
    // Exactly 10,000 ms left is late already.
    return session.StateReceivedAt && session.RemainingMsNow() <= PvpFallbackLevels::LateGameSeconds * 1000;
}

}   // namespace

void PvpFallbackLevels::ResetForMatch() {
    usedLevelIds->clear();
}

std::optional<int> PvpFallbackLevels::Pick(int matchTier) {
    const int tier = std::max(matchTier, 1);
    // With 8 s left, tier 4 draws from tier 3. Tier 1 has nothing easier, so it asks for -1, and
    // an empty answer leads back to tier 1 on the next line.
    std::vector<int> levels = GetTierList(!IsLateInDuel() ? tier : tier > 1 ? tier - 1 : -1);
    if (levels.empty()) levels = GetTierList(tier);
    if (levels.empty()) levels = GetAllLevels();
    if (levels.empty()) return std::nullopt;

    const int start = rt::Random::Shared().Int(0, static_cast<int>(levels.size()));
    // Turning the list at a random start keeps the draw random while the loop still sees every
    // entry once: 11, 12, 13 from start 1 becomes 12, 13, 11.
    std::rotate(levels.begin(), levels.begin() + start, levels.end());
    for (const int id : levels)
        if (usedLevelIds->insert(id).second) return id;
    // Reached when all of these levels have been used. Clearing forgets the ids of the other tiers
    // as well.
    usedLevelIds->clear();
    return levels.front();
}

std::vector<int> PvpFallbackLevels::GetTierList(int tier) {
    const auto list = fallbackTable->levelsByTier.find(tier);
    return list == fallbackTable->levelsByTier.end() ? std::vector<int>() : list->second;
}

std::vector<int> PvpFallbackLevels::GetAllLevels() {
    std::vector<int> all;
    for (const auto& [tier, levels] : fallbackTable->levelsByTier)
        all.insert(all.end(), levels.begin(), levels.end());
    return all;
}

bool PvpFallbackLevels::IsPlayable(int levelId) try {
    // The id is tested before loading, so 0 never reaches the loader. An rt::Error thrown while
    // loading ends in the handler below and means false.
    return levelId > 0 && LoadLevelData::LoadLevel(levelId).Level();
} catch (const rt::Error&) {
    return false;
}
