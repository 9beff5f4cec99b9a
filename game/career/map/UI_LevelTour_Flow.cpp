// The way back: what is due comes one thing at a time, while the map takes no touches.

#include <algorithm>

#include "game/avatar/name/Win_EnterName.h"
#include "game/career/WindowID.h"
#include "game/career/entries/MapFeatures.h"
#include "game/career/map/Titles.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/career/transfer/UI_Transfer.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/CareerRewards.h"
#include "game/level/SceneHelper.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/platform/help/Win_Review.h"
#include "game/protocol/level_generated.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/store/ShowIAPItem.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/tween/Ease.h"
#include "runtime/tween/Tween.h"

namespace PZ {

namespace WindowID = Common::WindowID;

namespace {

// Leads the player back onto the map as one chain of coroutines. Arrive blocks touches and picks
// one of three openings: a new season, the end of the road, or simply standing at the match. All
// three end in DelayPopMatchInfo, which settles an older save, a transfer and unseen rewards, then
// runs FirstArrival or OtherReturn and gives touches back. Steps that open a window wait until it
// is closed, while a transfer is awaited through transferOver. The pitches must be laid out first,
// for the flow reads their positions.
constexpr float PrizeSeasonPreScrollTime = 0.2f, PrizeTrophyDropWaitTime = 1.5f, NextSeasonScrollTime = 0.45f,
                PrizeNewSeasonFxWaitTime = 1.5f;

/// When the map seems frozen, the last of these lines tells why.
void TellWait(std::string_view step) {
    rt::Log::Info("the map waits for {0}", step);
}

// The key also serves for the cup: ReachRoadEnd uses the number after the last season, so with 8
// seasons it saves under 9.
std::string SeasonAnimatedKey(int season) {
    return "SeasonTourAnimated" + std::to_string(season);
}

bool IsCurrentWindow(std::initializer_list<const char*> ids) {
    return std::ranges::any_of(
        ids, [](const char* id) { return Common::ViewManager::Instance().CurrentWindowId() == id; });
}

/// The next match of a chapter or of the minigame is on its way: a window would open over it.
bool IsBetweenMatches() {
    const GameDataEffective& context = GameDataEffective::Now();
    return SceneHelper::IsLoading() && (context.InInstance || context.Minigame);
}

bool IsSubscriptionDue() {
    const int progress = GameProgress::Progress();
    // The progress of the last offer is stored, so one made at 30 cannot come again before 31. A
    // running subscription or an open match poster holds it back too.
    return ABTest::IAPItemPopupConfig()["subscription_weekly"].IsDueAt(progress) &&
           LocalIntSave::GetInt(Srv::subscription) == 0 &&
           EasySave::GetInt("poped_subscription_level", 0) < progress &&
           !IsCurrentWindow({UI_LevelTour::Win_MatchInfo});
}

bool HasUnclaimedChest(int scene) {
    const CareerRewards& rewards = CareerRewards::Now();
    // With cards enabled they alone decide, and the chest table is not looked at.
    if (rewards.cards.isEnabled()) return rewards.cards.UnclaimedAt(scene).has_value();
    return LocalDataBase::TourChestProgress() < scene &&
           rewards.chests.at(scene) != CareerRewards::ChestType::None;
}

rt::Routine DelayPlaySound() {
    co_await rt::Seconds(0.5f);
    SoundEffect::Instance().Play(SoundID::SeasonComplete);
}

}   // namespace

/// Places the map on the next match, or on an old one that was just played again.
void UI_LevelTour::Arrive() {
    const int last = GameDataEffective::Now().LastPlayedScene, progress = GameProgress::Progress();
    // Only a match below the progress counts as an old one: at progress 25, a last match of 7
    // leads to 7, while 0 or 25 leads to 25.
    Arrival arrival = ArrivalAt(last >= 1 && last < progress ? last : progress);
    // Taken out of the shared state, so the next return does not show the same prize again.
    arrival.prizeSeasonId = std::exchange(Shared().prizeAwardSeasonId, 0);
    const auto slot = static_cast<size_t>(arrival.season - 1);
    const UI_TourPitch& pitch = *GetTourPitch(arrival.season - 1, true);
    const float pointHeight = PlayerSetting::isiPad() ? 744 : 1344;   // above the screen's lower edge
    // The pitch's lower edge sits at the screen's lower edge unless the point would be too high;
    // then the map goes up by the excess. On a phone, with the edge at 3000, a height of 2800 and
    // a point at 500, the point is 1900 up, 556 too many, so y is -3556. A point at -300 leaves y
    // at -3000.
    const float y = -pitchPosY[slot] -
                    std::max(0.f, pitch.Height() / 2 + pitch.PointY(arrival.seasonIndex) - pointHeight);

    const auto* lawn = tourPitchTemplates[slot % tourPitchTemplates.size()].data->Lawn();
    // The lawn tested is the one listed in the pitch data, before LawnOf may replace it. A pitch
    // that lists none gets snow as well.
    ui::Show(snowing, ABTest::LevelTourActivity() == 2 &&
                          !(lawn && (lawn->str() == "grass03_bg" || lawn->str() == "grass10_bg")));
    // A leftover swing of the list would move the content away from the place set below. The block
    // lasts until the end of DelayPopMatchInfo.
    scrollRect->StopMovement();
    SetBlocked(true);
    // With a prize season pending this opening is skipped, because ShowPrizeSeason plays the
    // celebration itself and saves the same key.
    if (arrival.prizeSeasonId == 0 && arrival.season >= 2 && arrival.seasonIndex == 0 &&
        rt::Settings::GetInt(SeasonAnimatedKey(arrival.season)) == 0) {
        flow = StartCoroutine(EnterNewSeason(arrival, y));
    } else if (arrival.playedSceneId == progress && GameProgress::RawProgress() > ABTest::MaxSceneId()) {
        SetContentY(y);
        flow = StartCoroutine(ReachRoadEnd(arrival));
    } else {
        // The clouds lie on the new season until ShowPrizeSeason moves them off. That routine runs
        // only when a transfer is due, hence the same test here.
        if (arrival.prizeSeasonId > 0 && seasonId == arrival.prizeSeasonId + 1 &&
            SceneHelper::NeedGoToTransfer())
            CoverSeason(seasonId);
        SetContentY(y);
        flow = StartCoroutine(DelayPopMatchInfo(arrival));
    }
}

rt::Routine UI_LevelTour::EnterNewSeason(Arrival arrival, float contentY) {
    constexpr float scrollTime = 2;
    TellWait("the new season");
    // Saved before the first wait, so a game closed during the scroll does not play it again.
    rt::Settings::SetInt(SeasonAnimatedKey(arrival.season), 1);
    const auto slot = static_cast<size_t>(arrival.season - 1);
    const UI_TourPitch& before = *GetTourPitch(arrival.season - 2, true);
    // Starts where the last point of the season before is 1429 above the lower edge. With that
    // pitch at 2800, its layer at 1400 and the point at 1200, that is -(5400 - 1429) = -3971.
    const float from =
        -(pitchPosY[slot - 1] + before.PointLayerY() + before.PointY(before.PointCount() - 1) - 1429);
    SetContentY(from);
    CoverSeason(arrival.season);
    // The clouds are done after 1 + 1.7 = 2.7 seconds. The waits and the scroll below take at
    // least 3, so StopNewSeasonFx does not cut them short.
    StartNewSeasonFx(1, 1.7f);
    co_await rt::Seconds(0.5f);
    PlaySeasonCelebration(pitchPosY[slot]);
    co_await rt::Seconds(0.5f);
    if (UI_TourPoint* point = PointOf(arrival)) point->SetPreActivate();
    for (float time = 0; time < scrollTime;) {
        co_await rt::NextFrame();
        // Time is added before the move and the share is clamped, so the last step lands exactly
        // on contentY.
        time += rt::Clock::DeltaTime();
        SetContentY(rt::Lerp(from, contentY, rt::Eased(rt::Ease::InOutQuad, rt::Clamp01(time / scrollTime))));
    }
    StopNewSeasonFx();
    co_await DelayPopMatchInfo(arrival);
}

/// Past the last match the map goes up to the cup, the first time before his eyes. It rests there where the
/// last match is seen, too. In a lower window it goes back as far as the cup stays in sight.
rt::Routine UI_LevelTour::ReachRoadEnd(Arrival arrival) {
    constexpr float scrollTime = 2.5f, backTime = 1.2f, leastHeight = 50;   // of the match, to be seen
    constexpr float aboveCup = 20;
    const UI_TourPitch& pitch = *GetTourPitch(arrival.season - 1, true);
    const float match = pitchPosY[static_cast<size_t>(arrival.season - 1)] + pitch.PointLayerY() +
                        pitch.PointY(arrival.seasonIndex);
    // A height h on the strip is seen at h plus the content's position. With a screen of 2000 and
    // a content of 10000, top is -8000. A match at 7900 would then be at -100, out of sight. With
    // the last pitch ending at 8200 and a cup of 900, the map rests at -7120 instead, where the
    // match is at 780.
    const float screen = rt::UiBox::Of(scrollRect->Owner()).Size().y, top = screen - content->Size().y,
                cup = screen - pitchPosY.back() - roadEnd->CupHeight() - aboveCup,
                rest = match + top > leastHeight ? top : std::max(top, cup);
    const std::string animated = SeasonAnimatedKey(arrival.season + 1);
    if (rt::Settings::GetInt(animated) == 0) {
        TellWait("the end of the road");
        rt::Settings::SetInt(animated, 1);
        co_await rt::Seconds(PrizeTrophyDropWaitTime);   // those of the last season are seen first
        PlaySeasonCelebration(pitchPosY.back());
        co_await ScrollTo(top, scrollTime);
        if (rest > top) {
            co_await rt::Seconds(PrizeTrophyDropWaitTime);
            co_await ScrollTo(rest, backTime);
        }
    }
    // Needed on later visits, which skip the ride. It also sets the exact place when a ScrollTo
    // has given up early.
    SetContentY(rest);
    co_await DelayPopMatchInfo(arrival);
}

// The common end of the three openings. Touches are still blocked, so whatever is awaited here
// keeps the map closed, and TellWait names the step it stands at.
rt::Routine UI_LevelTour::DelayPopMatchInfo(Arrival arrival) {
    co_await rt::NextFrame();
    while (IsBetweenMatches()) co_await rt::NextFrame();
    co_await rt::Until([] { return !CareerRewards::Now().cards.isPlaying(); });
    // First, for all else is about a career that may be given up
    const std::any nothing;
    if (SaveOnServer::HasOlderCopyToOffer()) co_await Offer(WindowID::Win_AutoSaveFile, nothing);
    // The trophies are shown before the choice of a club. Without a prize season, ShowPrizeSeason
    // returns at once and the transfer follows directly.
    if (SceneHelper::NeedGoToTransfer()) {
        co_await ShowPrizeSeason(arrival.prizeSeasonId);
        co_await Transfer();
    }
    co_await TellUnseenRewards();
    // Windows up to here do not count when OfferVideoSkipTicket asks whether one has been shown.
    popedWindow = false;
    const GameDataEffective& context = GameDataEffective::Now();
    // First arrival means a match at the raw progress whose poster was not opened yet. At progress
    // 25 with 24 stored it is a first arrival; once 25 is stored, or when match 7 was played
    // again, it is the other list.
    if (arrival.playedSceneId < GameProgress::RawProgress() ||
        rt::Settings::GetInt("popped_match_info") >= arrival.playedSceneId ||
        context.DailyChallengeJustFinished || context.InstanceJustFinished)
        co_await OtherReturn(arrival);
    else
        co_await FirstArrival(arrival);

    ShowIAPItem::enableVIPBtn();
    SetBlocked(isLeaving);
    // Cleared only after the lists, because OtherReturn still reads it for the video ticket.
    GameDataEffective::Now().MainSceneJustFinished = false;
    TellWait("the player");
}

// --- The end of a season

rt::Routine UI_LevelTour::ShowPrizeSeason(int prizeSeasonId) {
    // A season of 0 means no prize; slot -1 gives no pitch, and nothing is shown.
    const rt::Ref<UI_TourPitch> pitch = GetTourPitch(prizeSeasonId - 1, true);
    if (!pitch) co_return;
    TellWait("the season's trophies");
    // Scrolling refreshes the visible pitches on each frame, which could start the drop before the
    // map stands still. So the drop is held back, then allowed, and the visibility is updated by
    // hand.
    pitch->SuppressTrophyDrop = true;
    co_await ScrollTo(-PitchLevelContentY(prizeSeasonId, pitch->PointCount() - 1), PrizeSeasonPreScrollTime);
    pitch->SuppressTrophyDrop = false;
    pitch->UpdateVisibility();
    if (pitch->IsTrophyDropAnimating()) co_await rt::Seconds(PrizeTrophyDropWaitTime);

    const Arrival next = ArrivalAt(GameProgress::Progress());
    // The progress has not moved into a later season, so there is no new one to uncover.
    if (next.season <= prizeSeasonId) co_return;
    co_await ScrollTo(-PitchLevelContentY(next.season, next.seasonIndex), NextSeasonScrollTime);
    StartNewSeasonFx(0, 1.1f);
    PlaySeasonCelebration(pitchPosY[static_cast<size_t>(next.season - 1)]);
    // The same key that Arrive tests, so EnterNewSeason does not celebrate this season a second
    // time.
    rt::Settings::SetInt(SeasonAnimatedKey(next.season), 1);
    co_await rt::Seconds(PrizeNewSeasonFxWaitTime);
    StopNewSeasonFx();
}

/// Its windows close all others: a question that he has called up meanwhile is answered first.
rt::Routine UI_LevelTour::BeginTransfer() {
    co_await rt::Until(
        [] { return !Common::ViewManager::Instance().IsWindowOpen(WindowID::Win_ExitGameSimple); });
    // Must be false before the caller starts the transfer; a true left from the last one would end
    // the caller's wait at once. Meanwhile PlayTourPitchEffects stays quiet too.
    transferOver = false;
    uiTransfer->OnTransferOver = rt::Delegate<>(this, [this] {
        transferOver = true;
        // Only a pitch that is built and already shows this season is refreshed here.
        if (UI_TourPitch* pitch = FindPitchOfSeason(ArrivalAt(GameProgress::Progress()).season)) {
            pitch->RefreshSuit(true);
            pitch->RefreshTrophy();
        }
        RefreshPlayerPanel();
    });
}

rt::Routine UI_LevelTour::Transfer() {
    TellWait("the transfer");
    co_await BeginTransfer();
    uiTransfer->ShowChooseSeasonClub();
    // Set by the delegate from BeginTransfer. What follows depends on the chosen club or the new
    // season, so it must not run earlier.
    co_await rt::Until([this] { return transferOver; });
    Titles::CheckClubAchievement();
    Titles::CheckAchievement();
    RefreshSeasonAwardEntry();
    SoundEffect::Instance().PlayBGM();

    const GameData::Scene& next = *GameData::GetSceneById(GameProgress::Progress(), {});
    if (RefreshTransferTargets() && !next.IsFirstSeasonNationalMatch && next.SeasonId > 1) {
        // The saved key is read before the call, which then writes it. So the mask comes only if
        // the finger has never been shown before.
        ShowTransferTargetsFinger(!EasySave::HasInt(saveKey::transferTargetsForceHint));
        ui::Show(TransferTargetsBtn->notification, true);
    }
    co_await rt::NextFrame();
}

/// As it looked while it was locked.
void UI_LevelTour::CoverSeason(int season) {
    // The lower edge of the season: for season 3 that is pitchPosY[2], the heights of the first
    // two pitches together.
    tourClouds->SetAnchoredPosition({0, pitchPosY[static_cast<size_t>(season - 1)]});
    cloudsNumber->SetText(std::to_string(season));
    ui::Show(tourClouds, true);
}

void UI_LevelTour::StartNewSeasonFx(float delay, float seconds) {
    // Takes the clouds from where CoverSeason laid them to the lower edge of the locked sheet. The
    // sound has its own half second and does not follow the delay given here.
    rt::Animate(*tourClouds, &rt::UiBox::AnchoredPosition, &rt::UiBox::SetAnchoredPosition,
                lockedPitch->AnchoredPosition(), seconds)
        .SetDelay(delay)
        .SetEase(rt::Ease::InQuad);
    StartCoroutine(DelayPlaySound());
}

void UI_LevelTour::StopNewSeasonFx() {
    // A tween left running would go on moving the hidden clouds and pull them away from the next
    // season they cover.
    rt::Tweens::KillOf(tourClouds->Owner());
    ui::Show(tourClouds, false);
}

void UI_LevelTour::PlaySeasonCelebration(float contentY) {
    if (ABTest::EffectSeason() != 1) return celebration->Play();
    constexpr float heights[] = {-475, 350, 1250, 1900, 2350};
    // Bounded by both lists, so fewer or more bursts than heights do no harm. Only the height
    // changes: for a pitch at 8000 the first burst goes to 7525 and the fifth to 10350.
    for (size_t place = 0; place < std::min(celebrations.size(), std::size(heights)); ++place) {
        rt::UiBox& box = celebrations[place]->Box();
        box.SetAnchoredPosition({box.AnchoredPosition().x, contentY + heights[place]});
    }
    StartCoroutine(DelayShowCelebrations());
}

// The bursts start 0.7 seconds apart, so the fifth starts 2.8 seconds after the first. The caller
// does not wait for them.
rt::Routine UI_LevelTour::DelayShowCelebrations() {
    for (const auto& burst : celebrations) {
        burst->Play();
        co_await rt::Seconds(0.7f);
    }
}

// --- The two lists

rt::Routine UI_LevelTour::FirstArrival(Arrival arrival) {
    const std::any yes = true;
    // The in-app review is not awaited, having no window of ours to wait for; it is still noted as
    // shown.
    if (Win_Review::CheckPopReview(true)) {
        SetWindowPoped();
        if (ABTest::ReviewInApp())
            Win_Review::InAppReview();
        else
            co_await Offer(WindowID::Win_ReviewSimple, yes);
    }
    checkCMP();
    co_await OfferRemoveAds();
    if (IsSubscriptionDue()) {
        co_await rt::Seconds(1);
        co_await OfferSubscription();
    }
    co_await OfferSubpackage();
    ShowArrival(arrival, true);
    co_await rt::Seconds(0.8f);
    co_await ResumeNumberPick();
    // This list waits for the name, because the entries and the poster come after it. OtherReturn
    // asks without waiting.
    if (const rt::Ref<Common::WindowBase> name = AskHeroName()) {
        TellWait(name->WindowId);
        co_await Common::WindowBase::UntilClosed(name);
    }
    co_await LetEntriesTell(PopupFlowType::PlayedScene);
    co_await OfferVideoSkipTicket();

    // Saved only after the windows above. If the game ends before this line, the next start takes
    // the first arrival again, and the steps with notes of their own do not repeat.
    rt::Settings::SetInt("popped_match_info", arrival.playedSceneId);
    UI_TourPoint* point = PointOf(arrival);
    // The poster stays closed when something is still open or the finger points at the transfer
    // targets.
    if (point && Common::ViewManager::Instance().WindowCount() == 0 && !showingHint)
        point->OnLevelButtonClick();
}

/// It never opens the next match's poster.
rt::Routine UI_LevelTour::OtherReturn(Arrival arrival) {
    AskHeroName();
    co_await OfferRemoveAds();
    co_await OfferSubpackage();
    ShowArrival(arrival, false);
    co_await LetEntriesTell(PopupFlowType::Normal);
    if (!IsHome()) co_return;   // a duel's reward waits in the lobby
    const bool isEventShown = IsCurrentWindow(
        {WindowID::Win_JigsawActivity, WindowID::Win_NewActivity1, WindowID::Win_JigsawNewActivity});
    // popedSub is set by OfferSubscription, so this list does not offer it again while the flag
    // stands. An open event window goes first.
    if (!popedSub && !isEventShown && IsSubscriptionDue() && ShowIAPItem::IAPReady() &&
        GameProgress::Progress() >= ABTest::IAPSubscriptionLevel())
        co_await OfferSubscription();
    if (GameDataEffective::Now().MainSceneJustFinished) co_await OfferVideoSkipTicket();
    checkCMP();
}

// --- Their steps. Each notes that it was shown before it waits, so a game that ends there does not repeat
// it.

rt::Routine UI_LevelTour::Offer(const char* id, std::any parameter) {
    const rt::Ref<Common::WindowBase> window = Pop(id, {.parameter = std::move(parameter)});
    TellWait(id);
    co_await Common::WindowBase::UntilClosed(window);
}

rt::Routine UI_LevelTour::TellUnseenRewards() {
    const auto won = CareerRewards::Unseen::Stored();
    if (!won.IsAny()) co_return;
    // Emptied before the window opens; the copy taken above feeds it.
    CareerRewards::Unseen{}.Store();
    const std::any rewards = won;
    co_await Offer(WindowID::Win_UnseenReward, rewards);

    // Bags and full binders have waited for that. He may not have seen the album yet.
    hasAnnounced = false;
    // The empty continuation ends the chain here, so no other entry speaks before the map is
    // loaded anew.
    cardsEntry->Tell([] {}, PopupFlowType::Normal);
    co_await rt::Until([] { return Common::ViewManager::Instance().WindowCount() == 0; });
    // The second wait covers both the loading and the cards that may play after it, before the
    // flow goes on.
    SceneHelper::SwitchToLevelSelect({}, true);
    co_await rt::Until([] { return !SceneHelper::IsLoading() && !CareerRewards::Now().cards.isPlaying(); });
}

rt::Routine UI_LevelTour::OfferRemoveAds() {
    if (!ShowIAPItem::IsRemoveAdOfferDue()) co_return;
    EasySave::SetInt(saveKey::removeadPopup, 1);
    const std::any buttonId = ShowIAPItem::ButtonId();
    co_await Offer(WindowID::Win_RemoveADNew, buttonId);
}

rt::Routine UI_LevelTour::OfferSubscription() {
    popedSub = true;
    EasySave::SetInt("poped_subscription_level", GameProgress::Progress());
    const std::any nothing;
    co_await Offer(WindowID::Win_Subscription1, nothing);
}

rt::Routine UI_LevelTour::OfferSubpackage() {
    const int type = ABTest::SubpackageDownloadRemindType();
    // Type 2 reminds again after the flag is gone, type 1 only once for a save. The flag holds
    // both back until then.
    if (popedSubpackege || !subpackageRemindBtn->IsShown() ||
        !(type == 2 || (type == 1 && EasySave::GetInt("poped_subpackage", 0) == 0)))
        co_return;
    popedSubpackege = true;
    EasySave::SetInt("poped_subpackage", 1);
    const std::any nothing;
    co_await Offer(WindowID::Win_Subpackege, nothing);
}

rt::Routine UI_LevelTour::OfferVideoSkipTicket() {
    if (popedWindow || !ABTest::VideoSkipTicket()) co_return;
    EasySave::SetInt(saveKey::videoSkipTicketInterval, 0);
    const std::any nothing;
    co_await Offer(WindowID::Win_VideoSkipTicket, nothing);
}

/// The game has ended between the choice of a club and that of a number.
rt::Routine UI_LevelTour::ResumeNumberPick() {
    // Zero means no number is owed. Otherwise the transfer is taken up at its last step and ends
    // through the same transferOver.
    if (LocalDataBase::NeedPickNumber() == 0) co_return;
    TellWait("the shirt number");
    SetWindowPoped();
    co_await BeginTransfer();
    uiTransfer->ResumePickNumber(LocalDataBase::NeedPickNumber());
    co_await rt::Until([this] { return transferOver; });
}

/// None when he has one.
Common::WindowBase* UI_LevelTour::AskHeroName() {
    if (!GameProgress::NeedEnterName()) return nullptr;
    auto* window = dynamic_cast<Win_EnterName*>(Pop(WindowID::Win_EnterNameSimple1, {.parameter = false}));
    if (!window) return nullptr;
    window->Setup({}, false);
    // The name counts as entered once the window closes, not when it opens, so a game that ends in
    // between asks again.
    AfterClose(window, [this] {
        PlayerSetting::SetHeroNameInputted(true);
        RefreshPlayerPanel();
    });
    return window;
}

/// The flow waits for their coins, not for their windows.
rt::Routine UI_LevelTour::LetEntriesTell(PopupFlowType flowType) {
    hasAnnounced = false;
    // Starts the chain at the first entry. The call may return while a window is still open, and
    // only coins in flight hold the flow up.
    TellNext(0, flowType);
    const auto isFilling = [this] { return std::ranges::any_of(entries, &MapEntry::IsFilling); };
    if (isFilling()) TellWait("the coins");
    co_await rt::Until([isFilling] { return !isFilling(); });
}

void UI_LevelTour::TellNext(size_t place, PopupFlowType flowType) {
    if (place == entries.size()) return;
    // Each entry gets the call to the next one and has to make it for the chain to go on. With the
    // seven entries of WireEntries the places run from 0 to 6, and 7 ends it. The reference is
    // tested because the call may come after the map is gone.
    entries[place]->Tell(
        [map = rt::Ref<UI_LevelTour>(*this), place, flowType] {
            if (map && map->IsHome()) map->TellNext(place + 1, flowType);   // a window may close into a match
        },
        flowType);
}

UI_TourPoint* UI_LevelTour::PointOf(const Arrival& arrival) {
    // Builds the pitch if need be, so it works for a season out of view. The season must be on the
    // strip, since there is no pitch outside it.
    return GetTourPitch(arrival.season - 1, true)->GetPoint(arrival.seasonIndex);
}

void UI_LevelTour::ShowArrival(const Arrival& arrival, bool isFirst) {
    UI_TourPoint* point = PointOf(arrival);
    if (!point) return;
    // An unclaimed chest takes the place of the plain activation, so a point plays just one of the
    // two.
    if (HasUnclaimedChest(arrival.playedSceneId))
        point->OnPointChest(isFirst);
    else
        point->OnPointActivated(isFirst);
}

}   // namespace PZ
