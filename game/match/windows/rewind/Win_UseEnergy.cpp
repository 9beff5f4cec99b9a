// What the offer shows.

#include "game/match/windows/rewind/Win_UseEnergy.h"

#include "game/foundation/Const.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/scene/Match.h"
#include "game/match/windows/rewind/LostBuffs.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ShopData.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/ThemeManager.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Clock.h"

using PZ::ABTest;

// The strings are the names under which the templates keep these fields, odd spellings included,
// so a member may be renamed but its string may not. A field that a template lacks stays empty,
// which is why the code below checks its widgets or goes through the ui helpers.
void Win_UseEnergy::Describe(rt::Fields<Win_UseEnergy>& saved) {
    saved("bg", &Win_UseEnergy::bg);   // on no template
    saved("rewindBtn", &Win_UseEnergy::rewindBtn);
    saved("CloseBtn", &Win_UseEnergy::CloseBtn);
    saved("_countdown", &Win_UseEnergy::_countdown);
    saved("_enablecountdown", &Win_UseEnergy::_enablecountdown);
    saved("CoinBg", &Win_UseEnergy::CoinBg);   // on no template
    saved("RewindCoin", &Win_UseEnergy::RewindCoin);
    saved("GoldCoin", &Win_UseEnergy::GoldCoin);     // on no template
    saved("ticketTip", &Win_UseEnergy::ticketTip);   // on no template
    saved("CoinCount", &Win_UseEnergy::CoinCount);   // on no template
    saved("RewindCoinCost", &Win_UseEnergy::RewindCoinCost);
    saved("FreeIcon", &Win_UseEnergy::FreeIcon);
    saved("freeTips", &Win_UseEnergy::freeTips);
    saved("noNetworkBtn", &Win_UseEnergy::noNetworkBtn);
    saved("freeCount", &Win_UseEnergy::freeCount);
    saved("freeTipsText", &Win_UseEnergy::freeTipsText);
    saved("_seperateVideoButton", &Win_UseEnergy::_seperateVideoButton);
    saved("type1Objs", &Win_UseEnergy::type1Objs);
    saved("type2Objs", &Win_UseEnergy::type2Objs);
    saved("type3Objs", &Win_UseEnergy::type3Objs);
    saved("dailyCoinCount", &Win_UseEnergy::dailyCoinCount);
    saved("dailyCoinCount1", &Win_UseEnergy::dailyCoinCount1);   // on no template
    saved("coin", &Win_UseEnergy::coin);
    saved("coin3", &Win_UseEnergy::coin3);
    saved("coin4", &Win_UseEnergy::coin4);
    saved("coin5", &Win_UseEnergy::coin5);
    saved("coin6", &Win_UseEnergy::coin6);
    saved("winningSteakLost", &Win_UseEnergy::winningSteakLost);
    saved("stakesRoom", &Win_UseEnergy::stakesRoom);
    saved("hardMark", &Win_UseEnergy::hardMark);
    saved("superhardMark", &Win_UseEnergy::superhardMark);
    saved("buffLostText", &Win_UseEnergy::buffLostText);
    saved.Method("OnRewindButton", &Win_UseEnergy::OnRewindButton);
}

void Win_UseEnergy::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    if (bg && !ABTest::SimpleNewRewindUI())
        bg->SetSprite(
            Common::ResourcesManager::Instance().GetSprite(PZ::Const::SpriteAtlas2DTexture(), "popup_bg_04"));
}

void Win_UseEnergy::OnCurrentWindowUpdate(float) {
    // TakeBack is asked last, so only of a video component that is there and enabled.
    auto* video = Get<RewardWithVideo>();
    if (video && video->IsEnabled() && TakeBack()) video->Close();
}

/// Then an interstitial stands in. The count begins anew when its time is over.
static bool HasSeenTooManyVideos() {
    AdsManager& ads = AdsManager::Instance();
    const auto now = static_cast<float>(rt::Clock::RealTime());
    // Inside the time window the limit itself is still allowed: with a limit of 3, a count of 3
    // says no and 4 says yes. Without a loaded interstitial to stand in, the answer stays no.
    if (now - ads.FirstRVTime <= static_cast<float>(ABTest::RVAdDurationLimit()))
        return ads.RVDurationCount > ABTest::RVAdCountLimit() && ads.IsInterstitialLoaded();
    // The question has a side effect: once the window has run out, asking starts a new one from
    // now with a count of zero.
    ads.FirstRVTime = now;
    ads.RVDurationCount = 0;
    return false;
}

