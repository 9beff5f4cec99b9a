#pragma once

#include <array>
#include <map>
#include <string_view>
#include <utility>
#include <vector>

#include "game/gamedata/EnumNames.h"
#include "runtime/math/Vec.h"

// Which rewind a miss is offered, where a penalty against the player goes, and when buffs are offered.
namespace PZ::GameData {

// Each reads its table again as a whole; a bad file throws and leaves the old one in place.
void InitVideoRewindConfig();
void InitPenaltyLevelConfig();
void InitVideoBuffPlan();

/// Draws whether this miss gets the special offer. `points` tells how much the miss deserves it.
bool IsNewVideoRewind(int targetCount, int levelIndex, bool shoot, float& points);
/// False for a kick so strong that no shot rewind follows it.
bool CheckPowerAnim(std::string_view anim);
/// Draws whether a missed shot gets a rewind with a buff: `type` 0 power, 1 curve. `angle` is how many
/// degrees the sector pointed past the goal.
bool IsNewShootRewind(rt::Vec3 ballPos, bool aiForceShoot, bool shotCast, float angle, std::string_view anim,
                      int type);
/// The chances of those two, in percent.
std::pair<float, float> GetNewVideoRewindShootConfig();
/// What the buff of such a rewind does to the kick.
std::array<float, 3> GetShootConfigNewVideoRewind();

struct PenaltyShot {
    rt::Vec2 aim;   // metres from the middle of the goal line: across, up
    float power = 0.001f, curve = 0.001f;
};
/// Draws the next shot at the player's goal; not the last point again where there is another.
PenaltyShot GetPenaltyLevelConfig(int level);
rt::Vec2 LastPenaltyLevelDropPoint();

#define VIDEO_BUFFS(X) X(capability_up) X(capability_up_hero) X(powerful_shoot) X(anlge_expansion)   // sic
NAMED_ENUM(VideoBuff, VIDEO_BUFFS)

/// For each buff: the scene above which it is offered (-1 never), its first counter, its step.
const std::map<VideoBuff, std::vector<int>>& VideoBuffPlan();

}   // namespace PZ::GameData
