/*
 * Goes through the features in a fixed order when the player is back, with one step object for
 * each. A step typically checks first whether its event is open, then whether a normal return has
 * a result or reward to go on with, and last whether there is news to announce. The steps share
 * the chain's hasAnnounced by reference, so an announcement by one holds back those of the others
 * until the next Start. Control moves on only through the next callback, which ExecuteStep builds
 * anew for each index.
 */
#include "game/career/entries/PopupChain.h"

#include "game/avatar/collection/TourChestManager.h"
#include "game/career/WindowID.h"
#include "game/career/entries/MapFeatures.h"
#include "game/career/entries/MapRules.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/duel/PvpFlags.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/CareerRewards.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/DailyFlags.h"

namespace PZ {

namespace {

namespace WindowID = Common::WindowID;

// What the steps have in common: the map, the features' state and the way to announce. The flag is
// a reference into the PopupChain that owns the steps, so what one step sets is seen by those
// after it.
class MapPopupStep : public IPopupStep {
public:
    MapPopupStep(UI_LevelTour& owner, bool& hasAnnounced) : owner(owner), hasAnnounced(hasAnnounced) {}

protected:
    static bool IsSet(const char* key) { return EasySave::GetInt(key, 0) != 0; }
    static bool IsOnPreMatch() {
        return Common::ViewManager::Instance().CurrentWindowId() == UI_LevelTour::Win_MatchInfo;
    }

    /// Else it comes at a later return.
    bool MayAnnounce() const { return !hasAnnounced && Common::ViewManager::Instance().WindowCount() == 0; }

    /// Without its packs nothing is noted, and the announcement comes at a later return.
    void Announce(MapRules::Packs packs, const char* key, const char* window, Common::OpenOptions options,
                  Next afterClose) {
        if (!MayAnnounce()) return afterClose();
        // Unlike the line above, this drops the callback: the chain stops here and the later steps
        // wait too.
        if (!MapRules::AreLoaded(packs)) return;
        // Flag and key are set before the window opens, so an announcement counts as made even if
        // Pop returns nothing.
        hasAnnounced = true;
        EasySave::SetInt(key, 1);
        Common::WindowBase* opened = owner.Pop(window, std::move(options));
        // The feature's own hook is tried first. The callback is not moved there, so that it is
        // still whole for the owner when the hook declines or no window has opened.
        if (!opened || !features.setAfterClose(*opened, afterClose))
            owner.AfterClose(opened, std::move(afterClose));
    }

    UI_LevelTour& owner;
    bool& hasAnnounced;
    const MapFeatures& features = MapFeatures::Now();
};

struct PvpPopupStep : MapPopupStep {
    using MapPopupStep::MapPopupStep;

    void Execute(Next next, PopupFlowType flowType) override {
        if (!UI_LevelTour::IsServerReachable() || !PvpFlags::PvpEnable()) return next();
        const TourChestManager& chests = TourChestManager::Instance();
        // A waiting bonus goes before the announcement. ShowPvP takes no callback, so the chain
        // ends here for this return.
        if (flowType == PopupFlowType::Normal && (chests.HasPvpLevelBonus(false) || chests.HasPvpRankBonus()))
            return owner.ShowPvP();
        if (IsSet("pvp_start")) return next();
        Announce({"activity"}, "pvp_start", WindowID::Win_NewPvP, {.parameter = true, .onTop = true}, next);
    }
};

struct ChampionRoadPopupStep : MapPopupStep {
    using MapPopupStep::MapPopupStep;

    void Execute(Next next, PopupFlowType flowType) override {
        // The end is news only to a player with a noted start and no noted end. Anyone else passes
        // straight on.
        if (!features.road.isOpen())
            return IsSet("champion_road_start") && !IsSet("champion_road_end") ? PopupNewInstance(false, next)
                                                                               : next();
        const GameDataEffective& context = GameDataEffective::Now();
        if (flowType == PopupFlowType::Normal && !IsOnPreMatch() &&
            (context.InstanceJustFinished || context.InstanceQuit || features.road.hasUncollectedReward()))
            return owner.ShowInstance(true, next);
        IsSet("champion_road_start") ? next() : PopupNewInstance(true, next);
    }

    void PopupNewInstance(bool start, Next afterClose) {
        // Both checks are made here, ahead of those in Announce, because a key is cleared next. If
        // a postponed ending had already cleared champion_road_start, the test in Execute would
        // fail at the next return and the ending would never be told.
        if (!MayAnnounce()) return afterClose();
        if (!MapRules::AreLoaded({"activity"})) return;
        // The two keys take turns. A start leaves start = 1 and end = 0, which allows one ending;
        // the ending leaves start = 0 and end = 1, which allows the next start.
        EasySave::SetInt(start ? "champion_road_end" : "champion_road_start", 0);
        // The packs have been checked above, so none are asked for again.
        Announce({}, start ? "champion_road_start" : "champion_road_end", WindowID::Win_NewInstance,
                 {.parameter = start, .onTop = true}, afterClose);
    }
};

struct DailyChallengePopupStep : MapPopupStep {
    using MapPopupStep::MapPopupStep;

