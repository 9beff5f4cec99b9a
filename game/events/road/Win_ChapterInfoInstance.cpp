/*
 * Lists the champion road's chapters: the main ones in their order of unlocking, and the rotation
 * ones on offer today or already begun. The layout number, read once on opening, decides whether
 * both kinds share a list or stand under two tabs. Refresh throws the rows away and builds them
 * again from ChampionRoad's state; it runs on opening, when the offer changes, and after a
 * chapter's window closes. Rows are copies of two templates, made by AddRow and then adjusted by
 * kind.
 */
#include "game/events/road/Win_ChapterInfoInstance.h"

#include <algorithm>

#include "game/career/map/UI_LevelTour.h"
#include "game/events/WindowID.h"
#include "game/events/road/UI_RoadClub.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameData.h"
#include "game/level/events/ChampionRoad.h"
#include "game/level/events/EventFlags.h"
#include "game/net/save/GameProgress.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/controls/PlateButton.h"
#include "runtime/core/Log.h"

namespace {

// Distance from one main row to the next; AddMainRows multiplies it by a row count to get the
// scroll offset.
constexpr float chapterRowStep = 327;

bool HasTabs(int layout) {
    return layout == 1 || layout == 3;
}

std::string ChapterTitle(int season) {
    return "champion_road_chap" + std::to_string(season);
}

/// Until its video is watched, a drawn chapter tells only its competition.
std::string LockedTitle(int season) {
    // Pairs a competition's id with the title shown for it.
    constexpr std::pair<const char*, const char*> lockedTitle[] = {
        {"Comp_EuropeanChampionCup_ChampionRoad", "CompName_EuropeanChampionshipCup"},
        {"Comp_EuropeanCup_ChampionRoad", "CompName_EuropeanCup"},
        {"Comp_AmericanCup_ChampionRoad", "CompName_AmericanCup"},
        {"Comp_SouthAmericanChampionshipCup_ChampionRoad", "CompName_SouthAmericanChampionshipCup"}};
    // Takes the first scene unchecked. This holds because ShowUnlocked gets only rows from AddRow,
    // which refuses a chapter without scenes.
    for (const auto& [competition, title] : lockedTitle)
        if (ChampionRoad::ScenesOf(season).front()->CompId == competition) return title;
    // A competition outside the table falls back to the chapter's own title.
    return ChapterTitle(season);
}

void ShowInRow(const rt::Object& row, const char* part, bool shown) {
    row.FindBelow(part)->SetActive(shown);
}

}   // namespace

void Win_ChapterInfoInstance::Describe(rt::Fields<Win_ChapterInfoInstance>& saved) {
    using Self = Win_ChapterInfoInstance;
    saved.Inherit<EventScreen>();
    saved("infoBtn", &Self::infoBtn);
    saved("template", &Self::mainTemplate);
    saved("templateRotation", &Self::templateRotation);
    saved("scrollRect", &Self::scrollRect);
    saved("scrollRectRotation", &Self::scrollRectRotation);
    saved("tab", &Self::tab);
    saved("tabRotation", &Self::tabRotation);
    saved("rotationTime", &Self::rotationTime);
}

// Reads the same flag as OnOpen, so a window opened by this id has the template that its layout
// number expects.
std::string Win_ChapterInfoInstance::IdOfLayout() {
    return HasTabs(PZ::EventFlags::ChampionRoadRotation()) ? Common::WindowID::Win_ChapterInfoInstance1
                                                           : Common::WindowID::Win_ChapterInfoInstance;
}

// Tries both ids, so the caller need not know which template is open.
void Win_ChapterInfoInstance::CloseBothLayouts() {
    for (const char* layout :
         {Common::WindowID::Win_ChapterInfoInstance, Common::WindowID::Win_ChapterInfoInstance1})
        Common::ViewManager::Instance().CloseWindow(layout, false);
}

void Win_ChapterInfoInstance::OnOpen(const std::any& parameter) {
    EventScreen::OnOpen(parameter);
    if (const auto next = TryParameterAs<rt::Delegate<>>(parameter)) AfterClose = *next;
    layout = PZ::EventFlags::ChampionRoadRotation();
    infoBtn->Clicked.Add(
        this, [] { Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_InstanceInfo); });
    // Comes before Refresh, which builds its rows from the offer.
    ChampionRoad::RenewOffer();
    Refresh();
    // The template with a single list has no tabs, and the rest concerns only them.
    if (!tab) return;
    tab->Clicked.Add(this, [this] { ShowTab(false); });
    tabRotation->Clicked.Add(this, [this] { ShowTab(true); });
    // Opens on the rotation tab, except in layout 3 when NewInstanceSeason is set: then the main
    // chapters come first and the flag is used up. In layout 1 the exchange is not reached, and
    // the flag stays as it is.
    ShowTab(!(layout == 3 && std::exchange(PZ::UI_LevelTour::Shared().NewInstanceSeason, false)));
}

