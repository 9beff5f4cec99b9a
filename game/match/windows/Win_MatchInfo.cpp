/*
 * Fills the poster before a match from what is set up in GameDataEffective, and raises
 * `OnStartMatch` when he presses start. OnOpen settles `dailyChallenge` and `camp` first, because
 * the later steps read them, and then runs the Show steps, some of which build on the one before.
 * `startClicked` ties the buttons together: a press on start sets it, TakeStartBack clears it, the
 * close button is refused while it is set, and OnClose reads it to tell a start from a retreat.
 */
#include "game/match/windows/Win_MatchInfo.h"

#include <algorithm>

#include "game/foundation/MonoHelper.h"
#include "game/foundation/Util.h"
#include "game/foundation/data/Numbers.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/match/LegendaryRun.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/windows/LocalDate.h"
#include "game/match/windows/UI_ClubSide.h"
#include "game/net/save/BuffSave.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/Inks.h"
#include "game/ui/ThemeManager.h"
#include "game/ui/controls/LoadClickhint.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/pictures/FlagHelper.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/DateText.h"
#include "game/ui/texts/LanguageSetting.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Text.h"

using PZ::ABTest;
using PZ::GameDataEffective;

namespace {

bool IsTrainingShown() {
    const PZ::MatchMode& mode = PZ::CurrentMode();
    return !mode.IsLegendaryMatch && PZ::GameData::IsTraining(mode.MatchSceneId);
}

/// 0 for camp A, 1 for B; -1 until he has chosen.
int CampOfToday() {
    // A side saved on an earlier day stays in the save, so it counts only when the progress saved
    // with it is today's.
    const bool isToday =
        EasySave::GetInt(saveKey::dailyChallengeProgress, -1) == ABTest::DailyChallengeProgress();
    return isToday ? EasySave::GetInt(saveKey::dailyChallengeSide, -1) : -1;
}

/// Drawn once a day, so that he finds the same one when he comes back to the poster.
int CampToSuggest() {
    constexpr const char* key = "daily_challenge_suggested_side";
    const int first = 2 * ABTest::DailyChallengeProgress();
    // Day and camp share one number. On day 7 it is 14 or 15; on day 8 `first` is 16, so a stored
    // 15 gives -1 and a new camp is drawn.
    if (const int known = EasySave::GetInt(key, -1) - first; known == 0 || known == 1) return known;
    const int drawn = Common::Util::RandomGetTwo(0, 1);
    EasySave::SetInt(key, first + drawn);
    return drawn;
}

// The delegate is taken by value, so the coroutine holds its own copy through the wait, when the
// window that passed it may be gone.
rt::Routine CallInHalfASecond(rt::Delegate<> action) {
    co_await rt::Seconds(0.5f);
    action();
}

}   // namespace

// The strings are the keys under which a template saves its references, so they must not change
// with the members. What is on no template stays unset, and code that uses it has to allow for
// that.
void Win_MatchInfo::Describe(rt::Fields<Win_MatchInfo>& saved) {
    saved("closeBtn", &Win_MatchInfo::closeBtn);
    saved("startBtn", &Win_MatchInfo::startBtn);
    saved("videoStart", &Win_MatchInfo::videoStart);
    saved("timeBtn", &Win_MatchInfo::timeBtn);                   // on no template
    saved("endBtn", &Win_MatchInfo::endBtn);                     // on no template
    saved("startBtnExtra", &Win_MatchInfo::startBtnExtra);       // on no template
    saved("videoStartExtra", &Win_MatchInfo::videoStartExtra);   // on no template
    saved("timeBtnExtra", &Win_MatchInfo::timeBtnExtra);         // on no template
    saved("endBtnExtra", &Win_MatchInfo::endBtnExtra);           // on no template
    saved("Scene", &Win_MatchInfo::Scene);
    saved("Season", &Win_MatchInfo::Season);
    saved("Competition", &Win_MatchInfo::Competition);
    saved("CompetitionInfo", &Win_MatchInfo::CompetitionInfo);
    saved("Competition1", &Win_MatchInfo::Competition1);           // on no template
    saved("CompetitionInfo1", &Win_MatchInfo::CompetitionInfo1);   // on no template
    saved("Competition3", &Win_MatchInfo::Competition3);           // on no template
    saved("CompetitionInfo3", &Win_MatchInfo::CompetitionInfo3);   // on no template
    saved("Competition5", &Win_MatchInfo::Competition5);           // on no template
    saved("CompetitionInfo5", &Win_MatchInfo::CompetitionInfo5);   // on no template
    saved("Time", &Win_MatchInfo::Time);
    saved("commentStr", &Win_MatchInfo::commentStr);
    saved("heroGoalText", &Win_MatchInfo::heroGoalText);
    saved("sides", &Win_MatchInfo::sides);
    saved("trainingSide", &Win_MatchInfo::trainingSide);
    saved("trainingTeam", &Win_MatchInfo::trainingTeam);
    saved("IsHome", &Win_MatchInfo::IsHome);
    saved("Team", &Win_MatchInfo::Team);
    saved("Flag", &Win_MatchInfo::Flag);
    saved("extraPanel", &Win_MatchInfo::extraPanel);
    saved("buffPanel", &Win_MatchInfo::buffPanel);
    saved("loadingMask", &Win_MatchInfo::loadingMask);
    saved("training", &Win_MatchInfo::training);
    saved("hardMark", &Win_MatchInfo::hardMark);
    saved("superhardMark", &Win_MatchInfo::superhardMark);
    saved("heroGoalPanel", &Win_MatchInfo::heroGoalPanel);
    saved("buffs", &Win_MatchInfo::buffs);
    saved("openDailyPanel", &Win_MatchInfo::openDailyPanel);
    saved("chooseSide", &Win_MatchInfo::chooseSide);
}

