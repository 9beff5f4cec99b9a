/*
 * Lets a bot play levels and counts what shows how the game plays, then prints the figures beside
 * their targets. PlayLevel runs one match: it counts the question at each halt and answers it, and
 * after each step compares the new state with a copy of the one before. The resulting LevelCounts
 * are merged by Add, first for a situation from two threads and then for the summary.
 */
#include "tools/measure/football_bench/Levels.h"

#include <algorithm>
#include <cstdio>
#include <thread>

#include "football/play/Sense.h"
#include "tools/measure/football_bench/Bot.h"

using namespace football;

namespace {

constexpr int LongestPlay = 900;   // frames: five seconds, and four more while the ball is ours

template <typename T>
void Append(std::vector<T>& to, const std::vector<T>& from) {
    to.insert(to.end(), from.begin(), from.end());
}

// The values come as a copy because nth_element reorders them. The place is rounded down: 0.5 of
// four values is place 1, the lower middle one, and 1 is the greatest. An empty list gives 0.
template <typename T>
T Quantile(std::vector<T> values, double share) {
    if (values.empty()) return {};
    const auto place = values.begin() + static_cast<long>(share * (values.size() - 1));
    std::nth_element(values.begin(), place, values.end());
    return *place;
}

double Percent(double part, double whole) {
    return whole > 0 ? 100 * part / whole : 0;
}

bool InSector(const Question& question, Vec2 place) {
    const Vec2 way = place - question.ball.Flat();
    // The sign of y is turned, so angles grow towards negative y. remainder brings the difference
    // within 180 degrees either way: 10 against 350 is 20 apart, not 340.
    const float angle = Degrees(std::atan2(-way.y, way.x));
    return std::fabs(std::remainder(angle - question.angle, 360.0f)) <= 35;
}

void CountQuestion(const Match& match, LevelCounts& counts) {
    const State& state = match.Now();
    const Question& question = state.play.question;
    const PassSense sense(state, match.Settings(), 0);
    const Vec2 ball = question.ball.Flat(), goal{55, 0};
    ++counts.questions;
    int inSector = 0;
    bool runs = false, free = false;
    for (int man = 1; man < state.playerCount[0]; ++man) {
        const Player& player = state.players[man];
        ++counts.menAtQuestions;
        const bool onside = !(question.offside >> man & 1);
        counts.onside += onside;
        // He counts among the onside men, but can't pass to himself.
        if (man == question.player) continue;
        if (InSector(question, player.position.Flat())) ++inSector;
        if (player.position.x > ball.x - 1 && player.velocity.x > 0 && Length(player.velocity) > 4)
            runs = true;
        const PassView view = sense.To(ball, man);
        // What must lie in the sector is the place the pass aims at, not the man's own.
        if (onside && view.chance > 0.6f && InSector(question, view.aim)) free = true;
    }
    // The suggested pass counts without a look at the sector.
    if (question.target >= 0)
        free |= sense.Best(ball, ball + question.suggestion.Flat(), question.target).chance > 0.6f;
    // From 30 m when MenBeforeGoal is 0, from 25 m otherwise.
    const bool open =
        Distance(ball, goal) < (sense.MenBeforeGoal(ball) == 0 ? 30 : 25) && InSector(question, goal);
    counts.somethingToDo += free || open;
    // x = 15 is 40 m from the goal line at 55.
    if (ball.x > 15) ++counts.lastQuestions, counts.withRun += runs;
    if (!question.shoot && question.target >= 0) ++counts.suggestsPass, counts.twoInSector += inSector >= 2;
}

/// How far foot, head or hands are from the ball that they touch.
void CountContacts(const State& before, const State& state, LevelCounts& counts) {
    for (int i = 0; i < state.eventCount; ++i) {
        const Event& event = state.events[i];
        if (event.kind != Event::Contact) continue;
        // Read from before the step, when the touch was still intended; the step may have changed
        // intent and mind since.
        const Player& player = before.players[event.player];
        const Action action = player.intent.action;
        if (!player.mind.touch.wins || player.mind.touch.kind == Touch::None) continue;
        if (action == Action::Header || action == Action::DivingHeader) {
            counts.headMiss.push_back(event.miss);
        } else if (player.mind.touch.kind == Touch::Save) {
            counts.handMiss.push_back(event.miss);
        } else {
            counts.footMiss.push_back(event.miss);
            if (Length(player.velocity) > 3) counts.fastFootMiss.push_back(event.miss);
        }
    }
}

void CountFrame(const State& before, const State& state, LevelCounts& counts) {
    CountContacts(before, state, counts);
    const Vec2 ball = state.ball.position.Flat();
    for (int man = 0; man < state.Count(); ++man) {
        const Player& player = state.players[man];
        const int team = state.TeamOf(man);
        // The way of one step, so it is in m a frame and also shows a man who jumps.
        counts.fastestMan = std::max(counts.fastestMan,
                                     Distance(player.position.Flat(), before.players[man].position.Flat()));
        bool crowded = false;
        // Each pair is looked at once, so of two mates too near only the one with the lower number
        // is counted, while pairs grows by one for each man.
        for (int other = man + 1; other < state.Count(); ++other) {
            const float way = Distance(player.position.Flat(), state.players[other].position.Flat());
            if (player.onFeet && state.players[other].onFeet)
                counts.nearestMen = std::min(counts.nearestMen, way);
            // Near the ball mates may be close: both must be more than 8 m from it.
            if (way < 3 && state.TeamOf(other) == team && Distance(player.position.Flat(), ball) > 8 &&
                Distance(state.players[other].position.Flat(), ball) > 8)
                crowded = true;
        }
        if (!state.play.endFrame) counts.crowded += crowded, ++counts.pairs;
        const Mind& mind = player.mind;
        // He has 100 frames to reach his man before he is measured, then each tenth frame counts.
        if (mind.job == Job::Mark && mind.mark >= 0 && !state.play.endFrame &&
            state.frame > mind.markedSince + 100 && state.frame % 10 == 0) {
            const Vec2 target = state.players[mind.mark].position.Flat(), goal{team == 0 ? -55.0f : 55.0f, 0};
            ++counts.markerFrames;
            counts.markerDistance.push_back(Distance(target, player.position.Flat()));
            counts.markerGoalSide += Distance(player.position.Flat(), goal) < Distance(target, goal);
        }
    }
    // Heights below 0.11 count as 0.11, so sinking or rising below it is no way.
    const auto shown = [](Vec3 ball) { return Vec3{ball.x, ball.y, std::max(ball.z, 0.11f)}; };
    const float way = Distance(shown(state.ball.position), shown(before.ball.position));
    // The faster of both ends of the step, so a ball kicked within it isn't taken for one that
    // jumps.
    const float speed = std::max(Length(before.ball.velocity), Length(state.ball.velocity));
    if (state.inHands < 0) counts.ballJump = std::max(counts.ballJump, way - speed * FrameTime);
}

}   // namespace

