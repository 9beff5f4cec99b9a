// Two games duel each other through the program `server`, on the loopback and in real time: about four
// minutes.
//
//     duelkill [FOLDER FOR PICTURES]
//
// The first duel is played to its end, and both must be told the same. In the second one game is killed: the
// other shows its result once, and of the killed one's next two starts only the first tells of the loss.

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <functional>

#include "game/duel/PvpNet.h"
#include "game/protocol/message.pb.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Error.h"
#include "runtime/scene/Frame.h"
#include "tools/robot/Player.h"

namespace {

namespace fs = std::filesystem;

using robot::Demand;

/// In a process of its own, which ends with this one.
pid_t Launch(const std::string& name, const std::function<void()>& work) {
    // Text still in the buffer would be copied by fork and printed by both processes.
    std::fflush(stdout);
    const pid_t child = fork();
    Demand(child >= 0, "no further process");
    if (child > 0) return child;
    // The kernel kills the child when its parent ends, and this holds through execl too, so no
    // server or game is left running if Prove fails.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    // The child must end in here: returning or throwing would carry it on through the caller's
    // code. std::exit also leaves main's locals undestroyed, among them the TemporaryFolder that
    // all processes share.
    try {
        work();
    } catch (const std::exception& error) {
        std::printf("%s: FAILED: %s\n", name.c_str(), error.what());
        std::exit(1);
    }
    std::exit(0);
}

// The raw status is 0 only for a child that ended by itself with code 0: std::exit(1) gives 256,
// and death by SIGKILL gives 9.
int StatusOf(pid_t child) {
    int status = 0;
    waitpid(child, &status, 0);
    return status;
}

/// What it prints becomes the players' `server.json`.
pid_t StartServer(const std::string& folder, const std::string& addressFile) {
    const std::string program = fs::read_symlink("/proc/self/exe").replace_filename("server");
    int ends[2];
    Demand(pipe(ends) == 0, "no pipe");
    const pid_t server = Launch("server", [&] {
        dup2(ends[1], STDOUT_FILENO);
        execl(program.c_str(), "server", "--folder", folder.c_str(), "--port", "0", "--web-port", "0",
              nullptr);
        throw rt::Error("cannot start " + program);
    });
    // Were this end still open here, the read below would not see the end of the pipe, and would
    // wait for ever if the server died without printing a line.
    close(ends[1]);
    std::ofstream address(addressFile);
    // Blocks until the server has printed its first line; the file is closed on return, so the
    // address is complete before a game is launched.
    for (char letter = 0; read(ends[0], &letter, 1) == 1 && letter != '\n';) address << letter;
    return server;
}

/// One start of a game, and how often it has shown what may be shown only once.
struct Game {
    // Watches from before the way into the lobby, so a notice shown on that way is counted too.
    // The callback keeps `this`, so a Game must stay in place while frames run.
    explicit Game(const robot::Options& options) : session(options), player(session) {
        rt::Frame::On(rt::Step::EndOfFrame, [this] {
            const std::string now = robot::WindowName();
            // A window that stays open for 100 frames counts once.
            if (std::exchange(window, now) == now) return;
            notices += now == "Win_AlertBox";
            if (now != "DebriefingPvP") return;
            results.push_back(*PvpNet::Session().Result);
        });
        player.EnterDuelLobby();
    }