void Win_MatchInfo::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    GameDataEffective& match = GameDataEffective::Now();
    // The steps below use these three without asking again.
    if (!match.Scene || !match.GetMyClub() || !match.OppoClub) throw rt::Error("no match is set up");
    after = TryParameterAs<rt::Delegate<>>(parameter).value_or(rt::Delegate<>());
    dailyChallenge = match.DailyChallenge;
    camp = CampOfToday();
    // Camp A is the default. Only a scene whose team is drawn suggests one, and a choice already
    // made today wins over both.
    if (camp < 0) camp = match.Scene->ChooseTeam == Drawn ? CampToSuggest() : 0;

    ui::OnClick(closeBtn, this, &Win_MatchInfo::OnCloseButton);
    ui::OnClick(startBtn, this, &Win_MatchInfo::OnStartButton);
    for (const auto& extra : {startBtnExtra, videoStartExtra, timeBtnExtra, endBtnExtra})
        ui::Show(extra, false);
    if (startBtn && GameProgress::Progress() <= 3)
        Owner().GetOrAdd<LoadClickhint>().SetupTarget(*startBtn, {}, true, true);

    // Must come before the titles are written, since it may point `Competition` and
    // `CompetitionInfo` at other labels.
    ChooseTitle();
    match.IsLegendaryMatch ? ShowLegendaryTitle() : ShowTitle();
    // Needs the titles in place: it looks at whether the stage was left empty.
    ShowStage();
    RefreshHeroGoalPanel();
    ShowClubs();
    // Comes after ShowTitle, which hides `extraPanel` outside a daily challenge and would hide the
    // buffs with it.
    ShowBuffs();
    ShowStory();
    // Last word on these two: ShowTitle may have just shown `Season`.
    if (!ABTest::ShowMatchInfoTitle()) {
        ui::Show(Season, false);
        ui::Show(Time, false);
    }
    match.DailyChallengeQuit = match.InstanceQuit = false;
    if (dailyChallenge) openDailyPanel();
}

void Win_MatchInfo::ChooseTitle() {
    using Theme = ThemeManager::Theme;
    const Theme theme = ThemeManager::Instance().EffectiveTheme();
    for (const auto& [look, title, info] :
         {std::tuple{Theme::Thanksgiving2026, Competition3, CompetitionInfo3},
          {Theme::Christmas2026, Competition5, CompetitionInfo5},
          {Theme::PlaceHolde, Competition1, CompetitionInfo1}}) {
        // Runs for all three looks, so the frames of the themes that are not in force are hidden
        // as well.
        ui::Show(ui::ParentOf(title), look == theme);
        if (look != theme || !title) continue;
        ui::Show(ui::ParentOf(Competition), false);
        // From here on the rest of the class writes to the themed labels without knowing it. If
        // the theme has no label of its own, the plain pair stays in use.
        Competition = title;
        CompetitionInfo = info;
    }
}

