/*
 * Checks what the game reports after a level is played or lost: reviews, samples of the match and
 * the recorded play of a failure. Reports go over a test wire into a database, are read back as
 * messages and are compared with what was done in the game. One test loses a real level from start
 * to end; another feeds the recorder by hand, so that its limits can be met exactly.
 */
#include <gmock/gmock.h>

#include <limits>

#include "game/foundation/AppState.h"
#include "game/match/reports/DebugCineData.h"
#include "game/match/reports/LevelReview.h"
#include "game/match/reports/MatchEventLog.h"
#include "game/match/reports/MatchThumbnail.h"
#include "game/net/save/ABTestSave.h"
#include "game/net/save/EasySave.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Digest.h"
#include "runtime/device/Profile.h"
#include "runtime/ui/TextField.h"
#include "tests/game/match/controller/ControlledMatch.h"
#include "tools/common/wire/TestWire.h"

namespace {

/// What has reached the server's database.
template <class Message>
std::vector<Message> Reported(TestWire& wire, Srv::OpCode op) {
    // The rows come in the order in which they were stored, so the first element is the earliest
    // report of its kind.
    std::vector<Message> reports;
    for (const auto& row : wire.store.All("SELECT body FROM reports WHERE op = ? ORDER BY id", {op}))
        reports.emplace_back().ParseFromString(row.Text(0));
    return reports;
}

TEST(MatchReports, NumbersAreCodedAsTheServerReadsThem) {
    const std::pair<float, int> places[] = {
        {0, 127}, {55, 248}, {60, 3}, {-60, 252}, {std::numeric_limits<float>::infinity(), 0}};
    // Values beyond the range wrap round by 256 and do not stop at the edge: 60 would be 259 and
    // becomes 3, -60 would be -4 and becomes 252.
    for (const auto& [x, code] : places) EXPECT_EQ(MatchThumbnail::Float2Byte(x, 55), std::byte(code)) << x;
    const std::pair<const char*, int64_t> routes[] = {{"", 15}, {"3D9E", 15774}, {"FFFFFFFFFFFFFFFE1", -2}};
    // The route is read as a hexadecimal number, 3D9E being 15774. Of 17 digits only the first 16
    // count, and they fill a signed 64-bit number: FFFFFFFFFFFFFFFE is -2.
    for (const auto& [route, number] : routes) EXPECT_EQ(MatchEventLog::Reported(route), number) << route;
}

TEST(MatchReports, ALostLevelReachesTheServerWhenTheFlagsAskForIt) {
    ControlledMatch game({.scene = 12},
                         "match_record=12;12;20\nfailure_upload_threshold=1\nremote_sub_level_result1=11;13");
    TestWire wire;
    ASSERT_TRUE(game.ReachDecision());
    PZ::AppState::Instance().ShowDebugInfo = true;
    game.View().ShowButtons(false);
    game.Step();
    const int level = PZ::MatchLevels::CurrentLevelId();
    game.Picture("level_review");
    game.PressHud("Menu/Developer/Review/Dislike");
    EXPECT_FALSE(game.HudShows("Menu/Developer/Review/Like"));
    game.PressHud("Menu/Developer/Review/Comment");
    auto& comment = *game.View().Owner().GetBelow<LevelReview>()->Owner().GetBelow<rt::TextField>();
    // The field ends twice, first with nothing typed. Only one review may arrive, so the empty
    // ending must not send one of its own.
    for (const char* typed : {"", "Too hard"}) comment.Ended.Raise(typed);
    game.Step(5, 1);
    const auto reviews = Reported<Srv::LevelReview>(wire, Srv::LEVEL_REVIEW);
    ASSERT_EQ(reviews.size(), 1u);
    EXPECT_EQ(reviews[0].levelid(), level);
    EXPECT_EQ(reviews[0].device(), rt::Profile::Current().model);

    game.KickOutOfPlay();
    // The two reports are awaited separately, as neither promises that the other has arrived.
    ASSERT_TRUE(game.WaitUntil(
        [&] { return wire.CountSent(Srv::Match_Thumbnail_Result) && wire.CountSent(Srv::FAILURE_UPLOAD); },
        30));

    const auto opened = Reported<Srv::MatchThumbnailInfo>(wire, Srv::Match_Thumbnail_Info).at(0);
    // Two numbers share one field: the level in the lower 16 bits and 12 above them.
    EXPECT_EQ(opened.levelid(), level + 12 * 65536);
    const auto samples = Reported<Srv::MatchThumbnailFrame>(wire, Srv::Match_Thumbnail_Frame).at(0);
    // The count of one team is in the low byte and that of the other above it: 11 and 11 are
    // stored as 2827 and give 22 players. Each sample then takes 3 + 2 * 22 = 47 entries.
    const int players = opened.playercount() % 256 + opened.playercount() / 256;
    EXPECT_EQ(int(samples.framesinfo().size()), samples.framecount() * (3 + 2 * players));
    const auto result = Reported<Srv::MatchThumbnailResult>(wire, Srv::Match_Thumbnail_Result).at(0);
    EXPECT_EQ(result.matchid(), opened.matchid());
    EXPECT_FALSE(result.result());
    EXPECT_EQ(Reported<Srv::LevelMark>(wire, Srv::LEVEL_MARK).at(0).levelid(), level);

    const std::string cine =
        rt::Gunzip(Reported<Srv::FailureCine>(wire, Srv::FAILURE_UPLOAD).at(0).cine_bytes()).value();
    // The buffer is verified before it is read, because FlatBuffers follows the offsets inside it
    // without checking them.
    flatbuffers::Verifier verifier(reinterpret_cast<const uint8_t*>(cine.data()), cine.size());
    ASSERT_TRUE(verifier.VerifyBuffer<PZLevel::CineData>(nullptr));
    EXPECT_GT(flatbuffers::GetRoot<PZLevel::CineData>(cine.data())->Team1Players()->size(), 0u);
    EXPECT_EQ(EasySave::GetInt("current_level_failed_time", 0), 1);
    EXPECT_EQ(game.Log().Count("firelog:original_route:"), 1);
}

TEST(MatchReports, ALostPlayIsCutToItsFirstThousandTicks) {
    OpenedGame game;
    game.ReachStartPage();
    TestWire wire;
    ABTestSave::SetString("failure_upload_threshold", "many");
    const std::vector<rt::Vec2> swipe(40, {3.9f, 4});
    // Ten losses are needed, as the threshold falls back to 10. The single upload expected below
    // also shows that the nine losses before it sent nothing.
    for (int loss = 1; loss <= 10; ++loss) {
        // Each loss starts with an empty recording; otherwise the touches and animations of
        // earlier rounds would add up.
        DebugCineData::Reset();
        for (const int tick : {120, 1100, 1101}) {
            EngineMessages::CineBallTouch touch;
            touch.set_tick(tick);
            for (const float value : {1, 2, 3}) touch.add_position(value);
            DebugCineData::AddBallTouch(touch);
        }
        for (const auto& [player, tick] : {std::pair{0, 100}, {2, 200}, {3, 1200}, {4, 100}}) {
            EngineMessages::CineAnimData animation;
            // The second value names the player and the last the tick, so each entry places one
            // animation for one man.
            for (const int value : {0, player, 7, tick}) animation.add_info(value);
            animation.mutable_spatial_info()->Resize(4, 1);
            DebugCineData::AddAnimation(animation);
        }
        DebugCineData::Save({.levelId = loss, .frame = 1600, .swipe = swipe});
        game.Step(3);
    }

    const auto uploads = Reported<Srv::FailureCine>(wire, Srv::FAILURE_UPLOAD);
    ASSERT_EQ(uploads.size(), 1u) << "a threshold that is no number counts as 10";
    const std::string bytes = rt::Gunzip(uploads[0].cine_bytes()).value();
    const auto& cine = *flatbuffers::GetRoot<PZLevel::CineData>(bytes.data());
    EXPECT_EQ(cine.TotalTick(), 1000);
    // The third value of the touch comes back as Y.
    EXPECT_EQ(cine.BallPosition()->Y(), 3);
    // The earliest tick is 100, so a thousand ticks reach to 1100: the touches at 120 and 1100
    // stay, the one at 1101 goes.
    EXPECT_EQ(cine.BallTouches()->size(), 2u);
    ASSERT_EQ(cine.Team1Players()->size(), 3u);
    // The player whose only animation is at 1200 keeps his place with an empty list, so those
    // behind him do not move up. The next still has his animation at tick 100, which is not
    // counted anew from the start of the cut.
    EXPECT_EQ(cine.Team1Players()->Get(1)->AnimList()->size(), 0u);
    EXPECT_EQ(cine.Team1Players()->Get(2)->AnimList()->Get(0)->Tick(), 100);
    EXPECT_EQ(cine.Sfx()->size(), 10u);
}

}   // namespace
