/*
 * Decides which words appear during a match, in a written line and in short comments that share
 * one place. TellLevel starts a routine that waits for a question and for silence, chooses the
 * line and remembers it in told, from which TellAgain can bring it back. After a loss the hints
 * are stored first and used up when the next line is chosen. Comments run from the engine's codes
 * through OnComment to AutoCommentary, which drops what does not suit the moment. StartLevel and
 * OnDecision reset what may be told once per level or once per decision.
 */
#include "game/match/controller/MatchWords.h"

#include <algorithm>
#include <array>
#include <utility>

#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/gamedata/match/StarRule.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/Commentary.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/Match.h"
#include "game/match/scene/StadiumBoard.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/state/MatchLevels.h"
#include "game/match/tools/PitchTools.h"
#include "game/match/windows/AutoPlotString.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"
#include "runtime/ui/UiText.h"

namespace PZ {

using Kind = Comment::Kind;

// Either the general flag is on, or the one for teaching texts together with score mode. Without
// them the written line stays unused, apart from texts that go straight to ShowLine.
static bool HasWrittenComments() {
    return ABTest::PlotText() || (ABTest::DigitalTeachTexts() && GameDataEffective::Now().ScoreMode);
}

MatchWords::MatchWords(Match& match, rt::Component& hud, Commentary& commentary, rt::Object& plotText,
                       rt::Object& paidEnergy)
    : match(match), hud(hud), commentary(commentary), plotText(plotText), paidEnergy(paidEnergy) {}

// ---- The written line ----

void MatchWords::ShowPlot(bool show, std::string_view strId, bool ui_string) {
    hud.StopCoroutine(tellLevelCO);   // it would tell of what is over
    // Hiding works in every mode, which is why it comes before the checks on whether a line may be
    // shown.
    if (!show) return plotText->SetActive(false);
    const auto& context = GameDataEffective::Now();
    if (!HasWrittenComments() || (context.SavePenalty && strId.empty())) return;   // they tell of an attack
    if (context.RealPvP && strId.empty()) return;   // composed lines would tell of a match that stands 0-0
    rt::Log::Info("[InMatch] ====================");
    const GameData::Level* level = MatchLevels::CurrentLevel();
    // Without a level both numbers are 0, so the text below can still be formatted.
    const auto [home, guest] = level ? StadiumBoard::PenaltiesOfHomeAndGuest(*level) : std::pair<int, int>();
    // There are three sources. A text of the interface is looked up as it stands, a given id or
    // score mode is formatted with the two penalty counts, and otherwise a line is composed for
    // the level. In score mode the id may be empty and is still passed on.
    const std::string text =
        ui_string ? StringLoader::Instance().GetString(strId)
        : !strId.empty() || context.ScoreMode
            ? context.FormatStringById(std::string(strId), std::array{home, guest})
            : AutoPlotString::Format(GameData::PlotStringType::InMatch, MatchLevels::CurrentLevelId());
    ShowLine(text);
}

void MatchWords::ShowLine(const std::string& text) {
    // A real text drives out the comment, since both use the same place. An empty one just hides
    // the line and lets a comment go on.
    if (!text.empty()) commentary->Hide();
    plotText->SetActive(!text.empty());
    plotText->GetBelow<rt::UiText>(true)->SetText(text);
}

// An empty id takes the line away, so the caller can withdraw its advice with the same method.
void MatchWords::Advise(std::string_view strId) {
    ShowPlot(!strId.empty(), strId, true);
}

void MatchWords::TellLevel(float silence) {
    // The waiting routine is replaced, so the silence is counted from the latest call and two
    // routines can't both write a line.
    hud.StopCoroutine(tellLevelCO);
    tellLevelCO = hud.StartCoroutine(TellWhenAsked(silence));
}

/// The words may tell of the kick, so they wait for its question, and until a comment has left their place.
rt::Routine MatchWords::TellWhenAsked(float silence) {
    co_await rt::Seconds(silence);
    // While nothing is asked the input stands at INPUT_NONE. The wait ends with a question or a
    // cinematic, provided that no comment is being spoken at that moment.
    const auto isAsked = [this] {
        return match.ballDestInput->InputStep() != BallDestInput::INPUT_STATE::INPUT_NONE;
    };
    while ((!isAsked() && !match.IsCinematic()) || commentary->IsSpeaking()) co_await rt::NextFrame();
    // The handle must be empty before ShowPlot is called further down, because ShowPlot stops the
    // routine it names, which would be this one.
    tellLevelCO = {};
    const GameData::Level* level = MatchLevels::CurrentLevel();
    if (!level) rt::Log::Warning("Level {0} doesn't exist!", MatchLevels::CurrentLevelId());
    if (level && !level->PlotStr.empty()) rt::Log::Info("[InMatch] {0}", level->PlotStr);
    // The exchange makes the paid energy appear once for each time it is set. It has a routine of
    // its own, so its four seconds don't hold up the words.
    if (std::exchange(hasPaidEnergy, false)) hud.StartCoroutine(ShowPaidEnergy());
    bool teachesTurning = false;
    // Words after a loss come before everything else. They are taken even if written comments are
    // off, so they can't turn up later at an unrelated level.
    if (const std::string words = TakeWordsAfterLoss(); !words.empty()) {
        if (HasWrittenComments()) ShowLine(words);
    } else {
        // The level's own text comes first. Without one, the first meeting with stars is
        // explained, then turning the view is taught, and only if neither happens does ShowPlot
        // compose a line.
        const std::string own = level ? level->PlotStr : "";
        const bool tellsOfStars = own.empty() && TellOfStars();
        teachesTurning = own.empty() && !tellsOfStars && match.ballDestInput->TeachTurning();
        if (!tellsOfStars && !teachesTurning) ShowPlot(true, own);
    }
    // Remembers the decision together with what was really on screen. If the line was refused or
    // hidden, the words are empty and TellAgain has nothing to bring back.
    told = {match.ballDestInput->InputSequenceId(),
            plotText->IsActive() ? plotText->GetBelow<rt::UiText>()->Text() : "", teachesTurning};
}

void MatchWords::TellAgain() {
    if (plotText->IsActive() || told.decision < 0) return;
    // Advice on shooting that was put aside after a loss is due now that a shot is suggested. It
    // takes the place of the remembered line and is bound to this decision, so the check below
    // lets it through.
    if (!adviceForShot.empty() && match.ballDestInput->HintsShot())
        told = {match.ballDestInput->InputSequenceId(), std::exchange(adviceForShot, {})};
    // A line belongs to the decision for which it was chosen. After a pass the sequence has moved
    // on, and the old words would no longer fit.
    if (match.ballDestInput->InputSequenceId() != told.decision) return;
    if (told.teachesTurning)
        match.ballDestInput->TeachTurning();   // unless he has turned the view since
    else
        ShowLine(told.words);
}

/// At the first that he meets, once.
bool MatchWords::TellOfStars() {
    const bool isFirst = HasWrittenComments() && !CurrentMode().DailyChallenge &&
                         HeroStarManager::Instance().GeneratedStarCount() > 0 && !GameData::KnowsStars();
    if (!isFirst) return false;
    // Noted before the line is shown, so the explanation is not repeated even if the player leaves
    // at once.
    GameData::NoteStarsTold();
    ShowPlot(true, "tip_stars", true);
    return true;
}

rt::Routine MatchWords::ShowPaidEnergy() {
    paidEnergy->SetActive(true);
    co_await rt::Seconds(4);
    paidEnergy->SetActive(false);
}

// ---- After a loss ----

/// He may have looked away while the offer ran out.
void MatchWords::HintAfterMiss() {
    const auto& context = GameDataEffective::Now();
    // Lesson and advice are taken before the mode is checked, so a duel has them too. What it goes
    // without is the sentence about trying again.
    lesson = match.remoteMatch->miss.lesson;
    advice = match.remoteMatch->miss.advice;
    if (context.PvPMode != 0) return;
    // The wording depends on whether a score is at stake: in the career the kind of match decides,
    // elsewhere the daily challenge does.
    const bool hasScore = RunningEvents::IsCareerMatch() ? GameData::NeedOfficial(context.MatchSceneId)
                                                         : context.DailyChallenge;
    afterLoss = StringLoader::Instance().GetString(hasScore ? "Lesson_StartOver" : "Lesson_Again");
}

void MatchWords::HintAfterFirstKick() {
    // The reason for the miss is put on a line above the fixed sentence. Without a reason that
    // sentence stands alone, with no empty line before it. Whatever afterLoss held before is
    // replaced.
    const std::string& words = match.remoteMatch->miss.words;
    afterLoss = words.empty() ? "" : GameData::GetString(words) + "\n";
    afterLoss += StringLoader::Instance().GetString("Lesson_FirstKick");
}

/// The lesson is of another decision than he is asked now. Who should pass first reads later how to shoot,
/// and who may shoot at once is not told to pass.
std::string MatchWords::TakeWordsAfterLoss() {
    // If the coming decision suggests a shot, advice to pass is the wrong one, and otherwise
    // advice to shoot is. Say the lesson was to shoot and a pass is asked first: the lesson moves
    // to adviceForShot and TellAgain shows it later. A lesson about passing is dropped instead.
    const auto unfit = match.ballDestInput->HintsShot() ? Miss::Advice::Pass : Miss::Advice::Shot;
    if (std::exchange(advice, {}) == unfit) {
        std::string later = std::exchange(lesson, {});
        if (unfit == Miss::Advice::Shot) adviceForShot = std::move(later);
    }
    const GameData::Level* level = MatchLevels::CurrentLevel();
    const bool startsOver = !afterLoss.empty() && CurrentMode().PvPMode == 0;
    if (startsOver && level && !level->PlotStr.empty()) {   // what it teaches, once more
        // A lesson pushes out the sentence about starting over, and the level's own text then
        // takes the lesson's place. The result stays at two parts: what went wrong, then what the
        // level teaches.
        if (!lesson.empty()) afterLoss = std::exchange(lesson, {});
        lesson = GameDataEffective::Now().FormatStringById(level->PlotStr);
    }
    // The separator is chosen before the exchanges below empty both strings. A line break is
    // needed only when both parts exist.
    const char* between = afterLoss.empty() || lesson.empty() ? "" : "\n";
    return std::exchange(afterLoss, {}) + between + std::exchange(lesson, {});
}

void MatchWords::TellStarKept() {
    const bool keepsStar = HeroStarManager::Instance().TookInLevel() && !CurrentMode().DailyChallenge;
    // The mark is set only when a star is kept, because the exchange is not reached otherwise. An
    // early call without a star therefore doesn't use up the message for this level.
    if (keepsStar && !std::exchange(isStarKeptTold, true)) ShowPlot(true, "Star_Kept", true);
}

// ---- Comments ----

void MatchWords::StartLevel() {
    decreasedPlayer.clear();
    told = {};
    adviceForShot.clear();
    isStarKeptTold = false;
}

void MatchWords::OnDecision() {
    commentary->OnAsked();
    // Each decision may be followed by one save, so the mark is released here.
    isSaveTold = false;
}

void MatchWords::OnPassComment(OpCode opCode, int databaseId) {
    if (ABTest::BulletTimeNew() && match.ballDestInput->InputSequenceId() == 0)
        return;   // before the first kick
    // A one-touch shot goes straight to the comments, without the check for a formal match and
    // without looking at the gate.
    if (opCode == OpCode::ScCommOneTouchShot) return OnComment(opCode);
    if (!GameData::IsFormalMatch(CurrentMode().MatchSceneId)) return;
    // No praise for a pass to a man whose gate has just cost points
    const bool costPoints = std::exchange(match.tools->DecreaseScore, false) &&
                            std::ranges::count(decreasedPlayer, databaseId) == 0;
    // The mark of lost points is used up by reading it. A man's first costly pass in a level is
    // met with silence and puts him on the list; if he costs points again, his pass is commented
    // like others.
    if (costPoints)
        decreasedPlayer.push_back(databaseId);
    else
        OnComment(opCode);
}

void MatchWords::OnComment(OpCode opCode) {
    const Comment* comment = Comment::On(opCode);
    if (!comment) return;
    // When the player is the keeper himself, a comment about the keeper is about him, so it
    // becomes the message for his own save.
    if (GameDataEffective::Now().SavePenalty && comment->about == Comment::Man::Keeper)
        return TellPenaltySaved();
    // Under plan 2 a long goal leaves out the first variant. With three variants the draw then
    // starts at 2 instead of 1, while the upper argument stays 4.
    const bool hasOnlySecond = opCode == OpCode::ScCommLongGoal && ABTest::MatchFeedbackTextsPlan() == 2;
    const int variant = rt::Random::Shared().Int(hasOnlySecond ? 2 : 1, comment->variants + 1);
    // The condition of the comment is tested against the match, and a comment that does not hold
    // is dropped without a substitute.
    if (comment->IsTrue(match))
        AutoCommentary(comment->TextId(match, variant), comment->kind, Comment::Find(match, comment->about));
}

void MatchWords::TellPenaltySaved() {
    if (std::exchange(isSaveTold, true)) return;   // he may parry the ball and then catch it
    AutoCommentary("Save_own", Kind::Goal);
    // Listeners hear of the save after the comment was requested, and once per decision because of
    // the check above.
    OnPenaltySaved.Invoke();
}

void MatchWords::TellGoalSwitched(bool isOpen) {
    isOpen ? AutoCommentary("GoalUnlock", Kind::Good) : AutoCommentary("GoalLock", Kind::Bad);
}

// The last gate for comments, whoever asks for them. It filters by mode and camera, formats the
// text, and passes on whether the player is still aiming.
void MatchWords::AutoCommentary(std::string_view strId, Kind kind, rt::Object* player) {
    const auto& context = GameDataEffective::Now();
    // In a real duel these three ids, which tell of its end, are let through and the rest are
    // dropped.
    const bool endsDuel = strId == "time_up" || strId == "you_win" || strId == "you_lose";
    if (context.RealPvP && !endsDuel) return;
    const bool cameraIsOnItsWay = PitchcraftCamera::Instance()->WatchesGoal();
    // Under plan 1 a comment about a save is withheld while the camera watches the goal. It is
    // recognised by the letters Save within its id, as in Save_own, so the spelling of a new id
    // matters here.
    if (ABTest::MatchFeedbackTextsPlan() == 1 && cameraIsOnItsWay && strId.find("Save") != strId.npos) return;

    // The frame of the hero's time still lies ahead, so the commentary is told that he is aiming.
    const bool isAiming = match.FrameCount < match.ballDestInput->heroTimeFrameCount;
    commentary->Show(context.FormatStringById(std::string(strId)), kind, player, isAiming);
    // This must follow Show, as it applies to the comment now on screen. Other comments are left
    // to end as usual.
    if (strId == "time_up") commentary->Keep();   // the result may be seconds away
}

void MatchWords::EndCommentary() {
    commentary->Hide();
}

}   // namespace PZ
