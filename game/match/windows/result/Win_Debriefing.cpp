/*
 * Runs the result of a won match from the first star to the start of the next match. OnOpen counts
 * the stars, binds the buttons, writes the level line and picks one way to show the reward: coins,
 * a single star, plain stars by clip, or the tweened animation. The buttons lead to Continue, at a
 * chapter's end by way of the settlement window. Continue notes in goesOn whether a series is
 * under way and calls BackToMenu; once the match has been left, OnLeft sets up and starts the next
 * one.
 */
#include "game/match/windows/result/Win_Debriefing.h"

#include <algorithm>

#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/StarRule.h"
#include "game/level/SceneHelper.h"
#include "game/match/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/WinSettlement.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/road/MatchSeries.h"
#include "game/match/road/Win_InstanceSettlement.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/stars/RatingStarManager.h"
#include "game/match/windows/Win_MatchRecorder.h"
#include "game/net/link/CampScore.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/platform/recording/ScreenRecorder.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/images/UI_ChallengeCoin.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/motion/ClipPlayer.h"
#include "runtime/ui/Canvas.h"

using PZ::ABTest;

namespace {

/// The chapter of the champion road that is being played.
struct PlayedChapter {
    std::vector<int> sceneIds;
    int progress = 1;   // of its next match, from 1

    // Progress is stored per season, the season's number being appended to the key. The ids keep
    // the order of the scene table, and OnLeft counts on from the first of them.
    PlayedChapter() {
        const int season = EasySave::GetInt(saveKey::championRoadPlayedSeason, 1);
        progress = EasySave::GetInt(saveKey::championRoadProgress + std::to_string(season), 1);
        for (const PZ::GameData::Scene& scene : PZ::GameData::GetInstanceScenes())
            if (scene.SeasonId == season) sceneIds.push_back(scene.Id);
    }
};

bool EndsChapter() {
    return PZ::CurrentMode().InInstance && PZ::GameDataEffective::Now().IsLastInstance();
}

// -1 as long as no side has been stored.
int ChosenCamp() {
    return EasySave::GetInt(saveKey::dailyChallengeSide, -1);
}

// The score goes to the server and is also added to the local totals, so that these agree without
// being fetched again.
void AddToCamp(int score) {
    // After midnight the server would count them for the next day's clubs.
    if (PZ::GameDataEffective::Now().DailyChallengeProgress != ABTest::DailyChallengeProgress()) return;
    const bool isB = ChosenCamp() == 1;
    PZ::Utils::AddFactionScore(isB ? "B" : "A", score);
    (isB ? PZ::Utils::Camps().CampBScore : PZ::Utils::Camps().CampAScore) += score;
}

void ShowTimes(const rt::Ref<rt::Object>& holder, int count) {
    if (const rt::Object* label = holder ? holder->Find("Text") : nullptr)
        label->Get<rt::UiText>()->SetText(rt::Format("×{0}", count));
}

}   // namespace

// The strings are the keys under which a template stores its references, so renaming one cuts the
// link. Members that no template fills stay null, and code that uses them has to allow for that.
void Win_Debriefing::Describe(rt::Fields<Win_Debriefing>& saved) {
    saved("GotoMainmenu", &Win_Debriefing::GotoMainmenu);
    saved("GotoSelectLevel", &Win_Debriefing::GotoSelectLevel);   // on no template
    saved("continueBtn", &Win_Debriefing::continueBtn);
    saved("moreBtn", &Win_Debriefing::moreBtn);
    saved("bg", &Win_Debriefing::bg);   // on no template
    saved("starStage", &Win_Debriefing::starStage);
    saved("stage", &Win_Debriefing::stage);
    saved("exp", &Win_Debriefing::exp);
    saved("Buttons", &Win_Debriefing::Buttons);
    saved("hardMark", &Win_Debriefing::hardMark);             // on no template
    saved("superhardMark", &Win_Debriefing::superhardMark);   // on no template
    saved("starSlots", &Win_Debriefing::starSlots);
    saved("extraStar", &Win_Debriefing::extraStar);
    saved("starL", &Win_Debriefing::starL);
    saved("starM", &Win_Debriefing::starM);
    saved("starR", &Win_Debriefing::starR);
    saved("starLight", &Win_Debriefing::starLight);         // on no template
    saved("starParticle", &Win_Debriefing::starParticle);   // on no template
    saved("level", &Win_Debriefing::level);
    saved("newsStr", &Win_Debriefing::newsStr);
}

