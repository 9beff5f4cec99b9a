// Plays the whole game as a player does: without a window, only by touches and keys. docs/robot.md tells
// more.

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <optional>

#include "game/app/Heap.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/awards/SeasonAwardScore.h"
#include "game/net/save/GameProgress.h"
#include "game/ui/texts/LanguageTag.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "runtime/video/Film.h"
#include "server/topics/duels/Course.h"
#include "tools/robot/Player.h"
#include "tools/robot/Practice.h"
#include "tools/robot/Tries.h"
#include "tools/robot/Unseen.h"
#include "tools/robot/measures/Measures.h"

namespace {

// Printed to stderr below the error's message when the words can't be read. It is plain text that
// nothing checks, so a new mode or option has to be added here by hand as well as in modes,
// ReadOptions and Run.
constexpr const char* usage =
    "robot career N [options]   wins N matches, and takes up each feature as it opens\n"
    "robot matches N [options]  wins N matches, and nothing else\n"
    "robot again N [options]    wins match N once more; needs a --save or a --scene beyond it\n"
    "robot copy N [options]     wins N matches, makes a cloud copy, plays on and restores it\n"
    "robot lost N [options]     wins N matches, loses both save files and gets the career back; N: 4 or "
    "more\n"
    "robot styles N [options]   wins N matches in each of the two styles, twice in turn\n"
    "robot rewards N [options]  wins N matches, wears what they gave, visits the glory room\n"
    "robot film N [options]     wins N matches, saves a goal of each, and leaves the videos here\n"
    "robot cards N [options]    wins N matches, walks through the album, buys a bag, uses its wildcard\n"
    "robot album 1 [options]    fills the last album, and gets tickets for the packs that are left\n"
    "robot road N [options]     wins N chapters of the champion road, and one of the day\n"
    "robot build 1 [options]    builds the island; robot minigame 1: uncovers the picture\n"
    "robot practice N [options] loses the first level of the shooting practice, then wins N\n"
    "robot daily N [options]    wins the daily challenge on N days in a row\n"
    "robot jigsaw 1 [options]   completes a jigsaw, and begins the next\n"
    "robot legends N [options]  wins N legendary matches, then claims the week; --other-style --scene 200\n"
    "robot guild 1 [options]    two players found, join, chat, give energy and hand over\n"
    "robot computer N [options] plays N duels; tells how often such scores beat each tier's computer\n"
    "robot duels N [options]    duels the computer until tier N, with tickets from videos\n"
    "robot monkey N [options]   makes N random touches, drags and back keys\n"
    "robot unseen FILE          the window ids that runs with --seen FILE have never met\n"
    "robot figures N [options]  wins N matches, the first quarter with rash kicks; fails when its pictures "
    "break a limit\n"
    "robot views FILE           the same of runs with --views FILE\n"
    "robot tries FILE           the levels that cost most tries, from runs with --tries FILE\n"
    "  --kills N           kills the game so often, at random moments\n"
    "  --seen FILE         adds the ids of the windows that open\n"
    "  --views FILE        adds what its pictures show: decisions, play, goals and misses; and what losses "
    "teach\n"
    "  --thinks SECONDS    before each kick, as people do: by then the words have come\n"
    "  --twice SECONDS     taps each place again so much later, and tells what that pressed unseen\n"
    "  --taps-on SECONDS   taps on there, eight times, and tells also what that paid for\n"
    "  --insists SECONDS   clicks again so much later on what is dark, and tells how often it must\n"
    "  --tries FILE        adds the tries that each level has cost\n"
    "  --lines FILE        adds each line that the game says, with its moment\n"
    "  --other-style       main menu, energy and bags in place of the map\n"
    "  --boosts N          and so many more of each of its boosts\n"
    "  --seed N            of all chance; the same seed gives the same run\n"
    "  --save FOLDER       plays on with the career there; else a new one\n"
    "  --server FILE       plays in real time on the server that this server.json names\n"
    "  --scene N           begins in that match of the career\n"
    "  --level ID          and plays that level in it; may be repeated\n"
    "  --day N             begins so many days after 1 June 2026\n"
    "  --matches-a-day N   then closes the game and comes back the next day\n"
    "  --pictures FOLDER   each window, screen and level at first sight\n"
    "  --film SECONDS      and one picture every so often\n"
    "  --sound FILE        the mix as WAV, and how each sound stands in it\n"
    "  --draw N            draws every Nth frame and tells the memory; 1: also the frames' times\n"
    "  --window            into a window, for which a driver may build other shaders\n"
    "  --flashes           fails when a quarter of the picture flickers; draws every second frame\n"
    "  --leaps             tells which windows leap into place after they were seen\n"
    "  --screen WxH        size of the window\n"
    "  --frame-rate N      of the game: 60, 30, 20, 15 ...; he stays as quick as ever\n"
    "  --language TAG\n"
    "  --bot NAME          skilful, plain, sloppy, cheap, blind, rash, novice or greedy\n"
    "  --log               prints the game's log with the time\n"
    "  --go-on             plays on after an error line\n";

// The modes that play, whose third word is a number. Those that only read a file (unseen, views,
// tries) are absent because main answers them earlier. A name needs its own branch in Run too:
// listed only here, it would pass main's check and the run would end without playing anything.
constexpr std::string_view modes[] = {"career", "matches", "again",   "copy",     "lost",     "rewards",
                                      "cards",  "road",    "build",   "minigame", "practice", "daily",
                                      "jigsaw", "legends", "guild",   "computer", "duels",    "monkey",
                                      "film",   "styles",  "figures", "album"};

// Reads one number for the amount and for the options. Text that can't be parsed and anything
// below zero end in an error that main answers with the usage text. Zero passes, so a caller that
// can't take it has to check for itself, as --frame-rate does.
template <class Number>
Number NumberOf(const std::string& text) {
    Number number{};
    if (!rt::TryParse(text, number) || number < 0) throw rt::Error(text + " is no number");
    return number;
}

// Starts at 3, behind the program's name, the mode and the amount. When an option is repeated the
// last one counts, except --level, which gathers its values. In many fields 0 or an empty string
// stands for "not given", and main's defaults for the modes rely on that.
robot::Options ReadOptions(int count, char** words) {
    robot::Options options;
    for (int place = 3; place < count; ++place) {
        const std::string word = words[place];
        // Moves place on to the option's value, so that the loop's own step then lands on the next
        // option. With "--seed 7 --log", place goes from 3 to 4 here and to 5 in the loop. Call it
        // just once for an option, as a second call would swallow the next word.
        const auto value = [&]() -> std::string {
            if (++place >= count) throw rt::Error(word + " needs a value");
            return words[place];
        };
        if (word == "--seed") {
            options.seed = static_cast<unsigned>(NumberOf<int>(value()));
        } else if (word == "--save") {
            options.save = value();
        } else if (word == "--kills") {
            options.kills = NumberOf<int>(value());
        } else if (word == "--seen") {
            options.seen = value();
        } else if (word == "--views") {
            options.views = value();
        } else if (word == "--thinks") {
            options.thinks = NumberOf<float>(value());
        } else if (word == "--twice" || word == "--taps-on") {
            // Both options share these two fields, so the later one replaces the earlier one
            // whole: "--twice 1 --taps-on 2" gives eight taps after 2 seconds.
            options.tapsAgain = word == "--twice" ? 1 : 8;
            options.tapsAgainAfter = NumberOf<float>(value());
        } else if (word == "--insists") {
            options.insistsAfter = NumberOf<float>(value());
        } else if (word == "--tries") {
            options.tries = value();
        } else if (word == "--lines") {
            options.lines = value();
        } else if (word == "--server") {
            options.server = value();
        } else if (word == "--scene") {
            options.scene = NumberOf<int>(value());
        } else if (word == "--level") {
            options.levels.push_back(NumberOf<int>(value()));
            // A level has to be played within some match, so match 9 is taken if none has been
            // named yet. A --scene given before stays, and one given after overwrites the 9.
            if (options.scene == 0) options.scene = 9;
        } else if (word == "--day") {
            options.firstDay = NumberOf<int>(value());
        } else if (word == "--matches-a-day") {
            options.matchesADay = NumberOf<int>(value());
        } else if (word == "--pictures") {
            options.pictures = value();
        } else if (word == "--film") {
            options.film = NumberOf<float>(value());
        } else if (word == "--sound") {
            options.sound = value();
        } else if (word == "--draw") {
            options.drawsEvery = NumberOf<int>(value());
        } else if (word == "--window") {
            options.hasWindow = true;
        } else if (word == "--flashes") {
            options.flashes = true;
            // Looking for flicker needs pictures, so drawing is switched on if it is still off. A
            // --draw keeps its own number, whether it stands before or after.
            if (options.drawsEvery == 0) options.drawsEvery = 2;
        } else if (word == "--leaps") {
            options.leaps = true;
        } else if (word == "--screen") {
            // Both numbers must have been read before they are compared: "1080x" yields only one
            // and is refused at once. Taking the smaller side checks both against 64 and turns
            // negative sizes away as well. The string from value() lives until the end of the
            // condition, so its characters stay valid for sscanf.
            if (std::sscanf(value().c_str(), "%dx%d", &options.width, &options.height) != 2 ||
                std::min(options.width, options.height) < 64)
                throw rt::Error("--screen needs a size such as 1080x1920");
        } else if (word == "--frame-rate") {
            const int rate = NumberOf<int>(value());
            // The game keeps 60 steps a second and only the steps in a frame change, so the rate
            // must divide 60: 30 gives 2 steps and 20 gives 3, while 45 leaves a rest of 15 and is
            // refused. Zero is sorted out first because a division by it is undefined.
            if (rate <= 0 || 60 % rate != 0) throw rt::Error("--frame-rate needs a part of 60");
            options.stepsAFrame = 60 / rate;
        } else if (word == "--language") {
            options.language = ReadLanguageTag(value());
        } else if (word == "--bot") {
            const auto habit = bots::HabitNamed(value());
            // An unknown name yields an empty result, which must not be dereferenced below.
            if (!habit) throw rt::Error("there is no such bot");
            options.habit = *habit;
        } else if (word == "--other-style") {
            options.otherStyle = true;
        } else if (word == "--boosts") {
            options.boosts = static_cast<unsigned>(NumberOf<int>(value()));
        } else if (word == "--log") {
            options.tellsLog = true;
        } else if (word == "--go-on") {
            options.goesOn = true;
        } else {
            throw rt::Error(word + " is no option");
        }
    }
    return options;
}

// Plays levels + 1 times, as level 0 is the one to be lost. The flag asks for that loss, and the
// answer must be false for level 0 and true for the others; a win where a loss was due is as much
// an error as the reverse. Each result is left before the next level is begun, the last one too.
void PlayPractice(robot::Session& session, int levels) {
    for (int level = 0; level <= levels; ++level) {
        if (robot::PlayPracticeLevel(session.hand, level == 0) != (level > 0))
            throw rt::Error(rt::Format("the practice's level {0} ended the wrong way", level));
        robot::LeavePracticeResult(session.hand);
    }
}

/// What the computer is tuned by. Neither looks at the other's score, so each of his duels can be laid beside
/// a thousand of the computer's.
void MeasureComputer(robot::Player& player, int duels) {
    // Games of the computer for each tier. The figure is also the first seed of the courses below.
    constexpr int games = 1000;
    player.EnterDuelLobby();
    // Filled by the loop until there is one score for each duel. emplace_back returns the new
    // element, so the same expression stores the score and adds it to the printed text.
    std::vector<int> scores;
    std::string told;
    while (std::ssize(scores) < duels) told += rt::Format(" {0}", scores.emplace_back(player.PlayDuel(true)));
    std::printf("robot: scores%s\nrobot: %s\n", told.c_str(), player.DuelFigures().c_str());
    for (int tier = 1; tier <= DuelRanks::Tiers; ++tier) {
        // Won counts pairs of one duel of his and one game of the computer's, so it can reach
        // games times duels. Both are doubles so that the divisions below keep their fractions.
        double won = 0, points = 0;
        for (uint32_t seed = 0; seed < games; ++seed) {
            // The courses have the seeds 1000 to 1999 and the computer's chance 0 to 999, the same
            // for every tier. The tiers thus differ by their skill alone, and a second run can be
            // compared with the first. The score is taken at the moment when a duel's time is up.
            const int its = server::ComputerGame(server::Course(games + seed), tier, seed)
                                .ScoreAfter(server::DuelRules::Get().seconds);
            points += its;
            // An equal score is no win. With scores of 5 and 9 against 7, one is added.
            for (const int his : scores) won += his > its;
        }
        // Two duels make 2000 pairs; 500 of them won are 100 * 500 / 1000 / 2 = 25 %. With no
        // duels won stays 0, and the max keeps the division from being one by zero.
        std::printf("robot: tier %d: the computer scores %.0f, he wins %.0f %%\n", tier, points / games,
                    100 * won / games / std::max(duels, 1));
    }
}

/// They stay behind when the robot's own folder goes.
void FilmGoals(robot::Player& player, int count) {
    // The copies go to the working directory under the films' own names, and a file of the same
    // name there is replaced. The next poster is sought only between two goals: three goals need
    // two walks, and none follows the last film.
    for (int goal = 0; goal < count; ++goal) {
        const std::filesystem::path film = player.FilmGoal();
        std::filesystem::copy_file(film, film.filename(), std::filesystem::copy_options::overwrite_existing);
        std::printf("robot: %s, %.1f s\n", film.filename().c_str(), rt::Films::Read(film)->Length());
        if (goal + 1 < count) player.ReachPoster();
    }
}

/// What the seasons' targets are tuned by.
void PrintAwards() {
    // Goes from the first season to the one the career has reached. The figures come from the
    // game's own progress and not from the player, so Run calls this while its session still
    // stands.
    for (int season = 1; season <= GameProgress::SeasonID(); ++season) {
        const auto race = PZ::SeasonAwardManager::GetProgress(season);
        // A season without a valid race has no counts or targets to print.
        if (!race.valid) continue;
        const auto score = PZ::SeasonAwardScore::Compute(season);
        std::printf(
            "robot: season %d: %d of %d goals, %d of %d points (assists %d, stars %d, one go %d, titles "
            "%d)\n",
            season, race.bootCount, race.bootTarget, race.globeScore, race.globeTarget, score.AssistScore,
            score.StarScore, score.FirstClearScore, score.TeamHonorScore);
    }
}

// The player works on the session and is declared after it, so he is also destroyed before it.
// True needs two things: the mode came to its end, and the session counted no errors on the way.
bool Run(const std::string& mode, int count, const robot::Options& options) {
    robot::Session session(options);
    robot::Player player(session);
    bool isDone = false;
    try {
        if (mode == "career") {
            player.PlayWholeCareer(count);
            std::printf("robot: %s\n", player.CareerFigures().c_str());
        }
        if (mode == "matches") player.PlayCareer(count);
        if (mode == "figures") {
            // The quarter is rounded down: 10 matches give 2 with rash kicks, and fewer than 4
            // give none. The second call gets the whole count, not the rest, and by then the habit
            // from the options must be back.
            player.SetHabit(bots::Habit::Rash);   // at first he loses the ball in every way
            player.PlayCareer(count / 4);
            player.SetHabit(options.habit);
            player.PlayCareer(count);
        }
        if (mode == "cards") {
            player.PlayCareer(count);
            player.EnjoyCards();
            std::printf("robot: %s\n", player.CardFigures().c_str());
        }
        if (mode == "album") player.EndAlbum();
        if (mode == "film") FilmGoals(player, count);
        if (mode == "rewards") {
            player.PlayCareer(count);
            player.EnjoyRewards();
            std::printf("robot: %s\n", player.RewardFigures().c_str());
        }
        if (mode == "computer") MeasureComputer(player, count);
        if (mode == "duels") {
            player.PlayDuels(count);
            std::printf("robot: %s\n", player.DuelFigures().c_str());
        }
        if (mode == "road") player.PlayRoad(count);
        if (mode == "build") player.PlayBuilding();
        if (mode == "minigame") player.PlayMinigame();
        if (mode == "again") player.PlayAgain(count);
        if (mode == "copy") player.PlayAndRestore(count);
        if (mode == "lost") player.LoseAndRegain(count);
        if (mode == "styles") player.PlayBothStyles(count);
        if (mode == "practice") PlayPractice(session, count);
        if (mode == "daily") player.PlayDaily(count);
        if (mode == "legends") player.PlayLegends(count);
        if (mode == "jigsaw") player.PlayJigsaw();
        if (mode == "guild") player.PlayGuild();
        if (mode == "monkey") {
            player.PlayMonkey(count);
            std::printf("robot: %s\n", player.CareerFigures().c_str());
        }
        // Reached only if no branch has thrown.
        isDone = true;
    } catch (const rt::Error& error) {
        // A failed run still goes on to the figures below, which tell how far it came. The picture
        // has to be taken here, while the session still shows the place of the failure. Other
        // kinds of exception are not caught here; they skip the figures and end in main.
        std::printf("robot: FAILED at %.1f s: %s\n", session.Seconds(), error.what());
        session.PictureOfFailure();
    }
    PrintAwards();
    if (options.matchesADay > 0)
        for (const std::string& line : player.TermFigures()) std::printf("robot: %s\n", line.c_str());
    session.meter.Print();
    // Ear, flashes and leaps may each be absent, so they are tested before they are asked to
    // print.
    if (session.ear) session.ear->Print();
    if (session.flashes) session.flashes->Print();
    if (session.leaps) session.leaps->Print();
    if (options.otherStyle)
        std::printf("robot: %s\nrobot: %s\n", player.MenuFigures().c_str(), player.ActivityFigures().c_str());
    if (const std::string levels = player.HardestLevels(); !levels.empty())
        std::printf("robot: hardest levels, with the tries lost: %s\n", levels.c_str());
    for (const std::string& line : session.cutscenes.Told()) std::printf("robot: %s\n", line.c_str());
    // Serves both collections of presses, each of which has a list of seconds for a control. The
    // number in brackets is the length of that list, and the time is its smallest entry, the worst
    // case. The smallest of an empty list is undefined, so a control may be entered only together
    // with a time.
    const auto printUnseen = [](const char* what, const auto& presses) {
        for (const auto& [control, seconds] : presses)
            std::printf("robot: %s: %s (%zu), there for %.1f s\n", what, control.c_str(), seconds.size(),
                        std::ranges::min(seconds));
    };
    printUnseen("pressed unseen, by a second tap", session.hand.pressedUnseen);
    printUnseen("paid for unseen, by tapping on", session.hand.paidUnseen);
    // Each entry is the number of clicks lost on one occasion, 0 if none was. The entries 0, 2, 0,
    // 5 print "2 of 4 times, to 5 clicks at most"; a control with nothing but zeros is left out.
    // Here too an empty list would be undefined.
    for (const auto& [control, lost] : session.hand.unanswered)
        if (const int most = std::ranges::max(lost); most > 0)
            std::printf("robot: no answer: %s, %d of %zu times, to %d clicks at most\n", control.c_str(),
                        static_cast<int>(std::ranges::count_if(lost, [](int one) { return one > 0; })),
                        lost.size(), most);
    // Done after a failure as well, so the tries of a broken run are noted too.
    if (!options.tries.empty()) robot::NoteTries(options.tries, player.TriesByLevel());
    // std::clock counts the processor's time for the whole process, not the time that passed, so
    // waiting adds nothing to it.
    std::printf("robot: %s, %.1f s of the processor\n", player.Figures().c_str(),
                static_cast<double>(std::clock()) / CLOCKS_PER_SEC);
    return isDone && session.Errors() == 0;
}

}   // namespace

