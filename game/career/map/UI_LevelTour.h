#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/career/entries/MapEntry.h"
#include "game/career/entries/UI_CoinFlight.h"
#include "game/career/entries/UI_MapEntry.h"
#include "game/career/map/UI_RoadEnd.h"
#include "game/career/map/UI_TourPitch.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/ui/lists/ScrollRectStripped.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/Canvas.h"

class ProfilePic;

class UI_Transfer;

namespace PZ {

/// The career map, the player's home: a strip of pitches, one a season, with the entries of the features
/// around it.
///
/// It is made once with its scene and enabled at every return. Then it reads everything anew from the save
/// and runs `DelayPopMatchInfo`, which shows what is due, one thing at a time. Each feature is a `MapEntry`.
class UI_LevelTour : public rt::Component {
public:
    using Done = std::function<void()>;   // may be empty
    static constexpr const char* Win_MatchInfo = Common::WindowID::Win_MatchInfoSimple1;

    /// What other screens read and set, also while there is no map.
    struct SharedState {
        bool TourNameModifierChanged = false;   // the pitches are chosen anew at the next return
        bool LevelTourExtraReady = false;       // the pack "leveltour" is there
        bool NewInstanceSeason = false;         // a chapter of the champion road has opened
        rt::Ref<rt::Object> notificationCollection;
        int prizeAwardSeasonId = 0;
    };

    static void Describe(rt::Fields<UI_LevelTour>& saved);
    static SharedState& Shared();
    /// The next return comes from this season's prize ceremony.
    static void SetPrizeReturn(int awardSeasonId) { Shared().prizeAwardSeasonId = awardSeasonId; }
    static void RefreshHonourMark();   // of the name plate
    static bool IsDeveloper();

    /// It is shown, and no match is on its way.
    bool IsHome() const;
    bool TakesInput() const { return variableCanvas->blocksRays; }
    /// Closes the poster and loads the match that is set up.
    void StartMatch();

    // Pitches; slot n shows season n + 1

    UI_TourPitch* GetTourPitch(int slot, bool build);
    UI_TourPitch* FindPitchOfSeason(int season) const;
    /// How far the map is scrolled when that point stands in its middle.
    float PitchLevelContentY(int season, int levelIndex);
    /// A touch ends it.
    rt::Routine ScrollTo(float targetContentY, float duration);

    // Windows

    /// Opens one, and notes that this return has shown something.
    Common::WindowBase* Pop(std::string_view id, Common::OpenOptions options = {});
    /// A window that has not opened counts as closed. Nothing is called once the player has left the map.
    void AfterClose(Common::WindowBase* window, Done done);
    void SetWindowPoped() { popedWindow = true; }   // sic

    // Features

    /// Each return announces one thing at most, and never over an open window.
    bool MayAnnounce() const;
    Common::WindowBase* Announce(std::string_view id, Common::OpenOptions options);
    void FlyCoins(const UI_MapEntry& into, const UI_CoinFlight::Gain& gain);
    /// After the last match: the highest one that lacks a star.
    void OpenNextMatch();
    void ShowPvP();

private:
    /// A row of "tourpitch.csv".
    struct PitchTemplate {
        std::shared_ptr<const PZLevel::TourPitchData> data;
        std::shared_ptr<rt::Template> view;
        std::string name;
    };
    /// Where a return begins.
    struct Arrival {
        int playedSceneId = 0;
        int season = 0;
        int seasonIndex = 0;     // of its point
        int prizeSeasonId = 0;   // 0: not from a ceremony
    };
    using Entry = rt::Ref<UI_MapEntry>;

    // UI_LevelTour.cpp: its life, the player's panel, its own buttons
    void Created() override;
    void Start() override;
    void Enabled() override;
    void Update() override;
    void EnterAnew();
    void Disabled() override;
    void SetBlocked(bool blocked);
    void RefreshPlayerPanel();
    rt::Routine DelayRefreshProfilePic();
    void RequestPacks();
    void CheckSubpackageRemindBtn();
    void RefreshPromotion();
    void OnPlayerInfo();
    void OnLockerRoom();
    void OnClearSave();
    void OnRefreshRemoteConfig();
    void OnCurrentLevel();
    void OnPromote();
    void checkCMP();

    // _Pitches.cpp
    static Arrival ArrivalAt(int sceneId);
    static bool CheckLevelTourExtraReady();
    static std::shared_ptr<const PZLevel::TourPitchData> LoadTourPitchData(const std::string& name);
    void PreparePitches();
    void ReadTemplates();
    PitchTemplate ChooseTemplate(std::shared_ptr<const PZLevel::TourPitchData> data,
                                 bool isContinental) const;
    void LayOutPitches();
    void RefreshTourPitch(int slot);
    void ReloadTourPitch();
    rt::UiBox& SheetAbove() const;
    void OnRefresh(rt::Vec2 = {});
    void SetContentY(float y);
    void PlayTourPitchEffects();
    void FlyDrone();

