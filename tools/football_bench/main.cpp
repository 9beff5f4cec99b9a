/*
 * Plays one sample match with `BotReply` answering its questions, and prints questions, events and
 * the result. With "levels" as the first argument it prints the levels instead and ends. Otherwise
 * the arguments are, in order, the sample, the seed, the file for the picture, and the spacing,
 * first and width of its view.
 */
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "tools/football_bench/Bot.h"
#include "tools/football_bench/Levels.h"
#include "tools/football_bench/Picture.h"

using namespace football;

int main(int count, char** arguments) {
    if (count > 1 && std::string_view(arguments[1]) == "levels") {
        PrintLevels(count > 2 ? std::atoi(arguments[2]) : 500);
        return 0;
    }
    const int sample = count > 1 ? std::atoi(arguments[1]) : 0;
    const int seed = count > 2 ? std::atoi(arguments[2]) : 1;
    Match match;
    match.Start(MakeSample(Samples()[sample], seed));
    // A reference, so it shows the match as it stands after each `Step`.
    const State& state = match.Now();
    PictureSheet::View view;
    if (count > 4) view.spacing = std::atoi(arguments[4]);
    if (count > 5) view.first = std::atoi(arguments[5]);
    if (count > 6) view.width = std::atoi(arguments[6]);
    PictureSheet sheet(view);
    // The limit ends the loop even if the match does not reach `Phase::Over`.
    for (int frame = 0; frame < 4000 && state.play.phase != Phase::Over; ++frame) {
        if (state.play.phase == Phase::Halted) {
            // Refers into the state of the match, so it is printed before `Answer` can change it.
            const Question& q = state.play.question;
            const Reply reply = BotReply(match);
            std::printf(
                "   ask #%d frame %d man %d shoot %d target %d angle %.0f ball %.1f %.1f first %d -> %s\n",
                q.sequence, q.frame, q.player, q.shoot, q.target, q.angle, q.ball.x, q.ball.y, q.firstTime,
                reply.kind == Reply::Shot ? "shot" : "pass");
            match.Answer(reply);
        }
        match.Step();
        sheet.Add(state);
        for (const Report& report : match.Events()) {
            // These three kinds are left out of the printed list.
            if (report.op == Op::BallTouch || report.op == Op::SoundDribble || report.op == Op::CrowdBounce)
                continue;
            std::printf("%d: op %d", state.frame, static_cast<int>(report.op));
            for (int i = 0; i < report.count; ++i) std::printf(" %d", report.values[i]);
            std::printf("  ball %.1f %.1f %.1f\n", state.ball.position.x, state.ball.position.y,
                        state.ball.position.z);
        }
    }
    // The picture is written only if a file was named, though its frames are collected in any
    // case.
    if (count > 3) sheet.Write(arguments[3]);
    std::printf("won %d reason %d\n", state.play.result.won, state.play.result.reason);
}
