/*
 * Turns the saved text of badges into records and adds new entries at its end; damaged and
 * repeated entries are dropped on reading but stay in the text.
 */
#include "game/avatar/collection/BadgeList.h"

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

static constexpr const char* badgeListKey = "daily_challenge_badge";

std::vector<Badge> BadgeList::Read() {
    std::vector<Badge> badges;
    for (const std::string& entry : rt::Split(EasySave::GetString(badgeListKey, ""), ',')) {
        // Every stored entry ends with a comma, so the split leaves an empty piece after the last
        // one.
        if (entry.empty()) continue;
        const std::vector<std::string> parts = rt::Split(entry, ':');
        int id = 0;
        // A damaged entry costs only itself. From "191:2026.3.5" come the id 191, the event 19 and
        // the date.
        if (parts.size() != 2 || !rt::TryParse(parts[0], id))
            rt::Log::Warning("damaged badge \"{0}\" is skipped", entry);
        else if (std::ranges::count(badges, id, &Badge::Id) == 0)
            badges.push_back({id, id / 10, parts[1]});
    }
    return badges;
}

void BadgeList::Append(int id) {
    const std::chrono::year_month_day today{std::chrono::floor<std::chrono::days>(PZ::Utils::GetLocalTime())};
    EasySave::SetString(badgeListKey,
                        rt::Format("{0}{1}:{2}.{3}.{4},", EasySave::GetString(badgeListKey, ""), id,
                                   int(today.year()), unsigned(today.month()), unsigned(today.day())));
}

// A badge granted again keeps its first date, yet both marks, the general one and its own, are set
// anew.
void BadgeList::Grant(int id) {
    if (std::ranges::count(Read(), id, &Badge::Id) == 0) Append(id);
    EasySave::SetInt(saveKey::newBadgeCollected, 1);
    rt::Settings::SetInt(saveKey::newBadgeCollected + rt::ToText(id), 1);
}
