#pragma once

#include <set>
#include <span>
#include <vector>

#include "runtime/math/Vec.h"

namespace PZ {
class PlayerInfo;
}

/// Who is hero, legend and captain in a level. Ids are `PlayerId`s; lists hold the men of one side.
namespace PZ::MatchRoles {

using Men = std::span<PlayerInfo* const>;

/// Nearest to the goal that the player attacks first. The others take lists in this order.
void SortByWayToGoal(std::vector<PlayerInfo*>& men);

/// The one whom the level names; in a legendary match one of the front men, the same at every attempt.
/// Throws `rt::Error` when the side is empty.
int ChooseHero(int named, Men own, rt::Vec3 ball);

/// Fills the list up to three with the front men but the first. `taken` are left out.
void AddLegends(std::vector<int>& legendIds, Men men, const std::set<int>& taken);

bool IsHeroCaptain();
int OtherCaptain(const std::vector<int>& legendIds, Men mates, const std::set<int>& taken);

}   // namespace PZ::MatchRoles