// PrintLevels gets its figures through here, so a new field must be merged here or stays at its
// start. Lists are joined whole, since a median can't be had from two medians.
void LevelCounts::Add(const LevelCounts& other) {
    levels += other.levels, won += other.won, tooLong += other.tooLong, questions += other.questions;
    Append(firstQuestion, other.firstQuestion), Append(pace, other.pace), Append(decisions, other.decisions);
    passes += other.passes, arrived += other.arrived, shots += other.shots, onside += other.onside;
    menAtQuestions += other.menAtQuestions, lastQuestions += other.lastQuestions, withRun += other.withRun;
    suggestsPass += other.suggestsPass, twoInSector += other.twoInSector,
        somethingToDo += other.somethingToDo;
    pairs += other.pairs, crowded += other.crowded, lastDitches += other.lastDitches,
        wonBack += other.wonBack;
    nearestMen = std::min(nearestMen, other.nearestMen);
    fastestMan = std::max(fastestMan, other.fastestMan);
    ballJump = std::max(ballJump, other.ballJump);
    markerFrames += other.markerFrames, markerGoalSide += other.markerGoalSide;
    Append(markerDistance, other.markerDistance);
    for (auto [cause, number] : other.causes) causes[cause] += number;
    Append(footMiss, other.footMiss), Append(fastFootMiss, other.fastFootMiss);
    Append(headMiss, other.headMiss), Append(handMiss, other.handMiss);
}

