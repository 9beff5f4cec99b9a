/*
 * Drives the engine through its numbered messages and checks what comes back, once through the C
 * functions with match_init on a thread and otherwise through a Conversation in the test's own
 * thread. Play feeds the latter tests: it sends a level (5), asks for frames (6), answers each
 * question (1000) with a shot (1001) and returns what it heard in order. The tests then compare
 * those messages, parse them, or send them back as a cutscene.
 */
#include <gmock/gmock.h>

#include <cstring>
#include <fstream>
#include <iterator>
#include <map>
#include <mutex>
#include <thread>

#include "football/bodies/Motions.h"
#include "football/football.h"
#include "football/link/Conversation.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"
#include "runtime/assets/TemporaryFolder.h"
#include "tests/football/Levels.h"

namespace football {
namespace {

namespace wire = EngineMessages;
using testing::ElementsAre;

struct Heard {
    uint16_t op;
    std::string body;
    bool operator==(const Heard&) const = default;
};

/// The engine on a thread of its own, as the game runs it.
class Engine {
public:
    // The callbacks capture nothing, so what they write to has to be static and outlives the
    // object. A new Engine therefore empties it first.
    Engine() {
        heard.clear();
        notices = 0;
        const std::string place = folder.path + "/";
        std::ofstream(place + "res.dat", std::ios::binary) << PackMotions(TestMotions());
        set_assets_path(place.c_str(), static_cast<int>(place.size()));
        // Copies by size, as the body is binary and may hold zero bytes.
        set_message_reader([](uint16_t op, const void* body, int size) {
            const std::scoped_lock lock(mutex);
            heard.push_back({op, std::string(static_cast<const char*>(body), size)});
        });
        set_notify_port([](uint16_t) { ++notices; });
    }
    static void Send(uint16_t op, const std::string& body) {
        send_message(op, body.data(), static_cast<int>(body.size()));
    }