void Win_MatchInfo::ShowLegendaryTitle() {
    using namespace PZ::GameData;
    const auto& totalScore = PZ::ContextCalls().legendaryTotalScore;
    // Counts from 1: a total of 0, or no callback at all, shows stage 1. It is written even if the
    // return below leaves the other titles alone.
    if (Scene) Scene->SetString("stage_n", {(totalScore ? totalScore() : 0) + 1});
    const LegendarySeason* season = GetLegendarySeasonById(LocalDataBase::LegendarySeasonId());
    const LegendaryCompetition* run = LegendaryRun();
    // Stands before the first use of `run` and `season`, which are read unchecked below.
    if (!NextLegendaryScene()) return;

    if (Season) ui::SetWritten(Season->Get<rt::UiText>(), GetString(run->NameStr));
    // The enum's value is the index into its names, and the name becomes part of a text key,
    // "Str_" and the name.
    const std::string_view type = NamesOf(season->Type)[static_cast<size_t>(season->Type)];
    ui::SetWritten(Competition, rt::ToUpper(GetString("Str_" + std::string(type))));
    ui::SetWritten(CompetitionInfo,
                   rt::ToUpper(GetString(LegendaryScheduleName[LocalDataBase::LegendaryMatchIndex()])));
    ui::SetText(Time, DateText(LegendaryDay()));
}

void Win_MatchInfo::ShowTitle() {
    using namespace PZ::GameData;
    GameDataEffective& match = GameDataEffective::Now();
    ui::Show(extraPanel, dailyChallenge);
    if (Scene) Scene->SetString("level_n", {match.MatchSceneId});
    ui::SetText(Time, DateText(LocalToday()));
    ui::Show(timeBtn, false);
    ui::Show(endBtn, false);
    // While the season award runs, a match that was won before starts only by `videoStart`.
    const bool needsVideo = videoStart && !dailyChallenge && ABTest::ReplayVideo() &&
                            PZ::SeasonAwardManager::IsActivated(match.Scene->SeasonId) &&
                            GameProgress::RawProgress() <= ABTest::MaxSceneId() &&
                            match.MatchSceneId < GameProgress::Progress();
    ui::Show(videoStart, needsVideo);
    if (needsVideo) {
        ui::Show(startBtn, false);
        RewardWithVideo& video = *videoStart->Get<RewardWithVideo>();
        video.SetTunnel(VideoTunnel::leveltour_replay);
        // Raises the click of the hidden start button, so a start after the video takes the same
        // path through OnStartButton as a press.
        video.OnVideoSucceed.Add({this, [this](bool) { startBtn->Clicked.RaiseGuarded(); }});
    }

    match.DailyChallengeJustFinished = false;
    const PZ::GameData::Season* season = GetSeasonByProgress(match.MatchSceneId);
    if (Season && season) Season->SetString("season_n", {season->Id});
    ui::Show(Season, season && !dailyChallenge);
    if (IsTrainingShown())
        ui::SetWritten(Competition,
                       rt::ToUpper(StringLoader::Instance().GetString(
                           IsTrial(match.MatchSceneId) ? "CompName_Trial" : "CompName_Training")));
    else if (match.Competition)
        ui::SetWritten(Competition, rt::ToUpper(GetString(match.Competition->NameStr)));
    // Without a text the label keeps what the template gave it, and ShowStage steps in only if
    // that is empty.
    if (!match.Scene->InfoStr.empty()) ui::SetWritten(CompetitionInfo, GetString(match.Scene->InfoStr));
}

/// The stage of a cup is the headline. Without one the competition is.
void Win_MatchInfo::ShowStage() {
    if (!Competition || !CompetitionInfo || !CompetitionInfo->Text().empty()) return;
    ui::Show(CompetitionInfo, false);
    rt::TextStyle style = Competition->Style();
    style.size = CompetitionInfo->Style().size;
    Competition->SetStyle(style);
    Competition->SetColor(CompetitionInfo->Color());
    rt::UiBox& box = Competition->Box();
    // Has to precede the measuring below, which compares the filled width with that of the stage's
    // label.
    box.Fill();
    // If the filled box is 1000 wide and the stage's label 880, 120 are kept free, on the right
    // or, in a script that runs from right to left, on the left.
    const float closing = box.Size().x - CompetitionInfo->Box().Size().x;   // room of the button beside it
    LanguageSetting::IsRightToLeft() ? box.SetOffsets({closing, 0}, {}) : box.SetOffsets({}, {-closing, 0});
}

