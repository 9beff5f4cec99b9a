#include <gmock/gmock.h>

#include <cstring>
#include <fstream>
#include <iterator>
#include <mutex>
#include <thread>

#include "football/Conversation.h"
#include "football/Motions.h"
#include "football/football.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"

namespace {

namespace wire = EngineMessages;
using testing::ElementsAre;

football::Motions ReadMotions() {
    std::ifstream file(SOURCE_DIR "/assets/motions/players.txt");
    return football::CompileMotions(std::string(std::istreambuf_iterator<char>(file), {}));
}

std::string WriteResources() {
    const std::string folder = testing::TempDir();
    std::ofstream(folder + "res.dat", std::ios::binary) << football::PackMotions(ReadMotions());
    return folder;
}

wire::MatchConfig Level(int men) {
    wire::MatchConfig config;
    config.set_mode(wire::PZ);
    config.set_controlledplayerid(-1);
    config.set_randomseed(7);
    for (const float number : {30.f, 2.f, 0.11f}) config.add_ball_position(number);
    for (int team = 0; team < 2; ++team) {
        auto& data = *config.add_team_data();
        for (int i = 0; i < men; ++i) {
            auto& player = *data.add_players();
            player.set_playerid(100 * team + i + 1);
            player.set_base_stat(0.6f);
            player.set_height(1.75f + 0.01f * static_cast<float>(i));
            player.set_role(i == 0 ? 0 : i > 8 ? 9 : i);
            const float x = i == 0 ? -52.f : -35.f + 6 * static_cast<float>(i),
                        y = i == 0 ? 0.f : 5.f * static_cast<float>(i % 5 - 2);
            for (const float number : {team == 0 && i == 9 ? 29.5f : x, y, 0.f}) {
                player.add_start_position(number);
                player.add_formation_position(number);
            }
            player.set_angle(team == 0 ? -90 : 90);
        }
    }
    return config;
}

std::string Request(int frames, bool stop = false) {
    wire::InputData request;
    request.set_need_framecount(frames);
    if (stop) request.add_events()->set_func(wire::STOP);
    return request.SerializeAsString();
}

struct Heard {
    uint16_t op;
    std::string body;
    bool operator==(const Heard&) const = default;
};

/// The engine on a thread of its own, as the game runs it.
class Engine {
public:
    Engine() {
        heard.clear();
        notices = 0;
        const std::string folder = WriteResources();
        set_assets_path(folder.c_str(), static_cast<int>(folder.size()));
        set_message_reader([](uint16_t op, const void* body, int size) {
            const std::scoped_lock lock(mutex);
            heard.push_back({op, std::string(static_cast<const char*>(body), size)});
        });
        set_notify_port([](uint16_t) { ++notices; });
    }
    static void Send(uint16_t op, const std::string& body) {
        send_message(op, body.data(), static_cast<int>(body.size()));
    }