void Win_Debriefing::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // Everything that shows stars or coins below reads these two fields, so they are filled first.
    GetStarCount(PZ::GameView::Current(), finalStar, recordStar);
    BindButtons();   // first: whatever fails below, there is a way out
    ShowLevel();
    const PZ::MatchMode& mode = PZ::CurrentMode();
    if (HeroStarManager::Instance().Available() || RatingStarManager::Instance().Available() ||
        mode.InInstance || mode.Minigame)
        ShowStars(TryParameterAs<int>(parameter).value_or(0) != 0);
    else
        ui::Show(starStage, false);
    ui::Show(hardMark, false);
    ui::Show(superhardMark, false);
    ShowNews();
}

// The first case that fits wins: a legendary match, then any match outside the champion road, then
// the end of a chapter. What remains is a match within a chapter, shown as progress through it.
void Win_Debriefing::ShowLevel() {
    if (!level) return;
    const PZ::MatchMode& mode = PZ::CurrentMode();
    if (mode.IsLegendaryMatch) return level->SetString("legendary_match");
    if (!mode.InInstance) return level->SetParam({mode.MatchSceneId});
    if (EndsChapter()) return level->SetString("champion_road_complete_congrats");
    const PlayedChapter chapter;
    // The stored progress already points at the next match, hence the minus one: with progress 4
    // in a chapter of 8 scenes, the line is given 3 and 8.
    level->SetString("match_success", {chapter.progress - 1, static_cast<int>(chapter.sceneIds.size())});
}

// News and level line take turns: where the template has a newsStr, exactly one of the two is
// switched on here. Without one, the level line is left as it was.
void Win_Debriefing::ShowNews() {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    if (!newsStr) return;
    const bool hasNews = ABTest::PlotText() && match.Scene && !match.Scene->NewsStr.empty();
    ui::Show(newsStr, hasNews);
    if (hasNews) ui::SetWritten(newsStr, match.FormatStringById(match.Scene->NewsStr));
    ui::Show(level, !hasNews);
}

// Coins come before any star rule. Under the Crown rule a finalStar equal to the crown value plays
// no star animation.
void Win_Debriefing::ShowStars(bool asCoins) {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    if (asCoins || match.DailyChallenge || match.DailyChallengeJustFinished) {
        ShowCoins();
    } else if (ABTest::SimpleStarRule() == ABTest::SimpleStar::Single) {
        ui::Show(starM, true);
        if (starM) starM->isGrey = finalStar < 1;
    } else if (ABTest::SimpleStarRule() != ABTest::SimpleStar::Crown) {
        ShowPlainStars();
    } else if (finalStar != PZ::WinSettlement::crown) {
        PlayStarAnimation(finalStar);
    }
    if (auto* label = level ? level->Get<rt::UiRichText>() : nullptr;
        label && ABTest::MatchFeedbackTextsPlan() == 2)
        label->material = EndsChapter() ? "GoodNew" : "DebriefingNew1";
}

// The extra star has an image of its own and is taken out of the count: 4 stars with the extra one
// play clip 3 and show extraStar. The clamp keeps the clip's name within 1 to 3, so even a count
// of 0 plays clip 1.
void Win_Debriefing::ShowPlainStars() {
    int count = finalStar;
    if (RatingStarManager::Instance().ExtraStarEverCollected ||
        HeroStarManager::Instance().ExtraStarEverCollected) {
        --count;
        ui::Show(extraStar, true);
    }
    count = std::clamp(count, 1, 3);
    const PZ::MatchMode& mode = PZ::CurrentMode();
    const bool hadThree =
        PZ::GameData::HasStarsOnPitch(mode.MatchSceneId) && !mode.InInstance && !mode.Minigame;
    ui::Show(starSlots, hadThree);
    // The window may have been closed by the time this fires; OfferRecording checks that itself.
    Schedule(&Win_Debriefing::OfferRecording, 3);
    if (auto* motion = Get<rt::ClipPlayer>()) motion->Play(rt::Format("DebriefingNew_{0}", count));
    StartCoroutine(SoundStars(count));
}

rt::Routine Win_Debriefing::SoundStars(int count) {
    co_await rt::Seconds(1.43f);   // the clips stamp their first star then
    SoundEffect::Instance().Play(count == 1   ? SoundID::LevelCompleteStars_1
                                 : count == 2 ? SoundID::LevelCompleteStars_2
                                              : SoundID::LevelCompleteStars_3);
}

void Win_Debriefing::OfferRecording() {
    if (!IsOpen() || GameProgress::Progress() <= ABTest::ShareLevel() || !ScreenRecorder::IsEnable() ||
        !ReplayManager::Instance().HasReplayClip())
        return;
    auto* recorder =
        Common::ViewManager::Instance().OpenWindow<Win_MatchRecorder>(Common::WindowID::Win_MatchRecorder);
    if (!recorder) return;
    // Takes this window and the score board off the picture while recording, and puts them back
    // once the preview is closed. The callbacks below copy this lambda, because they outlive the
    // function.
    const auto show = [this](bool shown) {
        Owner().SetActive(shown);
        if (auto* board = Common::ViewManager::Instance().GetWindow(Common::WindowID::Win_ScoreBoard1))
            board->Owner().SetActive(shown);
    };
    recorder->OnRecord.Add({this, [show] { show(false); }});
    recorder->OnPreviewClosed.Add({this, [show] { show(true); }});
    // Ties the recorder to this window, so that it does not stay open after the result has gone.
    OnWindowClose.Add(recorder, &Win_MatchRecorder::Close);
}

