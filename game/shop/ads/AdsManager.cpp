/*
 * Decides whether an advert may appear and keeps the times, counts and credit behind that
 * decision, while AdsWatchedManager does the showing. Banner calls are refused until Init has gone
 * through. A video pays out when it is watched, or at once for a ticket. An interstitial needs a
 * pause since the last adverts and enough credit, which grows with counted tries and is spent by a
 * show. The callbacks handed along mute the game, restore the sound and record the times that the
 * next decision reads.
 */
#include "game/shop/ads/AdsManager.h"

#include <algorithm>

#include "game/foundation/Guarded.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/save/SyncDataBase.h"
#include "game/platform/consent/UmpManager.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/WindowID.h"
#include "game/shop/ads/AdCounts.h"
#include "game/shop/ads/AdsWatchedManager.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/tweens/Tween_Close.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"
#include "runtime/device/Profile.h"

using Assets::Scripts::Ads::AdsWatchedManager;
using PZ::ABTest;

namespace {

// CountVideo adds videos from these places to one shared counter.
constexpr VideoTunnel videoVurire[] = {VideoTunnel::number, VideoTunnel::transfer,
                                       VideoTunnel::transfer_refresh};

void MuteGame() {
    SoundEffect::Instance().Mute(true);
}
void UnmuteGame() {
    SoundEffect::Instance().Mute(false);
}

// Passed to AdsWatchedManager as a callback, so the frame opens when that calls it and not when
// ShowBanner does. HideBanner closes it.
void OpenBannerFrame() {
    Common::ViewManager::Instance().OpenCover(Common::WindowID::Win_HighlightBanner, {}, true);
}

}   // namespace

void AdsManager::Init() {
    // Can be called again and again: it returns without effect until the conditions are met, and
    // after the first success it does nothing more.
    if (_Initialed || !UmpManager::Exists()) return;
    // Below a level of 5000 the start waits for UmpConfinished; from 5000 on it goes ahead without
    // it.
    if (ABTest::AdmobUMPLevel() < 5000 && !UmpManager::Instance().UmpConfinished) return;
    _Initialed = true;
    rt::Random::SeedShared(static_cast<uint64_t>(rt::Clock::UtcMilliseconds()));
    // This answer is taken once, at the start. ShowInterstitialAd asks both questions again,
    // because a purchase can change them while the game runs.
    AdsWatchedManager::Instance().Init(EnableAD() && ABTest::InterstitialEnable());
}

bool AdsManager::EnableAD() {
    // Any one of the three purchases turns adverts off. WatchVideo doesn't ask this, so rewarded
    // videos stay available to those who have paid.
    return LocalIntSave::GetInt(Srv::remove_ad) == 0 && LocalIntSave::GetInt(Srv::subscription) == 0 &&
           LocalIntSave::GetInt(Srv::start_package_1) == 0;
}

// --- Rewarded videos

bool AdsManager::IsRewardAdLoaded() const {
    return !rt::Profile::Current().isMobile || AdsWatchedManager::Instance().IsRewardAdLoaded();
}

bool AdsManager::WatchVideo(Action successAction, Action failExtra, VideoTunnel log, bool useTicket) {
    // A ticket replaces the video: it is taken off first, then the reward is given. The result is
    // false because no video was started, so callers can't read false as a missing reward.
    if (const int tickets = RewindCoinData::Count(); useTicket && tickets > 0) {
        EventLog::LogEvent("video_ticket_success", {{"pos", static_cast<int>(log)}, {"ticket", tickets}});
        RewindCoinData::SetCount(tickets - 1);
        successAction();
        return false;
    }
    // Zero means that no video has been asked for yet; later requests keep the first time.
    if (FirstRVTime == 0) FirstRVTime = static_cast<float>(rt::Clock::RealTime());
    EventLog::LogEvent("video_start", "pos", NameOf(log));
    return AdsWatchedManager::Instance().WatchVideo(
        {nullptr, [this, log, successAction] { CountVideo(log, successAction); }}, std::move(failExtra),
        MuteGame, UnmuteGame);
}

void AdsManager::CountVideo(VideoTunnel tunnel, const Action& successAction) {
    EventLog::LogEvent("video_success", "pos", NameOf(tunnel));
    EasySave::SetInt(saveKey::videoLevelInterval, 0);
    if (std::ranges::count(videoVurire, tunnel) > 0)
        AddToAdCount("video_vurire_count");
    else if (tunnel == VideoTunnel::bonus_tour_chest || tunnel == VideoTunnel::bonus_card_tour_chest)
        AddToAdCount("video_chest_count");
    // The caller's action runs before rvCount and lastRewardedTime change, so it still sees the
    // old values.
    Common::Guarded([&] { successAction(); });
    AddToAdCount(saveKey::rvCount);
    RecordLimitAdsCountLog(saveKey::rvCount);
    RecordMixedLimitAdsCountLog(saveKey::rvCount);
    lastRewardedTime = rt::Clock::RealTime();
    ++RVDurationCount;
}

// --- Interstitials

bool AdsManager::IsInterstitialLoaded() const {
    return AdsWatchedManager::Instance().IsInterstitialLoaded();
}

