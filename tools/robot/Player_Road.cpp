// The champion road, the building event and the minigame, each to its last chest and into its next round.

#include <algorithm>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/events/ChampionRoad.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Clock.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Player.h"

namespace robot {

namespace {

// Plays three events to their prizes and into a next round, with career matches between them.
// EnterEvent wins matches until the map shows the entry, and WinNextMatch checks each time that
// the career is free of the event's settings. LoseAYear moves the clock forward and back to show
// that progress survives it. The chests counter, read before and after, tells whether a prize was
// paid once.
bool IsInChapter() {
    return WindowName() == "MatchInfoInstance";
}

}   // namespace

/// On his way through the career he looks into them, spends his building points, and goes on.
bool Player::LeaveEventWindow() {
    const std::string window = WindowName();
    if (window == "OuterBuild")
        for (const Pressable& card : Pressables())
            if (card.name.starts_with("Card") && card.isWished) return TapIfThere(card.name);
    // Returns true without pressing back, since leaving the window now would get in the way of the
    // prize.
    if (window == "OuterBuild" && OuterBuildManager::Instance().IsAllBuildingsMaxed() &&
        !OuterBuildManager::HasClaimedReward())
        return true;   // the chest is coming
    if (window != "OuterBuild" && window != "Minigame" && !window.starts_with("ChapterInfoInstance") &&
        !IsInChapter())
        return false;
    hand.PressBack();
    hand.Wait(0.3f);
    return true;
}

/// Wins career matches until the map has this entry.
void Player::EnterEvent(const char* entry) {
    // Goes on for as long as the entry is missing; an event that does not open keeps him in the
    // career.
    for (;;) {
        ReachMap();
        if (TapIfThere(entry)) return;
        WinNextMatch();
    }
}

/// Also shows that the event has left nothing of its own in the career's match.
void Player::WinNextMatch() {
    // Fixed before he acts, for both the check and the end: from 25 the match must be number 25,
    // and he is done once the progress is beyond it.
    const int next = GameProgress::RawProgress();
    ActUntil(Footballer::IsAsked);
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    Demand(!match.DailyLevels() && match.MatchSceneId == next && !match.MyClub->IsWomens() &&
               !match.OppoClub->IsWomens(),
           "this must be the career's next match, with its own clubs");
    ActUntil([next] { return GameProgress::RawProgress() > next; });
}

// Reads the named numbers, plays a match a year ahead, goes back and compares. The match in the
// wrong year is part of the test, since it gives the event a chance to end its term.
void Player::LoseAYear(const char* entry, std::initializer_list<const char*> keys) {
    const auto read = [keys] {
        std::vector<int> numbers;
        for (const char* key : keys) numbers.push_back(EasySave::GetInt(key, 0));
        return numbers;
    };
    // The days are 64 bits wide because a year is 31,536,000,000 milliseconds, too many for 32.
    // The game is ended and begun again afterwards, so that it meets the new time from its start.
    const auto moveClock = [this](int64_t days) {
        ReachPoster();
        rt::ClockDriver::SetUtc(rt::Clock::UtcMilliseconds() + days * 86400 * 1000);
        ComeBackTomorrow(0);
        ReachPoster();
    };
    ReachPoster();
    const std::vector<int> before = read();
    moveClock(365);
    WinNextMatch();
    // One changed number is enough here, while after the way back they must all be equal.
    Demand(read() != before, "a year later his term is over");
    // Takes a year from the present time instead of restoring an old one, so the minutes played in
    // between stay.
    moveClock(-365);
    EnterEvent(entry);
    Demand(read() == before, "a wrong clock must cost nothing");
    session.PictureOnce("clock_put_right");
}

void Player::LeaveMatch() {
    ActUntil(Footballer::IsAsked);
    hand.Wait(3);   // the buttons come after the minute
    TapInTurn({"Exit", "Leave"});
    // Some matches ask once more before they let him go.
    if (WindowName().find("Confirm") != std::string::npos) TapInTurn({"Leave"});
}

// Needs the story to be open with this chapter's button. Returns without a chest when he has given
// up.
void Player::WinChapter(int chapter) {
    const int chestsBefore = chests;
    const auto isBack = [] { return IsInChapter() && SceneNames() == "LevelTour"; };
    TapInTurn({("Chapter" + std::to_string(chapter)).c_str()});
    while (!ChampionRoad::IsCollected(chapter)) {
        hand.Wait(1);
        if (!TapIfThere("Play")) TapInTurn({"PlayNow"});
        // Cleared before each try, because it may be set while he acts, and one left from an
        // earlier run would end this one at once.
        hasGivenUp = false;
        ActUntil([&] {
            return hasGivenUp || (ChampionRoad::IsFinished(chapter) && WindowName() == "InstanceSettlement");
        });
        if (hasGivenUp) return;
        hand.Wait(0.8f);
        session.PictureOnce("champion");
        ActUntil([&] {
            // Being back is not enough: the chapter's rewards must also be collected before the
            // loop asks again.
            return isBack() && !ChampionRoad::HasUncollectedRotation(ChampionRoad::IsRotation(chapter));
        });
    }
    hand.Wait(1);
    session.PictureOnce(rt::Format("won{0}", chapter));
    Demand(chests == chestsBefore + 1, "a chapter pays one chest");
}

void Player::PlayRoad(int chapters) {
    EnterEvent("Road");
    TapInTurn({"Info", "Yes", "Story", "Chapter1", "Play"});
    // The run stands at its second match and a kick is awaited, so the first match is won and the
    // second is not yet touched.
    const auto isInSecondMatch = [] { return ChampionRoad::NextMatch(1) == 2 && Footballer::IsAsked(); };
    ActUntil(isInSecondMatch);
    ComeBackTomorrow(0);   // the game ends in the middle of it; the run waits
    WinNextMatch();
    EnterEvent("Road");
    TapInTurn({"Story", "Chapter1", "Play"});
    Demand(ChampionRoad::NextMatch(1) == 2, "a run outlasts the game");
    ActUntil(isInSecondMatch);
    // One kick begins the match. Leaving it then sends the run back to its first match, as the
    // check below demands.
    footballer.Answer();
    LeaveMatch();
    ActUntil(IsInChapter);
    Demand(ChampionRoad::NextMatch(1) == 1, "leaving a match that has begun ends the run");

    hand.Wait(1);
    TapInTurn({"Play"});
    ActUntil([] { return WindowName() == "Instance2ndConfirm" || ChampionRoad::IsCollected(1); });
    // He may also win this run, and then there is no second loss to check.
    if (!ChampionRoad::IsCollected(1)) {
        hand.Wait(1);
        TapInTurn({"GiveUp", "Confirm"});
        Demand(ChampionRoad::NextMatch(1) == 1 && ChampionRoad::Cooldown() > 0,
               "the day's second lost run locks the road");
    }

    for (int chapter = ChampionRoad::GetInstanceChapterProgress(); chapter <= chapters; ++chapter) {
        // The break comes before WinNextMatch, so a career match is played only when the chapter
        // has no button yet.
        for (;; WinNextMatch()) {
            EnterEvent("Road");
            TapInTurn({"Story"});
            session.PictureOnce(rt::Format("story{0}", chapter));
            if (std::ranges::count(Pressables(), "Chapter" + std::to_string(chapter), &Pressable::name))
                break;
        }
        WinChapter(chapter);
        ComeBackTomorrow();
    }
    EnterEvent("Road");
    TapInTurn({"Today", "VideoStart"});
    hand.Wait(1);
    session.PictureOnce("unlocked");
    WinChapter(ChampionRoad::Offer().at(1));
    WinNextMatch();
}

void Player::PlayBuilding() {
    EnterEvent("Build");
    TapInTurn({"Help", "Yes", "Bag"});
    session.PictureOnce("reward");
    // Kept from the first term, since the check after the claim is about this item.
    const int prize = OuterBuildManager::Instance().RewardAvatarId();
    for (int matches = 1; !OuterBuildManager::HasClaimedReward(); ++matches) {
        WinNextMatch();
        // Happens once, some matches into the term, so that there is progress which a wrong clock
        // could cost.
        if (matches == 6)
            LoseAYear("Build", {"outerbuild_current_id", "outerbuild_points", "outerbuild_obtained_order"});
        EnterEvent("Build");
        if (GameProgress::Progress() % 8 == 0)
            session.PictureOnce(rt::Format("island{0}", GameProgress::Progress()));
        ActUntil([] { return WindowName() != "OuterBuild"; });
        ReachPoster();
    }
    Demand(AvatarManager::Instance().IsItemUnLocked(prize, false), "the island pays its item");
    EnterEvent("Build");
    session.PictureOnce("built");

    // Far enough ahead for another term; both the claim and the first building must have gone back
    // to nothing.
    ComeBackTomorrow(40);
    EnterEvent("Build");
    Demand(!OuterBuildManager::HasClaimedReward() &&
               OuterBuildManager::Instance().GetBuildingVisualLevel(1) == 0,
           "the next term begins with a bare island");
}

void Player::PlayMinigame() {
    const auto won = [] { return EasySave::GetInt("minigame_progress", 0); };
    const auto isShown = [] { return WindowName() == "Minigame"; };
    EnterEvent("Minigame");
    TapInTurn({"Play"});
    // Stops in the middle, so that LoseAYear has a half uncovered picture to keep.
    ActUntil([&] { return won() == 13; });
    LeaveMatch();
    ActUntil(isShown);
    hand.Wait(4);
    session.PictureOnce("half");
    LoseAYear("Minigame", {"minigame_current_id", "minigame_progress"});

    // Plays from the current progress up to 30, waits until the map is back and compares the
    // chests. Called with 1 for the first picture and 0 for the next, as the chest is paid once in
    // a career.
    const auto uncover = [&](int chestsDue) {
        const int chestsBefore = chests;
        hand.Wait(1);
        TapInTurn({"Play"});
        while (won() < 30) ActUntil([&, before = won()] { return won() > before; });
        ActUntil(isShown);
        hand.Wait(5);
        // The window alone can already be there while another scene, such as the chest's, is still
        // open; counting then would be too early.
        ActUntil([&] { return isShown() && SceneNames() == "LevelTour"; });
        hand.Wait(1);
        session.PictureOnce(rt::Format("uncovered{0}", chestsDue));
        Demand(chests == chestsBefore + chestsDue, "the picture pays one chest in a career");
        WinNextMatch();
    };
    uncover(1);

    ComeBackTomorrow(40);
    EnterEvent("Minigame");
    Demand(won() == 0, "the next term begins with a covered picture");
    uncover(0);
}

}   // namespace robot