LevelCounts PlayLevel(Setup setup) {
    LevelCounts counts;
    counts.levels = 1;
    Match match;
    match.Start(std::move(setup));
    const State& state = match.Now();
    // state follows the match as it steps; before is a copy.
    State before = state;
    // The frame from which the wait counts; 0 before the first answer.
    int answered = 0;
    // True while a pass is on its way; a last ditch or a parry ends it, so a ball won back doesn't
    // count as arrived.
    bool passing = false;
    int lastDitch = 0, lastDitchFrames = 0;
    for (int step = 0; step < 20000 && state.play.phase != Phase::Over; ++step) {
        if (state.play.phase == Phase::Halted) {
            if (answered)
                counts.pace.push_back(state.frame - answered);
            else
                counts.firstQuestion.push_back(state.frame);
            CountQuestion(match, counts);
            if (passing) ++counts.arrived;   // the next question comes to the receiver
            const Reply reply = BotReply(match);
            passing = reply.kind != Reply::Shot;
            counts.passes += passing;
            counts.shots += !passing;
            answered = state.frame;
            lastDitchFrames = 0;
            match.Answer(reply);
        }
        before = state;
        match.Step();
        CountFrame(before, state, counts);
        for (const Report& report : match.Events()) {
            if (report.op == Op::LastDitchBegins)
                ++counts.lastDitches, lastDitch = state.frame, passing = false;
            if (report.op == Op::LastDitchEnds) {
                // This time is taken off the wait: answered at 100 with 200 frames of last ditch,
                // the 900 are over after frame 1200.
                lastDitchFrames += state.frame - lastDitch;
                // No end has been set when the last ditch is over: the ball was won back.
                if (state.play.endFrame == 0) ++counts.wonBack;
            }
            if (report.op == Op::KeeperParries) passing = false;
        }
        // Not during a last ditch, whose frames are taken off only when it ends. Counting then
        // starts anew, so a further 900 frames count again.
        if (answered && state.frame - answered - lastDitchFrames > LongestPlay && !state.play.lastDitchEnd) {
            ++counts.tooLong;
            answered = state.frame;
        }
    }
    counts.won = state.play.result.won;
    if (counts.won) counts.decisions.push_back(state.play.answers);
    // 99 is for a match that isn't over after 20000 steps.
    ++counts.causes[state.play.phase == Phase::Over ? state.play.result.reason : 99];
    return counts;
}

void PrintLevels(int seeds) {
    LevelCounts all;
    std::printf("%-24s %6s %10s %6s\n", "situation", "won %", "decisions", "pace");
    for (int sample = 0; sample < static_cast<int>(Samples().size()); ++sample) {
        LevelCounts counts, half;
        const auto play = [&](LevelCounts& into, int first) {
            for (int seed = first; seed <= seeds; seed += 2)
                into.Add(PlayLevel(MakeSample(Samples()[sample], seed)));
        };
        // The other thread takes the even seeds and this one the odd, each with counts of its own,
        // and it is joined before they are added. With one seed it has nothing to do.
        std::thread other(play, std::ref(half), 2);
        play(counts, 1);
        other.join();
        counts.Add(half);
        std::printf("%-24s %6.1f %10d %6d\n", Samples()[sample].name, Percent(counts.won, counts.levels),
                    Quantile(counts.decisions, 0.5), Quantile(counts.pace, 0.5));
        // Later samples have their line but stay out of the summary, so the order of Samples()
        // matters.
        if (sample < OpenPlaySamples) all.Add(counts);
    }
    const auto row = [](const char* what, double value, const char* target) {
        std::printf("%-56s %8.2f   %s\n", what, value, target);
    };
    std::printf("\n");
    row("levels won, %", Percent(all.won, all.levels), "45-75");
    row("median frames from answer to question", Quantile(all.pace, 0.5), "140-250");
    row("first question after frames, latest", Quantile(all.firstQuestion, 1), "<= 1000");
    row("answers without an end in 900 frames", all.tooLong, "0");
    row("passes that arrive, %", Percent(all.arrived, all.passes), ">= 90");
    row("onside at decisions, %", Percent(all.onside, all.menAtQuestions), ">= 95");
    row("a run at decisions in the last 40 m, %", Percent(all.withRun, all.lastQuestions), ">= 35");
    row("two mates in the sector when a pass is suggested, %", Percent(all.twoInSector, all.suggestsPass),
        ">= 65");
    row("decisions with something to do, %", Percent(all.somethingToDo, all.questions), ">= 95");
    row("men without a mate within 3 m, %", 100 - Percent(all.crowded, all.pairs), ">= 95");
    row("markers: median distance, m", Quantile(all.markerDistance, 0.5), "<= 2.5");
    row("markers: goal-side, %", Percent(all.markerGoalSide, all.markerFrames), ">= 80");
    row("last-ditch: ball won back, %", Percent(all.wonBack, all.lastDitches), "20-35");
    row("fastest root, m a frame", all.fastestMan, "<= 0.11");
    row("nearest two men, m", all.nearestMen, ">= 0.45");
    row("ball beyond its speed, m", all.ballJump, "<= 0.02");
    row("feet at the ball: 90 % within, m", Quantile(all.footMiss, 0.9), "<= 0.01");
    row("... of men faster than 3 m/s", Quantile(all.fastFootMiss, 0.9), "<= 0.01");
    row("heads at the ball: 90 % within, m", Quantile(all.headMiss, 0.9), "<= 0.04");
    row("keepers' hands at the ball: 90 % within, m", Quantile(all.handMiss, 0.9), "<= 0.01");
    std::printf("ends: ");
    for (auto [cause, number] : all.causes) std::printf(" %d:%.1f%%", cause, Percent(number, all.levels));
    std::printf("\n");
}
