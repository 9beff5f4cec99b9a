#include "game/cardcollection/rules/CardFlags.h"

#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/Calendar.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"

namespace PZ::CardFlags {

bool CardCollectionEnabled() {
    const int eventId = ABTest::CardCollectionEventId(), level = ABTest::CardCollectionLevel();
    if (eventId <= 0 || level <= 0 || GameProgress::RawProgress() < level || CardCollectionJoinExcluded())
        return false;
    const Calendar calendar = Calendar::CardCollection();
    return calendar.start != std::chrono::sys_days{} && calendar.IsOpen() &&
           !CardCollectionSave::IsClosedForEvent(eventId);
}

bool CardCollectionJoinExcluded() {
    return CardCollectionSave::IsForEvent(ABTest::CardCollectionEventId()) &&
           CardCollectionSave::JoinProgress() >= CardCollectionJoinMaxProgress;
}

void UpdateCardCollectionJoinProgress() {
    const int eventId = ABTest::CardCollectionEventId();
    if (eventId < 1) return;
    const Calendar calendar = Calendar::CardCollection();
    const std::chrono::sys_seconds now{std::chrono::seconds(rt::Clock::UtcSeconds())};
    if (calendar.start == std::chrono::sys_days{} || calendar.end <= now) return;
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
