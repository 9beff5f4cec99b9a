// What the entries of the features need of the map, and those that are its own: season award and transfer
// targets.

#include "game/career/WindowID.h"
#include "game/career/awards/Win_SeasonAwardProgress.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/Guarded.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/LoadClickhint.h"
#include "game/ui/controls/Optional.h"
#include "runtime/assets/Settings.h"

namespace PZ {

namespace WindowID = Common::WindowID;

// Ties the entries on the map to the map window. WireEntries fills the list and connects the
// buttons, and SetUpEntries then brings each entry up to date. The entries in turn use the
// window's calls to announce a window, fly coins or open a match, where hasAnnounced keeps a round
// to one announcement. Transfer targets are looked up by season number counted from 1, and a
// season outside the table gives an empty list, which keeps that entry hidden.
static std::vector<int> TransferTargetsOf(int season) {
    const auto& all = GameData::Loaded().TransferTargetsConfig;
    return season >= 1 && season <= std::ssize(all) ? all[static_cast<size_t>(season - 1)]
                                                    : std::vector<int>();
}

// The order of the list is the order in which TellNext lets the entries speak. cardsEntry points
// at the entry itself, not at its place in the list, so it stays good when the list grows. A
// second call would append the whole set again.
void UI_LevelTour::WireEntries() {
    entries.push_back(MakeDuelEntry(*this, pvpBtn));
    entries.push_back(MakeRoadEntry(*this, instanceBtn));
    entries.push_back(MakeDailyEntry(*this, dailyChallengeBtns));
    entries.push_back(MakeOuterBuildEntry(*this, outerBuildBtn));
    entries.push_back(MakeJigsawEntry(*this, jigsawActivityBtn));
    entries.push_back(MakeMinigameEntry(*this, minigameBtn));
    cardsEntry = entries.emplace_back(MakeCardsEntry(*this, cardCollectionBtn)).get();
    seasonAwardBtn->Clicked().Add(
        this, [this] { Win_SeasonAwardProgress::Open(seasonId, Win_SeasonAwardProgress::SourceLevelTour); });
    TransferTargetsBtn->Clicked().Add(this, &UI_LevelTour::OnTransferTargets);
}

// The notification is checked only once the entry is known to be shown, for it needs the season's
// targets. Each entry has its own guarded call; if SetUp throws, the Refresh of that entry is
// skipped.
void UI_LevelTour::SetUpEntries() {
    MapFeatures::Now().honours.supplementBonuses();
    RefreshSeasonAwardEntry();
    if (RefreshTransferTargets()) CheckTransferTargetsNotification();
    for (const auto& entry : entries)
        Common::Guarded([&entry] {
            entry->SetUp();
            entry->Refresh();
        });
}

// LetEntriesTell and TellUnseenRewards clear the flag, which opens a new round. An open window of
// whatever kind also forbids an announcement.
bool UI_LevelTour::MayAnnounce() const {
    return !hasAnnounced && Common::ViewManager::Instance().WindowCount() == 0;
}

// Does not ask MayAnnounce itself, so the caller has to. The round counts as used even before the
// window is up.
Common::WindowBase* UI_LevelTour::Announce(std::string_view id, Common::OpenOptions options) {
    hasAnnounced = true;
    return Pop(id, std::move(options));
}

void UI_LevelTour::FlyCoins(const UI_MapEntry& into, const UI_CoinFlight::Gain& gain) {
    coinFlight->Fly(into.Owner(), gain);
}

void UI_LevelTour::OpenNextMatch() {
    const bool isOver = GameProgress::RawProgress() > ABTest::MaxSceneId();
    const Arrival next = ArrivalAt(isOver ? Utils::LastSceneWithOpenStar() : GameProgress::Progress());
    UI_TourPoint* point = PointOf(next);
    if (!point) return;
    // A point out of view is inactive. SetContentY also refreshes the strip, so its pitch is shown
    // before the click below. The height is negated because the content moves down as the map goes
    // up.
    if (!point->IsActiveAndEnabled()) {
        scrollRect->StopMovement();
        SetContentY(-PitchLevelContentY(next.season, next.seasonIndex));
    }
    point->OnLevelButtonClick();
}

void UI_LevelTour::ShowPvP() {
    scrollRect->StopMovement();
    SetWindowPoped();
    // DelayPopMatchInfo ends with SetBlocked(isLeaving). Without this flag it would give touches
    // back while the switch is under way.
    isLeaving = true;
    SetBlocked(true);
    SceneHelper::SwitchToPvP();
}

// --- Award and transfer targets

void UI_LevelTour::RefreshSeasonAwardEntry() {
    seasonAwardBtn->Show(ABTest::SeasonAwardMode() == 3 && SeasonAwardManager::IsActivated(seasonId));
    // The progress is asked for only while the entry is shown, that is for an activated season.
    if (seasonAwardBtn->IsShown())
        seasonAwardBtn->progress->fillAmount =
            UI_MapEntry::BarFill(SeasonAwardManager::GetProgress(seasonId).GlobeRatio());
}

/// True when the entry is shown.
bool UI_LevelTour::RefreshTransferTargets() {
    // The level must be passed, not just reached: with a switch level of 10 the entry appears at
    // progress 11. A season without exactly four targets has no entry.
    TransferTargetsBtn->Show(ABTest::TransferTargetsSwitch() &&
                             GameProgress::Progress() > ABTest::TransferTargetsSwitchLevel() &&
                             TransferTargetsOf(seasonId).size() == 4);
    return TransferTargetsBtn->IsShown();
}

void UI_LevelTour::CheckTransferTargetsNotification() {
    const std::vector<int> targets = TransferTargetsOf(seasonId);
    // Gives the index of the last target met. With targets 5, 10, 15 and 20, 12 stars give 1.
    // Below the first target it gives 0 as well, so news starts with the second target.
    const auto lastReached = [&](int stars) {
        int reached = 0;
        for (int index = 0; index < std::ssize(targets); ++index)
            if (targets[static_cast<size_t>(index)] <= stars) reached = index;
        return reached;
    };
    const int seen = rt::Settings::GetInt("transfer_targets_notification");
    const int stars = std::max(1, Utils::GetCurrentSeasonStarRecordCount());
    const int seenIndex = seen > 0 ? lastReached(seen) : 0, reached = lastReached(stars);
    const bool isNews = seen < stars && seenIndex < reached;
    ui::Show(TransferTargetsBtn->notification, isNews);
    showingHint = false;
    if (!isNews) return;
    // The finger comes once, until its key is saved. The mask is added only on the first level at
    // which the entry can appear.
    if (seenIndex == 0 && !rt::Settings::Has("transfer_targets_hint"))
        ShowTransferTargetsFinger(GameProgress::Progress() == ABTest::TransferTargetsSwitchLevel() + 1);
    // Logs the levels not logged yet: with 1 stored and index 2 reached, levels 2 and 3 are logged
    // and 3 is stored.
    for (int level = EasySave::GetInt(saveKey::transferTargetsLogedLevel, 0) + 1; level <= reached + 1;
         ++level)
        EventLog::LogEvent("transfer_targets_unlock", "targets_level", level);
    EasySave::SetInt(saveKey::transferTargetsLogedLevel, reached + 1);
}

void UI_LevelTour::ShowTransferTargetsFinger(bool force) {
    // While this is set, FirstArrival does not open the next match, which would cover the finger.
    // Both keys are saved here, so a hint from either caller counts for both.
    showingHint = true;
    TransferTargetsBtn->Owner().GetOrAdd<LoadClickhint>().SetupTarget(*TransferTargetsBtn->Get<rt::Button>(),
                                                                      {}, true, false);
    ui::Show(TransferTargetsGuideMask, force);
    EasySave::SetInt(saveKey::transferTargetsForceHint, 1);
    rt::Settings::SetInt("transfer_targets_hint", 1);
}

void UI_LevelTour::OnTransferTargets() {
    showingHint = false;
    ui::Show(TransferTargetsBtn->notification, false);
    ui::Show(TransferTargetsGuideMask, false);
    Pop(LanguageSetting::Language() == LanguageSetting::AR ? WindowID::Win_TransferTargetsArabic
                                                           : WindowID::Win_TransferTargets);
}

}   // namespace PZ