    void Execute(Next next, PopupFlowType flowType) override {
        if (!features.daily.isOpen())
            return IsSet(saveKey::newActivityStart) && !IsSet(saveKey::newActivityEnd)
                       ? PopupNewActivity(false, next)
                       : next();
        if (flowType == PopupFlowType::Normal && !IsOnPreMatch() &&
            (GameDataEffective::Now().DailyChallengeJustFinished ||
             IsSet(saveKey::dailyChallengeUncollectCoins))) {
            // With packs missing, next is dropped and the chain stops. The flag and the saved
            // coins are left as they are, so a later return can come back to them.
            if (MapRules::AreLoaded({"activity", "activityscene"})) owner.ShowDailyChallengeMatchInfo(next);
            return;
        }
        DailyFlags::CanPopDCNewActivity() ? PopupNewActivity(true, next) : next();
    }

    void PopupNewActivity(bool start, Next afterClose) {
        if (!MayAnnounce()) return afterClose();
        // This goes around Announce, so the flag is raised by hand; otherwise a later step could
        // announce on the same return.
        hasAnnounced = true;
        owner.PopupNewActivity(start, std::move(afterClose));
    }
};

struct OuterBuildPopupStep : MapPopupStep {
    using MapPopupStep::MapPopupStep;

    void Execute(Next next, PopupFlowType flowType) override {
        const MapFeatures::OuterBuild& build = features.outerBuild;
        if (!build.isOpen() || (flowType == PopupFlowType::PlayedScene && build.isCompleted())) return next();
        if (!IsSet("new_outerbuild_start"))
            return Announce({"activity"}, "new_outerbuild_start", WindowID::Win_NewOuterBuild,
                            {.onTop = true}, next);
        // Whoever collects takes over next, so the later steps wait until it is called.
        build.uncollectedPoints() > 0 && !IsOnPreMatch() ? owner.CollectOuterBuildPoints(next) : next();
    }
};

struct JigsawPopupStep : MapPopupStep {
    using MapPopupStep::MapPopupStep;

    void Execute(Next next, PopupFlowType) override {
        // A full jigsaw has nothing more to say: with complete() at 100, 100 saved coins pass on
        // and 99 do not.
        if (!features.jigsaw.isOpen() ||
            EasySave::GetInt(saveKey::jigsawActivityCoins, 0) >= features.jigsaw.complete())
            return next();
        if (!IsSet("new_jigsaw_activity_start")) {
            // The news window gets this as its parameter, as a way to open the activity from
            // there.
            const rt::Delegate<> show(&owner, [this] { owner.ShowJigsawActivity(2, {}); });
            return Announce(
                {"activity"}, "new_jigsaw_activity_start", WindowID::Win_JigsawNewActivity,
                {.parameter = show}, [next] {
                    // If the activity has been opened from the news, next is dropped, so no
                    // further step puts a window over it.
                    if (!Common::ViewManager::Instance().IsWindowOpen(WindowID::Win_JigsawActivity)) next();
                });
        }
        // IncreaseJigsawProgress takes no callback, so adding the waiting coins ends the chain for
        // this return.
        IsSet(saveKey::jigsawActivityUncollectCoins) && !IsOnPreMatch() ? owner.IncreaseJigsawProgress()
                                                                        : next();
    }
};

struct MiniGamePopupStep : MapPopupStep {
    using MapPopupStep::MapPopupStep;

    void Execute(Next next, PopupFlowType flowType) override {
        const GameDataEffective& context = GameDataEffective::Now();
        // This carries on what the player was doing and is no announcement, so it asks neither
        // isOpen() nor MayAnnounce().
        if (flowType == PopupFlowType::Normal && (context.MinigameJustFinished || context.MinigameQuit) &&
            !IsOnPreMatch())
            return owner.ShowMinigameActivity(next);   // also when its time has run out in the match
        if (!features.minigame.isOpen() || IsSet("new_minigame_start")) return next();
        Announce({"activity", "activityscene"}, "new_minigame_start", WindowID::Win_NewMinigame,
                 {.parameter = true, .onTop = true}, next);
    }
};

/// -1: the event is won out, which is announced too.
int RoundOfCards() {
    const auto& cards = MapFeatures::Now().cards;
    // A running event counts as round 1 at least, so it can't be mistaken for the 0 that stands
    // for an unwritten save.
    return cards.isWonOut() ? -1 : std::max(1, cards.round(ABTest::CardCollectionEventId()));
}

// Announces the start, restart or end of the card event. Instead of a single key it compares an
// event and round pair, so one event can make news several times.
struct CardCollectionPopupStep : MapPopupStep {
    using MapPopupStep::MapPopupStep;

