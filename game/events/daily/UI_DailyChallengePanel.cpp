/*
 * Fills the poster of a daily match. `Open` takes one `DailyOffer`, shows the control that fits it
 * and keeps the season's countdown going; a watched video pays through that same offer and then
 * raises the click of the hidden start button. The ladder counts waiting coins in passes of
 * `IncreaseProgress`, each ending at the next step at the latest. A prize leads to `CountOn`,
 * which starts another pass, until one reaches no step and stores its count.
 */
#include "game/events/daily/UI_DailyChallengePanel.h"

#include <algorithm>

#include "game/events/WindowID.h"
#include "game/events/camp/Win_ChooseMatchSide.h"
#include "game/events/daily/DailyLook.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/windows/LocalDate.h"
#include "game/match/windows/Win_MatchInfo.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/save/SyncDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/DailyFlags.h"
#include "game/rewards/glory/UI_GloryRoom.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/images/UI_Confetti.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/DateText.h"
#include "runtime/core/Random.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"

// The strings tie the template's saved values to the members. `offer` is left out because `Open`
// computes it.
void UI_DailyChallengePanel::Describe(rt::Fields<UI_DailyChallengePanel>& saved) {
    using Self = UI_DailyChallengePanel;
    saved("Scene", &Self::Scene);
    saved("challengeStr", &Self::challengeStr);
    saved("remainTime", &Self::remainTime);
    saved("Time", &Self::Time);
    saved("challengeLevel", &Self::challengeLevel);
    saved("startBtn", &Self::startBtn);
    saved("videoStart", &Self::videoStart);
    saved("missionsBtn", &Self::missionsBtn);
    saved("timeBtn", &Self::timeBtn);
    saved("endBtn", &Self::endBtn);
    saved("coin", &Self::coin);
    saved("dailyChallengeProgress", &Self::dailyChallengeProgress);
    saved("challengeBonus", &Self::challengeBonus);
    saved("lightMask", &Self::lightMask);
    saved("badge", &Self::badge);
    saved("pkMode", &Self::pkMode);
    saved.Method("Open", &Self::Open);
    saved.Method("ChooseSide", &Self::ChooseSide);
}

// The result is dereferenced at once, so the panel has to sit below a `Win_MatchInfo`.
Win_MatchInfo& UI_DailyChallengePanel::Poster() const {
    return *Owner().GetAbove<Win_MatchInfo>();
}

void UI_DailyChallengePanel::Open() {
    Owner().SetActive(true);
    EasySave::SetInt(saveKey::newActivityStart, 1);
    offer = DailyOffer::For(PZ::GameDataEffective::Now().DailyChallengeProgress);
    ShowOffer();
    ShowSeason();
    // The call above fills the texts at once; the scheduled ones keep the countdown moving.
    Schedule(&UI_DailyChallengePanel::ShowSeason, 1, 1);
    if (PZ::ABTest::DailyChallengePK()) pkMode->Show(offer);
    missionsBtn->Clicked.Add(this, &UI_DailyChallengePanel::OnMissions);

    const Ladder ladder = Ladder::Daily();
    // Stores one coin less than the step asks for: for a step at 500 that is 499. An empty ladder
    // is passed over, as it has no step to take the number from.
    if (ladder.IsComplete() && !ladder.Steps().empty())   // so that the last step can be reached again
        EasySave::SetInt(PZ::DailyFlags::DailyChallengeCoinString, ladder.Collecting().Progress - 1);
    // Draws the state before the waiting coins are counted, so that the bar has a point to start
    // from.
    RefreshItem(true);
    if (ladder.Uncollected() != 0) StartCoroutine(IncreaseProgress(true));
}