    static inline std::mutex mutex;
    static inline std::vector<Heard> heard;
    static inline std::atomic<int> notices = 0;
};

TEST(Engine, StopsWheneverItIsTold) {
    Engine engine;
    Engine::Send(5, Level(11).SerializeAsString());   // too early: dropped
    Engine::Send(6, Request(0, true));                // too early, but remembered
    EXPECT_EQ(match_init("", 0), 0);
    EXPECT_TRUE(Engine::heard.empty());

    for (int run = 0; run < 2; ++run) {
        Engine::notices = 0;
        std::thread thread([] { EXPECT_EQ(match_init("", 0), 0); });
        while (Engine::notices == 0) std::this_thread::yield();
        for (int match = 0; match < 3; ++match) {
            Engine::Send(5, Level(11).SerializeAsString());
            Engine::Send(6, Request(30));
        }
        Engine::Send(6, Request(30, true));
        thread.join();
        EXPECT_EQ(Engine::notices, 1);
    }
    std::vector<int> matches;
    for (const Heard& message : Engine::heard)
        if (message.op == 5) {
            wire::IntValues values;
            ASSERT_TRUE(values.ParseFromString(message.body));
            EXPECT_EQ(values.values(0), 0);
            matches.push_back(values.values(1));
        }
    EXPECT_THAT(matches, ElementsAre(1, 2, 3, 1, 2, 3));

    set_assets_path("/nowhere/", 9);
    EXPECT_EQ(match_init("", 0), -1);
}

/// Plays to the end; shoots at every question.
std::vector<Heard> Play(int framesAtOnce, int men) {
    std::vector<Heard> heard;
    bool asked = false;
    football::Conversation game(
        [&](uint16_t op, std::span<const std::byte> body) {
            heard.push_back({op, std::string(reinterpret_cast<const char*>(body.data()), body.size())});
            asked |= op == 1000;
        },
        [](const char*) {});
    const auto send = [&](uint16_t op, const std::string& body) {
        EXPECT_TRUE(game.Hear(op, std::as_bytes(std::span(body))));
    };
    send(5, Level(men).SerializeAsString());
    for (int frame = 0; frame < 1200; frame += framesAtOnce) {
        send(6, Request(framesAtOnce));
        if (!std::exchange(asked, false)) continue;
        const std::size_t before = heard.size();
        for (int i = 0; i < 600; ++i) send(6, Request(2));
        EXPECT_EQ(heard.size(), before) << "frames at an open question";
        wire::PzInput shot;
        shot.set_func(wire::SHOT);
        shot.set_targetid(-1);
        for (const float number : {55.f, 2.9f, 1.f, 0.f, 0.f, 1.f}) shot.add_vec(number);
        send(1001, shot.SerializeAsString());
    }
    return heard;
}

/// All but the speed, which tells of the computer.
std::vector<Heard> WithoutSpeed(std::vector<Heard> heard) {
    std::erase_if(heard, [](const Heard& message) { return message.op == 1016 || message.op == 1011; });
    return heard;
}

TEST(Engine, AnswersTheSameMessagesWithTheSameBytes) {
    football::UseMotions(ReadMotions());
    const std::vector<Heard> once = WithoutSpeed(Play(1, 11));
    EXPECT_GT(once.size(), 500u);
    EXPECT_TRUE(once == WithoutSpeed(Play(1, 11)));
    for (const int frames : {2, 4, 10}) {
        const std::vector<Heard> other = WithoutSpeed(Play(frames, 11));
        const std::size_t both = std::min(once.size(), other.size());   // the last request may run on
        EXPECT_GT(both, 500u);
        EXPECT_TRUE(std::equal(once.begin(), once.begin() + both, other.begin())) << frames;
    }
}

TEST(Engine, SendsSoundFrames) {
    football::UseMotions(ReadMotions());
    for (const int men : {11, 6}) {
        int number = 0;
        for (const Heard& message : Play(1, men)) {
            if (message.op != 3) continue;
            flatbuffers::Verifier verifier(reinterpret_cast<const uint8_t*>(message.body.data()),
                                           message.body.size());
            ASSERT_TRUE(wire::VerifyFrameDetailBuffer(verifier));
            const auto* frame = wire::GetFrameDetail(message.body.data());
            ASSERT_EQ(frame->FrameCount(), ++number);
            ASSERT_EQ(frame->PlayerPos()->size(), 6u * men);
            ASSERT_EQ(frame->PlayerRotation()->size(), 128u * men);
            ASSERT_EQ(frame->OfficialPos()->size(), 18u);
            ASSERT_EQ(frame->GoalNetVertices()->size(), 1200u);
            for (const auto* rotations : {frame->PlayerRotation(), frame->OfficialRotation()})
                for (unsigned i = 0; i < rotations->size(); i += 4) {
                    float length = 0;
                    for (unsigned k = i; k < i + 4; ++k) length += rotations->Get(k) * rotations->Get(k);
                    ASSERT_NEAR(length, 1, 0.002f) << "frame " << number << " bone " << i / 4;
                }
            if (number == 1) {   // the models stand there already
                EXPECT_NEAR(frame->PlayerPos()->Get(3 * men), 52, 0.1f);
                EXPECT_NEAR(frame->PlayerPos()->Get(0), -52, 0.1f);
            }
        }
        EXPECT_GT(number, 300);
    }
}

}   // namespace