bool AdsManager::HasRested() const {
    const double now = rt::Clock::RealTime();
    // Both pauses must have passed, and the comparison is strict: with a minimum of 30 seconds,
    // exactly 30 is still too early.
    return now - lastInterstitialTime > ABTest::InterstitialMinInterval() &&
           now - lastRewardedTime > ABTest::InterstitialMinIntervalWithRewarded();
}

bool AdsManager::ShowInterstitialAd(std::string_view from, float frequence, Action successAction,
                                    Action noSafeClosed, bool ignoreFrequency) {
    if (!HasRested() && !ignoreFrequency) {
        rt::Log::Info("[ShowInterstitialAd] interval <= 5s");   // sic
        return false;
    }
    float& credit = InterstitialFrequencyAccumulator;
    // A frequency of 4 adds 0.25 for each try, so with a worth of 1 every fourth try can show an
    // advert. Below 0.1 the step is 1, which keeps the division away from zero.
    const float increment = frequence >= 0.1f ? 1 / frequence : 1;
    if (!ignoreFrequency) credit += increment;
    rt::Log::Info("[ShowInterstitialAd] {0}, f: {1}", from, credit);
    // A call that ignores the frequency neither adds credit nor spends it.
    if (ignoreFrequency) return RequestInterstitial(from, std::move(successAction), std::move(noSafeClosed));

    // Read before the request, while the advert that is to be paid for is still loaded.
    const float worth = AdsWatchedManager::Instance().GetCurrentLoadedAdValue();
    // The credit stays, so that the next tries add to it.
    if (credit < worth) return false;
    const bool isShown = ABTest::InterstitialEnable() && EnableAD() &&
                         RequestInterstitial(from, std::move(successAction), std::move(noSafeClosed));
    // A show costs the advert's worth and leaves any surplus: 1.2 less 1 leaves 0.2. If nothing
    // could be shown, this try's step is taken back, so credit doesn't pile up while adverts are
    // missing: 0.75 rises to 1 and returns to 0.75.
    credit -= isShown ? worth : increment;
    return isShown;
}

bool AdsManager::RequestInterstitial(std::string_view from, Action successAction, Action noSafeClosed) {
    EventLog::LogEvent("need_interstitial", "position", from);
    if (ABTest::ExtraLog())
        EventLog::LogEvent("network_state", "state", static_cast<int>(rt::Profile::NetworkNow()));
    if (!IsInterstitialLoaded()) return false;
    EasySave::SetInt(saveKey::ivTime,
                     0);   // found at the next start, it tells that he left during the advert
    // The position is copied into a string because the routine outlives this call and the view may
    // not. True below means that the show is scheduled, not that it has happened.
    Common::MonoHelper::StartCoroutine(
        DelayShowInterstitial(std::string(from), std::move(successAction), std::move(noSafeClosed)));
    return true;
}

rt::Routine AdsManager::DelayShowInterstitial(std::string from, Action successAction, Action noSafeClosed) {
    // Holds the advert back until no closing animation is active any more.
    co_await rt::Until([] { return Tween_Close::ActiveRef() == 0; });
    const Action ended(nullptr, [this, successAction] {
        Common::Guarded([&] { successAction(); });
        // The pause that HasRested measures runs from the end of the advert, not from its start.
        lastInterstitialTime = rt::Clock::RealTime();
        // Takes back the mark set in RequestInterstitial, so the next start doesn't find it.
        EasySave::DeleteInt(saveKey::ivTime);
        PlayerSetting::MarkLocalDirtyFlag();
    });
    const Action closed(nullptr, [this, noSafeClosed] {
        Common::Guarded([&] { noSafeClosed(); });
        lastInterstitialTime = rt::Clock::RealTime();
        // A match pauses itself when an advert takes the screen.
        Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_InGameSettingSimple, false);
        // Undoes MuteGame, which is handed over below for the start of the advert.
        UnmuteGame();
    });
    AdsWatchedManager::Instance().ShowInterstitialAd(from, ended, {}, closed, MuteGame);
}

// --- The banner

void AdsManager::ShowBanner(std::string_view from, BannerPosition position) {
    if (!_Initialed) return rt::Log::Error("don't show banner before SDK initialized");
    if (ABTest::ExtraLog()) EventLog::LogEvent("show_banner", "position", from);
    if (ABTest::BannerEnable() && EnableAD())
        AdsWatchedManager::Instance().ShowBanner(static_cast<int>(position), OpenBannerFrame);
}

void AdsManager::HideBanner(BannerPosition position) {
    if (!_Initialed) return rt::Log::Warning("don't show banner before SDK initialized");
    // Hiding doesn't ask EnableAD, so a banner that was shown before a purchase can still be taken
    // away after it.
    Common::ViewManager::Instance().CloseCover(Common::WindowID::Win_HighlightBanner);
    AdsWatchedManager::Instance().HideBanner(static_cast<int>(position));
}

float AdsManager::GetBannerHeightInPixels() const {
    return AdsWatchedManager::Instance().GetBannerHeightInPixels();
}