void Win_UseEnergy::InitWindow(bool free, rt::Delegate<> onclose, rt::Delegate<RewindType> rewindaction,
                               int type) {
    // Asked for free offers too, so those can also start a new time window. The answer is kept for
    // OfferVideo at the end.
    const bool hasSeenTooMany = HasSeenTooManyVideos();
    // From here on the offer is open. Accept and Decline both clear this flag and do nothing once
    // it is cleared, so a window closed before InitWindow tells nobody that it was declined.
    isUndecided = true;
    declined = std::move(onclose);
    // The countdown's end, the close button and OnClose can all arrive for one offer; the flag
    // lets only the first of them through.
    if (_countdown) _countdown->OnCountdownOver.Add(this, &Win_UseEnergy::Decline);
    if (_enablecountdown) _enablecountdown->OnCloseButton.Add(this, &Win_UseEnergy::Decline);
    // Listeners are added here and not replaced, so InitWindow belongs once to each opening.
    OnRewind.Add(std::move(rewindaction));
    _isFreeRewind = free;
    offerType = type;

    // The starting state: OfferTicket may switch RewindCoin on again, and ShowFreeNotes may take
    // FreeIcon away.
    ui::Show(FreeIcon, free);
    ui::Show(RewindCoin, false);
    ui::Show(GoldCoin, false);
    if (free) {
        ui::Show(CoinBg, false);
    } else {
        OfferTicket();
        LogSpecialOffer("video_new_show");
    }
    // The order matters from here. ShowFreeNotes shows or hides noNetworkBtn, which
    // ChooseWaysToPay reads; ChooseWaysToPay enables the video that OfferVideo checks; ShowMode
    // sets the tunnel that OfferVideo and LogTicket report.
    ShowFreeNotes();
    ChooseWaysToPay();
    ShowOfferType();
    ShowMode();
    OfferVideo(hasSeenTooMany);
    // Asked only now because ChooseWaysToPay may have withdrawn the ticket again.
    if (_isRewindCoinRewind) LogTicket("video_ticket_show");
    ShowStakes();
}

void Win_UseEnergy::OfferTicket() {
    const bool isStoreOpen = GameProgress::Progress() >= ABTest::IAPStoreLevel();
    const bool isPlainOffer = !PZ::CurrentMode().DailyChallenge && !IsVariant("New");
    // Enough in hand is not sufficient. In a daily challenge or on a "New" template the ticket is
    // offered only once the player's progress has reached the store's level; elsewhere the level
    // doesn't matter.
    if (!RewindWithMedal::RewindMedalEnough() || !(isPlainOffer || isStoreOpen)) return;
    // Makes ChooseWaysToPay prefer the ticket to a video.
    _isRewindCoinRewind = true;
    ui::Show(CoinBg, false);
    ui::SetText(CoinCount, std::to_string(RewindCoinData::Count()));
    ui::Show(RewindCoin, true);
    ui::SetText(RewindCoinCost, rt::Format("×{0}", ABTest::RewindCoinCost()));
    StartCoroutine(ShowClose());
    // The tip needs both an open store and a template that has it. Only then does the ticket's
    // icon move up by 70, counted from where it stands.
    if (!isStoreOpen || !ticketTip) return;
    ticketTip->SetActive(true);
    if (RewindCoin)
        RewindCoin->Place().SetLocalPosition(RewindCoin->Place().LocalPosition() + rt::Vec3{0, 70, 0});
}

rt::Routine Win_UseEnergy::ShowClose() {
    // The close button follows a second after the ticket, so the offer can't be dismissed by it at
    // once.
    co_await rt::Seconds(1);
    ui::Show(CloseBtn, true);
}

void Win_UseEnergy::ShowFreeNotes() {
    const bool isDailyOffer = IsVariant("Free");
    if (isDailyOffer) {
        const bool isOnline = PZ::Utils::IsOnlineWithTime();
        // This widget's visibility is also state: while it is shown, ChooseWaysToPay keeps the
        // rewind button dead and OnFreeRewind refuses.
        ui::Show(noNetworkBtn, !isOnline);
        const int left = SyncIntData::GetInt(Srv::key_count);
        ui::SetText(freeCount, std::to_string(left));
        if (freeTipsText)
            freeTipsText->SetString(isOnline ? "daily_free_rewind6" : "daily_free_rewind5", {left});
        if (!isOnline) ui::Show(ui::ParentOf(freeCount), false);
        EventLog::LogEvent("daily_rewind_show", "net", isOnline ? 1 : 0);
    }
    // A level of 10000 in the configuration means that free rewinds have no tips at all.
    constexpr int never = 10000;
    ui::Show(freeTips, _isFreeRewind && ABTest::DailyFreeRewindLevel() != never);
    // The tips and the icon exclude each other, and the check below relies on this having run.
    if (ui::IsShown(freeTips)) ui::Show(FreeIcon, false);
    if (isDailyOffer || !freeTipsText) return;
    // InitWindow has switched FreeIcon on for a free offer, so finding it off means that the tips
    // have taken its place. A template without the icon gets no text.
    if (_isFreeRewind && FreeIcon && !FreeIcon->IsActive())
        freeTipsText->SetString("daily_free_rewind7");
    else
        ui::Show(freeTipsText, false);
}