    std::string window;
    int notices = 0;
    std::vector<Srv::PvpMatchResult> results;
    robot::Session session;
    robot::Player player;
};

void PlayToTheEnd(Game& game, const std::string& scoreFile) {
    game.player.PlayDuel(true);
    Demand(game.results.size() == 1, "one result");
    const Srv::PvpMatchResult& result = game.results[0];
    Demand(!result.opponent_is_bot() && result.reason() == Srv::PVP_END_NORMAL, "a whole duel with a person");
    std::ofstream(scoreFile) << result.my_score() << ' ' << result.opponent_score();
}

void Prove(const std::string& folder, const std::string& pictures) {
    const std::string address = folder + "/server.json";
    // All starts of one name share a save, which is how a later start of the killed game takes up
    // its career.
    const auto optionsOf = [&](const std::string& name, const std::string& start) {
        return robot::Options{.seed = name == "stays" ? 1u : 2u,
                              .save = folder + "/" + name,
                              .server = address,
                              .pictures = pictures.empty() ? "" : pictures + "/" + name + "_" + start,
                              .habit = bots::Habit::Plain};
    };
    for (const char* name : {"stays", "dies"}) {   // quickly, on a wire
        robot::Options options = optionsOf(name, "career");
        options.server = options.pictures = "";
        options.scene = 17;
        // Building the Game is the whole work, since its constructor goes as far as the duel
        // lobby. StatusOf waits, so both careers are done before the server starts.
        Demand(StatusOf(Launch(name, [&] { Game{options}; })) == 0, "a career that has reached the duels");
    }
    const pid_t server = StartServer(folder + "/server", address);

    const pid_t stays = Launch("stays", [&] {
        Game game(optionsOf("stays", "1"));
        PlayToTheEnd(game, folder + "/stays.score");
        game.player.PlayDuel(true);
        game.session.hand.Wait(5);
        Demand(game.results.size() == 2 && game.notices == 0, "one more result, and nothing else");
        Demand(game.results[1].result() == Srv::PVP_RESULT_WIN &&
                   game.results[1].reason() == Srv::PVP_END_DISCONNECT,
               "he wins, for the other is gone");
        std::puts("stays: has shown his win once");
    });
    const pid_t dies = Launch("dies", [&] {
        Game game(optionsOf("dies", "1"));
        PlayToTheEnd(game, folder + "/dies.score");
        // Added after the first duel, so that one is left whole. SIGKILL cannot be caught: from
        // then on the process can neither save nor send anything.
        rt::Frame::On(rt::Step::EndOfFrame, [] {
            if (PvpNet::Session().MyPublicScore > 0 && PvpNet::Session().OpponentPublicScore > 0)
                raise(SIGKILL);
        });
        game.player.PlayDuel(true);
    });
    const int death = StatusOf(dies);
    Demand(WIFSIGNALED(death) && WTERMSIG(death) == SIGKILL, "one is killed in play");
    Demand(StatusOf(stays) == 0, "the other plays on");

    std::pair<int, int> his, hers;
    std::ifstream(folder + "/stays.score") >> his.first >> his.second;
    // Read the other way round: 3 2 in one file and 2 3 in the other both give 3-2. A file that
    // cannot be opened leaves zeros, which fail the check below.
    std::ifstream(folder + "/dies.score") >> hers.second >> hers.first;
    std::printf("the first duel ended %d-%d\n", his.first, his.second);
    Demand(his == hers && his.first > 0 && his.second > 0, "both have scored, and are told the same");

    for (const int start : {2, 3}) {
        const pid_t again = Launch("dies", [&] {
            Game game(optionsOf("dies", std::to_string(start)));
            game.session.hand.Wait(3);
            std::printf("dies: start %d has told of %d lost duels\n", start, game.notices);
            Demand(game.notices == (start == 2) && game.results.empty(), "only the next start tells of it");
            // One loss for the killed duel, and one more if the first was lost too: after 3-2 for
            // the other game it must be 2, after 2-3 or a draw 1, and the same in both starts.
            Demand(PvpNet::MyStats() && PvpNet::MyStats()->total_losses() == 1 + (his.first > his.second),
                   "the ladder has counted it once");
        });
        Demand(StatusOf(again) == 0, "the killed game starts again");
    }
    // Dying of the signal would give status 15, so the server has to catch it and exit with 0.
    kill(server, SIGTERM);
    Demand(StatusOf(server) == 0, "the server ends cleanly");
}

}   // namespace

int main(int count, char** words) {
    const rt::TemporaryFolder folder;
    bool isProved = false;
    try {
        Prove(folder.path, count > 1 ? words[1] : "");
        isProved = true;
        std::puts("duelkill: all is as it should be");
    } catch (const std::exception& error) {
        std::printf("duelkill: FAILED: %s\n", error.what());
    }
    return !isProved;
}