void Win_MatchInfo::RefreshHeroGoalPanel() {
    const GameDataEffective& match = GameDataEffective::Now();
    // Levels in which he keeps goal offer him no goal to score, so they do not count.
    const int chances = static_cast<int>(
        std::ranges::count_if(match.Scene->Levels, std::not_fn(PZ::GameData::IsKeeperLevel)));
    // A match qualifies only below this limit. For a cheated save it is one past the last scene,
    // so that the last scene itself still qualifies.
    const int limit =
        LocalDataBase::Data().cheated() ? ABTest::MaxSceneId() + 1 : GameProgress::RawProgress();
    const bool isShown =
        ABTest::SeasonAwardMode() > 0 && PZ::SeasonAwardManager::IsActivated(match.Scene->SeasonId) &&
        !match.IsLegendaryMatch && !dailyChallenge && match.MatchSceneId < limit && chances > 0;
    ui::Show(heroGoalPanel, isShown);
    if (isShown)
        ui::SetText(heroGoalText,
                    rt::Format("{0}/{1}",
                               std::min(PZ::Utils::GetLevelHeroGoalRecordCount(match.MatchSceneId), chances),
                               chances));
}

void Win_MatchInfo::ShowClubs() {
    const GameDataEffective& match = GameDataEffective::Now();
    const PZ::GameData::Club &own = *match.GetMyClub(), &opponent = *match.OppoClub;
    // Everything on the poster is indexed by home and away, so the player's club is placed by this
    // and not always first.
    const Side mine = match.Scene->IsHome ? Home : Away, theirs = match.Scene->IsHome ? Away : Home;
    for (const auto& [side, words] : {std::pair{Home, "home"}, {Away, "away"}}) {
        // These are the labels, not the scene's flag of the same name. On neutral ground their
        // parents are hidden on both sides.
        if (!IsHome[side]) continue;
        IsHome[side]->SetString(words);
        IsHome[side]->Owner().Parent()->SetActive(!match.Scene->IsNeutral);
    }

    ui::SetWritten(Team[mine], PZ::GameData::GetString(own.NameStr));
    ui::SetWritten(Team[theirs], PZ::GameData::GetString(opponent.NameStr));
    ShowFlags(mine, theirs);
    if (own.Id == opponent.Id) EventLog::LogEvent("same_team", "id", own.Id);

    if (!sides[Home] || !sides[Away]) return;
    // The hero stands with the other club only for camp B of a daily challenge, and only when his
    // own club is at home.
    if (!IsTrainingShown() || !trainingSide)
        return UI_ClubSide::ShowBoth(*sides[mine], *sides[theirs],
                                     dailyChallenge && mine == Home && camp == 1);
    // At training there is no opponent to show: the two halves give way to a single one.
    for (const auto& side : sides) ui::Show(side, false);
    ui::Show(trainingSide, true);
    trainingSide->ShowAlone();
    const bool isStarTraining = PZ::GameData::IsTrainingStar(match.MatchSceneId);
    ui::SetWritten(trainingTeam, PZ::GameData::GetString(own.NameStr));
    ui::Show(trainingTeam, !isStarTraining);
    ui::Show(training, isStarTraining);
}

/// Only where clubs of two countries meet. A national team's crest is its flag already.
void Win_MatchInfo::ShowFlags(Side mine, Side theirs) {
    const GameDataEffective& match = GameDataEffective::Now();
    const PZ::GameData::Club &own = *match.GetMyClub(), &opponent = *match.OppoClub;
    if (own.Nation.empty() || opponent.Nation.empty() || own.Nation == opponent.Nation) return;
    for (const auto& [flag, club] : {std::pair{Flag[mine], &own}, {Flag[theirs], &opponent}}) {
        if (!flag) continue;
        flag->SetSprite(FlagHelper::GetNationSprite(club->Nation));
        // The sprite is set even for a national team, but its flag stays hidden.
        ui::Show(flag, flag->Sprite() && !club->IsNationalTeam());
    }
}

