// The daily challenge and the jigsaw.

#include <algorithm>
#include <cstdio>

#include "game/avatar/collection/JigsawEvent.h"
#include "game/events/ladder/Ladder.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/link/CampScore.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/DailyFlags.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Player.h"

namespace robot {

namespace {

// Plays the daily challenge over a number of days and the jigsaw through a whole term, tapping the
// game's own buttons and reading its saves to check what it shows. PlayDaily and RoundOfDaily
// start from the daily poster and leave the matches to WinDailyMatch, which begins and ends on
// that poster, so that calls can follow one another. PlayJigsaw stands apart: it completes one
// picture, moves on beyond the term and expects a new, empty one.
int DailyCoinsCounted() {
    return EasySave::GetInt(PZ::DailyFlags::DailyChallengeCoinString, 0);
}

/// Its coins are counted. Beyond the last step they wait.
bool IsDailyPosterAtRest() {
    const Ladder ladder = Ladder::Daily();
    // A career match's poster has a name with the same beginning, so the mode must be asked too.
    // Outside callers read the coins and tap Close right after this holds; both would come too
    // early while steps of the ladder are still being collected.
    return WindowName().starts_with("MatchInfo") && PZ::CurrentMode().DailyChallenge && CanPress("Close") &&
           (ladder.Uncollected() == 0 || ladder.IsComplete());
}

}   // namespace

void Player::PlayDaily(int days) {
    ActUntil([] { return GameProgress::Progress() > PZ::ABTest::DailyChallengeLevel(); });
    int coins = -1, event = 0;
    for (int day = 0; day < days; ++day) {
        if (day > 0) ComeBackTomorrow();
        EnterEvent("Daily");
        ActUntil(IsDailyPosterAtRest);
        // Must be worked out before the next line overwrites the event of the day before.
        const bool isNewMonth = event != PZ::ABTest::DailyChallengeEventId();
        event = PZ::ABTest::DailyChallengeEventId();
        // After a day that ended with 40 coins, the next must show 40 under the same event id and
        // 0 under a new one. The first day has nothing to compare with, so the -1 that coins
        // starts with is not used.
        if (day > 0 && DailyCoinsCounted() != (isNewMonth ? 0 : coins))
            throw rt::Error("the coins must stay through a month, and begin at 0 with the next");
        session.PictureOnce(rt::Format("daily_day{0}", std::min(day, 1)));

        // He plays as often as he may. On the first two days he looks at everything.
        WinDailyMatch();
        // Comes after the day's first match and before those for a video, while the poster still
        // stands between the two.
        if (day < 2) LookAroundDaily(day);
        while (CanPress("PlayByVideo")) WinDailyMatch();
        session.PictureOnce("daily_done");
        // Read after the last match of the day, with the poster at rest: this is what tomorrow's
        // check expects.
        coins = DailyCoinsCounted();
        std::printf("robot: day %d of event %d: %d coins, camps %d : %d\n",
                    PZ::ABTest::DailyChallengeProgress() + 1, event, coins, PZ::Utils::Camps().CampAScore,
                    PZ::Utils::Camps().CampBScore);
        std::fflush(stdout);
        TapOrFail("Close");
        hand.Wait(1);
    }
    // WinNextMatch fails if the daily mode still holds, so this also proves that he is back in the
    // career.
    WinNextMatch();
}

/// The free match, or one for a video; the first time he looks at everything.
void Player::RoundOfDaily() {
    ActUntil(IsDailyPosterAtRest);
    if (CanPress("Play") || CanPress("PlayByVideo")) WinDailyMatch();
    if (roundsPlayed["Daily"] == 0) LookAroundDaily(0);
    TapOrFail("Close");
}

/// From his poster. Act would grow impatient with it when a badge has come before.
void Player::WinDailyMatch() {
    // The free match goes first. When neither button is there the second tap fails the run, so
    // callers make sure that a match is left.
    if (!TapIfThere("Play")) TapOrFail("PlayByVideo");
    ActUntil([] { return WindowName().starts_with("ChooseMatchSide") || Footballer::IsAsked(); });
    // With no window open the match is already asking for a kick, and there is no side to choose.
    if (!WindowName().empty()) {
        hand.Wait(1);
        TapOrFail(chance.Int(0, 2) ? "CampA" : "CampB");
    }
    ActUntil([] { return WindowName() == "DebriefingChallenge"; });
    hand.Wait(1);
    TapIfThere("More");   // a video for three times the coins
    ActUntil(IsDailyPosterAtRest);
    hand.Wait(1);
}

void Player::LookAroundDaily(int day) {
    session.PictureOnce("daily_by_video");
    for (const char* way : {"Missions", "Info", "next"}) {
        if (!TapIfThere(way)) continue;
        session.PictureOnce(rt::Format("daily_{0}{1}", way, day));
        hand.PressBack();
        hand.Wait(1);
    }
}

void Player::PlayJigsaw() {
    ActUntil([] { return WindowName() == "JigsawActivity"; });
    hand.Wait(1);
    TapOrFail("bonus");
    session.PictureOnce("jigsaw_bag");
    TapOrFail("Info");
    hand.Wait(1);
    session.PictureOnce("jigsaw_rules");
    hand.PressBack();

    for (int match = 0; match < 4; ++match) WinNextMatch();
    // Both numbers must change when the clock is a year ahead, and be the same as before once it
    // is put right.
    LoseAYear("Jigsaw", {"jigsaw_current_id", PZ::JigsawEvent::JigsawActivityCoinString});
    // The counter follows the career's progress: from 30 the first pass waits for 31, the next for
    // 32. The wait also ends when the picture is complete, or he would play one match more than it
    // needs.
    for (int match = GameProgress::RawProgress(); !PZ::JigsawEvent::IsComplete(); ++match)
        ActUntil([match] { return GameProgress::RawProgress() > match || PZ::JigsawEvent::IsComplete(); });
    ActUntil([] { return CanPress("End"); });
    hand.Wait(0.7f);
    session.PictureOnce("jigsaw_whole");
    std::printf("robot: the jigsaw is whole before match %d\n", GameProgress::RawProgress());

    ReachPoster();
    const int finished = PZ::JigsawEvent::JigsawCurrentId();
    // One day more than the term lasts, so a term of 7 days gives 8. The id of the finished jigsaw
    // has to be read before this.
    ComeBackTomorrow(PZ::ABTest::JigsawActivityDuration() + 1);
    ActUntil([] { return WindowName() == "JigsawActivity"; });
    if (PZ::JigsawEvent::JigsawCurrentId() == finished ||
        EasySave::GetInt(PZ::JigsawEvent::JigsawActivityCoinString, 0) != 0)
        throw rt::Error("after the term a new jigsaw must begin, empty");
    hand.Wait(1);
    session.PictureOnce("jigsaw_next");
    ReachPoster();
}

}   // namespace robot