// One coin stands for all of them, so the animation runs with a count of 1 however many were won.
// The number appears as text: in a camp match beside the reward, otherwise counted up by
// IncreaseCoin.
void Win_Debriefing::ShowCoins() {
    // Until the events' pack has arrived, the template's plain coin stands in.
    if (const auto coin = UI_ChallengeCoin::Today())
        for (const auto& image : {starM, starLight}) {
            if (!image) continue;
            image->SetSprite(coin);
            image->SetColor({});
        }
    if (starM) starM->isGrey = finalStar < 1;
    if (ABTest::DailyChallengePK())
        ShowCampReward();
    else
        PlayStarAnimation(1);
    // Has to follow ShowCampReward: TellWhereCoinsAre hides the reward and shows the level line
    // again, both set the other way there, and looks at whether moreBtn was left visible.
    if (finalStar < 1)
        TellWhereCoinsAre();
    else if (level && !ABTest::DailyChallengePK())
        StartCoroutine(IncreaseCoin(finalStar));
}

/// Whoever aimed at none learns that there are some.
void Win_Debriefing::TellWhereCoinsAre() {
    ui::Show(exp, false);
    ui::Show(level, true);
    if (level) level->SetString("coins_on_pitch");
    if (!ui::IsShown(moreBtn)) LeaveRowToNext();
}

// Without moreBtn beside it, the continue button takes the width of the row.
void Win_Debriefing::LeaveRowToNext() {
    if (continueBtn) rt::UiBox::Of(continueBtn->Owner()).SetWidth(1060);
}

// The wait equals the 1.5 + 0.25 s that PlayStarAnimation lets pass before its coin appears. The
// counting then takes half a second in total, whatever the number: 5 coins tick every 0.1 s, 10
// every 0.05 s. The caller has checked that level exists.
rt::Routine Win_Debriefing::IncreaseCoin(int final) {
    level->SetString("coin_count", {0});
    co_await rt::Seconds(1.75f);
    for (int count = 1; count <= final; ++count) {
        co_await rt::Seconds(0.5f / static_cast<float>(final));
        level->SetParam({count});
    }
}

void Win_Debriefing::ShowCampReward() {
    ui::Show(level, false);
    ui::Show(GotoMainmenu, false);
    ui::Show(stage, false);
    ui::Show(continueBtn, true);
    ui::Show(exp, true);
    ShowTimes(exp, finalStar);
    if (auto* label = moreBtn ? moreBtn->Owner().GetBelow<rt::UiText>(true) : nullptr)
        label->SetText(rt::Format("+{0}", PZ::WinSettlement::CoinsByVideo(finalStar)));
    ui::Show(moreBtn, finalStar > 0);   // no video for three times nothing
    if (moreBtn)
        moreBtn->Get<RewardWithVideo>()->OnVideoSucceed.Add({this, [this](bool) { OnTripleReward(); }});
    // The coins count for the camp as soon as the window opens; a video later adds only what comes
    // on top.
    AddToCamp(finalStar);
}

void Win_Debriefing::OnTripleReward() {
    // Only the surplus, since finalStar was credited on opening. If 4 coins bring 8 more, the camp
    // gets 8 here and the label reads ×12.
    const int more = PZ::WinSettlement::CoinsByVideo(finalStar);
    ui::Show(moreBtn, false);
    AddToCamp(more);
    PZ::WinSettlement::AddDailyCoins(more);
    ShowTimes(exp, finalStar + more);
    LeaveRowToNext();
    EventLog::LogEvent("daily_challenge_collectibles",
                       {{"quantity", more},
                        {"type", 1},
                        {"day", PZ::GameDataEffective::Now().DailyChallengeProgress},
                        {"team", ChosenCamp()}});
}