void Win_MatchInfo::ShowBuffs() {
    // The panel appears only during a run of wins. Nothing is hidden here, so otherwise it stays
    // as the template has it.
    if (!buffPanel || !BuffManager::Instance().Available() || BuffSave::WinCombo() <= 0) return;
    ui::Show(extraPanel, true);
    ui::Show(buffPanel, true);
    buffs.Refresh();
}

void Win_MatchInfo::ShowStory() {
    const GameDataEffective& match = GameDataEffective::Now();
    // Tag 1 shows the hard mark and tag 2 the superhard one; 0, which also stands for the test
    // being off, shows neither.
    const int difficulty = ABTest::LevelDifficultyTag() ? match.Scene->DifficultyTag : 0;
    ui::Show(hardMark, difficulty == 1);
    ui::Show(superhardMark, difficulty == 2);
    const bool hasStory = ABTest::PlotText() && !match.Scene->CommentStr.empty();
    ui::Show(commentStr, hasStory);
    if (hasStory) ui::SetWritten(commentStr, match.FormatStringById(match.Scene->CommentStr));
}

void Win_MatchInfo::OnStartButton() {
    // The exchange sets the flag and tells whether it was set already, so a second press does
    // nothing. A closed window returns before it touches the flag.
    if (!IsOpen() || std::exchange(startClicked, true)) return;
    startBtn->SetInteractable(false);
    ui::Show(loadingMask, true);
    if (OnStartMatch.Empty()) return;
    dailyChallenge ? StartDailyChallenge() : OnStartMatch.RaiseGuarded();
}

void Win_MatchInfo::StartDailyChallenge() {
    const PZ::GameData::Scene scene = *GameDataEffective::Now().Scene;
    const int side = CampOfToday();
    // The scene names his team itself unless it is Free or Drawn; then a choice saved today
    // overrules nothing.
    const bool isFixed = scene.ChooseTeam != Free && scene.ChooseTeam != Drawn;
    // He is asked only if the scene leaves it open, he has not chosen today and it is no star
    // training. `chooseSide` gets the suggested camp, and the start button stays locked until
    // TakeStartBack. Star training without a choice goes on with side -1, which is not 1 and so
    // means the first team.
    if (!isFixed && side < 0 && scene.MatchType != PZ::GameData::MatchType::training_star)
        chooseSide(camp);
    else if (GameDataEffective::SetupForDailyChallenge(isFixed ? scene.ChooseTeam == Second : side == 1, -1,
                                                       true))
        OnStartMatch.RaiseGuarded();
    else
        TakeStartBack();
    EventLog::LogEvent("daily_challenge_start_2", "player_tier",
                       EasySave::GetInt(saveKey::difficultyTier, 7));
}

void Win_MatchInfo::HideBehind(Common::WindowBase* other) {
    if (!other) return TakeStartBack();
    Owner().SetActive(false);
    // The poster is only inactive meanwhile, not closed. It comes back when the other window
    // closes, unless it has been closed itself by then.
    other->OnWindowClose.Add({this, [this] {
                                  if (IsOpen()) TakeStartBack();
                              }});
}

void Win_MatchInfo::StartNow() {
    startClicked = true;   // or the close would set the career up again
    OnStartMatch.RaiseGuarded();
}

// Undoes what OnStartButton and HideBehind did: activity, flag, button and mask. Leaving the flag
// set would block both start and close.
void Win_MatchInfo::TakeStartBack() {
    Owner().SetActive(true);
    startClicked = false;
    startBtn->SetInteractable(true);
    ui::Show(loadingMask, false);
}

void Win_MatchInfo::OnCloseButton() {
    if (!IsOpen() || startClicked) return;
    SoundEffect::Instance().Play(SoundID::LevelStartPopupClose);
    Common::ViewManager::Instance().CloseWindow(this);
    // `after` belongs to a retreat from a daily challenge; a start does not call it.
    if (dailyChallenge && after) rt::StartRoutine(CallInHalfASecond(after));
}

void Win_MatchInfo::OnClose() {
    WindowBase::OnClose();
    // The daily challenge has taken the place of his career match in the shared setup. If he
    // leaves without starting, the match at his progress is set up again; after a start the
    // challenge must stay, since it is about to be played.
    if (dailyChallenge && !startClicked) (void)GameDataEffective::SetupForSeason(GameProgress::Progress());
}