void Win_ChapterInfoInstance::Refresh() {
    // The loop ends only when no child is left, so each row must go at once; a delayed destruction
    // would keep the count above zero forever.
    for (const auto& list : {scrollRect, scrollRectRotation})
        while (list && list->content->Owner().ChildCount() > 0) list->content->Owner().Child(0).DestroyNow();

    // Layout 2 has one rotation chapter a day, placed in the same list as the main chapters.
    if (layout == 2) {
        const int today = PZ::GameData::GetInstanceRotation(PZ::EventFlags::ChampionRoadRotationId());
        AddBegunRows(*scrollRect->content, {today});
        if (rt::Object* row = AddRow(*templateRotation, *scrollRect->content, today)) {
            ShowUnlocked(*row, today, true);
            ShowInRow(*row, "time", true);
            // The countdown is part of the row here, and the row is new after each Refresh, so the
            // reference has to be fetched again.
            rotationTime = row->FindBelow("time")->GetBelow<StringID>(true);
            rotationTime->SetString(ChampionRoad::IsFinished(today) ? "event_next_in" : "event_ends_in");
        }
    } else if (scrollRectRotation) {
        const std::vector<int> offer = ChampionRoad::Offer();
        AddBegunRows(*scrollRectRotation->content, offer);
        for (size_t place = 0; place < offer.size(); ++place)
            AddOfferRow(static_cast<int>(place), offer[place]);
    }
    AddMainRows();
    RefreshTime();
}

rt::Object* Win_ChapterInfoInstance::AddRow(const rt::Object& look, rt::UiBox& list, int season) {
    // A season of zero or less gives no row and, unlike the gaps in the tables below, no log line.
    if (season <= 0) return nullptr;
    const auto scenes = ChampionRoad::ScenesOf(season);
    const auto* club = scenes.empty() ? nullptr : ChampionRoad::ClubOf(*scenes[0], scenes[0]->MyClubOrderId);
    if (!club) {
        rt::Log::Error("chapter {0} of the champion road lacks a scene, a competition or a club", season);
        return nullptr;
    }
    rt::Object& row = look.Copy(list.Owner());
    row.SetName("Chapter" + std::to_string(season));
    row.SetActive(true);
    row.GetBelow<UI_RoadClub>(true)->Show(*club, club->AvatarId);
    row.FindBelow("title")->Get<StringID>()->SetString(ChapterTitle(season));
    // NextMatch counts from 1, so with five scenes and match 3 next, two are won and the text gets
    // 2 and 5. With none or all five won, the template's own text gets just the 5.
    const int matches = static_cast<int>(scenes.size()), won = ChampionRoad::NextMatch(season) - 1;
    auto& progress = *row.FindBelow("matches")->Get<StringID>();
    if (won > 0 && won < matches)
        progress.SetString("match_success", {won, matches});
    else
        progress.SetParam({matches});
    ShowInRow(row, "check", ChampionRoad::IsFinished(season));
    row.Get<rt::Button>()->Clicked.Add(this, [this, season] { OpenChapter(season); });
    return &row;
}

// Adds chapters begun on an earlier offer, always unlocked. Those in today's list are skipped, or
// they would appear twice.
void Win_ChapterInfoInstance::AddBegunRows(rt::UiBox& list, const std::vector<int>& today) {
    for (const int season : ChampionRoad::BegunRotation())
        if (!std::ranges::count(today, season))
            if (rt::Object* row = AddRow(*templateRotation, list, season)) ShowUnlocked(*row, season, true);
}

void Win_ChapterInfoInstance::AddOfferRow(int place, int season) {
    rt::Object* row = AddRow(*templateRotation, *scrollRectRotation->content, season);
    if (!row) return;
    if (place > 0) ChampionRoad::SetInstanceRandomRotation(season);
    // A chapter already begun stays open, whatever the state of its place in the offer.
    const bool isBegun = std::ranges::count(ChampionRoad::BegunRotation(), season) > 0;
    ShowUnlocked(*row, season, isBegun || ChampionRoad::IsUnlocked(place));
    // The row is named as the handler's owner, because the lambda keeps a raw pointer to it and
    // Refresh destroys rows while the window lives on.
    row->GetBelow<RewardWithVideo>(true)->OnVideoSucceed.Add({row, [this, row, place, season](bool) {
                                                                  ChampionRoad::Unlock(place);
                                                                  ShowUnlocked(*row, season, true);
                                                              }});
}

