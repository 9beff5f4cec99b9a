/*
 * Runs the card collection's button on the map and the announcement of its events. Setting up
 * decides whether the button shows, and refreshing updates its remaining time, news mark and
 * loading state. The announcement is one step in a chain that goes on through a callback. Two
 * saved numbers, the event and the round last announced, decide whether there is news, and a tap
 * on the button stores them too.
 */
#include <algorithm>

#include "game/career/WindowID.h"
#include "game/career/entries/MapEntry.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/windows/WindowID.h"
#include "game/level/CareerRewards.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"

namespace PZ {

namespace {

/// The card collection. It is announced anew for each event and each round.
class CardsEntry : public MapEntry {
public:
    using MapEntry::MapEntry;

    void SetUp() override { button->Show(cards.isEnabled()); }

    void Refresh() override {
        if (!button->IsShown()) return;
        const std::string remain = features.cards.remain();
        ui::Show(ui::ParentOf(button->title), !remain.empty());
        button->ShowRemain(remain);
        ui::Show(button->notification, features.cards.hasNews());
        if (cards.areAssetsReady())
            ui::Show(button->loading, false);
        else
            button->ShowLoading({"card_collection_event", "card_collection"});
    }

    // Every way out calls next or hands it to AfterClose; a path that dropped it would stop the
    // steps that follow.
    void Tell(Next next, PopupFlowType flow) override {
        const bool isOver = features.cards.isWonOut();
        // An event that is won out may no longer be enabled, yet its end still has to be
        // announced.
        if (!cards.isEnabled() && !isOver) return next();
        const int eventId = ABTest::CardCollectionEventId(), round = RoundOfCards();
        // The round counts only within the same event. With event 5, round 1 saved, event 6 in
        // round 1 is still news.
        const bool isKnown = eventId == EasySave::GetInt(announcedEvent, 0),
                   isAnnounced = isKnown && round == EasySave::GetInt(announcedRound, 0);
        if (isAnnounced || !cards.areAssetsReady() || cards.isPlaying()) return next();
        // Starts over from the top once that window closes, as the state may have changed
        // meanwhile.
        if (Common::WindowBase* other = GetOpenChallengeWindow())
            return map.AfterClose(other, [this, next, flow] { Tell(next, flow); });
        if (!map.MayAnnounce()) return next();

        features.cards.closeWindows();
        const bool isCareerOver = GameProgress::RawProgress() > ABTest::MaxSceneId();
        // The first match wins: a finished event is "over" even if known, a known one in another
        // round is "restart", and only a new event looks at the career.
        const std::string news = isOver         ? "over"
                                 : isKnown      ? "restart"
                                 : isCareerOver ? "start_over"
                                                : "start";
        Common::WindowBase* window =
            map.Announce(Common::WindowID::Win_NewCardCollection, {.parameter = news, .onTop = true});
        // Noted only if the window did open, so a failed attempt leaves the news to be told
        // another time.
        if (window) NoteAnnounced();
        map.AfterClose(window, next);
    }

private:
    static constexpr const char *announcedEvent = "card_collection_start_popup_event",
                                *announcedRound = "card_collection_start_popup_round";

    static Common::WindowBase* GetOpenChallengeWindow() {
        for (const char* id :
             {UI_LevelTour::Win_MatchInfo, Common::WindowID::Win_Missions1, Common::WindowID::Win_Missions})
            if (auto* window = Common::ViewManager::Instance().GetWindow(id)) return window;
        return nullptr;
    }

    /// -1: the event is won out, which is announced too.
    int RoundOfCards() const {
        // Running rounds are at least 1, so they never equal the -1 of a won event or the 0 read
        // when nothing is saved.
        return features.cards.isWonOut() ? -1
                                         : std::max(1, features.cards.round(ABTest::CardCollectionEventId()));
    }

    void NoteAnnounced() const {
        EasySave::SetInt(announcedEvent, ABTest::CardCollectionEventId());
        EasySave::SetInt(announcedRound, RoundOfCards());
    }

    void OnClick() override {
        // A tap counts as having heard the news, even if the packs are not there yet and nothing
        // opens.
        NoteAnnounced();
        if (!cards.areAssetsReady() && !MapRules::HasPacks({"card_collection_event", "card_collection"}))
            return;
        if (!cards.isEnabled()) return;
        features.cards.logEntryClick();
        map.Pop(Common::WindowID::Win_CardCollection);
    }

    const CareerRewards::Cards& cards = CareerRewards::Now().cards;
};

}   // namespace

// The class is local to this file, so the map can obtain the entry only through this function.
MadeEntry MakeCardsEntry(UI_LevelTour& map, rt::Ref<UI_MapEntry> button) {
    return std::make_unique<CardsEntry>(map, button);
}

}   // namespace PZ