    // Guards heard while the engine thread appends to it. The test itself reads heard without the
    // lock, which holds only because it does so before that thread starts or after join.
    static inline std::mutex mutex;
    static inline std::vector<Heard> heard;
    static inline std::atomic<int> notices = 0;

private:
    const rt::TemporaryFolder folder;
};

TEST(Engine, StopsWheneverItIsTold) {
    Engine engine;
    Engine::Send(5, TestLevel(11).SerializeAsString());   // too early: dropped
    Engine::Send(6, RequestFrames(0, true));              // too early, but remembered
    // Runs on the test's own thread, so it can return only because the stop request sent before it
    // was kept. The level was not kept, or something would have been heard.
    EXPECT_EQ(match_init("", 0), 0);
    EXPECT_TRUE(Engine::heard.empty());

    for (int run = 0; run < 2; ++run) {
        // Set back before the thread starts, so that the wait below ends on this run's notice and
        // not on the last one's. A level sent before the notice would be dropped.
        Engine::notices = 0;
        std::thread thread([] { EXPECT_EQ(match_init("", 0), 0); });
        while (Engine::notices == 0) std::this_thread::yield();
        for (int match = 0; match < 3; ++match) {
            Engine::Send(5, TestLevel(11).SerializeAsString());
            Engine::Send(6, RequestFrames(30));
        }
        Engine::Send(6, RequestFrames(30, true));
        thread.join();
        EXPECT_EQ(Engine::notices, 1);
    }
    // The engine replies to a level with an op 5 of its own, whose second value numbers the
    // matches of a run. Starting at 1 again shows that the second run took nothing over from the
    // first.
    std::vector<int> matches;
    for (const Heard& message : Engine::heard)
        if (message.op == 5) {
            wire::IntValues values;
            ASSERT_TRUE(values.ParseFromString(message.body));
            EXPECT_EQ(values.values(0), 0);
            matches.push_back(values.values(1));
        }
    EXPECT_THAT(matches, ElementsAre(1, 2, 3, 1, 2, 3));

    // The 9 is the length of the path. There is no res.dat to load there, so match_init has to
    // fail instead of waiting for messages.
    set_assets_path("/nowhere/", 9);
    EXPECT_EQ(match_init("", 0), -1);
}

/// Plays to the end; shoots at every question.
std::vector<Heard> Play(int framesAtOnce, int men) {
    std::vector<Heard> heard;
    // Set by the callback, which runs inside Hear, so the loop can look at it as soon as send
    // returns.
    bool asked = false;
    Conversation game(
        [&](uint16_t op, std::span<const std::byte> body) {
            heard.push_back({op, std::string(reinterpret_cast<const char*>(body.data()), body.size())});
            asked |= op == 1000;
        },
        [](const char*) {});
    const auto send = [&](uint16_t op, const std::string& body) {
        EXPECT_TRUE(game.Hear(op, std::as_bytes(std::span(body))));
    };
    send(5, TestLevel(men).SerializeAsString());
    // The requests add up to 1200 frames whatever their size, 1200 of one frame or 120 of ten, so
    // that runs with different sizes can be compared.
    for (int frame = 0; frame < 1200; frame += framesAtOnce) {
        send(6, RequestFrames(framesAtOnce));
        if (!std::exchange(asked, false)) continue;
        const std::size_t before = heard.size();
        // An open question holds the match still: requests for another 1200 frames may bring no
        // message of any kind.
        for (int i = 0; i < 600; ++i) send(6, RequestFrames(2));
        EXPECT_EQ(heard.size(), before) << "frames at an open question";
        send(1001, ShotAt({55, 2.9f, 1}).SerializeAsString());
    }
    return heard;
}

/// All but the speed, which tells of the computer.
std::vector<Heard> WithoutSpeed(std::vector<Heard> heard) {
    // The tests below also take 1011 as the end of a match, so lists filtered here say nothing
    // about how a match ended.
    std::erase_if(heard, [](const Heard& message) { return message.op == 1016 || message.op == 1011; });
    return heard;
}

TEST(Engine, AnswersTheSameMessagesWithTheSameBytes) {
    UseMotions(TestMotions());
    const std::vector<Heard> once = WithoutSpeed(Play(1, 11));
    // Without a lower bound, two runs that broke off at once would count as equal.
    EXPECT_GT(once.size(), 500u);
    EXPECT_TRUE(once == WithoutSpeed(Play(1, 11)));
    // Cutting the same play into larger requests may not change a byte. One run can be longer than
    // the other, so only their common beginning is compared.
    for (const int frames : {2, 4, 10}) {
        const std::vector<Heard> other = WithoutSpeed(Play(frames, 11));
        const std::size_t both = std::min(once.size(), other.size());   // the last request may run on
        EXPECT_GT(both, 500u);
        EXPECT_TRUE(std::equal(once.begin(), once.begin() + both, other.begin())) << frames;
    }
}

TEST(Engine, ForeseesEachQuestionAsItWillBeAsked) {
    UseMotions(TestMotions());
    // Each holds the latest message of its kind. When a question comes, the forecast in 1026 must
    // equal it byte for byte, and the frame in 1025 must equal the last one sent as op 3. Both
    // forecasts therefore have to arrive before the question does.
    Heard frame, foreseenFrame, foreseen;
    int questions = 0, ends = 0;
    for (const Heard& message : Play(1, 11)) {
        if (message.op == 3) frame = message;
        if (message.op == 1025) foreseenFrame = message;
        if (message.op == 1026) foreseen = message;
        if (message.op == 1000) {
            ++questions;
            EXPECT_EQ(message.body, foreseen.body);
            EXPECT_EQ(frame.body, foreseenFrame.body);
        }
        if (message.op == 1011) {
            ++ends;
            EXPECT_EQ(foreseen.body, "");
        }
    }
    EXPECT_GT(questions, 0);
    EXPECT_EQ(ends, 1);
}

TEST(Engine, SendsSoundFrames) {
    UseMotions(TestMotions());
    for (const int men : {11, 6}) {
        int number = 0;
        for (const Heard& message : Play(1, men)) {
            if (message.op != 3) continue;
            // The buffer is verified first because GetFrameDetail reads it without any check.
            // ASSERT ends the test on a failure, so the indexing further down never runs on lists
            // of the wrong size.
            flatbuffers::Verifier verifier(reinterpret_cast<const uint8_t*>(message.body.data()),
                                           message.body.size());
            ASSERT_TRUE(wire::VerifyFrameDetailBuffer(verifier));
            const auto* frame = wire::GetFrameDetail(message.body.data());
            ASSERT_EQ(frame->FrameCount(), ++number);
            // men counts one team, so six numbers per man are x, y and z for both teams. The 128
            // below are 16 rotations of four numbers, again for both.
            ASSERT_EQ(frame->PlayerPos()->size(), 6u * men);
            ASSERT_EQ(frame->PlayerRotation()->size(), 128u * men);
            ASSERT_EQ(frame->OfficialPos()->size(), 18u);
            ASSERT_EQ(frame->GoalNetVertices()->size(), 1200u);
            for (const auto* rotations : {frame->PlayerRotation(), frame->OfficialRotation()})
                for (unsigned i = 0; i < rotations->size(); i += 4) {
                    // This is the squared length, which is 1 just when the length is, so no root
                    // is needed.
                    float length = 0;
                    for (unsigned k = i; k < i + 4; ++k) length += rotations->Get(k) * rotations->Get(k);
                    ASSERT_NEAR(length, 1, 0.002f) << "frame " << number << " bone " << i / 4;
                }
            if (number == 1) {   // the models stand there already
                // Places are listed team by team. With eleven men a side, entry 33 is the x of the
                // second team's first man, and entry 0 that of the first team's.
                EXPECT_NEAR(frame->PlayerPos()->Get(3 * men), 52, 0.1f);
                EXPECT_NEAR(frame->PlayerPos()->Get(0), -52, 0.1f);
            }
        }
        EXPECT_GT(number, 300);
    }
}

/// What the engine told of a level, sent back as a cutscene: the men run the same ways.
TEST(Engine, ShowsRecordedPlayAgain) {
    UseMotions(TestMotions());
    constexpr int men = 22;
    wire::MatchConfig again = TestLevel(11);
    again.set_mode(wire::PlayCine);
    // Keeps the recorded places by frame number, so that each frame of the cutscene can be held
    // against the same frame of the play.
    std::map<int, std::vector<float>> places;
    const auto note = [](const Heard& message) {
        const auto* frame = wire::GetFrameDetail(message.body.data());
        return std::pair(frame->FrameCount(),
                         std::vector<float>(frame->PlayerPos()->begin(), frame->PlayerPos()->end()));
    };
    for (const Heard& message : Play(1, 11)) {
        if (message.op == 3) places.insert(note(message));
        if (message.op == 4001) {
            wire::CineAnimData clip;
            ASSERT_TRUE(clip.ParseFromString(message.body));
            // The first two numbers of info pick the team and the man in it. The other two go into
            // his cue unchanged.
            auto& player = *again.mutable_team_data(clip.info(0))->mutable_players(clip.info(1));
            auto& cue = *player.add_cine_anim_list();
            cue.add_info(clip.info(2));
            cue.add_info(clip.info(3));
            *cue.mutable_spatial_info() = clip.spatial_info();
        }
        if (message.op == 4000) {
            wire::CineBallTouch touch;
            ASSERT_TRUE(touch.ParseFromString(message.body));
            again.add_cineballtouchtick(touch.tick());
            // One flat list takes position, momentum, rotation and then bias for each touch, in
            // step with the ticks. The order is part of the format: swapping two of them would
            // shift the meaning of the numbers.
            for (const auto* list : {&touch.position(), &touch.momentum(), &touch.rotation()})
                again.mutable_cineballtouchdata()->MergeFrom(*list);
            again.add_cineballtouchdata(touch.bias());
        }
    }
    const int last = places.rbegin()->first;
    // The cutscene lasts as long as the recording, and one request for that many frames plays it
    // through to its end in a single Hear.
    again.set_cinetotaltick(last);

    int frames = 0, ends = 0, far = 0;
    Conversation game(
        [&](uint16_t op, std::span<const std::byte> body) {
            ends += op == 1011;
            EXPECT_NE(op, 1000);
            if (op != 3) return;
            ++frames;
            const auto [number, now] =
                note({op, std::string(reinterpret_cast<const char*>(body.data()), body.size())});
            const std::vector<float>& before = places[number];
            for (int man = 0; man < men; ++man)
                far +=
                    std::hypot(now[3 * man] - before[3 * man], now[3 * man + 1] - before[3 * man + 1]) > 0.3f;
        },
        [](const char*) {});
    const std::string level = again.SerializeAsString(), request = RequestFrames(last);
    ASSERT_TRUE(game.Hear(5, std::as_bytes(std::span(level))));
    ASSERT_TRUE(game.Hear(6, std::as_bytes(std::span(request))));
    EXPECT_EQ(frames, last);
    EXPECT_EQ(ends, 1);
    // far counts a man once for each frame in which he is more than 0.3 from his recorded place on
    // the ground. One in fifty is the limit, so 1000 frames of 22 men must stay below 440.
    EXPECT_LT(far, frames * men / 50);
}

}   // namespace
}   // namespace football
