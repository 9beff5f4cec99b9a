/*
 * Shows a season's progress towards two awards as bars with numbers. The static opener packs
 * season and source into one parameter; when the window opens it unpacks them, logs the source,
 * settles which season is meant and asks the award manager for its progress. One helper then fills
 * both awards alike, so a change to it shows in both.
 */
#include "game/career/awards/Win_SeasonAwardProgress.h"

#include "game/career/WindowID.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Format.h"
#include "runtime/scene/Fields.h"

void Win_SeasonAwardProgress::Describe(rt::Fields<Win_SeasonAwardProgress>& saved) {
    saved("closeBtn", &Win_SeasonAwardProgress::closeBtn);
    saved("infoBtn", &Win_SeasonAwardProgress::infoBtn);
    saved("title", &Win_SeasonAwardProgress::title);
    saved("goldenGlobeProgress", &Win_SeasonAwardProgress::goldenGlobeProgress);
    saved("goldenGlobeValue", &Win_SeasonAwardProgress::goldenGlobeValue);
    saved("goldenGlobeHighlight", &Win_SeasonAwardProgress::goldenGlobeHighlight);
    saved("goldenBootProgress", &Win_SeasonAwardProgress::goldenBootProgress);
    saved("goldenBootValue", &Win_SeasonAwardProgress::goldenBootValue);
    saved("goldenBootHighlight", &Win_SeasonAwardProgress::goldenBootHighlight);
}

Common::WindowBase* Win_SeasonAwardProgress::Open(int seasonId, int source) {
    return Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_SeasonAwardProgress,
                                                      {.parameter = OpenParam{seasonId, source}});
}

void Win_SeasonAwardProgress::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // A parameter of another type, or none, falls back to the defaults: season 0, opened from the
    // tour pitch.
    const OpenParam opened = TryParameterAs<OpenParam>(parameter).value_or(OpenParam{});
    // Seasons count from 1, so 0 or less takes the current one: 0 during season 3 gives 3, while 2
    // stays 2.
    const int seasonId = opened.seasonId >= 1 ? opened.seasonId : GameProgress::SeasonID();
    EventLog::LogEvent("season_award_dialog_open", "source", opened.source);

    CloseOnClick(closeBtn);
    infoBtn->Clicked.Add(
        {this, [] { Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_SeasonAwardInfo); }});
    title->SetParam({seasonId});

    const auto progress = PZ::SeasonAwardManager::GetProgress(seasonId);
    RefreshAward(*goldenGlobeProgress, *goldenGlobeValue, *goldenGlobeHighlight, progress.GlobeRatio(),
                 progress.globeScore, progress.globeTarget);
    RefreshAward(*goldenBootProgress, *goldenBootValue, *goldenBootHighlight, progress.BootRatio(),
                 progress.bootCount, progress.bootTarget);
}

void Win_SeasonAwardProgress::RefreshAward(rt::Slider& bar, rt::UiText& value, rt::Object& highlight,
                                           float ratio, int current, int target) {
    // The bar and the highlight follow the ratio, the text the raw numbers. Nothing here caps the
    // text, so 45 of 40 reads "45/40", and the highlight is lit from exactly 1 on.
    bar.SetValue(ratio);
    value.SetText(rt::Format("{0}/{1}", current, target));
    highlight.SetActive(ratio >= 1);
}