void UI_DailyChallengePanel::ShowOffer() {
    using Start = DailyOffer::Start;
    // The four controls share one place, and each stands for one value of `Start`, so exactly one
    // of them is shown.
    ui::Show(startBtn, offer.start == Start::Free);
    ui::Show(videoStart, offer.start == Start::ByVideo);
    ui::Show(timeBtn, offer.start == Start::Tomorrow);
    ui::Show(endBtn, offer.start == Start::Over);
    RewardWithVideo& video = *videoStart->Get<RewardWithVideo>();
    video.SetTunnel(VideoTunnel::daily_challenge_start);
    video.OnVideoSucceed.Add(this, &UI_DailyChallengePanel::OnVideo);
    if (offer.start == Start::Free && RewindCoinData::Count() > 0)
        EventLog::LogEvent("video_ticket_show", {{"pos", 5}, {"ticket", RewindCoinData::Count()}});

    Time->SetText(DateText(offer.date));
    // A past date comes before the kind of start: a match of yesterday is headed by its date even
    // if the offer is Over.
    if (offer.isPast)
        Scene->SetString("daily_challenge_past", {DateText(offer.date)});
    else
        Scene->SetString(offer.start == Start::Over       ? "end"
                         : offer.start == Start::Tomorrow ? "daily_challenge_tomorrow"
                                                          : "daily_challenge");
}

void UI_DailyChallengePanel::ShowSeason() {
    challengeStr->SetString(UI_GloryRoom::GetCurrentChallenge().NameString);
    const std::string remain = PZ::DailyFlags::DailyChallengeRemain();
    // A leading minus sign marks the season as over. The schedule goes on after that, so the lines
    // below may run many times and must stay harmless to repeat.
    if (!remain.starts_with('-')) return remainTime->SetString("challenge_remain", {remain});
    remainTime->SetString("end");
    EasySave::SetInt("daily_challenge_extra", 1);
}

// The order matters: the payment is saved first, then the poster is marked, and only then does the
// click go out. A choice of sides opened by that click reads the mark in `ChooseSide`, so setting
// it later would leave the choice closable.
void UI_DailyChallengePanel::OnVideo(bool wasTicket) {
    offer.PayByVideo();
    Poster().diableChooseMatchSideClose = true;   // he has paid for this start
    startBtn->Clicked.RaiseGuarded();
    if (!wasTicket) EventLog::LogEvent("daily_challenge_video", "v", 0);
}

void UI_DailyChallengePanel::OnMissions() {
    EventLog::LogEvent("missions_click");
    // `Win_Missions` reads the parameter as its training switch; false shows the coins of the
    // ladder.
    Poster().HideBehind(
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_Missions1, std::any(false)));
}

void UI_DailyChallengePanel::ChooseSide(int suggested) {
    Win_MatchInfo& poster = Poster();
    auto* choice = Common::ViewManager::Instance().OpenWindow<Win_ChooseMatchSide>(
        Common::WindowID::Win_ChooseMatchSide1, {.parameter = suggested, .onTop = true});
    poster.HideBehind(choice);
    // `HideBehind` above gets the result even if no window opened; only the calls on the choice
    // itself need one.
    if (!choice) return;
    if (poster.diableChooseMatchSideClose) choice->DisableClose();
    choice->OnStart = rt::Delegate<>(&poster, &Win_MatchInfo::StartNow);
}

// --- The ladder

void UI_DailyChallengePanel::RefreshItem(bool first) {
    const Ladder ladder = Ladder::Daily();
    const DailyChallengeBonus step = ladder.Collecting();
    // Level 0 marks a step without a number of its own, which is shown as endless.
    challengeLevel->SetText(step.Level == 0 ? "∞" : std::to_string(step.Level));
    DailyLook::ShowReward(*challengeBonus, step, true);
    dailyChallengeProgress->Show(ladder.NextStretch(), ladder.Collected());
    // Passes after the first follow a prize, so the confetti greets the next one; a complete
    // ladder has none to greet.
    if (!first && !ladder.IsComplete()) lightMask->Play();
}

