// How the offer ends, and what that costs.

#include <cmath>

#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchDifficulty.h"
#include "game/match/controller/Rewind.h"
#include "game/match/controller/RewindOffer.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/windows/rewind/Win_UseEnergy.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"

using PZ::ABTest;

// A key not saved yet counts as 0, so the first call stores 1.
static void CountUp(const char* key) {
    EasySave::SetInt(key, EasySave::GetInt(key, 0) + 1);
}

void Win_UseEnergy::OnRewindButton() {
    // Once the offer is decided, a late press must not start another payment.
    if (!isUndecided) return;
    if (_isFreeRewind) return OnFreeRewind();
    // Neither a ticket nor a video ends the offer here. Each only starts its payment, and the
    // offer ends when OnTicketPaid or OnVideoSucceed is called.
    if (auto* ticket = Get<RewindWithMedal>(); ticket && ticket->IsEnabled()) return ticket->OnRetryButton();
    if (auto* video = Get<RewardWithVideo>(); video && video->IsEnabled()) video->OnVideoButton();
}

void Win_UseEnergy::OnFreeRewind() {
    // Accept stands last because it already closes the window and fires the rewind; the checks
    // must have passed by then.
    if (!_isFreeRewind || ui::IsShown(noNetworkBtn) || !Accept(RewindType::Free)) return;
    EventLog::LogEvent(IsVariant("Free") ? "daily_rewind_success" : "free_rewind");
}

void Win_UseEnergy::OnTicketPaid() {
    if (!Accept(RewindType::RewindCoin)) return;
    EventLog::LogEvent("rewind_coin_rewind");
    KeepBooks();
    LogTicket("video_ticket_success");
}

void Win_UseEnergy::OnVideoSucceed(bool) {
    if (!Accept(RewindType::Video)) return;
    KeepBooks();
    const PZ::Match* match = PZ::Match::GetMatch();
    if (match && match->ballDestInput && match->gameView->difficulty->IncreasedDifficultyNoInternet)
        EventLog::LogEvent("video_success_rewind_no_internet");
    // The counterpart of the event that InitWindow logs, but left out on daily levels.
    if (!PZ::CurrentMode().DailyLevels()) LogSpecialOffer("video_new_success");
}

bool Win_UseEnergy::Accept(RewindType type) {
    // Read and cleared in one step, and before Close: closing runs OnClose and so Decline, which
    // would otherwise report an accepted offer as declined.
    if (!std::exchange(isUndecided, false)) return false;
    if (IsOpen()) Close();
    FireRewind(type);
    return true;
}

void Win_UseEnergy::FireRewind(RewindType type) {
    // Cleared here as well because this method is public: when it is called without Accept, a
    // later close must not decline.
    isUndecided = false;
    PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    // Every kind of rewind uses up one of the daily challenge's, a free one too.
    if (match.DailyChallenge) --match.DailyChallengeRewindCount;
    // The sound belongs to a rewind that somebody carries out, so without listeners there is none.
    if (!OnRewind.Empty()) {
        OnRewind.RaiseGuarded(type);
        SoundEffect::Instance().Play(SoundID::rewind);
    }
    if (_countdown) _countdown->StopCountdown();
}

void Win_UseEnergy::OnClose() {
    WindowBase::OnClose();
    // Does nothing after Accept or an earlier Decline; otherwise closing counts as declining.
    Decline();
}

void Win_UseEnergy::Decline() {
    if (!std::exchange(isUndecided, false)) return;
    if (_countdown) _countdown->StopCountdown();
    declined();
    // The streaks go only when the offer is declined, and after the opener has been told.
    PZ::RunningEvents::GiveUpStreaks();
}

/// After a rewind that was paid for.
void Win_UseEnergy::KeepBooks() {
    // On daily levels none of the following happens: no counts, no easier level and no charged
    // ball.
    if (PZ::CurrentMode().DailyLevels()) return;
    EventLog::LogEvent("rewind_sub_level_rank1", {{"sub_level_id", PZ::MatchLevels::CurrentLevelId()},
                                                  {"player_rank", ABTest::AutoDifficultyRank4Log()}});
    CountUp(saveKey::videoRewindCount);
    EasySave::SetInt(saveKey::videoRewindLevelInterval, 0);
    if (PZ::GameView* view = PZ::GameView::Current()) view->difficulty->LowerDifficultyAfterVideoRewind();
    EasySave::SetInt(saveKey::videoRewindChance, 0);
    // Type 0 and type 1 each have a counter of their own. Types 2 and 3 have none; they deliver
    // the promised shot by charging the ball for the next try.
    if (offerType < 1)
        CountUp(saveKey::videoOldRewindCount);
    else if (offerType == 1)
        SyncIntData::SetInt(Srv::free_rewind_newbie, SyncIntData::GetInt(Srv::free_rewind_newbie) + 1);
    else if (const PZ::Match* match = PZ::Match::GetMatch(); match && match->ballDestInput)
        match->ballDestInput->ChargeBall(PZ::RewindOffer::ChargeOf(offerType));
}

void Win_UseEnergy::LogSpecialOffer(const char* event) const {
    const float points = PZ::GameView::Current() ? PZ::GameView::Current()->rewind->RewindNewS() : 0;
    const auto [powerChance, curveChance] = PZ::GameData::GetNewVideoRewindShootConfig();
    // One positive value of the three is enough for the event to be logged.
    if (points <= 0 && powerChance <= 0 && curveChance <= 0) return;
    // Points of a billion or more are logged as 0, since a float beyond the range of int can't be
    // converted. Fractions are cut off: 2.7 becomes 2.
    EventLog::LogEvent(event, {{"sub_level", PZ::MatchLevels::CurrentLevelId()},
                               {"type", offerType},
                               {"s", points > 0 && points < 1e9f ? static_cast<int>(points) : 0}});
}

void Win_UseEnergy::LogTicket(const char* event) const {
    // The position is the tunnel chosen in ShowMode, so this must not run before it.
    EventLog::LogEvent(event, {{"pos", static_cast<int>(videoTunnel)}, {"ticket", RewindCoinData::Count()}});
}
