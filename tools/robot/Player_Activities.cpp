// The other style's weekly activities, and its boards.

#include <algorithm>

#include "game/foundation/windows/ViewManager.h"
#include "game/level/activities/Activities.h"
#include "game/net/save/GameProgress.h"
#include "game/online/boards/UI_BoardList.h"
#include "game/shop/ShopData.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Player.h"

namespace robot {

namespace {

// Counted in RawProgress: a look at 12 makes the next one due at 18.
constexpr int matchesBetweenBoards = 6;

// An object that exists but is switched off counts as not seen, and so does a path that leads
// nowhere.
bool IsSeen(std::string_view path) {
    const rt::Object* object = rt::Object::FindInScenes(path);
    return object && object->IsActiveInScene();
}

// The rows are told apart by their child "Own", which is active on the player's own row.
bool HasOwnRow(const rt::Object& screen) {
    return std::ranges::any_of(screen.AllBelow<UI_BoardRow>(),
                               [](const UI_BoardRow* row) { return row->Owner().Find("Own")->IsActive(); });
}

}   // namespace

/// He follows every mark on an entry. Now and then he looks at all boards.
bool Player::LookAfterActivities() {
    const bool isCurious = GameProgress::RawProgress() >= nextLookAtBoards;
    for (const char* name : {"Carnival", "StarTournament", "TeamTournament", "LegendaryMatch"})
        for (const char* way : {"/Steps", "/Board"}) {
            const std::string path = std::string("Menu/Safe/Tabs/Home/Activities/") + name + way;
            // Without curiosity an entry needs its hint to be followed; a curious look takes each
            // one that is visible.
            if (!IsSeen(path) || !(isCurious || IsSeen(path + "/Hint"))) continue;
            for (const Pressable& button : Pressables(rt::Object::FindInScenes(path))) hand.Tap(button.place);
            hand.Wait(1);
            ActUntil([] { return WindowName().empty(); });
            hand.Wait(0.3f);
            // One marked entry is enough for one call; a curious look goes on through the rest of
            // the list.
            if (!isCurious) return true;
        }
    if (!isCurious) return false;
    // Set before the ranking is tried, so that a missing "Rank" button does not bring him back
    // here until six matches later.
    nextLookAtBoards = GameProgress::RawProgress() + matchesBetweenBoards;
    if (!TapIfThere("Rank")) return false;
    TapIfThere("Players");   // a monkey may have left it at the guilds
    if (!HasOwnRow(*rt::Object::FindInScenes("Menu/Safe/Tabs/Rank")))
        throw rt::Error("the board of players must show his own row");
    ++ownRows;
    session.PictureOnce("ranking");
    hand.Wait(0.2f);
    return true;
}

bool Player::AnswerActivityWindow() {
    const bool isBoard = WindowName() == "CommonLeaderboard";
    if (!isBoard && WindowName() != "CarnivalProgress") return false;
    hand.Wait(1);   // the masks are counted up
    if (isBoard && HasOwnRow(Common::ViewManager::Instance().GetCurrentWindow()->Owner())) ++ownRows;
    // A claim on a leaderboard is a rank, one in the carnival window a step. PlayLegends relies on
    // ranksClaimed to see whether ranks were offered.
    if (TapIfThere("Claim"))
        ++(isBoard ? ranksClaimed : stepsClaimed);
    else
        TapIfThere("Close");
    return true;
}

void Player::PlayLegends(int matches) {
    const Activity& league = LegendaryMatchManager::Instance();
    ActUntil([&] { return league.Available(); });
    // The goal is relative to the score he already has: from 4 with 3 matches he waits for more
    // than 4, 5 and 6, and so ends at 7 or above.
    for (int won = league.GetTotalScore(), goal = won + matches; won < goal; ++won)
        ActUntil([&] { return league.GetTotalScore() > won; });
    // Makes the next look at the activities a curious one, whatever his progress.
    nextLookAtBoards = 0;
    ReachPoster();

    for (const int daysLater : {7, 0}) {
        const int claimedBefore = ranksClaimed;
        ComeBackTomorrow(daysLater);
        ReachPoster();
        // After 7 days the count must have risen; after 0 more days it must have stayed, or the
        // same ranks were paid twice.
        if ((ranksClaimed > claimedBefore) != (daysLater > 0))
            throw rt::Error("the ranks of a week must be offered when it has ended, and only once");
    }
}

// The medals are his present balance, while the other numbers were counted during play.
std::string Player::ActivityFigures() const {
    return rt::Format("{0} carnival steps and {1} ranks claimed, his row seen on {2} boards, {3} medals",
                      stepsClaimed, ranksClaimed, ownRows, ShopData::Instance().Medal);
}

}   // namespace robot
