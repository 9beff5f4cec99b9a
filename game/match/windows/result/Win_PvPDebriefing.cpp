/*
 * Shows how a duel ended and then plays out the change of rank. OnOpen copies the session's
 * result, or takes a blank one at the lowest rank, and fills in scores, names, flags and the rank
 * as it was before. With a real result it also starts the settlement coroutine, which counts the
 * points, then plays either one rank animation or a step for each star, and finally sets the
 * values after. The helpers read `result` without a check, so OnOpen has to set it before it calls
 * them.
 */
#include "game/match/windows/result/Win_PvPDebriefing.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/portrait/ProfilePic.h"
#include "game/duel/PvPTierInfo.h"
#include "game/duel/PvpNet.h"
#include "game/duel/PvpProtoUtil.h"
#include "game/duel/PvpSessionData.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/RunningMatch.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/images/UI_Confetti.h"
#include "game/ui/pictures/FlagHelper.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/BlockedWordManager.h"
#include "game/ui/texts/StringID.h"
#include "runtime/motion/Animator.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/UiImage.h"

namespace {

// Makes one number of tier and sub-tier, so that two ranks compare at once: 2 and 3 give 203,
// above 199, the most that tier 1 can reach. The clamp keeps the sub-tier within its two digits
// and lets a 0 count as 1.
int64_t RankKey(int tier, int subTier) {
    return int64_t{tier} * 100 + std::clamp(subTier, 1, 99);
}

/// 0 : 0 at the foot of the ladder.
Srv::PvpMatchResult NoDuelResult() {
    // Before and after are the same rank, so RankChange gives 0 and all three rank images get the
    // same sprite.
    Srv::PvpMatchResult none;
    none.set_tier_before(1);
    none.set_sub_tier_before(1);
    none.set_tier_after(1);
    none.set_sub_tier_after(1);
    return none;
}

}   // namespace

void Win_PvPDebriefing::Describe(rt::Fields<Win_PvPDebriefing>& saved) {
    using Self = Win_PvPDebriefing;
    saved("myScoreText", &Self::myScoreText);
    saved("oppoScoreText", &Self::oppoScoreText);
    saved("outcome", &Self::outcome);
    saved("opponentLeft", &Self::opponentLeft);
    saved("continueBtn", &Self::continueBtn);
    saved("myName", &Self::myName);
    saved("oppoName", &Self::oppoName);
    saved("myProfile", &Self::myProfile);
    saved("myProfileBig", &Self::myProfileBig);
    saved("oppoProfile", &Self::oppoProfile);
    saved("myNation", &Self::myNation);
    saved("oppoNation", &Self::oppoNation);
    saved("tierInfo", &Self::tierInfo);
    saved("rank1", &Self::rank1);
    saved("rank2", &Self::rank2);
    saved("rank3", &Self::rank3);
    saved("rankAnimator", &Self::rankAnimator);
    saved("eliteStarAnimator", &Self::eliteStarAnimator);
    saved("sliderAnim", &Self::sliderAnim);
    saved("points", &Self::points);
    saved("pointsText", &Self::pointsText);
}

void Win_PvPDebriefing::OnOpen(const std::any& parameter) {
    BaseDebriefing::OnOpen(parameter);
    // Without a result the window still opens, on NoDuelResult. `told` is asked again further
    // down, so that no settlement plays then.
    const auto& told = PvpNet::Session().Result;
    result = std::make_shared<Srv::PvpMatchResult>(told ? *told : NoDuelResult());

    ShowBackground();
    ShowPlayers();
    myScoreText->SetText(std::to_string(result->my_score()));
    oppoScoreText->SetText(std::to_string(result->opponent_score()));
    const bool hasLeft =
        result->reason() == Srv::PVP_END_ESCAPE || result->reason() == Srv::PVP_END_DISCONNECT;
    // What is neither a win nor a loss reads as a draw, a value unknown here included. Only a loss
    // is worded by its reason.
    outcome->SetString(result->result() == Srv::PVP_RESULT_WIN ? "pvp_won"
                       : result->result() != Srv::PVP_RESULT_LOSS
                           ? "pvp_drawn"
                           : PvpProtoUtil::WordsForLoss(result->reason()));
    // A loss by escape or disconnect shows no such note: its reason has already gone into the
    // words of `outcome`.
    ui::Show(opponentLeft, hasLeft && result->result() == Srv::PVP_RESULT_WIN);
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_NoConnection, false);   // says the same
    // The rank as it stood before the duel. The coroutine moves it on from here, so the values
    // after must not show yet.
    tierInfo->Set(result->tier_before(), result->sub_tier_before(), result->stars_before(),
                  result->reward_points_before(), result->reward_points_per_star());
    SetPoints(result->reward_points_before());
    ApplyRankSprites();
    if (told) StartCoroutine(CoPlayPvpSettlement());
    continueBtn->Clicked.Add(this, &Win_PvPDebriefing::OnContinue);
    ClickOnBack(continueBtn);
}

