/*
 * Carries the talk between the game and one match. `Hear` decodes a message, calls the match and,
 * where play may have changed at once, sends the events that came of it; a request for data steps
 * the match and sends frames, each followed by its reports. Everything runs on the caller's thread
 * and answers go out through `reader` before `Hear` returns. The decoded and outgoing messages are
 * kept in `Messages` and reused, so their contents hold only until the next use. A match must be
 * started before other commands have an effect, and only a stop request makes `Hear` return false.
 */
#include "football/link/Conversation.h"

#include <array>
#include <chrono>
#include <cstdio>
#include <utility>

#include "football/bodies/Motions.h"
#include "football/link/ReadSetup.h"
#include "football/play/PenaltySave.h"
#include "game/protocol/game.pb.h"

namespace football {
namespace {

namespace wire = EngineMessages;

/// What the game sends.
enum Command : uint16_t {
    StartMatchCommand = 5,
    RequestData = 6,
    MatchIsRunning = 8,
    StopMatch = 11,
    SetBallPosition = 27,
    UpdatePlayerProperty = 41,
    SkipPrepare = 48,
    Input = 1001,
    Replay = 1002,
    Retry = 1005,
    QuickWin = 1012,
    SetupDifficulty = 1015,
    UpdateShootParams = 1018,
    QuickOver = 1019,
    QuickDecision = 1020,
    DumpConfig = 1023,
    UpdateConfigList = 1505,
    SkipCinematics = 4100,
    Celebration = 5000,
};
constexpr uint16_t FrameOp = 3;
constexpr int MostFrames = 10000;   // in one request
constexpr std::size_t LongestBody = 1 << 20;

// Raw ticks of the clock. `SendReport` multiplies them by 1e-9, so they have to be nanoseconds.
int64_t Now() {
    return std::chrono::steady_clock::now().time_since_epoch().count();
}

// The comparison is negated so that NaN fails too, along with infinities and anything from a
// million up.
bool AreSound(const google::protobuf::RepeatedField<float>& values) {
    for (const float value : values)
        if (!(std::fabs(value) < 1e6f)) return false;
    return true;
}

void Put(google::protobuf::RepeatedField<float>& list, const Vec3& v) {
    for (const float number : {v.x, v.y, v.z}) list.Add(number);
}

// `vec` gets six numbers, first the ball's place and then the suggested one; their order is all
// that tells them apart.
void FillQuestion(wire::PzInput& message, const State& state) {
    const Question& question = state.play.question;
    message.Clear();
    message.set_func(question.shoot ? wire::SHOT : wire::SHORTPASS);
    Put(*message.mutable_vec(), question.ball);
    Put(*message.mutable_vec(), question.suggestion);
    message.set_angle(question.angle);
    message.set_playerid(question.player);
    message.set_targetid(question.target);
    message.set_framecount(question.frame);
    message.set_sequenceid(question.sequence);
    message.set_feint(question.toBeat >= 0);
    message.set_forceshoot(question.mayForceShot);
    // One bit for each man of the first team: a mask of 5 adds players 0 and 2.
    for (int man = 0; man < state.playerCount[0]; ++man)
        if (question.offside >> man & 1) message.add_offsideplayers(man);
    message.set_distancelimit(question.distanceLimit);
    message.set_onetouch(question.firstTime);
}

void FillResult(wire::PzGameOver& message, const State& state) {
    const Result& result = state.play.result;
    message.Clear();
    message.set_tick(state.frame);
    message.set_win(result.won);
    message.set_offside(result.offside);
    message.set_failreason(static_cast<wire::FailReason>(result.reason));
    message.set_failstate(static_cast<wire::FailState>(result.state));
    message.set_opplasttouchplayerid(result.opponent);
}

void FillTouch(wire::CineBallTouch& message, const State& state) {
    message.Clear();
    message.set_tick(state.frame);
    Put(*message.mutable_position(), state.ball.position);
    Put(*message.mutable_momentum(), state.ball.velocity);
    Put(*message.mutable_rotation(), state.ball.spin);
    message.set_bias(1);
}

// `info` holds team, number within the team, clip number and frame, in that order; `spatial_info`
// holds x, y, z and facing. If the clip is not found, the name stays empty but the numbers still
// go out.
void FillClip(wire::CineAnimData& message, const State& state, int man, int number) {
    const Clip* clip = CurrentMotions().Get(number);
    const Player& player = state.players[man];
    const int team = state.TeamOf(man);
    message.Clear();
    if (clip) message.set_name(clip->name);
    for (const int value : {team, man - state.First(team), number, state.frame}) message.add_info(value);
    Put(*message.mutable_spatial_info(), player.position);
    message.add_spatial_info(player.facing);
}

}   // namespace

struct Conversation::Messages {
    Messages() {   // makes all the room that play will need
        ints.mutable_values()->Reserve(16);
        floats.mutable_values()->Reserve(64);
        // Clearing a repeated field keeps its elements for reuse, so the first real event needs no
        // new object.
        request.add_events();
        request.Clear();
        input.mutable_vec()->Reserve(6);
        question.mutable_vec()->Reserve(6);
        question.mutable_offsideplayers()->Reserve(MaxPlayers);
        score.mutable_goalinfo();
        clip.mutable_name()->reserve(64);
        clip.mutable_info()->Reserve(4);
        clip.mutable_spatial_info()->Reserve(4);
        for (auto* list : {touch.mutable_position(), touch.mutable_momentum(), touch.mutable_rotation()})
            list->Reserve(3);
    }