// Ends with 0 when all went well, 1 when the run or its figures failed, and 2 when the words were
// wrong, so that a script can tell a bad call from a bad run.
int main(int count, char** words) {
    // Has to come before the first output, as a stream's buffering may not be changed after that.
    std::setvbuf(stdout, nullptr, _IOLBF, 0);   // long runs are watched through files
    // With fewer than three words the mode stays empty. It then matches none of the names below
    // and ends in the usage text, before words[2] is touched.
    const std::string mode = count >= 3 ? words[1] : "";
    robot::Options options;
    int amount = 0;
    // Declared out here because the folder must outlive Run: its file is read once more at the
    // very end. It stays empty unless figures needs a place for its views.
    std::optional<rt::TemporaryFolder> own;
    try {
        // These three take a file's name where the others take a number, so they must return
        // before the check of the modes and before NumberOf.
        if (mode == "unseen") return robot::ListUnseenWindows(words[2]) ? 0 : 1;
        if (mode == "views") return robot::Measures::Tell(words[2]) ? 0 : 1;
        if (mode == "tries") return robot::TellTries(words[2]), 0;
        if (std::ranges::count(modes, mode) == 0) throw rt::Error("what is he to play, and how much of it?");
        amount = NumberOf<int>(words[2]);
        // Replaces the options as a whole. What the modes set for themselves therefore has to
        // follow.
        options = ReadOptions(count, words);
        options.keepsBooks = mode == "career" || mode == "monkey" || mode == "styles" || mode == "album";
        // Relies on keepsBooks from the line above, so the two must stay in this order. A named
        // server rules kills out even in the modes that keep books.
        if (options.kills > 0 && (!options.keepsBooks || !options.server.empty()))
            throw rt::Error("--kills needs a career or a monkey on the game's own server");
        if (mode == "film") {
            // No scene and no save mean that the caller chose no beginning; only then does the
            // mode choose one. The same test guards album, jigsaw and figures below.
            if (options.scene == 0 && options.save.empty()) options.scene = 11;   // the first that offers it
            if (options.drawsEvery == 0) options.drawsEvery = 600;
        }
        if (mode == "album" && options.scene == 0 && options.save.empty()) options.scene = 60;
        if (mode == "jigsaw" && options.scene == 0 && options.save.empty()) options.scene = 50;   // its first
        options.opensPractice = mode == "practice";
        if (mode == "figures") {
            if (options.scene == 0 && options.save.empty()) options.scene = 12;   // behind the lessons
            // The folder is made only when no --views was given. The path is stored in the
            // options, so that Run writes the file and main finds it again afterwards.
            if (options.views.empty()) options.views = own.emplace().path + "/views";
        }
        if (mode == "guild") {
            options.otherStyle = true;
            // Unlike the other modes, this one overrides a --scene that was given.
            options.scene = 20;   // one win before guilds open
        }
    } catch (const rt::Error& error) {
        std::fprintf(stderr, "%s\n%s", error.what(), usage);
        return 2;
    }
    WarmHeap();
    try {
        const bool isDone = Run(mode, amount, options);
        // Asked only for figures, and only after Run has returned, when its session and player are
        // gone. A failed run doesn't prevent it, so the figures are told in that case too.
        const bool holds = mode != "figures" || robot::Measures::Tell(options.views);
        return isDone && holds ? 0 : 1;
    } catch (const std::exception& error) {
        // Takes what Run lets through, such as a std::filesystem error while a film is copied, or
        // a failure while the session is being set up.
        std::printf("robot: FAILED: %s\n", error.what());
        return 1;
    }
}
