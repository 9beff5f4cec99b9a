/*
 * Fills the captions of the walk-in once on opening, then fades the dark cover away frame by
 * frame. A legendary match gets its own title and day and no story; other matches get the story
 * and, if formal, their competition with today's date. The parts of the cutscene, reported through
 * OnPartStart, decide when competition and date leave. For formal matches it also brings up the
 * score board, without a score.
 */
#include "game/match/windows/Win_Opening.h"

#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/timeline/CutSceneSetting.h"
#include "game/match/WindowID.h"
#include "game/match/state/MatchLevels.h"
#include "game/match/windows/AutoPlotString.h"
#include "game/match/windows/LocalDate.h"
#include "game/match/windows/Win_ScoreBoard.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/DateText.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Clock.h"

void Win_Opening::Describe(rt::Fields<Win_Opening>& saved) {
    saved("league", &Win_Opening::league);
    saved("time", &Win_Opening::time);
    saved("opening", &Win_Opening::opening);
    saved("fadeTime", &Win_Opening::fadeTime);
}

void Win_Opening::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    image = Get<rt::UiImage>();
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    const bool isFormal = PZ::GameData::IsFormalMatch(match.MatchSceneId);
    if (match.IsLegendaryMatch) {
        ShowCompetition(StringLoader::Instance().GetString("legendary_match"), LegendaryDay());
    } else {
        if (isFormal && match.Competition)
            ShowCompetition(PZ::GameData::GetString(match.Competition->NameStr), LocalToday());
        ShowStory();
    }
    // Without a cutscene nobody calls OnPartStart, and competition and date stay as long as the
    // window.
    if (CutSceneSetting* cutscene = TryParameterAs<CutSceneSetting*>(parameter).value_or(nullptr))
        cutscene->OnPartStart.Add(this, &Win_Opening::OnPartStart);

    auto& windows = Common::ViewManager::Instance();
    // A board that is already open is left as it is, with whatever it shows.
    if (isFormal && !match.Minigame && !windows.IsWindowOpen(Common::WindowID::Win_ScoreBoard1))
        windows.OpenWindow(Common::WindowID::Win_ScoreBoard1, Win_ScoreBoard::ScoreBoardType::Opening);
}

void Win_Opening::ShowCompetition(const std::string& name, std::chrono::year_month_day date) {
    ui::Show(ui::ParentOf(league), true);
    ui::Show(ui::ParentOf(time), true);
    ui::SetWritten(league, name);
    constexpr float room = 1050;   // to the screen's margin
    // Measured after the name is written, since the width depends on it. A name 1400 wide in size
    // 40 is set in 40 * 1050 / 1400 = 30; shorter names keep their size. A missing league counts
    // as width 0, so the block below can rely on having one.
    if (const float width = league ? league->PreferredWidth() : 0; width > room) {
        rt::TextStyle style = league->Style();
        style.size *= room / width;
        league->SetStyle(style);
    }
    ui::SetText(time, DateText(date));
}

void Win_Opening::ShowStory() {
    rt::Log::Info("[Opening] ====================");
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    if (!PZ::ABTest::PlotText() || !match.Scene || !opening) return;
    const std::string& written = match.Scene->StartStr;
    if (!written.empty()) rt::Log::Info("[Opening] {0}", written);
    // A text written for the scene wins; otherwise one is put together from the current level. If
    // the result is empty, the plate is hidden too.
    const std::string story = written.empty()
                                  ? PZ::AutoPlotString::Format(PZ::GameData::PlotStringType::Opening,
                                                               PZ::MatchLevels::CurrentLevelId())
                                  : match.FormatStringById(written);
    ui::Show(ui::ParentOf(opening), !story.empty());
    ui::SetWritten(opening, story);
}

void Win_Opening::OnPartStart(const std::string& part) {
    // The captions of a legendary match stay through all parts.
    if (PZ::CurrentMode().IsLegendaryMatch) return;
    // Any part not named here takes the captions away, so a new opening shot has to be added to
    // this list.
    if (part == "camera1" || part == "camera2" || part == "camera3" || part == "camera4") return;
    ui::Show(ui::ParentOf(league), false);
    ui::Show(ui::ParentOf(time), false);
}

void Win_Opening::Update() {
    // Two frames are skipped and the third begins the fade; their long delta times would eat up
    // much of it at once.
    if (++frameIndex < 3 || !image) return;   // the first frames are long ones
    // With fadeTime at 0.4, a frame of 0.02 s takes off 0.05, so the cover is gone after 20
    // frames. Clamping keeps a long frame from going below 0.
    alpha = rt::Clamp01(alpha - rt::Clock::DeltaTime() / fadeTime);
    image->SetAlpha(alpha);
}
