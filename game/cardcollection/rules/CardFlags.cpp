/*
 * Decides whether the card event is on for this player, from the AB test, the calendar, the game
 * progress and the saved album. The album must already belong to the event when the join progress
 * is recorded, because starting a new album sets that value back to 0.
 */
#include "game/cardcollection/rules/CardFlags.h"

#include "game/cardcollection/rules/CardCollectionConfig.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/Calendar.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"

static std::chrono::sys_seconds UtcNow() {
    return std::chrono::sys_seconds(std::chrono::seconds(rt::Clock::UtcSeconds()));
}

namespace PZ::CardFlags {

bool CardCollectionEnabled() {
    const int eventId = ABTest::CardCollectionEventId(), level = ABTest::CardCollectionLevel();
    if (eventId <= 0 || level <= 0 || GameProgress::RawProgress() < level || CardCollectionJoinExcluded())
        return false;
    // An empty configuration turns the event off only once it is loaded; before that the check is
    // passed over.
    if (CardCollectionConfig::Loaded() && CardCollectionConfig::BinderCount() == 0) return false;
    return HasCardCollectionBegun() && Calendar::CardCollection().IsOpen() &&
           !CardCollectionSave::IsClosedForEvent(eventId);
}

bool HasCardCollectionBegun() {
    const std::chrono::sys_days start = Calendar::CardCollection().start;
    // A default date stands for a missing calendar and would otherwise count as long past.
    return start != std::chrono::sys_days{} && start <= UtcNow();
}

bool CardCollectionJoinExcluded() {
    return CardCollectionSave::IsForEvent(ABTest::CardCollectionEventId()) &&
           CardCollectionSave::JoinProgress() >= CardCollectionJoinMaxProgress;
}

void UpdateCardCollectionJoinProgress() {
    const int eventId = ABTest::CardCollectionEventId();
    if (eventId < 1) return;
    const Calendar calendar = Calendar::CardCollection();
    const std::chrono::sys_seconds now = UtcNow();
    if (calendar.start == std::chrono::sys_days{} || calendar.end <= now) return;
    // Before the start each call overwrites the value; afterwards it is set only if none is
    // recorded. A player recorded at 4900 thus stays in after reaching 5100.
    if (now < calendar.start || !CardCollectionSave::HasJoinProgress())
        CardCollectionSave::SetJoinProgress(GameProgress::RawProgress());
    if (CardCollectionJoinExcluded())
        rt::Log::Info("[CardCollection] join excluded: start progress {0} >= {1}, event {2}",
                      CardCollectionSave::JoinProgress(), CardCollectionJoinMaxProgress, eventId);
}

std::string CardCollectionRemain() {
    return Calendar::CardCollection().Remain();
}

}   // namespace PZ::CardFlags
