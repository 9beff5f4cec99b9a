/*
 * Plays levels with a bot and prints one row of figures per level, or draws a single round as a
 * sheet of pictures. A round gets a setup seeded with its number and runs through PlayLevel; where
 * a level starts below its target score, a GatePlayer also steers the passes through gates until
 * the goal opens. PrintOdds shares the rounds between two threads, then steps round 1 once more up
 * to its first question. Both public functions call OpenLevels before they load a level.
 */
#include "tools/look/watch/Odds.h"

#include <algorithm>
#include <cstdio>
#include <mutex>
#include <thread>

#include "football/link/ReadSetup.h"
#include "football/play/Sense.h"
#include "game/engine/LoadLevelData.h"
#include "game/engine/MatchData.h"
#include "game/engine/ScoreGates.h"
#include "game/engine/ToolShapes.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "tools/measure/football_bench/Bot.h"
#include "tools/measure/football_bench/Levels.h"
#include "tools/measure/football_bench/Picture.h"

namespace {

using namespace football;

// At the 100 frames a second that the table reckons with, this is 10 s. Frame 1000 itself still
// passes.
constexpr int latestQuestion = 1000;   // frames: who waits longer thinks that the game hangs

/// The level as the game starts it.
Setup SetupOf(int id, int round) {
    // Static, so that both threads of PlayRounds share it; it is held until ReadSetup has
    // returned.
    static std::mutex oneAtATime;   // building a level writes to the match context
    const std::lock_guard lock(oneAtATime);
    const LevelView view = LoadLevelData::LoadLevel(id);
    auto config = LoadLevelData::LevelConfig2MatchConfig(*view.Level(), 0, {105, 0}, true, id, {});
    config.set_mode(EngineMessages::PZ);
    AddToolShapes(config);
    config.set_randomseed(static_cast<uint32_t>(round));
    // Odd rounds put 2.5 first and even rounds -2.5, so two rounds in a row cover both signs; the
    // other three numbers stay the same.
    if (view.Level()->MatchState() == PZLevel::MatchStateEnum::PlacementPenalty &&
        view.Level()->BallPosition()->X() < 0)
        for (const float number : {round % 2 ? 2.5f : -2.5f, 0.5f, 0.0f, 0.5f}) config.add_shootparam(number);
    return ReadSetup(config);
}

/// Plays through the gates of a score level until the goal opens.
class GatePlayer {
public:
    explicit GatePlayer(const PZLevel::LevelData& level) : gates(level) {}

    // Both functions keep `this`, so the GatePlayer has to outlive the LevelPlayer and stay where
    // it is.
    LevelPlayer Hands() {
        return {[this](const Match& match) { return Answer(match); },
                [this](Match& match) { Follow(match); }};
    }

private:
    void Follow(Match& match) {
        const State& state = match.Now();
        const bool wasOpen = gates.IsGoalOpen();
        // Gates keep height in y and the pitch in x and z, so y and z change places: a ball at
        // (10, 3, 0.2) goes in as (10, 0.2, 3).
        gates.BallMoved({state.ball.position.x, state.ball.position.z, state.ball.position.y});
        if (state.play.lastToucher < state.playerCount[0]) gates.Touched(state.play.lastToucher);
        // The key is written only in a frame in which the goal opens or shuts.
        if (gates.IsGoalOpen() != wasOpen) match.SetKey("goal_shootable", wasOpen ? "false" : "true");
    }

    /// To a man with a gate, or through one to whoever is behind it.
    Reply Answer(const Match& match) const {
        // The bot's own reply stands when the goal is open or no gate is left to play to.
        Reply reply = BotReply(match);
        if (gates.IsGoalOpen()) return reply;
        const State& state = match.Now();
        const Vec2 ball = state.ball.position.Flat();
        float best = 1e6f;
        for (const ScoreGates::Gate& gate : gates.Gates()) {
            // The gate of the man who is asked is left out, as he would be passing to himself.
            if (gate.hasCounted || gate.player == state.play.question.player) continue;
            const Vec2 place = gate.player >= 0 ? state.players[gate.player].position.Flat()
                                                : Vec2{gate.area.place.x, gate.area.place.z};
            const float way = Distance(ball, place);
            if (way >= best) continue;
            best = way;
            // Starts afresh, so that nothing of the bot's reply or of a farther gate stays behind.
            reply = {};
            reply.target = gate.player;
            // A gate without a man is aimed at 5 m beyond it: from a ball at (80, 0) through a
            // gate at (90, 0) the aim is (95, 0).
            reply.aim = Raise(gate.player >= 0 ? place : place + Unit(place - ball) * 5.0f, 0);
        }
        return reply;
    }