/// The match shows through when its closing cutscene stands there: the hero, and then the replay.
void Win_PvPDebriefing::ShowBackground() {
    // It takes both, a running match and a director for its cutscene. With only one of them the
    // sheet stays opaque and the big portrait is shown.
    const bool isClear = PZ::RunningMatch::Current() && LevelTimelineLoader::Instance().CurrentDirector();
    rt::UiImage& sheet = *Get<rt::UiImage>();
    rt::Color ink = sheet.Color();
    ink.a = isClear ? 0 : 1;
    sheet.SetColor(ink);
    sheet.takesRays = !isClear;   // the replay has a button
    ui::Show(ui::ParentOf(myProfileBig), !isClear);
    if (!isClear) myProfileBig->Refresh();
}

// Both names pass the blocked words, the player's own too. The opponent is read from the PvPAI
// fields of the effective data, and a country without a sprite hides its flag instead of leaving
// an empty image.
void Win_PvPDebriefing::ShowPlayers() {
    const PZ::GameDataEffective& duel = PZ::GameDataEffective::Now();
    BlockedWordManager& words = BlockedWordManager::Instance();
    ui::SetWritten(myName, words.MaskBlockedWords(PZ::GameData::HeroName()));
    ui::SetWritten(oppoName, words.MaskBlockedWords(duel.PvPAIName));
    myProfile->Refresh();
    oppoProfile->Refresh(nullptr, false, &duel.PvPAIProfilePicInfo);
    myNation->SetSprite(FlagHelper::GetNationSprite(PlayerSetting::Nationality()));
    oppoNation->SetSprite(FlagHelper::GetNationSprite(duel.PvPAICountry));
    for (const auto& flag : {myNation, oppoNation}) ui::Show(flag, flag->Sprite() != nullptr);
}

// The slider may be missing, the label shows the value against the points for a star. The divisor
// is at least 1, so 40 points with 0 for a star read 40/1.
void Win_PvPDebriefing::SetPoints(int value) {
    if (points) points->SetValue(static_cast<float>(value));
    ui::SetText(pointsText, rt::Format("{0}/{1}", value, std::max(1, result->reward_points_per_star())));
}

// Stars and points have no say here. From 2:3 to 3:1 it compares 203 with 301 and gives 1; a star
// more within the same sub-tier gives 0.
int Win_PvPDebriefing::RankChange() const {
    const int64_t before = RankKey(result->tier_before(), result->sub_tier_before());
    const int64_t after = RankKey(result->tier_after(), result->sub_tier_after());
    return after > before ? 1 : after < before ? -1 : 0;
}

// The middle image takes the old rank, and the new one goes to the side that the animation will
// bring in. With the rank unchanged both sides get it. A missing sprite leaves an image as it was.
void Win_PvPDebriefing::ApplyRankSprites() {
    const auto show = [](const rt::Ref<rt::UiImage>& image, int tier, int subTier) {
        if (auto sprite = PvPTierInfo::GetTierSprite(tier, subTier); image && sprite)
            image->SetSprite(sprite);
    };
    show(rank2, result->tier_before(), result->sub_tier_before());
    if (RankChange() >= 0) show(rank3, result->tier_after(), result->sub_tier_after());
    if (RankChange() <= 0) show(rank1, result->tier_after(), result->sub_tier_after());
}

