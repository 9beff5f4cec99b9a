/*
 * Fills the score board in its different forms: teams alone before the match, teams with a score,
 * and the final result with crests and penalties or with the totals of two camps. OnOpen reads the
 * type from its parameter, writes the teams and leaves the rest to ShowScore, which may hand over
 * to ShowCamps. Names, colours, goals and crests are gathered as the player's and the opponent's
 * and pass through HomeFirst before they reach the left or right fields, so the sides agree with
 * each other.
 */
#include "game/match/windows/Win_ScoreBoard.h"

#include <algorithm>
#include <numeric>

#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/LegendaryRun.h"
#include "game/match/controller/GameView.h"
#include "game/match/scene/Match.h"
#include "game/match/windows/UI_Crest.h"
#include "game/net/link/CampScore.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/pictures/FlagHelper.h"
#include "game/ui/texts/BlockedWordManager.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"
#include "runtime/services/Phone.h"

namespace {

/// The player's and the opponent's, the home side's first.
template <class T>
std::pair<T, T> HomeFirst(T mine, T theirs) {
    // Playing away, HomeFirst(2, 1) gives {1, 2}. Without a scene the player counts as the home
    // side.
    const auto& scene = PZ::GameDataEffective::Now().Scene;
    if (scene && !scene->IsHome) std::swap(mine, theirs);
    return {std::move(mine), std::move(theirs)};
}

/// A legendary match borrows a competition of the career for its colours, and has a name of its own.
const std::string* CompetitionName() {
    const PZ::GameDataEffective& context = PZ::GameDataEffective::Now();
    const auto* legendary = context.IsLegendaryMatch ? PZ::GameData::LegendaryRun() : nullptr;
    // A legendary match without a run falls back to the competition, and the result is null if
    // there is none either. The pointer leads into the game data; nothing is copied.
    if (legendary) return &legendary->NameStr;
    return context.Competition ? &context.Competition->NameStr : nullptr;
}

std::string BoardName(const PZ::GameData::Club* club) {
    // A missing club gives an empty name instead of a crash, so callers need not check.
    return club ? rt::ToUpper(PZ::GameData::GetString(club->NameStr)) : std::string();
}

void PaintIfAny(const rt::Ref<rt::UiGraphic>& graphic, rt::Color color) {
    if (graphic) graphic->SetColor(color);
}

}   // namespace

void Win_ScoreBoard::Describe(rt::Fields<Win_ScoreBoard>& saved) {
    saved("board", &Win_ScoreBoard::board);
    saved("competitionName", &Win_ScoreBoard::competitionName);
    saved("team0", &Win_ScoreBoard::team0);
    saved("team1", &Win_ScoreBoard::team1);
    saved("score", &Win_ScoreBoard::score);
    saved("color00", &Win_ScoreBoard::color00);
    saved("color01", &Win_ScoreBoard::color01);
    saved("color10", &Win_ScoreBoard::color10);
    saved("color11", &Win_ScoreBoard::color11);
    saved("top", &Win_ScoreBoard::top);
    saved("bg1", &Win_ScoreBoard::bg1);   // on no template
    saved("normalBoard", &Win_ScoreBoard::normalBoard);
    saved("pkBoard", &Win_ScoreBoard::pkBoard);
    saved("finalBoard", &Win_ScoreBoard::finalBoard);
    saved("finalScore0", &Win_ScoreBoard::finalScore0);
    saved("finalScore1", &Win_ScoreBoard::finalScore1);
    saved("penalties", &Win_ScoreBoard::penalties);
    saved("crest0", &Win_ScoreBoard::crest0);
    saved("crest1", &Win_ScoreBoard::crest1);
    saved("own0", &Win_ScoreBoard::own0);
    saved("own1", &Win_ScoreBoard::own1);
    saved("slider", &Win_ScoreBoard::slider);
    saved("nation0", &Win_ScoreBoard::nation0);
    saved("nation1", &Win_ScoreBoard::nation1);
    saved("uniform", &Win_ScoreBoard::uniform);
    saved("uniform1", &Win_ScoreBoard::uniform1);
    saved("team0Main", &Win_ScoreBoard::team0Main);
    saved("team1Main", &Win_ScoreBoard::team1Main);
    saved("score0", &Win_ScoreBoard::score0);
    saved("score1", &Win_ScoreBoard::score1);
}