// Sets each part for both cases, since a locked row passes through here again after its video. It
// also replaces the title AddRow has given, and a locked row hides its club's name and takes no
// clicks.
void Win_ChapterInfoInstance::ShowUnlocked(rt::Object& row, int season, bool unlocked) const {
    row.FindBelow("title")->Get<StringID>()->SetString(unlocked ? ChapterTitle(season) : LockedTitle(season));
    ShowInRow(row, "VideoStart", !unlocked);
    ShowInRow(row, "mask", !unlocked);
    ShowInRow(row, "Stand", unlocked);
    ShowInRow(row, "current", unlocked && !ChampionRoad::IsFinished(season));
    ui::Show(row.GetBelow<UI_RoadClub>(true)->name, unlocked);
    row.Get<rt::Button>()->SetInteractable(unlocked);
}

void Win_ChapterInfoInstance::AddMainRows() {
    const int next = ChampionRoad::GetInstanceChapterProgress();
    rt::Object* current = nullptr;
    for (const auto& [season, offset] : PZ::GameData::Features().InstanceUnlockLevel) {
        rt::Object* row = AddRow(*mainTemplate, *scrollRect->content, season);
        if (!row) continue;
        const int unlockLevel = PZ::GameData::GetInstanceUnlockLevel(season);
        // Two separate locks: the player's level is too low, or an earlier main chapter is
        // unfinished. With chapter 4 next, chapter 5 waits even at a sufficient level, while 3
        // stays open. Side chapters never wait for the order.
        const bool isSide = ChampionRoad::IsSideChapter(season),
                   isEarly = GameProgress::Progress() < unlockLevel, waits = !isSide && season > next,
                   isLocked = isEarly || waits;
        const bool isCurrent = !isEarly && (isSide || season == next) && !ChampionRoad::IsFinished(season);
        // Side chapters leave the order of the table: they go to the top, or in layout 2 to index
        // 3, as rotation rows share that list.
        if (isSide) row->SetSiblingIndex(layout == 2 ? 3 : 0);
        if (isCurrent && !isSide) current = row;
        ShowInRow(*row, "current", isCurrent);
        ShowInRow(*row, "block", isLocked);
        ShowInRow(*row, "Stand", !isLocked);
        ShowInRow(*row, "matches", !isLocked);
        // The level lock takes precedence, so the hint about the previous chapter and the one
        // about the level never show together.
        ShowInRow(*row, "previous", waits && !isEarly);
        ShowInRow(*row, "locker", isEarly);
        row->FindBelow("locker")->Get<StringID>()->SetParam({unlockLevel});
        row->Get<rt::Button>()->SetInteractable(!isLocked);
    }
    // Leaves one row visible above the current chapter, in layout 3 only. A current row at index 4
    // gives 3, which is an offset of 981 unless the list ends sooner.
    const int above = layout == 3 && current ? std::max(current->SiblingIndex() - 1, 0) : 0;
    rt::UiBox& list = *scrollRect->content;
    // The new rows change the list's height, and the lines below measure it, so the layout cannot
    // wait for its usual turn.
    rt::Layout::RebuildNow(Owner());
    const float hidden = std::max(0.f, list.Size().y - list.ParentBox()->Size().y);
    list.SetAnchoredPosition({0, std::min(static_cast<float>(above) * chapterRowStep, hidden)});
}

void Win_ChapterInfoInstance::ShowTab(bool rotation) {
    ui::Show(scrollRectRotation, rotation);
    ui::Show(rotationTime, rotation);
    ui::Show(scrollRect, !rotation);
    tabRotation->Get<PlateButton>()->SetChosen(rotation);
    tab->Get<PlateButton>()->SetChosen(!rotation);
}

void Win_ChapterInfoInstance::OnUpdate(float deltaTime) {
    if ((timer += deltaTime) <= 1) return;
    timer = 0;
    // A changed offer needs new rows, and Refresh updates the time as well; otherwise only the
    // countdown moves.
    ChampionRoad::RenewOffer() ? Refresh() : RefreshTime();
}

void Win_ChapterInfoInstance::RefreshTime() const {
    // Counts towards the next UTC date. The reference can be empty in layout 2, if no row could be
    // made for today's chapter.
    if (rotationTime)
        rotationTime->SetParam(
            {PZ::Utils::FormatRemainingTime(PZ::Utils::GetUtcDate(std::chrono::days(1)), true, false)});
}

void Win_ChapterInfoInstance::OpenChapter(int season) {
    Common::WindowBase* chapter =
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_MatchInfoInstance, std::any(season));
    // The chapter's state may have changed meanwhile. When a match starts, this list is closed
    // before the chapter's window, and the check keeps it from building rows for nothing.
    if (chapter)
        chapter->OnWindowClose.Add(this, [this] {
            if (IsOpen()) Refresh();
        });
}
