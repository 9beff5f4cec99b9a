#pragma once

#include <nlohmann/json_fwd.hpp>
#include <vector>

#include "tools/contentc/frame/Job.h"

namespace content {

/// The levels that the server's rules name: those it hands out, and those a game plays when it hears of none.
struct DuelLevels {
    static constexpr const char* File = "assets/server/rules.json";

    /// Throws `rt::DataError`.
    explicit DuelLevels(Job& job);

    std::vector<int> All() const;
    /// Throws `rt::DataError` unless a goal in it is worth what the server thinks.
    void Check(int id, const nlohmann::json& level) const;

    std::vector<int> handedOut;
    std::vector<std::vector<int>> fallbackOfTier;   // from tier 1
    int goalWorth = 0;
};

}   // namespace content