    static Common::WindowBase* GetOpenChallengeWindow() {
        for (const char* id : {UI_LevelTour::Win_MatchInfo, WindowID::Win_Missions1, WindowID::Win_Missions})
            if (auto* window = Common::ViewManager::Instance().GetWindow(id)) return window;
        return nullptr;
    }

    void Execute(Next next, PopupFlowType flowType) override {
        const CareerRewards::Cards& cards = CareerRewards::Now().cards;
        const bool isOver = features.cards.isWonOut();
        // A won-out event goes on even when cards are disabled, since its end has to be told.
        if (!cards.isEnabled() && !isOver) return next();
        const int eventId = ABTest::CardCollectionEventId(), round = RoundOfCards();
        // Both halves must match. With event 7 and round 1 saved, round 2 of the same event is
        // news again, and so is the change to -1 when it is won out.
        const bool isAnnounced = eventId == EasySave::GetInt("card_collection_start_popup_event", 0) &&
                                 round == EasySave::GetInt("card_collection_start_popup_round", 0);
        // Nothing is noted here, so an announcement that has to wait for its assets is tried again
        // at a later return.
        if (isAnnounced || !cards.areAssetsReady() || cards.isPlaying()) return next();
        // The whole step runs again once that window has closed, as any of the conditions above
        // may have changed by then. The chain waits meanwhile.
        if (Common::WindowBase* other = GetOpenChallengeWindow())
            return owner.AfterClose(other, [this, next, flowType] { Execute(next, flowType); });
        if (!MayAnnounce()) return next();

        features.cards.closeWindows();
        // isOver has to be asked first: its round is -1, which would also pass as less than 2 and
        // read "start".
        const std::string news = isOver ? "over" : round < 2 ? "start" : "restart";
        Common::WindowBase* window =
            owner.Pop(WindowID::Win_NewCardCollection, {.parameter = news, .onTop = true});
        // Noted only if the window did open, so a failed Pop leaves the news for a later return.
        // The flag below is raised in either case and keeps this return quiet.
        if (window) PopupChain::NoteCards();
        hasAnnounced = true;
        owner.AfterClose(window, next);
    }
};

}   // namespace

// The order here is the order of speaking. A step that drops next silences all those added after
// it.
PopupChain::PopupChain(UI_LevelTour& owner) : owner(owner) {
    steps.push_back(std::make_unique<PvpPopupStep>(owner, hasAnnounced));
    steps.push_back(std::make_unique<ChampionRoadPopupStep>(owner, hasAnnounced));
    steps.push_back(std::make_unique<DailyChallengePopupStep>(owner, hasAnnounced));
    steps.push_back(std::make_unique<OuterBuildPopupStep>(owner, hasAnnounced));
    steps.push_back(std::make_unique<JigsawPopupStep>(owner, hasAnnounced));
    steps.push_back(std::make_unique<MiniGamePopupStep>(owner, hasAnnounced));
    steps.push_back(std::make_unique<CardCollectionPopupStep>(owner, hasAnnounced));
}

void PopupChain::Start(PopupFlowType flowType) {
    // Lowered before the first step, or the announcement of an earlier return would silence this
    // one.
    hasAnnounced = false;
    ExecuteStep(0, flowType);
}

// Writes the pair that CardCollectionPopupStep compares. Both sides use RoundOfCards, so the lower
// limit of 1 and the -1 for a won-out event mean the same in the save and in the test.
void PopupChain::NoteCards() {
    const int eventId = ABTest::CardCollectionEventId();
    EasySave::SetInt("card_collection_start_popup_event", eventId);
    EasySave::SetInt("card_collection_start_popup_round", RoundOfCards());
}

void PopupChain::ExecuteStep(size_t index, PopupFlowType flowType) {
    if (index >= steps.size()) return;
    // This may run long after Execute has returned, when a window closes or a flight ends. The map
    // is therefore held by a Ref and tested before the chain is touched, and the chain must live
    // as long as the map.
    const auto next = [this, map = rt::Ref<UI_LevelTour>(owner), index, flowType] {
        if (map && map->IsHome()) ExecuteStep(index + 1, flowType);   // a window may close into a match
    };
    steps[index]->Execute(next, flowType);
}

}   // namespace PZ