/// Each star appears in the middle; the first two then step aside.
void Win_Debriefing::PlayStarAnimation(int count) {
    // Returns before the buttons are hidden, so a template without these images keeps its way on.
    if (!starL || !starM || !starR || !Buttons) return;
    rt::UiGroup& buttons = Buttons->GetOrAdd<rt::UiGroup>();
    Buttons->SetActive(false);
    buttons.alpha = 0;
    ui::Show(bg, false);

    // For three stars the left one appears at 1.75 s, the right one at 2.35 s and the middle one
    // at 2.95 s, each side star taking 0.4 s to stand and 0.2 s to move. The buttons become active
    // together with the last star and fade in over 0.2 s.
    rt::Sequence steps;
    steps.SetTarget(*this);
    steps.AppendPause(1.5f).AppendCallback([this] { ui::Show(bg, true); }).AppendPause(0.25f);
    const auto revealAndMove = [&](rt::UiImage& star, size_t burst, float way) {
        rt::UiBox& box = star.Box();
        steps.AppendCallback([this, &star, burst] { Reveal(star, burst); }).AppendPause(0.4f);
        // The target is worked out now, while the steps are being built, from where the star
        // stands in the template.
        steps.Append(rt::Animate(box, &rt::UiBox::AnchoredPosition, &rt::UiBox::SetAnchoredPosition,
                                 box.AnchoredPosition() + rt::Vec2{way, 0}, 0.2f));
    };
    // Two stars end up 160 to either side with the middle left empty; three spread to 180, which
    // leaves room for the one between them.
    if (count == 2 || count == 3) {
        const float way = count == 2 ? 160 : 180;
        revealAndMove(*starL, 0, -way);
        revealAndMove(*starR, 1, way);
    }
    // A lone star uses burst 0, as the left one does; as the third of three it takes burst 2.
    if (count != 2) steps.AppendCallback([this, count] { Reveal(*starM, count == 3 ? 2 : 0); });
    steps.AppendCallback([this] {
        Buttons->SetActive(true);
        OfferRecording();
    });
    steps.Append(rt::AnimateNumber(&buttons, 0, 1, 0.2f, [&buttons](float alpha) { buttons.alpha = alpha; }));
    // Kept so that Continue and Destroyed can kill it; its callbacks use this window and its
    // images.
    seq = steps;
}

// The star pops from 1.3 down to its normal size. The light and the burst are optional: an index
// past the end of starParticle, or an empty reference, is passed over.
void Win_Debriefing::Reveal(rt::UiImage& star, size_t burst) {
    star.Owner().SetActive(true);
    star.Place().SetLocalScale({1.3f, 1.3f, 1});
    rt::ScaleTo(star.Owner(), 1, 0.1f);
    for (const auto& effect :
         {ui::ObjectOf(starLight), burst < starParticle.size() ? starParticle[burst].Get() : nullptr}) {
        if (!effect) continue;
        effect->SetActive(true);
        if (auto* motion = effect->Get<rt::ClipPlayer>()) motion->Play();
    }
}

void Win_Debriefing::BindButtons() {
    ui::OnClick(continueBtn, this, &Win_Debriefing::Continue);
    ui::OnClick(GotoSelectLevel, this, &Win_Debriefing::Continue);
    // At the end of a chapter this button leads to the settlement first, and its icon becomes a
    // check mark to match.
    ui::OnClick(GotoMainmenu, this,
                EndsChapter() ? &Win_Debriefing::OpenSettlement : &Win_Debriefing::Continue);
    auto* icon = GotoMainmenu ? GotoMainmenu->Owner().GetBelow<rt::UiImage>(true) : nullptr;
    if (icon && EndsChapter())
        icon->SetSprite(
            Common::ResourcesManager::Instance().GetSprite(PZ::Const::SpriteAtlasCommon(), "icon_check"));
}

void Win_Debriefing::OpenSettlement() {
    if (!IsOpen()) return;
    // Deactivated, not closed: the settlement calls Continue when it is done, and Continue does
    // nothing unless this window is still open.
    Owner().SetActive(false);
    Win_InstanceSettlement::Open(true, {this, &Win_Debriefing::Continue});
}

void Win_Debriefing::Continue() {
    if (!IsOpen()) return;
    seq.Kill();
    if (PZ::SeriesGoesOn()) goesOn = PZ::CurrentMode().InInstance ? Series::Chapter : Series::Minigame;
    BackToMenu(PZ::GameView::Current(), recordStar, false);
    SoundEffect::Instance().Mute(false);
}

// Leave has already gone back to the levels or the menu. If no series goes on, or the next match
// cannot be set up, the player simply stays there.
void Win_Debriefing::OnLeft() {
    using Context = PZ::GameDataEffective;
    bool isSetUp = goesOn == Series::Minigame &&
                   Context::SetupForMinigame(EasySave::GetInt(saveKey::minigameProgress, 0));
    if (goesOn == Series::Chapter) {
        const PlayedChapter chapter;
        // Relies on a chapter's scene ids being consecutive: with a first id of 101 and progress
        // 4, the next match is 104. An empty chapter is caught before its first id is read.
        isSetUp = !chapter.sceneIds.empty() &&
                  Context::SetupForInstance(chapter.sceneIds[0] + chapter.progress - 1);
    }
    if (isSetUp) SceneHelper::StartMatch();
}
