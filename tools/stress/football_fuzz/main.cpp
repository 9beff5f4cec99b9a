/*
 * Plays random matches against the engine and judges what comes back. Each seed feeds one
 * Nonsense, from which Level makes the opening message and Say every later one, and send hands
 * them to a single Conversation that lives for the whole run. The engine's replies arrive in the
 * callback given to that Conversation, which counts frames, questions, ends and numbers no picture
 * can show. The motions are loaded and the frame spacing is set before the first message. After
 * each match its processor time is held against an allowance that grows with the frames sent, and
 * the exit code tells whether anything was unsound or slow.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>

#include "football/link/Conversation.h"
#include "football/world/Random.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"
#include "tools/common/ShippedMotions.h"

/// Talks nonsense to the match engine: random messages at random moments, half-way sound ones and broken
/// ones. Build it with sanitizers. `football_fuzz MESSAGES [SEED]`; each match has a seed of its own, which
/// is printed when it begins and can be given to repeat it. A match has about 250 messages, so a long run
/// can be shared out among processes whose first seeds lie far apart.
namespace {

namespace wire = EngineMessages;
using namespace football;

// The only source of chance in a match. A seed repeats a match only while the draws keep their
// order, so one more draw anywhere changes everything after it.
class Nonsense {
public:
    explicit Nonsense(uint64_t seed) : random(seed) {}

    // The end must be above zero, since the remainder by zero is undefined. Callers with a size
    // that may be zero test it first or add one.
    int Below(int end) { return static_cast<int>(NextBits(random) % static_cast<uint64_t>(end)); }
    bool Often() { return Below(10) > 0; }

    /// Mostly a number that could be meant, now and then one that cannot.
    float Number(float low, float high) {
        // An odd value needs a miss in Often, one in ten, and then a zero from Below(3), so about
        // one number in thirty is odd.
        if (Often() || Below(3)) return low + (high - low) * Chance(random);
        constexpr float odd[] = {0, -1, 1e30f, -1e30f, 1e-30f, NAN, INFINITY, -INFINITY, 1e6f, 255};
        return odd[Below(10)];
    }
    int Whole(int low, int high) {
        // Both ends can come up: Whole(0, 9) draws from Below(10). The odd values ignore the
        // range, so callers that cast the result to an enum also send values outside the range
        // they name.
        if (Often() || Below(3)) return low + Below(high - low + 1);
        constexpr int odd[] = {0, -1, INT32_MAX, INT32_MIN, 1000000, 22, 11, -22};
        return odd[Below(8)];
    }
    template <typename List>
    void Fill(List* list, int count, float low, float high) {
        // One list in ten gets a length of its own, from none to three too many: a position of 3
        // numbers may have 0 to 6. Even a list meant to be empty can then hold up to three.
        if (!Often()) count = Below(count + 4);
        for (int i = 0; i < count; ++i) list->Add(Number(low, high));
    }

    // Damage to the bytes comes on top of odd values in the fields. It reaches the parser, while
    // the odd values test what is done with a message that parses.
    std::string Body(const google::protobuf::Message& message) {
        std::string body = message.SerializeAsString();
        // One body in thirty has a single bit flipped. An empty body must be left out, as Below
        // cannot take zero.
        if (Below(30) == 0 && !body.empty())
            body[Below(static_cast<int>(body.size()))] ^= static_cast<char>(1 << Below(8));
        // One body in sixty is cut to a length from zero to its full size, so a few of these stay
        // whole.
        if (Below(60) == 0) body.resize(Below(static_cast<int>(body.size()) + 1));
        return body;
    }

private:
    uint64_t random;
};

// The first fields are filled for everybody. Three players in four stop there, and only the rest
// get the lists of things to do, the cues and the settings.
void FillPlayer(Nonsense& n, wire::PlayerData& player, int i) {
    player.set_playerid(n.Whole(1, 500));
    player.set_base_stat(n.Number(0, 1));
    player.set_height(n.Number(1.6f, 2));
    n.Fill(player.mutable_start_position(), 3, -50, 50);
    n.Fill(player.mutable_formation_position(), 3, -50, 50);
    player.set_angle(n.Number(-180, 180));
    // Index 0 has role 0 in each team. Level passes 1 for officials, so that they draw a role like
    // any other player.
    player.set_role(i == 0 ? 0 : n.Whole(0, 9));
    for (int k = n.Below(4); k > 0; --k) (*player.mutable_properties())[n.Whole(0, 21)] = n.Number(0, 1);
    if (n.Below(4)) return;
    n.Fill(player.mutable_run_to_list(), 5, -55, 55);
    n.Fill(player.mutable_force_shoot_list(), 4, -55, 55);
    n.Fill(player.mutable_pass_to_list(), 8, -10, 55);
    n.Fill(player.mutable_dribble_to_list(), 7, -55, 55);
    for (int k = 0; k < 11; ++k) player.add_new_run_to_list(n.Whole(-5500, 5500));
    player.add_start_anim_list("shot");
    player.set_start_anim_frame(n.Whole(0, 50));
    for (int k = n.Below(5); k > 0; --k) {
        auto& cue = *player.add_cine_anim_list();
        cue.add_info(n.Whole(0, 60));
        cue.add_info(n.Whole(0, 600));
        n.Fill(cue.mutable_spatial_info(), 4, -55, 55);
    }
    // Settings also travel as text, so this brings in a nan by a way that Number does not cover.
    player.set_configstring("\"ai_lesstackle\" \"true\"\n\"gravity\" \"nan\"\n");
}

void FillTool(Nonsense& n, wire::TrainingTool& tool) {
    n.Fill(tool.mutable_trans(), 10, -5, 50);
    tool.set_shapetype(static_cast<wire::CollisionShapeType>(n.Whole(0, 3)));
    // The length is itself drawn, from 0 to 8, whatever shape was chosen above, so shape and
    // parameters often do not belong together.
    n.Fill(tool.mutable_shapeparameters(), n.Below(9), -1, 3);
    for (int k = n.Below(3); k > 0; --k) {
        auto& shape = *(n.Below(2) ? tool.add_shapes() : tool.add_goals());
        shape.set_type(static_cast<wire::CollisionShapeType>(n.Whole(0, 3)));
        n.Fill(shape.mutable_parameters(), 3, 0, 2);
        n.Fill(shape.mutable_trans(), 7, -1, 1);
    }
    tool.set_mass(n.Number(0, 5));
    tool.set_friction(n.Number(0, 1));
    tool.set_restitution(n.Number(0, 1));
    tool.set_touchable(n.Often());
    tool.set_goalable(!n.Often());
    tool.set_brokenable(n.Below(2));
    tool.set_collision(n.Often());
    // The lengths here and in the next two lists are whole groups, for instance 0, 4 or 8 numbers,
    // unless Fill draws another length and breaks a group.
    n.Fill(tool.mutable_movement(), 4 * n.Below(3), -3, 3);
    n.Fill(tool.mutable_rotations(), 3 * n.Below(2), -90, 90);
    n.Fill(tool.mutable_swings(), 4 * n.Below(2), -90, 90);
    tool.set_goaltype(static_cast<wire::GoalType>(n.Whole(0, 2)));
    tool.set_tooltype(static_cast<wire::ToolType>(n.Whole(0, 5)));
}

// Most choices lean towards a playable match, such as mode 1 in at least seven of eight levels and
// eleven men in nine teams of ten. Otherwise few matches would get far enough to try the rest.
std::string Level(Nonsense& n) {
    wire::MatchConfig config;
    config.set_mode(static_cast<wire::MatchMode>(n.Below(8) ? 1 : n.Whole(0, 8)));
    config.set_matchstate(static_cast<wire::MatchState>(n.Below(2) ? 0 : n.Whole(0, 10)));
    n.Fill(config.mutable_ball_position(), 3, -54, 54);
    if (n.Below(3) == 0) n.Fill(config.mutable_ball_momentum(), 3, -30, 30);
    for (int team = 0; team < 2; ++team) {
        auto& data = *config.add_team_data();
        const int men = n.Often() ? 11 : n.Below(14);
        for (int i = 0; i < men; ++i) FillPlayer(n, *data.add_players(), i);
        // Fill may have left the ball without two coordinates, so their number is checked before
        // they are read. With more than one man, the last is never the one at index 0.
        if (team == 0 && men > 1 && n.Often() && config.ball_position_size() > 1) {   // somebody has the ball
            auto& place = *data.mutable_players(men - 1)->mutable_start_position();
            place.Clear();
            // A ball at (10, 5) puts the man at (9.6, 5, 0). An odd ball position passes its odd
            // number on to him.
            for (const float number : {config.ball_position(0) - 0.4f, config.ball_position(1), 0.f})
                place.Add(number);
        }
    }
    config.set_heroid(n.Whole(0, 10));
    config.set_bufflastditchtime(n.Whole(0, 5000));
    config.set_training(!n.Often());
    config.set_novice(n.Below(2));
    n.Fill(config.mutable_shootparam(), 4, -3, 3);
    config.set_cinetotaltick(n.Whole(0, 600));
    // Each round adds to all of these lists together, so their lengths match: one tick, usually
    // ten numbers of data, two sound entries and one official.
    for (int k = n.Below(5); k > 0; --k) {
        config.add_cineballtouchtick(n.Whole(0, 500));
        n.Fill(config.mutable_cineballtouchdata(), 10, -20, 20);
        config.add_cinesfx(n.Whole(0, 500));
        config.add_cinesfx(n.Whole(1990, 2030));
        FillPlayer(n, *config.add_cineofficials(), 1);
    }
    if (n.Below(2)) n.Fill(config.mutable_stadiuminfo(), 8, 0, 70);
    for (int k = n.Below(4) ? 0 : n.Below(8); k > 0; --k) FillTool(n, *config.add_tools());
    config.set_startteamid(n.Whole(0, 1));
    config.set_autoplaycount(n.Below(6) ? 0 : n.Whole(0, 3));
    config.set_inputcountlimit(n.Below(6) ? 0 : n.Whole(0, 5));
    config.set_controlledplayerid(n.Below(4) ? -1 : n.Whole(0, 10));
    config.set_matchstartdelay(n.Below(4) ? 0 : n.Whole(0, 2000));
    config.set_randomseed(n.Whole(0, 1000));
    if (n.Below(20) == 0) n.Fill(config.mutable_golftarget()->mutable_position(), 3, -50, 50);
    return n.Body(config);
}

std::string Answer(Nonsense& n) {
    wire::PzInput input;
    constexpr int kinds[] = {4, 6, 7};
    // Nine answers in ten use one of the three kinds above; the others may name any function from
    // 0 to 36 or an odd number.
    input.set_func(static_cast<wire::InputFunction>(n.Often() ? kinds[n.Below(3)] : n.Whole(0, 36)));
    n.Fill(input.mutable_vec(), n.Below(8) ? 6 : 3, -40, 55);
    input.set_angle(n.Number(-3, 3));
    input.set_targetid(n.Below(2) ? -1 : n.Whole(-1, 12));
    input.set_feint(!n.Often());
    input.set_forceshoot(!n.Often());
    input.set_chip(!n.Often());
    return n.Body(input);
}

struct Saying {
    uint16_t op;
    std::string body;
};

// The hundred kinds are weights: 50 ask for frames, 20 are answers, 5 each go to 41 and 1005, 4 to
// settings, 6 to lists of floats, 1 is pure noise and the 9 left are bare ops.
Saying Say(Nonsense& n) {
    wire::FloatValues floats;
    wire::IntValues ints;
    const int kind = n.Below(100);
    if (kind < 50) {
        wire::InputData request;
        request.set_need_framecount(n.Below(50) ? n.Below(40) : n.Whole(-1, 3000));
        if (n.Below(50) == 0) request.add_events()->set_func(wire::SHOT);
        // Serialized without Body, so these bytes are never damaged and half of all messages can
        // drive the match on.
        return {6, request.SerializeAsString()};
    }
    if (kind < 70) return {1001, Answer(n)};
    if (kind < 75) {
        for (const int end : {22, 21}) floats.add_values(static_cast<float>(n.Whole(0, end)));
        floats.add_values(n.Number(0, 1));
        return {41, n.Body(floats)};
    }
    if (kind < 80) {
        ints.add_values(n.Whole(0, 4));
        return {1005, n.Body(ints)};
    }
    if (kind < 84) {
        wire::StringMapList keys;
        constexpr const char* names[] = {"goal_shootable", "gravity",    "ballRadius",
                                         "goalHalfWidth",  "pitchHalfW", "match_difficulty",
                                         "groundFriction", "nonsense",   "formationOffXLength"};
        // Counting down to zero inclusive gives one to three entries, and the same key may come
        // twice.
        for (int k = n.Below(3); k >= 0; --k) {
            auto& entry = *keys.add_keyvalues();
            entry.set_key(names[n.Below(9)]);
            // Numeric settings may get the word true, and an odd number becomes text such as nan
            // or inf.
            entry.set_value(n.Below(2) ? "true" : std::to_string(n.Number(-1, 5)));
        }
        return {1505, n.Body(keys)};
    }
    if (kind < 90) {
        n.Fill(floats.mutable_values(), n.Below(9), -50, 50);
        constexpr uint16_t ops[] = {5000, 1018, 1015, 27};
        return {ops[n.Below(4)], n.Body(floats)};
    }
    if (kind == 99) {
        std::string noise(n.Below(40), '\0');
        for (char& c : noise) c = static_cast<char>(n.Below(256));
        // Half of the noise stays below 5100, the range that holds all ops named here; the other
        // half may use any 16-bit op.
        return {static_cast<uint16_t>(n.Below(2) ? n.Below(5100) : n.Below(65536)), noise};
    }
    constexpr uint16_t ops[] = {1002, 1020, 1023, 48, 4100, 1012, 1019, 8, 11};
    return {ops[n.Below(n.Below(8) ? 4 : 9)], {}};
}

/// Numbers that no picture can show.
long CountUnsound(const flatbuffers::Vector<float>& list) {
    // The comparison is negated because every comparison with NaN is false: written as >= 1e5f it
    // would let NaN through. Infinities and finite giants such as 1e30 are counted too.
    return std::count_if(list.begin(), list.end(), [](float number) { return !(std::fabs(number) < 1e5f); });
}

constexpr int FrameSpacing = 16;
constexpr double SlowFrame = 0.005;   // s, also with sanitizers

}   // namespace

int main(int count, char** words) {
    const long messages = count > 1 ? std::atol(words[1]) : 100000;
    uint64_t seed = count > 2 ? std::strtoull(words[2], nullptr, 10) : 1;
    UseShippedMotions();
    long frames = 0, questions = 0, ends = 0, unsound = 0, slow = 0;
    Conversation game(
        [&](uint16_t op, std::span<const std::byte> body) {
            // Only every sixteenth frame is sent, so each one that arrives stands for sixteen
            // played.
            frames += op == 3 ? FrameSpacing : 0;
            questions += op == 1000;
            ends += op == 1011;
            if (op != 3) return;
            const auto* frame = wire::GetFrameDetail(body.data());
            for (const auto* list :
                 {frame->BallPosRotation(), frame->PlayerPos(), frame->PlayerRotation(), frame->OfficialPos(),
                  frame->OfficialRotation(), frame->GoalNetVertices()})
                unsound += CountUnsound(*list);
            for (const auto* tool : *frame->PhysicsObjs()) unsound += CountUnsound(*tool->Trans());
        },
        [](const char*) {});
    game.SendEveryNthFrame(FrameSpacing);
    const auto send = [&](const Saying& saying) {
        return game.Hear(saying.op, std::as_bytes(std::span(saying.body)));
    };
    // The total is looked at only between matches, so the last one runs to its own end and may go
    // past the number asked for.
    for (long said = 0; said < messages; ++seed) {
        // The carriage return lets the next seed overwrite this one, and the flush puts it on the
        // screen before a crash can end the process.
        std::printf("seed %llu\r", static_cast<unsigned long long>(seed));
        std::fflush(stdout);
        Nonsense nonsense(seed);
        const long before = unsound, framesBefore = frames;
        // Processor time, not time on the wall, so that other processes sharing the machine do not
        // make a match look slow.
        const std::clock_t began = std::clock();
        (void)send({5, Level(nonsense)});
        // The result of the opening message is ignored, so a refused level is still talked to. A
        // false from any later message ends the match.
        for (int k = 100 + nonsense.Below(300); k > 0; --k, ++said)
            if (!send(Say(nonsense))) break;
        if (unsound != before)
            std::printf("seed %llu: %ld numbers that are none\n", static_cast<unsigned long long>(seed),
                        unsound - before);
        const double seconds = double(std::clock() - began) / CLOCKS_PER_SEC;
        // Half a second is free and each frame adds 5 ms: a match of 1600 frames may take 8.5 s.
        const bool isSlow = seconds > 0.5 + SlowFrame * double(frames - framesBefore);
        slow += isSlow;
        if (isSlow) std::printf("seed %llu: %.1f s\n", static_cast<unsigned long long>(seed), seconds);
    }
    std::printf("%ld messages, %ld frames, %ld questions, %ld ends, %ld unsound numbers, %ld slow matches\n",
                messages, frames, questions, ends, unsound, slow);
    return unsound > 0 || slow > 0;
}