    wire::IntValues ints;
    wire::FloatValues floats;
    wire::String text;
    wire::StringMapList keys;
    wire::InputData request;
    wire::MatchRuning running;
    wire::PzInput input, question;
    wire::MatchScoreChanged score;
    wire::PzGameOver over;
    wire::PZFps speed;
    wire::CineAnimData clip;
    wire::CineBallTouch touch;
    std::array<std::byte, 64 * 1024> out;
};

// Also called by the queue on a sender's thread, so it parses into an object of its own and not
// into the conversation's shared ones. A body that does not parse is no stop.
bool IsStop(uint16_t op, std::span<const std::byte> body) {
    if (op != RequestData) return false;
    wire::InputData request;
    if (!request.ParseFromArray(body.data(), static_cast<int>(body.size()))) return false;
    for (const auto& event : request.events())
        if (event.func() == wire::STOP) return true;
    return false;
}

Conversation::Conversation(Reader reader, Logger logger)
    : reader(std::move(reader)), logger(std::move(logger)), messages(std::make_unique<Messages>()) {}
Conversation::~Conversation() = default;

template <typename Message>
void Conversation::Send(uint16_t op, const Message& message) {
    // This call also stores the sizes inside the message, which the serializing below relies on;
    // the message must not change between the two.
    const std::size_t size = message.ByteSizeLong();
    if (size > messages->out.size()) return logger("message too long to send");
    message.SerializeWithCachedSizesToArray(reinterpret_cast<uint8_t*>(messages->out.data()));
    // The reader gets a view of `out`, which the next `Send` overwrites.
    reader(op, {messages->out.data(), size});
}

void Conversation::StartMatch(std::span<const std::byte> body) {
    wire::MatchConfig config;
    // On failure nothing else is touched: a match that was under way goes on as before.
    if (!config.ParseFromArray(body.data(), static_cast<int>(body.size()))) {
        logger("malformed match configuration");
        messages->ints.Clear();
        messages->ints.add_values(-1);   // an answer all the same: the game waits for one to each request
        return Send(StartMatchCommand, messages->ints);
    }
    Setup setup = ReadSetup(config);
    ++matches;
    // A seed of 0 asks for none in particular; the match's number stands in, so successive matches
    // get different seeds that can be repeated.
    if (config.randomseed() == 0) setup.seed = matches;
    messages->ints.Clear();
    messages->ints.add_values(0);
    messages->ints.add_values(matches);
    // The answer goes out before the match starts, so the game knows the number before any frame
    // or report of it.
    Send(StartMatchCommand, messages->ints);
    match.Start(std::move(setup));
    // Needs the new match's state and settings, so it comes after `Start`.
    frames.Begin(match.Now(), match.Settings());
    running = true;
    hasForeseen = false;
    started = Now();
}

/// So early the game's camera can be on its way to the next question. Play goes ahead as far as that, and
/// comes back.
void Conversation::Foresee() {
    constexpr int farthest = 1000;   // frames: by then a level that has asked nothing is lost
    if (IsPenaltySave(match.Settings()) || match.Settings().mode == Setup::Mode::Cutscene) return;
    // From here on every path has to reach `Restore`, or the real match would stay in the future.
    // The steps in between send no frames and no reports.
    match.Save(present);
    for (int frame = 0; frame < farthest && match.Now().play.phase == Phase::Playing; ++frame) match.Step();
    if (match.Now().play.phase == Phase::Halted) {
        // The frame goes first, then the question that belongs to it. If play ended otherwise or
        // ran out of frames, an empty question tells the game that there is none to prepare for.
        reader(static_cast<uint16_t>(Op::ForeseenFrame), frames.Write(match.Now(), match.Settings()));
        FillQuestion(messages->question, match.Now());
        Send(static_cast<uint16_t>(Op::ForeseenQuestion), messages->question);
    } else {
        reader(static_cast<uint16_t>(Op::ForeseenQuestion), {});
    }
    match.Restore(present);
}

void Conversation::SendFrames(int count) {
    // The exchange comes last in the condition, so the one look ahead is used up only when play is
    // really going on. `Hear` allows another after other commands.
    if (running && match.Now().play.phase == Phase::Playing && !std::exchange(hasForeseen, true)) Foresee();
    // A count of 0 or less sends nothing, and so does a match that is not running.
    for (count = std::min(count, MostFrames); count > 0 && running; --count) {
        // When the match cannot step, the request ends early with fewer frames than asked.
        if (!match.Step()) return;
        // Each step is played but only every `frameSpacing`th is sent; reports go out after each
        // step, so none waits for a frame.
        if (++stepped % frameSpacing == 0) reader(FrameOp, frames.Write(match.Now(), match.Settings()));
        SendReports();
    }
}

void Conversation::SendReports() {
    for (const Report& report : match.Events()) SendReport(report);
}

void Conversation::SendReport(const Report& report) {
    Messages& m = *messages;
    const State& state = match.Now();
    const uint16_t op = static_cast<uint16_t>(report.op);
    // Only the first `count` values are filled. The cases below index them directly: a changed
    // score needs three, an animation two.
    const std::span values(report.values.data(), report.count);
    const auto framesPerSecond = [&] {
        // Real time since `StartMatch`, not match time: 600 frames after 2 seconds give 300. The
        // lower bound avoids a division by zero right after the start.
        const float seconds = static_cast<float>(Now() - started) * 1e-9f;
        return static_cast<float>(state.frame) / std::max(seconds, 1e-3f);
    };
    switch (report.op) {
        case Op::ScoreChanged: {
            wire::GoalInfo& goal = *m.score.mutable_goalinfo();
            goal.set_playerid(values[0]);
            goal.set_assistid(values[1]);
            goal.set_own_goal(values[2] != 0);
            return Send(op, m.score);
        }
        case Op::Question:
            FillQuestion(m.question, state);
            return Send(op, m.question);
        case Op::Speed:
            m.speed.set_fps(framesPerSecond());
            m.speed.set_recordframe(state.frame);
            return Send(op, m.speed);
        case Op::GameOver:
            FillResult(m.over, state);
            m.over.set_fps(framesPerSecond());
            return Send(op, m.over);
        case Op::BallTouch:
            FillTouch(m.touch, state);
            return Send(op, m.touch);
        case Op::Animation:
            FillClip(m.clip, state, values[0], values[1]);
            return Send(op, m.clip);
        // These carry whole numbers too, but go out in the message for floats.
        case Op::PassArrived:
        case Op::FirstTime:
        case Op::HeroBurstBegins:
            m.floats.Clear();
            for (const int value : values) m.floats.add_values(static_cast<float>(value));
            return Send(op, m.floats);
        default:
            // A report without values goes out with an empty body instead of an empty list.
            if (values.empty()) return reader(op, {});
            m.ints.Clear();
            for (const int value : values) m.ints.add_values(value);
            return Send(op, m.ints);
    }
}

/// The message has been read into `input`.
void Conversation::Answer() {
    const wire::PzInput& input = messages->input;
    const auto& vec = input.vec();
    // Three numbers are an aim alone and mean a dive; six are an aim and then the camera's
    // direction. Any other count, or an unsound number, leaves the match without an answer.
    if (!AreSound(vec) || (vec.size() != 3 && vec.size() != 6))
        return logger("an answer needs three or six numbers");
    Reply reply;
    reply.kind = input.func() == wire::SHOT        ? Reply::Shot
                 : input.func() == wire::SHORTPASS ? Reply::PassBack
                                                   : Reply::Pass;
    reply.aim = {vec[0], vec[1], vec[2]};
    reply.isDive = vec.size() == 3;
    if (!reply.isDive) reply.toCamera = {vec[3], vec[4], vec[5]};
    // A curve beyond 3 either way counts as none and is not cut down to 3; NaN fails the
    // comparison and becomes 0 as well.
    reply.curve = std::fabs(input.angle()) <= 3 ? input.angle() : 0;
    const int target = input.targetid();
    // The target must be a man of the first team other than the one who has the ball in the
    // question. Otherwise, and for shots, it becomes -1.
    const bool isMate =
        target >= 0 && target < match.Now().playerCount[0] && target != match.Now().play.question.player;
    reply.target = isMate && reply.kind != Reply::Shot ? target : -1;
    reply.chip = input.chip();
    reply.feint = input.feint();
    reply.forceShot = input.forceshoot();
    match.Answer(reply);
}

void Conversation::SendKeys() {
    messages->text.set_string(match.Settings().WriteKeys());
    Send(static_cast<uint16_t>(Op::Keys), messages->text);
}

bool Conversation::Hear(uint16_t op, std::span<const std::byte> body) {
    Messages& m = *messages;
    const auto read = [&](auto& message) {
        // The length is checked first, so the cast to int cannot overflow. A message that fails is
        // logged and passed over; the conversation goes on.
        if (body.size() <= LongestBody && message.ParseFromArray(body.data(), static_cast<int>(body.size())))
            return true;
        logger("malformed message");
        return false;
    };
    const auto readFloats = [&] { return read(m.floats) && AreSound(m.floats.values()); };
    // A view into `m.floats`, which `SendReport` fills as well: use it before any report goes out.
    const auto floats = [&] { return std::span(m.floats.values().data(), m.floats.values_size()); };
    if (op == StartMatchCommand) {
        StartMatch(body);
        return true;
    }
    if (op == RequestData) {
        if (!read(m.request)) return true;
        // A stop anywhere among the events wins, and the frames asked for in the same request are
        // not played.
        for (const auto& event : m.request.events())
            if (event.func() == wire::STOP) return false;
        SendFrames(m.request.need_framecount());
        return true;
    }
    if (match.Now().play.phase == Phase::Idle) return true;   // no level: nothing to tell it
    // Any of these messages may change what comes next, so the question foreseen earlier no longer
    // counts and the next request for frames looks ahead again.
    hasForeseen = false;
    switch (op) {
        case MatchIsRunning:
            // This can only switch stepping off; a value of true changes nothing, and `StartMatch`
            // is what switches it on.
            if (read(m.running) && !m.running.runing()) running = false;
            return true;
        case StopMatch:
            match.Stop();
            running = false;
            return true;
        case UpdatePlayerProperty:
            // The first two are cut to whole numbers. `AreSound` has kept them below a million, so
            // the conversion stays within an int.
            if (readFloats() && floats().size() == 3)
                match.SetProperty(static_cast<int>(floats()[0]), static_cast<int>(floats()[1]), floats()[2]);
            return true;
        case SetupDifficulty:
            if (readFloats() && floats().size() == 1) {
                char number[32];
                // Keys take text: 0.5 becomes "0.5" and 2 becomes "2". With six significant digits
                // 32 characters are ample.
                std::snprintf(number, sizeof number, "%g", floats()[0]);
                match.SetKey("match_difficulty", number);
            }
            return true;
        case UpdateConfigList:
            if (read(m.keys))
                for (const auto& entry : m.keys.keyvalues()) match.SetKey(entry.key(), entry.value());
            return true;
        case SetBallPosition:
            if (readFloats() && floats().size() == 3)
                match.PlaceBall({floats()[0], floats()[1], floats()[2]});
            return true;
        case UpdateShootParams:
            if (readFloats()) match.SetShot(floats());
            return true;
        case DumpConfig:
            SendKeys();
            return true;
        case Input:
            if (read(m.input)) Answer();
            break;
        case Replay:
            match.Replay();
            break;
        case Retry:
            // An empty list is a well-formed message and stands for 1.
            if (read(m.ints)) match.Retry(m.ints.values_size() > 0 ? m.ints.values(0) : 1);
            break;
        case QuickWin:
            match.EndNow(true);
            break;
        case QuickOver:
            match.EndNow(false);
            break;
        // Returns without sending reports; whatever comes of the call goes out with the next
        // frames.
        case QuickDecision:
            match.AskSoon();
            return true;
        case SkipPrepare:
            match.StartTaker();
            break;
        case SkipCinematics:
            match.SkipCutscene();
            break;
        case Celebration:
            if (readFloats()) match.Celebrate(floats());
            return true;
        default:
            return true;
    }
    // Reached by the commands that leave the switch with `break`: what they caused is told now,
    // without waiting for the next request for frames.
    SendReports();
    return true;
}

}   // namespace football