    // Holds the progress of one match, so each round needs a new GatePlayer.
    ScoreGates gates;
};

// Without gates to play, the LevelPlayer is empty and so is its afterFrame, which DrawSheet tests
// for.
LevelPlayer HandsFor(const PZLevel::LevelData& level, GatePlayer& player) {
    return level.OriScore() < level.TarScore() ? player.Hands() : LevelPlayer{};
}

LevelCounts PlayOnce(int id, int round) {
    const LevelView view = LoadLevelData::LoadLevel(id);
    GatePlayer player(*view.Level());
    return PlayLevel(SetupOf(id, round), HandsFor(*view.Level(), player));
}

/// What the player sees when he is asked for the first time.
struct FirstLook {
    // These defaults remain if no question comes before the match is over or 2000 frames have
    // gone.
    int mates = 0;       // who can be reached well
    int offside = 0;     // who can't be played to
    Vec2 idea;           // where the engine would play it
    float forward = 0;   // m towards the goal that this gains
    bool shot = false;
};

FirstLook LookAtFirstQuestion(int id) {
    Match match;
    match.Start(SetupOf(id, 1));
    const State& state = match.Now();
    while (state.play.phase != Phase::Halted && state.play.phase != Phase::Over && state.frame < 2000)
        match.Step();
    FirstLook look;
    if (state.play.phase != Phase::Halted) return look;
    const Question& question = state.play.question;
    const PassSense sense(state, match.Settings(), 0);
    const Vec2 ball = question.ball.Flat(), goal{match.Settings().keys.pitchHalfW, 0};
    for (int man = 1; man < state.playerCount[0]; ++man) {
        if (man == question.player) continue;
        // One bit per man: 20 is binary 10100, so men 2 and 4 are offside. They aren't tried as
        // pass targets.
        if (question.offside >> man & 1)
            ++look.offside;
        else if (sense.To(ball, man).chance > 0.6f)
            ++look.mates;
    }
    look.shot = question.shoot;
    // The suggestion is an offset from the ball, not a place.
    look.idea = ball + question.suggestion.Flat();
    look.forward = Distance(ball, goal) - Distance(look.idea, goal);
    return look;
}

// Takes a copy because it sorts. An even count gives the upper of the two middle values, so 3, 9,
// 5, 7 gives 7; an empty list gives zero.
template <class Number>
Number Middle(std::vector<Number> numbers) {
    if (numbers.empty()) return {};
    std::sort(numbers.begin(), numbers.end());
    return numbers[numbers.size() / 2];
}

// Of five rounds this thread plays 1, 3 and 5 and the other one 2 and 4. Each adds to its own
// half, and the halves are joined only after both are done.
LevelCounts PlayRounds(int id, int rounds) {
    LevelCounts halves[2];
    const auto play = [&](int half) {
        for (int round = 1 + half; round <= rounds; round += 2) halves[half].Add(PlayOnce(id, round));
    };
    std::thread other(play, 1);
    play(0);
    other.join();
    halves[0].Add(halves[1]);
    return halves[0];
}

}   // namespace

void OpenLevels() {
    Common::MatchData::Load();
    LoadLevelData::InitFlatBuffCache();
}

void DrawSheet(int level, int round, const std::string& file) {
    OpenLevels();
    const LevelView view = LoadLevelData::LoadLevel(level);
    PictureSheet sheet({.spacing = 60, .first = 1});
    GatePlayer player(*view.Level());
    LevelPlayer hands = HandsFor(*view.Level(), player);
    // `follow` is a copy of the old hook, taken before the assignment; calling hands.afterFrame in
    // here would call this very function again.
    hands.afterFrame = [&, follow = hands.afterFrame](Match& match) {
        if (follow) follow(match);
        sheet.Add(match.Now());
    };
    PlayLevel(SetupOf(level, round), hands);
    sheet.Write(file);
}

bool PrintOdds(std::vector<int> levels, int rounds) {
    OpenLevels();
    if (levels.empty())
        for (const int id : LoadLevelData::GetLevelIDInBuff())
            if (id > 0) levels.push_back(id);
    std::printf("%6s %6s %9s %7s %6s %7s %8s %11s  %s\n", "level", "won %", "decisions", "asked s", "mates",
                "offside", "gain m", "idea", "ends");
    bool isSound = true;
    for (const int id : levels) {
        const LevelCounts counts = PlayRounds(id, rounds);
        const FirstLook look = LookAtFirstQuestion(id);
        // The latest round decides, though the table shows the middle one. 9999 lies above the
        // limit, so a level that never asks fails too.
        const int latest = counts.firstQuestion.empty()
                               ? 9999
                               : *std::max_element(counts.firstQuestion.begin(), counts.firstQuestion.end());
        std::printf("%6d %6.1f %9d %7.1f %6d %7d %7.1f%s %5.0f,%5.0f ", id,
                    100.0 * counts.won / counts.levels, Middle(counts.decisions),
                    Middle(counts.firstQuestion) / 100.0, look.mates, look.offside, look.forward,
                    look.shot ? "s" : " ", look.idea.x, look.idea.y);
        for (const auto& [cause, number] : counts.causes) std::printf(" %d:%d", cause, number);
        const bool isFair = counts.won > 0 && latest <= latestQuestion && !counts.causes.contains(99);
        std::printf("%s\n", isFair ? "" : "   OUT OF BOUNDS");
        // Goes on after a failure, so that the remaining levels still get their row.
        isSound &= isFair;
    }
    return isSound;
}