void Win_ScoreBoard::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto type = TryParameterAs<ScoreBoardType>(parameter);
    // Without a type the board stays as it was laid out.
    if (!type) return;
    ShowTeams();
    // Moves the board by the height of the phone's cut-out: one of 80 gives -110 - 80 = -190.
    if (board) board->SetAnchoredPosition({0, -110 - static_cast<float>(rt::Phone::CutOutHeight())});
    if (*type != ScoreBoardType::Opening) ShowScore(*type);

    if (PZ::ABTest::CompetitionColorPlanB()) ui::Show(bg1, false);
    // Plan B loses both bg1 and top, the variant only top.
    if (PZ::ABTest::CompetitionColorPlanB() || PZ::ABTest::CompetitionColorVariant()) ui::Show(top, false);
}

void Win_ScoreBoard::ShowTeams() {
    const PZ::GameDataEffective& context = PZ::GameDataEffective::Now();
    if (const std::string* name = CompetitionName())
        ui::SetWritten(competitionName, rt::ToUpper(PZ::GameData::GetString(*name)));
    // Without a match the colours keep what the layout gave them, while the names below are still
    // written.
    if (const PZ::Match* match = PZ::Match::GetMatch()) {
        const auto main = HomeFirst(match->MyTeamColor, match->OppoTeamColor);
        const auto second = HomeFirst(match->MyTeam2ndColor, match->OppoTeam2ndColor);
        PaintIfAny(color00, main.first);
        PaintIfAny(color01, second.first);
        PaintIfAny(color10, main.second);
        PaintIfAny(color11, second.second);
    }
    const auto [home, away] =
        context.InPvP ? HomeFirst(PZ::GameData::HeroName(),
                                  BlockedWordManager::Instance().MaskBlockedWords(context.PvPAIName))
                      : HomeFirst(BoardName(context.GetMyClub()), BoardName(context.OppoClub));
    ui::SetWritten(team0, home);
    ui::SetWritten(team1, away);
}

void Win_ScoreBoard::ShowScore(ScoreBoardType type) {
    const PZ::GameDataEffective& context = PZ::GameDataEffective::Now();
    const PZ::GameData::Level* level = PZ::MatchLevels::CurrentLevel();
    // The level's score is the starting point, and before the end it is shown unchanged. Only
    // PostGame goes on to one of the branches below.
    int mine = level ? level->MyScore : 0, theirs = level ? level->OppoScore : 0;
    const bool isOver = type == ScoreBoardType::PostGame;
    if (isOver && context.InPvP) {
        mine = PZ::GameView::Current() ? PZ::GameView::Current()->MyGoalCount : 0;
        // The opponent's goals are the sum of the entries: {1, 0, 1} makes 2, and an empty result
        // makes 0.
        theirs = std::reduce(context.PvPAIResult.begin(), context.PvPAIResult.end());
    } else if (isOver && context.Scene && (context.Scene->MyScore != 0 || context.Scene->OppoScore != 0)) {
        // The scene's score includes the penalties, which are taken out here and shown on a line
        // of their own: 5 and 4 with penalties 4 and 3 become 1 - 1. A scene at 0 and 0 counts as
        // having no score and goes to the next branch.
        mine = context.Scene->MyScore - context.Scene->MyPenalties;
        theirs = context.Scene->OppoScore - context.Scene->OppoPenalties;
    } else if (isOver) {
        // The player's goal is added to the level's score: 1 - 1 becomes 2 - 1.
        ++mine;
    }
    const auto [home, away] = HomeFirst(mine, theirs);
    // Written before the choice of board, so the normal board has the right result if neither of
    // the others takes its place.
    ui::SetText(score, rt::Format("{0} - {1}", home, away));
    if (!isOver) return;
    if (!context.InPvP && context.PKMode() && pkBoard) return ShowCamps();
    if (!finalBoard) return;

    ui::Show(normalBoard, false);
    ui::Show(finalBoard, true);
    ui::SetText(finalScore0, std::to_string(home));
    ui::SetText(finalScore1, std::to_string(away));
    const bool hadShootOut = !context.InPvP && context.Scene && context.Scene->MyPenalties > 0;
    ui::Show(ui::ParentOf(penalties), hadShootOut);
    if (hadShootOut && penalties) {
        // Penalties change sides with the goals, or an away shoot-out would read the wrong way
        // round.
        const auto [homePenalties, awayPenalties] =
            HomeFirst(context.Scene->MyPenalties, context.Scene->OppoPenalties);
        penalties->SetParam({homePenalties, awayPenalties});
    }
    const auto clubs = HomeFirst(context.GetMyClub(), context.OppoClub);
    if (crest0) crest0->Show(clubs.first);
    if (crest1) crest1->Show(clubs.second);
    // The mark of the player's own side: {true, false} at home, {false, true} away.
    const auto isOwn = HomeFirst(true, false);
    ui::Show(own0, isOwn.first);
    ui::Show(own1, isOwn.second);
}