// One pass of the count. `first` adds the flying coins; later passes redraw the ladder for the
// step that follows the prize. The poster is locked during the animation, and `count` is taken
// once before the waits, so that what is shown and what is granted are the same.
rt::Routine UI_DailyChallengePanel::IncreaseProgress(bool first) {
    // A chest leads back over the map, which sets the career up.
    (void)PZ::GameDataEffective::SetupForDailyChallenge(false, -1, false);
    if (!first) RefreshItem(false);
    SetInteractable(false);
    const Ladder ladder = Ladder::Daily();
    const Ladder::Count count = ladder.NextCount();
    if (first) {
        CoinAnimation(count.gained);
        // Outlasts the coins: the latest leaves after 1.2 seconds and is gone 0.6 later, at 1.8.
        co_await rt::Seconds(2);
    }
    // Each coin adds 0.2 seconds up to a full second: 3 coins take 0.6, and 5 or more take 1.
    co_await dailyChallengeProgress->CountTo(count.target,
                                             std::min(1.f, static_cast<float>(count.gained) * 0.2f));
    co_await rt::Seconds(0.3f);

    // `GrantCards` is both test and payment: false means that the step holds no cards, and the
    // chest is opened instead. It must therefore run at most once in a pass, and before the chest.
    if (!count.reaches) {
        ladder.Store(count);
        SetInteractable(true);
    } else if (count.step.IsBadge()) {
        ladder.GrantBadge(count);
        ShowPrize(Ladder::BadgeSprite(count.step.RewardId(), false), "badge_won");
    } else if (ladder.GrantCards(count)) {
        // If the cards' own screen does not open, the popup shows them and takes over the duty of
        // calling `CountOn`. Without either call the count would stop here.
        if (!Ladder::OpenCards(Poster().Owner(), [this] { CountOn(); }))
            ShowPrize(Ladder::CardSprite(count.step), "cards_won");
    } else {
        ladder.OpenChest(Poster().Owner(), [this] { CountOn(); });
    }
}

// Lifts the lock set by `IncreaseProgress` before the popup appears. The next pass hangs on the
// popup's callback and locks the poster again.
void UI_DailyChallengePanel::ShowPrize(std::shared_ptr<rt::Sprite> prize, const char* titleId) {
    SetInteractable(true);
    badge->Show(std::move(prize), titleId, {this, &UI_DailyChallengePanel::CountOn});
}

void UI_DailyChallengePanel::CoinAnimation(int count) {
    constexpr int mostCoins = 40;
    rt::Random& chance = rt::Random::Shared();
    const rt::Vec3 home = coin->Place().LocalPosition();
    // At most 40 copies fly, however many coins were won; a count of zero makes none.
    for (int index = 0; index < std::min(count, mostCoins); ++index) {
        // The copy gets the same parent as the original, so `home` is valid as a local position
        // for both.
        rt::Object& flying = coin->Copy(coin->Parent());
        const rt::Vec2 start = rt::Vec2{home.x + 90, home.y + 250} + chance.InDisc() * 150;
        flying.Place().SetLocalPosition({start.x, start.y, 0});
        flying.Place().SetLocalRotation(rt::Quat::Euler({0, 0, chance.Float(0, 360)}));
        flying.Place().SetLocalScale({0, 0, 0});
        const float size = chance.Float(1.1f, 1.3f), leaves = 1 + chance.Float(0, 0.2f);
        rt::Sequence()
            .Insert(chance.Float(0.2f, 0.5f), rt::ScaleTo(flying, size, 0.15f).SetEase(rt::Ease::OutBack))
            .Insert(leaves, rt::MoveTo(flying, home, 0.8f))
            .Insert(leaves + 0.4f, rt::ScaleTo(flying, 1, 0.2f))
            .InsertCallback(leaves + 0.6f,
                            [this, &flying, index] {
                                LargeAnim();
                                flying.Destroy();
                                if (index < 5) SoundEffect::Instance().Vibrate(0);
                            })
            .SetTarget(flying);
    }
}

void UI_DailyChallengePanel::LargeAnim() {
    // Coins may land faster than a pulse of 0.2 seconds ends. Stopping the old one keeps two from
    // pulling at the scale, and the fixed end value of 1 brings the coin back to its size.
    rt::Tweens::KillOf(*coin);
    rt::Sequence()
        .Append(rt::ScaleTo(*coin, 1.2f, 0.1f))
        .Append(rt::ScaleTo(*coin, 1, 0.1f))
        .SetTarget(*coin);
}

// The group sits on the poster's root, so the switch reaches the whole poster and not just this
// panel.
void UI_DailyChallengePanel::SetInteractable(bool value) {
    Poster().Owner().GetOrAdd<rt::UiGroup>().isInteractable = value;
}
