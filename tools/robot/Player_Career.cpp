// The whole career: its matches, a round of everything else as it opens, and what must hold on the way.

#include <algorithm>

#include "game/cardcollection/rules/CardCollectionConfig.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/level/events/ChampionRoad.h"
#include "game/match/controller/GameView.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/dialogs/StandInSheet.h"
#include "tools/robot/Openings.h"
#include "tools/robot/Player.h"

namespace robot {

namespace {

// How long a missing thing is tolerated after its opening. A boost has to be offered and then
// picked by chance before it counts as seen, so it gets longer.
constexpr int boostWithin = 10, offerWithin = 3;   // matches
// Kills that a round may have beyond those due by then, so that rounds are interrupted too and not
// just matches.
constexpr int killsInARound = 2;

// RawProgress is the number of the next match and begins at 1, so a new career has 0 wins.
int MatchesWon() {
    return GameProgress::RawProgress() - 1;
}

bool IsOnMap() {
    return SceneNames() == "LevelTour" && WindowName().empty();
}

}   // namespace

// Each turn wins one match, checks the openings and debts at the next poster, and then plays the
// rounds that fall on that match. Work that may be killed runs in Outlive and must bear being
// started again.
void Player::PlayWholeCareer(int matches) {
    struct Round {
        // The first round comes after that many wins, the others at this distance: 13 and 7 give
        // 13, 20, 27 and so on.
        int afterMatch, every;
        const char* entry;
        void (Player::*play)();
    };
    // Rounds that meet on one match are played in this order: after match 41 first "Daily", then
    // "Cards". Both rows of "Cards" share one count in roundsPlayed.
    static constexpr Round rounds[] = {
        {9, 80, "Player", &Player::TryEachButton},     {10, 80, "Award", &Player::TryEachButton},
        {11, 80, "Settings", &Player::TryEachButton},  {13, 7, "Daily", &Player::RoundOfDaily},
        {15, 23, "Duel", &Player::RoundOfDuels},       {18, 80, "Store", &Player::TryEachButton},
        {19, 80, "Member", &Player::TryEachButton},    {26, 80, "Cards", &Player::TryEachButton},
        {29, 12, "Cards", &Player::RoundOfCards},      {33, 31, "Road", &Player::RoundOfRoad},
        {37, 9, "Minigame", &Player::RoundOfMinigame}, {45, 6, "Build", &Player::RoundOfBuilding},
        {50, 40, "Jigsaw", &Player::TryEachButton},
    };
    const Options& options = session.options;
    // The wins he begins with and those he ends with, never beyond the career's last match.
    const int first = firstScene - 1, last = std::min(first + matches, PZ::ABTest::MaxSceneId());
    takesBoosts = true;
    for (int won = first + 1; won <= last; ++won) {
        // Spreads the kills evenly as a running total: 10 kills over 200 matches allow 2 by the
        // 50th. The division is not by zero, as the loop runs only when last exceeds first.
        const int killsDue = options.kills * (won - first) / (last - first);
        session.killsAllowed = killsDue;
        Outlive([&] {   // a kill may take back a win that was not a second old
            // Asks the save and not a counter, so a repeated run goes on from whatever survived
            // the kill.
            ActUntil([won] { return MatchesWon() >= won; });
            if (won < PZ::ABTest::MaxSceneId()) ReachNextMatch();
        });
        if (won == PZ::ABTest::MaxSceneId()) continue;
        // The checks run outside Outlive, where a kill would end the whole play.
        session.killsAllowed = 0;
        if (!options.otherStyle) {
            CheckOpenings();
            CheckNothingIsOwed();
        }
        for (const Round& round : rounds) {
            if (options.otherStyle || won < round.afterMatch || (won - round.afterMatch) % round.every != 0)
                continue;
            // The total of the options still caps it, however many rounds meet on one match.
            session.killsAllowed = std::min(killsDue + killsInARound, options.kills);
            Outlive([&] {
                if (EnterFromMap(round.entry)) (this->*round.play)();
                ReachPoster();
            });
            // Counted after the round is through, so that a round begun again after a kill sees
            // the same number and makes the same choices.
            ++roundsPlayed[round.entry];
        }
        if (options.matchesADay > 0 && (won - first) % options.matchesADay == 0)
            Outlive([this] { ComeBackTomorrow(); });
    }
    // After the career's last match no poster comes by itself
    session.killsAllowed = options.kills;
    while (session.Kills() < options.kills) Outlive([this] { Act(); });
    if (last == PZ::ABTest::MaxSceneId() && !options.otherStyle) {
        ReachPoster();
        CheckNothingIsOwed();
    }
}

// Only Killed is caught; errors from failed checks pass through. The work starts from its
// beginning each time, so it has to read its state afresh.
void Player::Outlive(const std::function<void()>& work) {
    for (;;) {
        try {
            AwaitStart();
            return work();
        } catch (const Killed&) {
            // The counted match object died with the game, and its id must not be taken for one of
            // the new run.
            countedMatch = 0;
            footballer.misses = 0;
        }
    }
}

// --- What must hold

void Player::CheckOpenings() {
    // Without the map's edges in the scene, entries would all seem missing.
    if (!rt::Object::FindInScenes("Tour/Edges")) return;
    const int won = MatchesWon();
    for (const Opening& opening : openings) {
        const std::string name(opening.name);
        const rt::Object* entry = rt::Object::FindInScenes("Tour/Edges/" + name);
        // An entry is there when its object is active, a boost when TakeBoost has noted its name,
        // an offer when the session has seen it.
        const bool isThere = opening.kind == Opening::Entry   ? entry && entry->IsActive()
                             : opening.kind == Opening::Boost ? boostsTaken.contains(name)
                                                              : session.HasSeen(name);
        const int late = opening.kind == Opening::Boost   ? boostWithin
                         : opening.kind == Opening::Offer ? offerWithin
                                                          : 0;
        const int due = opening.afterMatch + late;
        // What opened before his first own win may have been shown earlier, so its absence proves
        // nothing.
        const bool isHisToSee = opening.afterMatch >= firstScene;
        // Being early is a complaint each time, being missing only on the very match when patience
        // ends. A boost that opens after match 20 is wrong if seen at 19, and reported missing
        // once, at 30.
        if (isThere ? won < opening.afterMatch : won == due && isHisToSee)
            session.Complain(rt::Format("{0} opens after match {1}, and {2} after match {3}", name,
                                        opening.afterMatch, isThere ? "is there" : "is missing", won));
    }
}

/// When the next match is offered.
void Player::CheckNothingIsOwed() {
    const Balance has = Balance::Of(PlayerSetting::setting());
    // Complains and goes on, unlike Demand, so one look can report several debts.
    const auto demand = [&](bool holds, std::string_view what) {
        if (!holds) session.Complain(rt::Format("after match {0} {1}", MatchesWon(), what));
    };
    demand(MatchesWon() < 2 || has.chestMark == MatchesWon(), "a chest is not paid");
    demand(has.waitingBags + has.waitingBonuses == 0, "cards still wait");
    // A career that was begun at a chosen scene has not played the seasons before it.
    if (session.options.scene > 0) return;
    // Leaves out the current season, whose awards are still open.
    for (int season = 1; season < GameProgress::SeasonID(); ++season) {
        using enum PZ::GameData::MatchType;
        const auto race = PZ::SeasonAwardManager::GetProgress(season);
        const auto holds = [&](auto prize) {
            return PlayerSeasonDataSave::HasSeasonTrophy(season, int(prize));
        };
        demand(race.valid, "a season has had no awards");
        // Wrong both ways: a prize that was earned and is missing, and one he holds without
        // reaching its target.
        demand(holds(prize_goldenboot) == (race.bootCount >= race.bootTarget), "a golden boot is wrong");
        demand(holds(prize_goldenglobe) == (race.globeScore >= race.globeTarget), "a golden globe is wrong");
        demand(PlayerSeasonDataSave::GetClubNumberInSeason(season) > 0, "a season has had no shirt number");
    }
}

// --- One round of each. They begin behind the entry, and after a kill they begin again.

/// False when the map no longer has it.
bool Player::EnterFromMap(const char* entry) {
    for (int attempt = 0; attempt < 3; ++attempt) {
        ReachMap();
        if (!IsOnMap()) continue;   // something has waited for the poster to close
        // Remembered for TryEachButton, which comes back through the same entry.
        enteredBy = entry;
        return TapIfThere(entry);
    }
    throw rt::Error("the back key does not lead from the poster to the map");
}

/// He confirms what a sheet asks, and leaves whatever opens by the back key.
void Player::TryEachButton() {
    const std::string window = WindowName();
    std::set<std::string> names;
    // Collected before the first tap, because the controls change as windows open. The set also
    // presses a repeated name just once.
    for (const Pressable& control : Pressables()) names.insert(control.name);
    for (const std::string& name : names) {
        // The last button may have led out of the window; if the entry is gone as well, the round
        // ends.
        if (WindowName() != window && !EnterFromMap(enteredBy)) return;
        if (!TapIfThere(name)) continue;
        while (StandInSheet::Shown()) Act();
        // Stops at the starting window or on the map, since another back key there would lead too
        // far. After three he lets EnterFromMap find the way.
        for (int key = 0; key < 3 && WindowName() != window && !IsOnMap(); ++key) {
            hand.Wait(0.5f);
            hand.PressBack();
            hand.Wait(1);
        }
    }
    if (!IsOnMap()) hand.PressBack();
    hand.Wait(1);
}

void Player::RoundOfDuels() {
    ReachLobby();
    for (const char* page : {"Rules", "History"}) {
        TapOrFail(page);
        hand.Wait(1);
        hand.PressBack();
        hand.Wait(1);
    }
    // He leaves the second duel round, the sixth, the tenth and so on, and plays the others to
    // their end.
    PlayDuel(roundsPlayed["Duel"] % 4 != 1);
}

void Player::RoundOfCards() {
    TapInTurn({"Store"});
    const auto& bags = CardCollectionConfig::StoreBags();
    // Searches from the highest bag number down, so it finds the dearest he can pay if prices rise
    // with the numbers. If he can pay none, he buys nothing.
    const auto dearest = std::find_if(bags.rbegin(), bags.rend(), [](const auto& bag) {
        return bag.second.Stars <= CardCollectionSave::StarBalance();
    });
    if (dearest != bags.rend()) BuyStoreBag(dearest->first);
}

void Player::RoundOfRoad() {
    const int next = ChampionRoad::GetInstanceChapterProgress();
    TapIfThere("Story");
    // The next main chapter goes first if it can be pressed; otherwise he takes the first one on
    // offer today.
    const bool hasStory = CanPress("Chapter" + std::to_string(next)) && !ChampionRoad::IsRotation(next);
    if (!hasStory) TapIfThere("Today");
    const int chapter = hasStory ? next : ChampionRoad::Offer().at(0);
    // Nothing is left to win there, or it is still locked.
    if (ChampionRoad::IsCollected(chapter) || !CanPress("Chapter" + std::to_string(chapter))) return;
    WinChapter(chapter);
}

void Player::RoundOfMinigame() {
    const auto won = [] { return EasySave::GetInt("minigame_progress", 0); };
    // Starting from 0, the rounds aim at 5, then 5 + 10 = 15, then 15 + 15 = 30. After a kill the
    // goal is reckoned anew from the saved wins.
    const int goal = std::min(won() + 5 * (1 + roundsPlayed["Minigame"]), 30);
    if (won() == goal || !TapIfThere("Play")) return;
    ActUntil([&] { return won() >= goal; });
    // Below 30 another match would follow, so he has to leave it to get back to the minigame's
    // window.
    if (goal < 30) LeaveMatch();
    ActUntil([] { return WindowName() == "Minigame"; });
    hand.Wait(5);   // the tiles go, and then comes the chest
}

void Player::RoundOfBuilding() {
    if (roundsPlayed["Build"] == 0) TapInTurn({"Help", "Yes"});
}

/// Every free one, and every fourth that costs a video.
bool Player::TakeBoost() {
    if (!takesBoosts) return false;
    const rt::Object* offers = PZ::GameView::Current()->Owner().FindBelow("FreeBuff");
    if (!offers) throw rt::Error("the match has no place for boosts");
    for (const Pressable& boost : Pressables(offers->Parent())) {
        if (!boost.name.starts_with("Free") && chance.Int(0, 4) > 0) continue;
        // CheckOpenings takes a boost for open once its name is in this set.
        boostsTaken.insert(boost.name);
        return TapIfThere(boost.name);
    }
    return false;
}

std::string Player::CareerFigures() const {
    std::string rounds;
    for (const auto& [entry, count] : roundsPlayed) rounds += rt::Format(" {0} {1}", entry, count);
    // The change from an empty Balance to the present one prints all that he has.
    return rt::Format("as {0}; {1} kills, {2} entries in the books; rounds:{3}\nrobot: {4}",
                      PlayerSetting::Nationality(), session.Kills(), session.BookEntries(), rounds,
                      Balance{}.ChangesTo(Balance::Of(PlayerSetting::setting())));
}

}   // namespace robot
