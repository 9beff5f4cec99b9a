/*
 * Fills the newspaper page that reports a finished match, and leaves the match from it. OnOpen
 * takes the view, writes article and date, then shows the stars and, if buffs are available, the
 * winning streak. OnContinue hands the same view and the record to the shared way out.
 */
#include "game/match/windows/result/Win_NewsDebriefing.h"

#include "game/gamedata/GameDataEffective.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/buffs/BuffSlots.h"
#include "game/match/controller/GameView.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/windows/AutoPlotString.h"
#include "game/match/windows/LocalDate.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/DateText.h"

void Win_NewsDebriefing::Describe(rt::Fields<Win_NewsDebriefing>& saved) {
    saved("Content", &Win_NewsDebriefing::Content);
    saved("Time", &Win_NewsDebriefing::Time);
    saved("Stars", &Win_NewsDebriefing::Stars);
    saved("buffIcon", &Win_NewsDebriefing::buffIcon);
    saved("extraStar", &Win_NewsDebriefing::extraStar);
    saved("buffCombo", &Win_NewsDebriefing::buffCombo);
    saved("Continue", &Win_NewsDebriefing::Continue);
}

void Win_NewsDebriefing::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // Opened without a view as its parameter, the window falls back on the current one.
    gameView = TryParameterAs<PZ::GameView*>(parameter).value_or(PZ::GameView::Current());
    ui::OnClick(Continue, this, &Win_NewsDebriefing::OnContinue);

    rt::Log::Info("[News] ====================");
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    const std::string written = match.Scene ? match.Scene->NewsStr : "";
    if (!written.empty()) rt::Log::Info("[News] {0}", written);
    // A scene's own article comes first; without one, the text is put together for the current
    // level.
    ui::SetWritten(Content, written.empty() ? PZ::AutoPlotString::Format(PZ::GameData::PlotStringType::News,
                                                                         PZ::MatchLevels::CurrentLevelId())
                                            : match.FormatStringById(written));
    ui::SetText(Time, DateText(LocalToday()));

    int finalStar = 0;
    GetStarCount(gameView.Get(), finalStar, recordStar);
    // Without hero stars the count is 0, which hides every place in Stars.
    ShowStars(HeroStarManager::Instance().Available() ? finalStar : 0);
    if (!BuffManager::Instance().Available()) return;
    ui::Show(buffIcon, true);
    ShowWinCombo(buffIcon, buffCombo);
}

void Win_NewsDebriefing::ShowStars(int count) {
    // The extra star has its own image: 3 stars including it light two ordinary places and
    // extraStar.
    if (count > 0 && HeroStarManager::Instance().ExtraStarEverCollected) {
        --count;
        ui::Show(extraStar, true);
    }
    for (int place = 0; place < std::ssize(Stars); ++place) ui::Show(Stars[place], place < count);
}

void Win_NewsDebriefing::OnContinue() {
    BackToMenu(gameView.Get(), recordStar, false);
}
