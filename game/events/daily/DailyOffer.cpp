/*
 * Works out from saved values and remote flags how the daily match can start now. `For` takes a
 * snapshot of that state, and `PayByVideo` writes back the price of one more start. They meet in
 * the saved used-start day and video count, so a payment shows in the next `For`, not in the offer
 * at hand.
 */
#include "game/events/daily/DailyOffer.h"

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/gamedata/daily/DailyChallengeSave.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/DailyFlags.h"

DailyOffer DailyOffer::For(int playedDay) {
    using PZ::ABTest;
    const std::vector<DailyChallengeSave> results = DailyResults::ReadDailyChallengeSave();
    const int today = ABTest::DailyChallengeProgress(), lastDay = static_cast<int>(results.size()) - 1;
    const int limit = ABTest::DailyChallengePKCount();
    // Each call refills the videos until the saved progress equals today's index; `For` itself
    // does not store that index.
    if (EasySave::GetInt(saveKey::dailyChallengeProgress, -1) != today)
        EasySave::SetInt("pk_video_count", limit);
    const bool isUsed = EasySave::GetInt(saveKey::dailyChallengeUsedStart, -1) == today;

    DailyOffer offer;
    offer.videosLeft = EasySave::GetInt("pk_video_count", limit);
    offer.date = PZ::DailyFlags::DailyChallengeStart() + std::chrono::days(std::min(today, playedDay));
    offer.isPast = offer.date < std::chrono::floor<std::chrono::days>(PZ::Utils::NetworkNow());
    const bool isFinished = today >= lastDay && !results.empty() && results.back().Finished;
    // With 10 results the last day is 9. With none it is -1, so day 0 already lies beyond it and
    // gives Over.
    if (isFinished || today < playedDay || today > lastDay || (isUsed && limit != 0 && offer.videosLeft <= 0))
        offer.start = today >= lastDay ? Start::Over : Start::Tomorrow;
    else if (ABTest::DailyChallengeOnlyFirstFree() && isUsed)
        offer.start = Start::ByVideo;
    return offer;
}

void DailyOffer::PayByVideo() const {
    // `For` reads the same -1 when nothing is saved, so the next offer finds no used start.
    EasySave::SetInt(saveKey::dailyChallengeUsedStart, -1);
    if (PZ::ABTest::DailyChallengePK() && PZ::ABTest::DailyChallengePKCount() != 0)
        EasySave::SetInt("pk_video_count", videosLeft - 1);
}
