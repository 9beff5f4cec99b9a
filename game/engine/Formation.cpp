/*
 * Turns places on a normalized pitch into player roles and writes both out as tagged text. Arrange
 * clamps the places, looks roles up in a five by five grid, picks a goalkeeper if there is none,
 * and can sort the entries. ToString numbers the entries in their present order, so it belongs
 * after Arrange.
 */
#include "game/engine/Formation.h"

#include <algorithm>
#include <cfloat>
#include <tuple>

#include "game/protocol/level_generated.h"
#include "runtime/core/Format.h"

namespace Common {

namespace {

using PZLevel::PlayerRole;

// By place: rows from the left side to the right, columns from the own goal to the opponent's.
constexpr PlayerRole grid[5][5] = {
    {PlayerRole::LB, PlayerRole::LB, PlayerRole::LM, PlayerRole::LM, PlayerRole::CF},
    {PlayerRole::CB, PlayerRole::DM, PlayerRole::CM, PlayerRole::AM, PlayerRole::CF},
    {PlayerRole::CB, PlayerRole::DM, PlayerRole::CM, PlayerRole::AM, PlayerRole::CF},
    {PlayerRole::CB, PlayerRole::DM, PlayerRole::CM, PlayerRole::AM, PlayerRole::CF},
    {PlayerRole::RB, PlayerRole::RB, PlayerRole::RM, PlayerRole::RM, PlayerRole::CF},
};
constexpr int8_t keeper = static_cast<int8_t>(PlayerRole::GK);
constexpr float keeperReach = 0.0025f;   // squared distance from the middle of the own goal line

// Each axis from -1 to 1 is cut into five bands of 0.4. Place (-0.5, 0) gives column 1 and row 2,
// a DM. A value of exactly 1 gives band 5, which the clamp brings back into the grid.
int8_t RoleAt(rt::Vec2 place) {
    const int row = std::clamp(4 - static_cast<int>((place.y + 1) * 2.5f), 0, 4);
    const int column = std::clamp(static_cast<int>((place.x + 1) * 2.5f), 0, 4);
    return static_cast<int8_t>(grid[row][column]);
}

std::string RoleName(int8_t role) {
    const auto value = static_cast<PlayerRole>(role);
    // A number outside the enum is written as digits.
    const bool known = value >= PlayerRole::MIN && value <= PlayerRole::MAX;
    return known ? PZLevel::EnumNamePlayerRole(value) : std::to_string(role);
}

}   // namespace

void Formation::Arrange(bool reorder, bool preset) {
    for (auto& entry : Entrys)
        entry.Position = {rt::Clamp(entry.Position.x, -1, 1), rt::Clamp(entry.Position.y, -1, 1)};

    bool hasKeeper = false;
    float nearest = FLT_MAX;
    size_t nearestToGoal = 0;
    for (size_t i = 0; i < Entrys.size(); ++i) {
        auto& [role, place] = Entrys[i];
        if (preset && role != -1) {
            // A preset keeper anywhere in the list rules out the choice by distance after the
            // loop, even when he comes after the nearest man.
            hasKeeper |= role == keeper;
            continue;
        }
        // From eleven entries on, the first is the keeper wherever he stands, unless a preset role
        // was kept for him.
        if (Entrys.size() > 10 && i == 0) {
            role = keeper;
            hasKeeper = true;
            continue;
        }
        role = RoleAt(place);
        if (hasKeeper) continue;
        const float distance = (place.x + 1) * (place.x + 1) + place.y * place.y;
        if (distance >= nearest) continue;
        nearest = distance;
        nearestToGoal = i;
    }
    // Only entries that got their role by place compete, so no preset role is overwritten. An
    // empty list leaves nearest at FLT_MAX and nothing is indexed. Place (-0.96, 0) has the
    // squared distance 0.0016 and becomes keeper.
    if (!hasKeeper && nearest < keeperReach) Entrys[nearestToGoal].Role = keeper;

    if (!reorder) return;
    std::stable_sort(Entrys.begin(), Entrys.end(), [](const FormationEntry& a, const FormationEntry& b) {
        return std::tie(a.Role, a.Position.y, a.Position.x) < std::tie(b.Role, b.Position.y, b.Position.x);
    });
}

std::string Formation::ToString() const {
    std::string text;
    int place = 0;
    for (const auto& [role, position] : Entrys)
        text += rt::Format("<p{0}>\n<position>{1:F2},{2:F2}</position>\n<role>{3}</role>\n</p{0}>\n", ++place,
                           position.x, position.y, RoleName(role));
    return text;
}

}   // namespace Common
