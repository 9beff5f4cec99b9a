/*
 * Runs one level frame by frame and takes the commands that interrupt it. Step lets the men think,
 * moves men and ball, then judges the outcome, while Tell gathers the reports that Events hands
 * out until a later step or command clears them. A question halts the play until Answer sets it
 * going again. Answers are remembered together with the state before them, which is what Replay
 * and Retry go back to.
 */
#include "football/Match.h"

#include <algorithm>

#include "football/play/Aftermath.h"
#include "football/play/Cutscene.h"
#include "football/play/Level.h"
#include "football/play/PenaltySave.h"
#include "football/play/Questions.h"
#include "football/play/Rules.h"
#include "football/play/Sense.h"

namespace football {
namespace {

constexpr std::size_t MostAnswers = 64;
constexpr int SoundPause = 5;   // frames until the same sound may come again

/// The game handles what it hears in this order: touches, score, sounds, commentary, phases, clips; last a
/// question or the end.
int Rank(Op op) {
    switch (op) {
        case Op::LastTouch:
        case Op::BallTouch:
            return 0;
        case Op::ScoreChanged:
            return 1;
        case Op::PassToChosenDone:
        case Op::LastDitchBegins:
        case Op::LastDitchEnds:
        case Op::HeroBurstBegins:
        case Op::HeroBurstEnds:
            return 4;
        case Op::Animation:
            return 5;
        case Op::Speed:
            return 6;
        case Op::Question:
        case Op::GameOver:
            return 7;
        default:
            // Ops not named above are told apart by their place in the enumeration: before
            // PassArrived they rank as 2, from there on as 3.
            return op < Op::PassArrived ? 2 : 3;
    }
}

}   // namespace

void Play::Tell(Op op, std::initializer_list<int> values) {
    // A full list drops the new report silently, whatever its rank.
    if (reportCount == static_cast<int>(reports.size())) return;
    const int sound = static_cast<int>(op) - static_cast<int>(Op::SoundHeader);
    if (sound >= 0 && sound < static_cast<int>(lastSound.size())) {
        // After a sound told in frame 10 the same one is dropped up to frame 14 and told again
        // from 15; the dropped ones do not prolong the pause.
        if (lastSound[sound] > 0 && now < lastSound[sound] + SoundPause) return;
        lastSound[sound] = now;
    }
    Report report{op, static_cast<int8_t>(values.size()), {}};
    std::copy(values.begin(), values.end(), report.values.begin());
    // kept in order as they come; equal ranks stay as they were told
    int place = reportCount++;
    for (; place > 0 && Rank(reports[place - 1].op) > Rank(op); --place) reports[place] = reports[place - 1];
    reports[place] = report;
}

Match::Match() {
    answered.reserve(MostAnswers);
}
Match::~Match() = default;

void Match::Start(Setup newSetup) {
    setup = std::move(newSetup);
    setup.Refresh();
    answered.clear();
    retries = 0;
    state = {};
    // The same seed gives the same course of chance; a seed of 0 still starts from 1.
    state.random = setup.seed * 0x9E3779B97F4A7C15ull + 1;
    state.playerCount[0] = static_cast<int8_t>(setup.playerCount[0]);
    state.playerCount[1] = static_cast<int8_t>(setup.playerCount[1]);
    PlaceWorld(state, setup);
    BeginLevel(state, setup);
}

void Match::Stop() {
    state.play.phase = Phase::Idle;
}

bool Match::Step() {
    // Cleared even when no frame follows, so Events is empty after a refused step.
    state.play.reportCount = 0;
    // Phase Over is not refused, so men and ball go on moving after the decision.
    if (state.play.phase == Phase::Idle || state.play.phase == Phase::Halted) return false;
    ++state.frame;
    state.play.now = state.frame;
    state.eventCount = 0;
    const bool isCutscene = setup.mode == Setup::Mode::Cutscene;
    isCutscene ? DirectCutscene(state, setup) : Think(state, setup);
    MoveBodies(state, setup);
    MoveBall(state, setup);
    isCutscene ? ReplayTouches(state, setup) : Judge(state, setup);
    if (state.frame == 1) firstFrame = state;
    return true;
}

void Match::Answer(const Reply& reply) {
    Tidy();
    if (IsPenaltySave(setup)) {
        if (!reply.isDive || state.play.diveGiven) return;
        // StartTaker already remembered this question with an empty reply, so a dive after it adds
        // no second entry.
        if (!state.play.takerStarted && state.play.phase == Phase::Halted) Remember(reply);
        return DiveFor(state, reply.Swipe());
    }
    if (reply.isDive || state.play.phase != Phase::Halted) return;
    // Has to come before CarryOut, which leaves the halted phase that Replay and Retry need to
    // find.
    Remember(reply);
    CarryOut(reply);
}

void Match::Tidy() {
    state.play.reportCount = 0;
}

void Match::Remember(const Reply& reply) {
    if (answered.size() == MostAnswers)
        answered.erase(answered.begin() + 1);   // the first stays for the longest way back
    answered.push_back({state, reply});
}

void Match::CarryOut(const Reply& reply) {
    state.play.phase = Phase::Playing;
    state.play.clipsDue = true;
    TakeAnswer(state, setup, reply);
}

void Match::Replay() {
    Tidy();
    if (answered.empty()) return;
    // The saved state brings back its random numbers too, and the entry stays, so a replay can be
    // repeated.
    state = answered.back().before;
    state.play.reportCount = 0;
    state.play.Tell(Op::Replayed, {state.frame + 1});
    if (!IsPenaltySave(setup)) return CarryOut(answered.back().reply);
    StartPenaltyTaker(state);
    if (answered.back().reply.isDive) DiveFor(state, answered.back().reply.Swipe());
}

void Match::Retry(int answersBack) {
    Tidy();
    if (state.frame == 0) return;
    // Zero or less counts as one, too many as all: with 3 answers and 2 asked back, the second
    // question returns and one answer stays.
    const std::size_t back = std::min<std::size_t>(std::max(answersBack, 1), answered.size());
    const bool hasAnswers = back > 0;
    state = hasAnswers ? answered[answered.size() - back].before : firstFrame;
    answered.resize(answered.size() - back);
    // retries lives outside the state, so going back does not reset it and two retries of one
    // question start from different numbers.
    state.random ^= ++retries * 0xD1B54A32D192ED03ull;   // the same kick may end otherwise
    Tidy();
    state.play.Tell(Op::Retried, {answersBack, state.frame});
    if (hasAnswers) state.play.Tell(Op::Question);
}

void Match::EndNow(bool won) {
    Play& play = state.play;
    play.reportCount = 0;
    if (play.phase == Phase::Idle || play.phase == Phase::Over) return;
    play.result = {};
    if (won)
        play.result.won = play.won = true;
    else
        play.result.reason = static_cast<int>(Cause::Other);
    play.decidedFrame = state.frame;
    play.phase = Phase::Over;
    play.Tell(Op::GameOver);
}

void Match::StartTaker() {
    Tidy();
    if (!IsPenaltySave(setup) || state.play.phase != Phase::Halted || state.play.takerStarted) return;
    Remember({});
    StartPenaltyTaker(state);
}

void Match::Celebrate(std::span<const float> numbers) {
    ChooseCelebration(state, numbers);
}

void Match::SkipCutscene() {
    if (setup.mode == Setup::Mode::Cutscene) EndNow(true);
}

void Match::PlaceBall(Vec3 position) {
    state.ball = {};
    constexpr float Far = 1000;   // m, as for a level's own numbers
    state.ball.position = {std::clamp(position.x, -Far, Far), std::clamp(position.y, -Far, Far),
                           std::clamp(position.z, setup.ballRules.radius, Far)};
    // With a holder still set, MoveBall would pull the ball back into his hands.
    state.inHands = -1;
    ForgetPath(state);
}

void Match::AskSoon() {
    if (state.play.phase == Phase::Playing) state.play.askSoon = true;
}

void Match::SetProperty(int player, int property, float level) {
    if (player < 0 || player >= state.Count() || property < 0 || property >= int(Property::Count)) return;
    // Written as a negation so that NaN is refused as well.
    if (!(level > -10 && level < 10)) return;
    setup.players[player].properties[property] = level;
    setup.Refresh();
}

void Match::SetKey(std::string_view key, std::string_view value) {
    setup.SetKey(key, value);
    setup.Refresh();
}

void Match::SetShot(std::span<const float> numbers) {
    // Too few numbers change nothing; surplus ones are ignored.
    if (numbers.size() < setup.shot.size()) return;
    std::copy_n(numbers.begin(), setup.shot.size(), setup.shot.begin());
}

void Match::Restore(const State& from) {
    state = from;
    state.play.reportCount = 0;
}

}   // namespace football