bool Win_UseEnergy::EnableVideoRewind() {
    // These two retry types decide before the daily challenge's count is looked at. With the
    // second, a video is offered only while the medals fall short of the price: at a price of 5,
    // with 4 but not with 5.
    if (ABTest::RetryType() == ABTest::COUNTDOWN_MEDAL) return false;
    if (ABTest::RetryType() == ABTest::COUNTDOWN_VIDEO_OR_MEDAL)
        return ShopData::Instance().Medal < ShopData::RewindPrice();
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    // Outside a daily challenge there is no limit here. Inside one, FireRewind lowers the count,
    // so a count of 1 allows one more video.
    return !match.DailyChallenge || match.DailyChallengeRewindCount > 0;
}

void Win_UseEnergy::ChooseWaysToPay() {
    // One way to pay at most: free goes before the ticket, and the ticket before the video.
    bool byVideo = !_isFreeRewind && !_isRewindCoinRewind && EnableVideoRewind();
    // This template takes both paid ways back, after OfferTicket may already have granted one.
    if (IsVariant("NoNetwork")) {
        byVideo = _isRewindCoinRewind = false;
        EventLog::LogEvent("no_internet_inform_open_rewind");
    }
    if (auto* ticket = Get<RewindWithMedal>()) {
        ticket->SetEnabled(_isRewindCoinRewind);
        ticket->OnSpendMedal.Add(this, &Win_UseEnergy::OnTicketPaid);
    }
    // Whether the component is enabled records the choice: OfferVideo and OnRewindButton ask for
    // it later.
    if (auto* video = Get<RewardWithVideo>()) video->SetEnabled(byVideo);
    ui::Show(_seperateVideoButton, byVideo);
    // With only a video on offer this button is dead and the separate video button is shown
    // instead.
    if (rewindBtn)
        rewindBtn->SetInteractable(_isFreeRewind ? !ui::IsShown(noNetworkBtn) : _isRewindCoinRewind);
}

void Win_UseEnergy::OfferVideo(bool hasSeenTooMany) {
    auto* video = Get<RewardWithVideo>();
    if (!video || !video->IsEnabled()) return;
    using Type = RewardWithVideo::VideoType;
    // An interstitial also stands in whenever no rewarded video is loaded, however few the player
    // has seen.
    video->videoType =
        hasSeenTooMany || !AdsManager::Instance().IsRewardAdLoaded() ? Type::Interstitial : Type::Rewarded;
    video->SetTunnel(hasSeenTooMany && !PZ::CurrentMode().DailyLevels() ? VideoTunnel::level_id_rewind1
                                                                        : videoTunnel);
    // Counts the offers with a video. KeepBooks sets it back to 0, so after three declined ones it
    // stands at 3 until a paid rewind outside the daily levels.
    EasySave::SetInt(saveKey::videoRewindChance, EasySave::GetInt(saveKey::videoRewindChance, 0) + 1);
    video->OnVideoSucceed.Add(this, &Win_UseEnergy::OnVideoSucceed);
    if (!_countdown) return;
    // The time stands still while the video runs; otherwise it could decline the offer before the
    // video has paid for it. An aborted video lets it go on.
    video->OnVideoStart.Add(_countdown.Get(), &RestartCountdown::StopCountdown);
    video->OnVideoAbort.Add(_countdown.Get(), &RestartCountdown::ResumeCountdown);
}

void Win_UseEnergy::ShowOfferType() {
    // Type 0 leaves the groups as the template has them, and so does a template without any.
    if (offerType < 1 || type1Objs.empty()) return;
    ui::Show(type1Objs, offerType == 1);
    ui::Show(type2Objs, offerType == 2);
    ui::Show(type3Objs, offerType == 3);
    const Objects& group = offerType == 3 ? type3Objs : offerType == 2 ? type2Objs : type1Objs;
    // The countdown must drive the bar of the group that is visible. A group with fewer than two
    // objects makes at() throw.
    if (_countdown) _countdown->Countdown = group.at(1)->Get<rt::UiImage>();
}