// Only the stars vary, rank and points are already those after. So the loop in the settlement can
// pass the count it has reached.
void Win_PvPDebriefing::ShowRankAfter(int stars) {
    tierInfo->Set(result->tier_after(), result->sub_tier_after(), stars, result->reward_points_after(),
                  result->reward_points_per_star());
}

rt::Routine Win_PvPDebriefing::CoPlayPvpSettlement() {
    constexpr float pause = 0.7f, starStep = 0.5f;   // seconds
    SoundEffect& sounds = SoundEffect::Instance();
    // Judged by stars alone: a promotion from 4 stars to 1 is not `isUp` and goes without the
    // slider's effect and the point sound.
    const bool isUp = result->stars_after() > result->stars_before();
    co_await rt::Seconds(pause);

    if (isUp) {
        sliderAnim->Play();
        sounds.Play(SoundID::ui_pvp_point);
    }
    // The label wants whole numbers, the slider should glide. SetPoints puts both on the rounded
    // value, and the line after it sets the slider back to the exact one.
    rt::Tween count =
        rt::AnimateNumber(this, static_cast<float>(result->reward_points_before()),
                          static_cast<float>(result->reward_points_after()), pause, [this](float value) {
                              SetPoints(static_cast<int>(std::lround(value)));
                              if (points) points->SetValue(value);
                          });
    co_await rt::Seconds(pause);
    // Tween and wait are equally long, so the last step could still be due. Killed first, it
    // cannot write over the final points.
    count.Kill();
    SetPoints(result->reward_points_after());

    // After a change of rank the two star counts belong to different ranks, so stepping from one
    // to the other would mean nothing. The cup's animation takes the place of the steps.
    if (const int change = RankChange(); change != 0) {
        rankAnimator->Play(change > 0 ? "cup_increase" : "cup_reduce");
        sounds.Play(change > 0 ? SoundID::ui_pvp_upgrade : SoundID::ui_pvp_downgrade);
    } else {
        // The index passed on is the star that changes, while `stars` afterwards is the number
        // held. From 1 to 3 it plays 1 and 2, from 3 to 1 it plays 2 and 1. With equal counts
        // nothing is played.
        for (int stars = result->stars_before(); stars != result->stars_after();) {
            PlayStarStep(isUp ? stars++ : --stars, isUp);
            co_await rt::Seconds(starStep);
            ShowRankAfter(stars);
        }
    }
    // Not a mere repeat: after a change of rank, or with no star won or lost, this is the first
    // time that the new values are shown.
    ShowRankAfter(result->stars_after());
    SetPoints(result->reward_points_after());
}

// From the elite tier on a single animator stands for all the stars, so `index` is not used and no
// star sound is played. Below it, a star without an animator still has its sound.
void Win_PvPDebriefing::PlayStarStep(int index, bool isGained) {
    if (std::max(result->tier_before(), result->tier_after()) >= PvPTierInfo::EliteTier) {
        eliteStarAnimator->Play(isGained ? "elite_increase" : "elite_reduce");
        return;
    }
    if (rt::Animator* star = tierInfo->GetStarAnimator(index))
        star->Play(isGained ? "Toggle_increase" : "Toggle_reduce");
    SoundEffect::Instance().Play(isGained ? SoundID::ui_pvp_star_get : SoundID::ui_pvp_star_lose);
}

void Win_PvPDebriefing::OnContinue() {
    // Comes first, so that a second press cannot leave the match and log the event twice.
    continueBtn->SetInteractable(false);
    if (!PZ::RunningMatch::Current()) PZ::GameDataEffective::Now().RealPvP = false;   // the map comes next
    BackToMenu(nullptr, 0, true);
    SoundEffect::Instance().Mute(false);
    // A draw is logged as 0, just like a loss.
    EventLog::LogEvent("pvp_level_finish", {{"pvp_result", result->result() == Srv::PVP_RESULT_WIN ? 1 : 0},
                                            {"pvp_points", result->reward_points_delta()},
                                            {"pvp_star_delta", result->star_delta()}});
}
