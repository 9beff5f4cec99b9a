/*
 * Keeps the season targets, the streak of each match and one lasting mark as `EasySave` entries,
 * whose keys are a prefix plus the season or scene id. A target travels as one text that
 * `SetTarget` joins and `TryGetTarget` splits again. The mark is also held in memory, so the save
 * is searched for it at most once until the cache is reset.
 */
#include "game/gamedata/awards/SeasonAwardSave.h"

#include <algorithm>

#include "game/foundation/data/Numbers.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ {
namespace {

constexpr const char* KeyStreak = "season_award_streak_";
constexpr const char* KeyTarget = "season_award_target_";
constexpr const char* KeyEverActivated = "season_award_ever_activated";
constexpr char TargetSeparator = ';';

// Empty means not looked up yet, which differs from a known false.
rt::Static<std::optional<bool>> everActivated;

}   // namespace

bool SeasonAwardSave::HasTarget(int seasonId) {
    return EasySave::HasString(KeyTarget + std::to_string(seasonId));
}

std::string SeasonAwardSave::GetTargetRaw(int seasonId) {
    return EasySave::GetString(KeyTarget + std::to_string(seasonId), "");
}

// Accepts two or three parts: "30;900;1000" gives boot 30, globe 900 and standard 1000, while
// "30;900" takes 900 for the standard as well. A third part that is not above 0 is logged, yet the
// target still counts, with the globe as its standard.
std::optional<SeasonAwardSave::Target> SeasonAwardSave::TryGetTarget(int seasonId) {
    if (!HasTarget(seasonId)) return {};
    const std::string raw = GetTargetRaw(seasonId);
    const auto parts = rt::Split(raw, TargetSeparator);
    Target target;
    // The size test must come first, since the parts are then read by index.
    if (parts.size() < 2 || parts.size() > 3 || !Common::IntUS::TryParse(parts[0], target.boot) ||
        !Common::IntUS::TryParse(parts[1], target.globe)) {
        rt::Log::Error("[SeasonAward] target 存档格式错误: season={0} raw='{1}'", seasonId, raw);
        return {};
    }
    target.globeStandard = target.globe;
    if (parts.size() == 2) return target;
    if (const int standard = Common::IntUS::Parse(parts[2]); standard > 0)
        target.globeStandard = standard;
    else
        rt::Log::Error("[SeasonAward] target 存档第三段不合法: season={0} raw='{1}'（按旧口径处理）",
                       seasonId, raw);
    return target;
}

void SeasonAwardSave::SetTarget(int seasonId, const Target& target) {
    EasySave::SetString(KeyTarget + std::to_string(seasonId),
                        std::to_string(target.boot) + TargetSeparator + std::to_string(target.globe) +
                            TargetSeparator + std::to_string(target.globeStandard));
}

bool SeasonAwardSave::HasStreak(int sceneId) {
    return EasySave::HasInt(KeyStreak + std::to_string(sceneId));
}
// Gives 0 both for a match without an entry and for a stored 0; only `HasStreak` tells them apart.
int SeasonAwardSave::GetStreak(int sceneId) {
    return EasySave::GetInt(KeyStreak + std::to_string(sceneId), 0);
}
void SeasonAwardSave::SetStreak(int sceneId, int streak) {
    EasySave::SetInt(KeyStreak + std::to_string(sceneId), streak);
}

void SeasonAwardSave::MarkEverActivated() {
    *everActivated = true;
    if (!EasySave::HasInt(KeyEverActivated)) EasySave::SetInt(KeyEverActivated, 1);
}

bool SeasonAwardSave::HasEverActivated() {
    std::optional<bool>& known = *everActivated;
    // A false is remembered too, so a target stored later does not change the answer until
    // `MarkEverActivated` or a reset.
    if (!known) known = EasySave::HasInt(KeyEverActivated) || MigrateAnyTarget();
    return *known;
}

void SeasonAwardSave::ResetEverActivatedCache() {
    *everActivated = std::nullopt;
}

bool SeasonAwardSave::MigrateAnyTarget() {
    // Looks at the keys alone, so a target whose text cannot be read counts as well.
    const auto& texts = LocalDataBase::Data().easystring();
    if (std::none_of(texts.begin(), texts.end(),
                     [](const auto& entry) { return entry.first.starts_with(KeyTarget); }))
        return false;
    EasySave::SetInt(KeyEverActivated, 1);
    return true;
}

}   // namespace PZ