/// The result adds the match's coins while the board is up, and more after a video.
static rt::Routine FollowCampTotals(rt::Ref<rt::UiText> scoreA, rt::Ref<rt::UiText> scoreB,
                                    rt::Ref<rt::Slider> slider) {
    // Has no end of its own and reads the totals anew every quarter of a second. The references
    // are taken by value, so they stay valid after ShowCamps has returned.
    for (;;) {
        const int a = PZ::Utils::Camps().CampAScore, b = PZ::Utils::Camps().CampBScore;
        ui::SetText(scoreA, std::to_string(a));
        ui::SetText(scoreB, std::to_string(b));
        // Equal totals are handled first, which also avoids 0 / 0. The 1.0 makes the sum a double,
        // so large totals cannot overflow an int. 30 against 10 gives 0.75; 90 against 10 gives
        // 0.9, held at 0.85 so that the weaker camp stays visible.
        if (slider)
            slider->SetValue(a == b ? 0.5f : std::clamp(static_cast<float>(a / (1.0 * a + b)), 0.15f, 0.85f));
        co_await rt::Seconds(0.25f);
    }
}

void Win_ScoreBoard::ShowCamps() {
    const PZ::GameDataEffective& context = PZ::GameDataEffective::Now();
    const auto [home, away] = HomeFirst(context.GetMyClub(), context.OppoClub);
    // Both clubs are needed below. If one is missing, the normal board stays up with the score
    // ShowScore has written.
    if (!home || !away) return;
    ui::Show(normalBoard, false);
    ui::Show(pkBoard, true);
    // The id of the player's club decides for both sides, so a flag never faces a badge:
    // "National" in it shows the flags, "Club" the badges, and with neither word both are hidden.
    const std::string& id = context.GetMyClub()->Id;
    for (const auto& [flag, badge, club] : {std::tuple{nation0, uniform, home}, {nation1, uniform1, away}}) {
        if (flag) flag->SetSprite(FlagHelper::GetNationSprite(club->Nation));
        if (badge) badge->Show(club);
        ui::Show(flag, id.find("National") != id.npos);
        ui::Show(badge, id.find("Club") != id.npos);
    }
    if (const PZ::Match* match = PZ::Match::GetMatch()) {
        const auto coats = HomeFirst(match->MyTeamColor, match->OppoTeamColor);
        PaintIfAny(team0Main, coats.first);
        PaintIfAny(team1Main, coats.second);
    }
    // Started last, once the board is showing; it writes the totals at intervals from then on.
    StartCoroutine(FollowCampTotals(score0, score1, slider));
}