void Win_UseEnergy::ShowMode() {
    const PZ::MatchMode& mode = PZ::CurrentMode();
    // The first match wins, so a daily challenge keeps its own tunnel even if other flags of the
    // mode are set.
    videoTunnel = mode.DailyChallenge ? VideoTunnel::daily_challenge_rewind
                  : mode.InInstance   ? VideoTunnel::champion_road_level_rewind
                  : mode.InPvP        ? VideoTunnel::pvp_level_rewind
                  : mode.Minigame     ? VideoTunnel::minigame_rewind
                                      : VideoTunnel::level_id_rewind;
    if (mode.DailyChallenge) ShowDailyCoins();
}

void Win_UseEnergy::ShowDailyCoins() {
    const int coins = PZ::GameView::Current() ? PZ::GameView::Current()->CoinCount : 0;
    ui::SetText(dailyCoinCount, std::to_string(coins));
    ui::SetText(dailyCoinCount1, std::to_string(coins));
    ui::Show(ui::ParentOf(dailyCoinCount), coins > 0);
    const auto* video = Get<RewardWithVideo>();
    // Without coins to lose, the video's hint gets other words; with coins it stays as it is.
    if (auto* hint = video && video->GetHint() ? video->GetHint()->Get<StringID>() : nullptr;
        hint && coins < 1)
        hint->SetString("video_hint");
    const ThemeManager& theme = ThemeManager::Instance();
    // Only switches one group on, the first whose theme applies. The others are not hidden here,
    // so templates must have them off.
    ui::Show(theme.ChallengeCollection4()   ? coin4
             : theme.ChallengeCollection5() ? coin5
             : theme.ChallengeCollection3() ? coin3
             : theme.ChallengeCollection6() ? coin6
                                            : coin,
             true);
}

void Win_UseEnergy::ShowStakes() {
    const auto& scene = PZ::GameDataEffective::Now().Scene;
    // Without a scene, or with the tags turned off, this is 0 and both marks are hidden.
    const int difficulty = scene && ABTest::LevelDifficultyTag() ? scene->DifficultyTag : 0;
    ui::Show(hardMark, difficulty == 1);
    ui::Show(superhardMark, difficulty == 2);
    const PZ::GameView* view = PZ::GameView::Current();
    rt::Object* end = Owner().Find("Sheet/Time/End");
    if (end && view && view->MyScore > 0 && !IsVariant("Instance"))
        end->Get<StringID>()->SetString("rewind_line_goals");
    const auto stakes = PZ::RunningEvents::AtStake();
    if (winningSteakLost && (stakes.Streak() || stakes.firstTry)) {
        winningSteakLost->SetActive(true);
        rt::Object& sheet = *winningSteakLost->Parent();
        if (rt::Object* line = sheet.Find("Line")) line->SetActive(false);
        // The sheet grows by what the panel needs: at the default of 110, a sheet of 600 becomes
        // 710. ShowLesson adds its own room to whatever height it finds.
        rt::UiBox::Of(sheet).SetHeight(rt::UiBox::Of(sheet).Size().y + stakesRoom);
    }
    ShowLostBuffs(buffLostText);
    ShowLesson();
}

/// The same words as when he must start over.
void Win_UseEnergy::ShowLesson() {
    constexpr float room = 70;
    const PZ::Match* match = PZ::Match::GetMatch();
    rt::Object* lesson = Owner().Find("Sheet/Lesson");
    if (!lesson || !match || !match->remoteMatch || match->remoteMatch->miss.lesson.empty()) return;
    lesson->SetActive(true);
    ui::SetWritten(lesson->Get<rt::UiText>(), match->remoteMatch->miss.lesson);
    rt::Object& sheet = *lesson->Parent();
    rt::UiBox::Of(sheet).SetHeight(rt::UiBox::Of(sheet).Size().y + room);
    // Whatever a template has below it, all of which hangs from the upper edge.
    const float height = rt::UiBox::Of(*lesson).AnchoredPosition().y;
    // Heights grow upwards, so lower parts have the smaller y. With the lesson at -200, a part at
    // -260 goes to -330, while one at -100 or level with the lesson stays.
    for (rt::Object* part : sheet.Children()) {
        rt::UiBox& box = rt::UiBox::Of(*part);
        if (part != lesson && box.AnchoredPosition().y < height)
            box.SetAnchoredPosition(box.AnchoredPosition() - rt::Vec2{0, room});
    }
}