    // _Flow.cpp: the way back
    void Arrive();
    rt::Routine EnterNewSeason(Arrival arrival, float contentY);
    rt::Routine ReachRoadEnd(Arrival arrival);
    rt::Routine DelayPopMatchInfo(Arrival arrival);
    rt::Routine ShowPrizeSeason(int prizeSeasonId);
    rt::Routine Transfer();
    rt::Routine FirstArrival(Arrival arrival);
    rt::Routine OtherReturn(Arrival arrival);
    rt::Routine Offer(const char* id, std::any parameter);
    rt::Routine TellUnseenRewards();
    rt::Routine OfferRemoveAds();
    rt::Routine OfferSubscription();
    rt::Routine OfferSubpackage();
    rt::Routine OfferVideoSkipTicket();
    rt::Routine ResumeNumberPick();
    rt::Routine LetEntriesTell(PopupFlowType flowType);
    void TellNext(size_t place, PopupFlowType flowType);
    Common::WindowBase* AskHeroName();
    rt::Routine BeginTransfer();
    UI_TourPoint* PointOf(const Arrival& arrival);
    void ShowArrival(const Arrival& arrival, bool isFirst);
    void CoverSeason(int season);
    void StartNewSeasonFx(float delay, float seconds);
    void StopNewSeasonFx();
    void PlaySeasonCelebration(float contentY);
    rt::Routine DelayShowCelebrations();

    // _Rewinds.cpp
    void SetUpRewinds();
    void OnTickets();
    void TellOfTickets();
    void RefreshFreeRewind();
    void OnFreeRewind();

    // _Entries.cpp
    void WireEntries();
    void SetUpEntries();
    void RefreshSeasonAwardEntry();
    bool RefreshTransferTargets();
    void CheckTransferTargetsNotification();
    void ShowTransferTargetsFinger(bool force);
    void OnTransferTargets();

    // The strip
    rt::Ref<rt::UiGroup> variableCanvas;
    rt::Ref<ScrollRectStripped> scrollRect;
    rt::Ref<rt::UiBox> content, lockedPitch;
    rt::Ref<UI_RoadEnd> roadEnd;     // in the place of the locked pitch above the last season
    rt::Ref<rt::UiBox> tourClouds;   // the paper that is drawn off a new season
    rt::Ref<StringID> lockedText;
    rt::Ref<rt::UiText> lockedNumber, cloudsNumber;
    rt::Ref<UI_Confetti> celebration;
    std::vector<rt::Ref<UI_Confetti>> celebrations;
    rt::Ref<rt::Object> snowing, UAV;
    rt::Ref<rt::UiBox> UAVBody;
    UI_TourPitch::Props props;
    float focusHeight = 1100;   // above the screen's lower edge: where a point is scrolled to

    // Around it
    rt::Ref<rt::UiText> star, heroName;
    rt::Ref<ProfilePic> profilePic;
    rt::Ref<rt::Object> notificationCollection, notificationLocker;
    rt::Ref<rt::Button> playerInfoBtn, lockerRoomBtn, settingBtn, clearSaveButton, refreshRemoteConfigBtn,
        currentLevelBtn;
    rt::Ref<rt::Button> rewindTicket, rewindTicketNewBtn;
    rt::Ref<rt::UiText> rewindTicketCount, rewindTicketNewCount, freeRewindCount;
    rt::Ref<rt::Object> rewindTicketAdd, freeRewindOffline;
    rt::Ref<UI_TipBubble> tips;
    Entry freeRewindBtn, promoteBtn, subpackageRemindBtn;
    std::vector<Entry> dailyChallengeBtns;   // the usual look, then the themes 3 to 6
    Entry instanceBtn, jigsawActivityBtn, minigameBtn, outerBuildBtn, pvpBtn, cardCollectionBtn,
        seasonAwardBtn, TransferTargetsBtn;
    rt::Ref<rt::Object> TransferTargetsGuideMask;
    rt::Ref<UI_Transfer> uiTransfer;
    rt::Ref<UI_CoinFlight> coinFlight;

    std::vector<PitchTemplate> tourPitchTemplates;   // repeated for as many seasons as there are
    std::vector<rt::Ref<UI_TourPitch>> tourPitchList;
    std::vector<float> pitchPosY;       // lower edge of each season, then the upper edge of the last
    std::array<int, 4> builtWith{-1};   // the flags that shape the pitches
    std::vector<std::shared_ptr<rt::Asset>> kept;   // caches keep nothing alive
    int seasonId = 0;                               // the last open one

    struct DroneFlight {
        float secondsToStart = 0;
        bool isActive = false, goesOut = false;
    } flight;

    std::vector<std::unique_ptr<MapEntry>> entries;   // in the order in which they speak
    MapEntry* cardsEntry = nullptr;                   // one of them
    bool hasAnnounced = false;                        // since this return
    rt::RoutineHandle flow;
    int freeRewindType = 1;   // 1, 2: online with some left, with none; 3, 4: the same offline
    float timer = 0, effectTimer = 0;
    int enteredOn = 0;   // as in 20261224
    bool isLeaving = false;
    bool transferOver = true;
    bool popedWindow = false, popedSub = false, popedSubpackege = false;   // sic
    bool showingHint = false;
};

}   // namespace PZ
