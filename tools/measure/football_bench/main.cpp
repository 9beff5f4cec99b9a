#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "tools/common/ShippedMotions.h"
#include "tools/measure/football_bench/Bot.h"
#include "tools/measure/football_bench/Levels.h"
#include "tools/measure/football_bench/Measures.h"
#include "tools/measure/football_bench/Picture.h"

using namespace football;

namespace {

/// Plays one sample with the bot, prints what the game is told and draws it from above.
void PlayOne(int count, char** arguments) {
    const auto number = [&](int place, int otherwise) {
        return place < count ? std::atoi(arguments[place]) : otherwise;
    };
    Match match;
    const std::string_view name = count > 2 ? arguments[2] : "0";
    const bool sample = name.find_first_not_of("0123456789") == name.npos;
    match.Start(sample ? MakeSample(Samples()[number(2, 0)], number(3, 1))
                       : ReadSituation(std::string(name), false, number(3, 1)));
    const State& state = match.Now();
    PictureSheet sheet({number(5, 100), number(6, 0), static_cast<float>(number(7, 0))});
    for (int frame = 0; frame < 20000 && state.play.phase != Phase::Over; ++frame) {
        if (state.play.phase == Phase::Halted) match.Answer(BotReply(match));
        match.Step();
        sheet.Add(state);
        for (const Report& report : match.Events()) {
            const bool frequent = report.op == Op::BallTouch || report.op == Op::SoundDribble ||
                                  report.op == Op::CrowdBounce || report.op == Op::Animation;
            if (frequent) continue;
            const Vec3 ball = state.ball.position;
            std::printf("%5d  op %4d  ball %6.1f %6.1f %4.1f ", state.frame, static_cast<int>(report.op),
                        ball.x, ball.y, ball.z);
            for (int i = 0; i < report.count; ++i) std::printf(" %d", report.values[i]);
            std::printf("\n");
        }
    }
    if (count > 4) sheet.Write(arguments[4]);
    std::printf("%s, cause %d\n", state.play.result.won ? "won" : "lost", state.play.result.reason);
}

}   // namespace

int main(int count, char** arguments) {
    UseShippedMotions();
    const std::string_view what = count > 1 ? arguments[1] : "";
    const int number = count > 2 ? std::atoi(arguments[2]) : 500;
    const struct {
        std::string_view name;
        void (*print)(int);
    } tables[] = {
        {"levels", PrintLevels},   {"keepers", PrintKeepers}, {"kicks", PrintKicks},
        {"passes", PrintPasses},   {"duels", PrintDuels},     {"penalties", PrintPenalties},
        {"balance", PrintBalance}, {"shipped", PrintShipped}, {"speed", PrintSpeed},
    };
    if (what == "play") {
        PlayOne(count, arguments);
        return 0;
    }
    bool known = false;
    for (const auto& table : tables)
        if (what == table.name || what == "all") table.print(number), known = true;
    if (known) return 0;
    std::printf(
        "football_bench TABLE [number]      one of: all levels keepers kicks passes duels penalties balance "
        "speed\n"
        "football_bench play SAMPLE|SITUATION SEED [picture.png [spacing [first frame [width in m]]]]\n");
    return 1;
}
