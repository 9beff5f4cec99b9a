// When a win is in the save: as soon as the player has seen it, and once.
#include <gmock/gmock.h>

#include <csignal>
#include <optional>

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/WindowID.h"
#include "game/match/scene/Match.h"
#include "game/match/stars/HeroStar.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "tests/game/KilledGame.h"
#include "tests/game/match/controller/ControlledMatch.h"
#include "tests/game/net/FullDisk.h"
#include "tests/game/net/SaveOnDisk.h"
#include "tools/robot/Books.h"

namespace {

using Context = PZ::GameDataEffective;
using robot::Balance;

Balance InMemory() {
    return Balance::Of(PlayerSetting::setting());
}
Balance OnDisk() {
    return Balance::Of(SaveOnDisk());
}
/// Of the career without a key.
int ProgressOnDisk(const std::string& key) {
    const Srv::AllSettings saved = SaveOnDisk();
    const auto& numbers = saved.localdata().easyint();
    if (key.empty()) return saved.syncdata().progress();
    return numbers.contains(key) ? numbers.at(key) : 0;
}

}   // namespace

TEST(WonMatches, AreSavedWithTheBallInTheNetAndCountOnce) {
    const auto isReady = [] { return true; };
    const struct {
        const char* what;
        int scene, level;
        std::function<bool()> setUp;
        std::string key;
        int progress;
    } cases[] = {
        {"a league match", 12, 11000, isReady, "", 13},
        {"a lesson", 3, 11000, isReady, "", 4},
        {"a penalty to save", 12, 31000, isReady, "", 13},
        {"the daily challenge", 20, 11000, [] { return Context::SetupForDailyChallenge(false, 3, true); },
         saveKey::dailyChallengeUsedStart, 3},
        {"the champion road", 40, 11000, [] { return Context::SetupForInstance(1); },
         std::string(saveKey::championRoadProgress) + "1", 2},
    };
    for (const auto& [what, scene, level, setUp, key, progress] : cases) {
        SCOPED_TRACE(what);
        ControlledMatch game({.scene = scene, .levels = {level}});
        ASSERT_TRUE(game.ReachDecision());
        ASSERT_TRUE(setUp());
        PlayerSetting::SaveBeforeLeaving();
        const Balance before = InMemory();
        if (level == 11000) {
            game.TellGoal(false);
            game.Step(2);
            EXPECT_EQ(before.ChangesTo(InMemory()), "") << "he has not seen it yet";
            game.Tell(OpCode::ScSfxGoalScored);
            game.Step();
        } else {
            ASSERT_TRUE(game.WinLevel());
            game.Step();
        }
        const Balance won = OnDisk();
        EXPECT_EQ(won.ChangesTo(InMemory()), "");
        EXPECT_EQ(ProgressOnDisk(key), progress);

        ASSERT_TRUE(level != 11000 || game.WinLevel());
        ASSERT_TRUE(game.WaitUntil([] { return Common::ViewManager::Instance().WindowCount() > 0; }, 30));
        game.Wait(2);
        EXPECT_EQ(won.ChangesTo(InMemory()), "") << "after an end in order";
    }
}

TEST(WonMatches, AStarThatTheBallTakesInTheNetIsAddedOnce) {
    ControlledMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    PlayerSetting::SaveBeforeLeaving();
    const Balance before = InMemory();
    game.TellGoal();
    game.Step();
    EXPECT_EQ(OnDisk().stars, before.stars + 1) << "for finishing";
    for (HeroStar* star : game.Match().Owner().AllBelow<HeroStar>())
        if (!star->StickToPlayer) star->BallTransform = star->Owner();   // it lies there
    game.Step(2);
    EXPECT_EQ(OnDisk().stars, before.stars + 2);
    ASSERT_TRUE(game.WinLevel());
    ASSERT_TRUE(game.ReachWindow(Common::WindowID::Win_DebriefingNew));
    EXPECT_EQ(OnDisk().stars, before.stars + 2);
}

TEST(WonMatches, OutliveAKillThreeTenthsOfASecondLater) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");   // the save has a thread
    const auto winAndDie = [] {
        ControlledMatch game({.scene = 12, .levels = {11000}});
        if (!game.ReachDecision()) return;
        game.TellGoal();
        game.Wait(0.3);
        TellFolders(game);
        raise(SIGKILL);
    };
    EXPECT_EXIT(winAndDie(), testing::KilledBySignal(SIGKILL), testing::Truly([](const std::string& told) {
                    return TakeSaveOfTheDead(told) && GameProgress::RawProgress() == 13;
                }));
}

TEST(WonMatches, OnAFullDiskSayThatTheyCannotBeKept) {
    ControlledMatch game({.scene = 12, .levels = {11000}});
    game.ExpectError("SafeWriteFile failed");
    ASSERT_TRUE(game.ReachDecision());
    std::optional<FullDisk> full(std::in_place);
    const auto isTold = [&] { return game.IsOpen(Common::WindowID::Win_AlertBox); };
    GameProgress::SetMedal(1);
    ASSERT_TRUE(game.WaitUntil(isTold, 3));
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_AlertBox);
    EXPECT_FALSE(game.WaitUntil(isTold, 3));
    game.TellGoal();
    ASSERT_TRUE(game.WinLevel());
    EXPECT_TRUE(game.WaitUntil(isTold, 20));
    game.Wait(2);
    full.reset();
    game.Picture("won_on_a_full_disk");
    EXPECT_TRUE(isTold()) << "the result leaves it in front";
}
