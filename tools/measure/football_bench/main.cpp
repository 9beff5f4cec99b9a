/*
 * Picks a measure by the first word of the command line and runs it with the numbers, habit or
 * file that follow. `play` and the other commands with arguments of their own are tried first,
 * then the Tables, whose entries take a single number. What matches nothing, or lacks a word it
 * must have, ends at the usage text with exit code 2. For `play` a Reporter watches the round,
 * printing as it goes and collecting the picture.
 */
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "tools/common/ShippedMotions.h"
#include "tools/measure/football_bench/Career.h"
#include "tools/measure/football_bench/Levels.h"
#include "tools/measure/football_bench/Measures.h"
#include "tools/measure/football_bench/Picture.h"

using namespace football;

namespace {

constexpr const char* Usage =
    "football_bench TABLE [number]     in made-up situations: levels keepers kicks passes duels penalties\n"
    "                                  balance speed; in the career: players skilful shots buffs fair picks\n"
    "                                  boosts awards\n"
    "football_bench ladder [rounds [FIRST SEASON [LAST]]]     how the career gets harder\n"
    "football_bench stars [draws]                            can each star of the career be taken?\n"
    "football_bench tune [FIRST SEASON [LAST]]               sets the opponents of each level for that\n"
    "football_bench odds ROUNDS HABIT LEVEL [LAST LEVEL]      how each level plays\n"
    "football_bench game FILE [rounds]      the same in the game, by FILE of `robot matches N --tries FILE`\n"
    "football_bench critic [rounds [HABIT]]     what a spectator would like and dislike\n"
    "football_bench play LEVEL SEED [HABIT [picture.png [spacing [first frame [width in m]]]]]\n"
    "HABIT is one of";

constexpr struct {
    std::string_view name;
    void (*print)(int);
    // `kicks` alone runs with 200, `kicks 50` with 50.
    int number;   // unless told otherwise
} Tables[] = {
    {"levels", PrintLevels, 100}, {"keepers", PrintKeepers, 200}, {"kicks", PrintKicks, 200},
    {"passes", PrintPasses, 200}, {"duels", PrintDuels, 200},     {"penalties", PrintPenalties, 200},
    {"speed", PrintSpeed, 200},   {"balance", PrintBalance, 100}, {"players", PrintPlayers, 3},
    {"skilful", PrintSkilful, 1}, {"shots", PrintShots, 2},       {"buffs", PrintBuffs, 24},
    {"fair", PrintFairness, 20},  {"picks", PrintPicks, 4},       {"boosts", PrintBoosts, 6},
    {"awards", PrintAwards, 10},
};

/// Prints what the game is told and draws the round from above.
struct Reporter : Onlooker {
    explicit Reporter(PictureSheet::View view) : sheet(view) {}

    // Prints the question together with the reply to it; any kind but Shot is shown as a pass.
    void Asked(const Match& match, const Reply& reply) override {
        const Question& question = match.Now().play.question;
        std::printf("       man %d, sector at %.0f: %s to %.1f %.1f, hint for %d\n", question.player,
                    question.angle, reply.kind == Reply::Shot ? "shot" : "pass", reply.aim.x, reply.aim.y,
                    question.target);
    }

    void Stepped(const Match& match) override {
        const State& state = match.Now();
        // The sheet gets the state of each step reported here, even if all its events are left out
        // of the text below.
        sheet.Add(state);
        for (const Report& report : match.Events()) {
            if (report.op == Op::BallTouch || report.op == Op::CrowdBounce || report.op == Op::Animation)
                continue;
            const Vec3 ball = state.ball.position;
            std::printf("%5d  op %4d  ball %6.1f %6.1f %4.1f ", state.frame, static_cast<int>(report.op),
                        ball.x, ball.y, ball.z);
            for (int i = 0; i < report.count; ++i) std::printf(" %d", report.values[i]);
            std::printf("\n");
        }
        if (state.play.phase == Phase::Over)
            std::printf("%s, cause %d\n", state.play.won ? "won" : "lost", state.play.result.reason);
    }

    PictureSheet sheet;
};

}   // namespace

int main(int count, char** words) {
    UseShippedMotions();
    // A place past the end gives an empty view instead of reading beyond the words, so the
    // comparisons below need no check of the count.
    const auto word = [&](int place) { return std::string_view(place < count ? words[place] : ""); };
    const auto number = [&](int place, int otherwise) {
        // Only a missing word brings the default. One that is there but isn't a number gives 0, as
        // atoi does.
        return place < count ? std::atoi(words[place]) : otherwise;
    };
    const auto habit = [&](int place, bots::Habit otherwise = bots::Habit::Plain) {
        // A name that isn't known falls back just like a missing one: to Plain, or to Novice for
        // `critic`.
        return bots::HabitNamed(word(place)).value_or(otherwise);
    };
    if (word(1) == "play") {
        // The words after the picture's name: spacing 100, first frame 0 and width 0 unless given.
        Reporter reporter({number(6, 100), number(7, 0), static_cast<float>(number(8, 0))});
        PlayRound(LevelAsPlayed(number(2, 11000)), number(3, 1), habit(4), &reporter);
        // Written only after the round, when the sheet holds all its states. Without a file name
        // the text is all there is.
        if (count > 5) reporter.sheet.Write(words[5]);
        return 0;
    }
    // The functions return true when all is well, the shell wants 0, hence the `!`. The last
    // season defaults to the first if that is given, else to 1000: `ladder 60 4` looks at season 4
    // alone, `ladder 60` at 1 to 1000. `tune` does the same one place earlier.
    if (word(1) == "ladder") return !PrintLadder(number(2, 60), number(3, 1), number(4, number(3, 1000)));
    if (word(1) == "stars") return !PrintStars(number(2, 3));
    if (word(1) == "tune") return !TuneLevels(number(2, 1), number(3, number(2, 1000)));
    // With too few words this is passed by, and as no table has that name the usage follows.
    // `game` works alike.
    if (word(1) == "odds" && count > 4) {
        PrintOdds(number(2, 0), habit(3), number(4, 0), number(5, number(4, 0)));
        return 0;
    }
    if (word(1) == "game" && count > 2) {
        PrintGame(words[2], number(3, 200));
        return 0;
    }
    if (word(1) == "critic") {
        PrintCritique(number(2, 3), habit(3, bots::Habit::Novice));
        return 0;
    }
    for (const auto& table : Tables) {
        if (word(1) != table.name) continue;
        table.print(number(2, table.number));
        return 0;
    }
    std::fputs(Usage, stderr);
    // Printed through %s, so the names must end in a null character.
    for (const bots::Habit habit : bots::Habits) std::fprintf(stderr, " %s", bots::NameOf(habit).data());
    std::fputs(".\n", stderr);
    return 2;
}
