// Kills the whole game again and again, wherever it is: while it starts, makes the hero, wins, pays or saves.
//
//     gamekill [kills = 100] [seed = 1] [folder of a career, which is kept]
//     gamekill goals [kills = 50] [seed = 1] [folder]
//
// The second strikes 0.3 to 2 s after the ball of a deciding goal is seen in the net, and lets the game run
// as a player's does from that goal on. Each of these wins must be there.
//
// A robot plays on from what each kill has left, now and then in the other style and a day later, and mostly
// on a slow disk. Every start must come up, and its books must go on from there: nothing is lost but what the
// disk was still writing and the second before, and nothing is paid twice.

#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <new>
#include <optional>
#include <span>
#include <thread>
#include <utility>

#include "game/foundation/AppState.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/scene/Match.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveFile.h"
#include "game/net/save/SaveWriter.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/LockStep.h"
#include "runtime/core/Random.h"
#include "runtime/scene/Frame.h"
#include "tools/robot/Player.h"

namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr double longestUnsaved = 1;                    // s
constexpr int longestFlush = 150;                       // ms, of the slow disk
constexpr auto longestStart = 60s, longestLull = 20s;   // between two entries of the books
constexpr auto longestMatch = 600s;

/// What a life has come to. It lies in shared memory and so outlives the life.
struct Diary {
    struct Entry {
        robot::Balance balance;
        double seconds = 0;
    };
    std::array<Entry, 4096> entries;
    std::atomic<int> count = 0;
    std::atomic<double> seconds = 0;   // of game time, without those in which the disk was at work
    // The last entry of the life before and what its kill has left, when that was no entry yet
    std::optional<std::pair<robot::Balance, robot::Balance>> unfinished;
    std::atomic<bool> isDiskAtWork = false;
    std::atomic<int> beforeGoal = -1;   // the last entry before the deciding goal was seen
    std::atomic<bool> isCareerMatch = false;
    std::array<char, 500> fault = {};
};

std::chrono::milliseconds flushTime{0};
bool strikesAtGoals = false;

/// From the deciding goal on, frames take their time and wait for no thread.
void LiveForReal(Diary& diary) {
    const PZ::Match* match = PZ::Match::GetMatch();
    if (!match || !match->gameView || !match->gameView->IsDecided() || !match->remoteMatch) return;
    rt::LockStep::SetOn(false);
    std::this_thread::sleep_for(16ms);
    diary.isCareerMatch = !PZ::CurrentMode().DailyLevels();
    if (match->remoteMatch->goalScored && diary.beforeGoal < 0) diary.beforeGoal = diary.count - 1;
}

void Live(Diary& diary, const robot::Options& options) {
    robot::Session session(options);
    rt::Frame::On(rt::Step::EndOfFrame, [&] {
        if (strikesAtGoals) LiveForReal(diary);
        diary.seconds = session.IdleDiskSeconds();
        diary.isDiskAtWork = SaveWriter::IsOneBusy();
        if (!PZ::AppState::Instance().GameReady) return;
        const robot::Balance now = robot::Balance::Of(PlayerSetting::setting());
        if (const auto step = std::exchange(diary.unfinished, std::nullopt)) {
            robot::Books books;
            books.Enter(step->first, 0, true);
            books.Enter(step->second, 0, true);
        }
        const int count = diary.count;
        if (count > 0 && diary.entries[count - 1].balance == now) return;
        if (count == std::ssize(diary.entries)) throw rt::Error("a life is too long for its diary");
        diary.entries[count] = {now, session.IdleDiskSeconds()};
        diary.count = count + 1;
    });
    robot::Player(session).PlayWholeCareer(1000);
}

/// In a process of its own, which ends with this one.
pid_t Begin(Diary& diary, const robot::Options& options) {
    std::fflush(stdout);
    const pid_t life = fork();
    if (life != 0) return life;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    try {
        Live(diary, options);
        std::_Exit(0);
    } catch (const std::exception& error) {
        std::snprintf(diary.fault.data(), diary.fault.size(), "%s", error.what());
        std::_Exit(1);
    }
}

/// A third of the lives end while they start, a third soon after something has been booked.
void WaitForTheMoment(const Diary& diary, rt::Random& chance) {
    const auto pause = [&](int most) {
        std::this_thread::sleep_for(std::chrono::milliseconds(chance.Int(0, most)));
    };
    const auto waitFor = [&](int count, Clock::duration longest) {
        for (const auto end = Clock::now() + longest; diary.count < count && !diary.fault[0];)
            if (std::this_thread::sleep_for(200us); Clock::now() > end) return false;
        return true;
    };
    if (strikesAtGoals) {
        for (const auto end = Clock::now() + longestMatch; diary.beforeGoal < 0 && !diary.fault[0];)
            if (std::this_thread::sleep_for(200us); Clock::now() > end) throw rt::Error("nobody scores");
        return std::this_thread::sleep_for(std::chrono::milliseconds(chance.Int(300, 2000)));
    }
    const int kind = chance.Int(0, 3);
    if (kind == 0) return pause(400);
    if (!waitFor(1, longestStart)) throw rt::Error("the game does not come up");
    pause(3000);
    if (kind == 1) return;
    waitFor(diary.count + 1, longestLull);
    pause(30);
}

class Torture {
public:
    Torture(std::string folder, unsigned seed) : folder(std::move(folder)), chance(seed) {}

    void KillOnce() {
        void* shared =
            mmap(nullptr, sizeof(Diary), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        if (shared == MAP_FAILED) throw rt::Error("no shared memory");
        Diary& diary = *new (shared) Diary{.unfinished = std::exchange(unfinished, std::nullopt)};
        day += chance.Int(0, 2);
        flushTime = std::chrono::milliseconds(chance.Int(0, longestFlush));
        const pid_t life = Begin(diary, {.seed = static_cast<unsigned>(chance.Int(1, 1 << 30)),
                                         .save = folder,
                                         .firstDay = day,
                                         .otherStyle = chance.Int(0, 4) == 0,
                                         .keepsBooks = true,
                                         .isMortal = true});
        if (life < 0) throw rt::Error("no further process");
        WaitForTheMoment(diary, chance);
        kill(life, SIGKILL);
        int status = 0;
        waitpid(life, &status, 0);
        if (WIFEXITED(status)) throw rt::Error(diary.fault[0] ? diary.fault.data() : "the career is over");
        Compare(diary);
        if (strikesAtGoals) CheckWin(diary);
        duringStart += diary.count == 0;
        duringWrite += diary.isDiskAtWork;
        munmap(shared, sizeof(Diary));
    }

    std::string Figures() const {
        return rt::Format(
            "{0} of them during a start, {1} while the disk wrote and {2} in a frame that had been saved; "
            "{3} "
            "entries in the books, which end with: {4}",
            duringStart, duringWrite, steps, entries, robot::Balance{}.ChangesTo(left));
    }

private:
    /// What lies on the disk must have been so within the last second, or follow from the last entry: the
    /// kill may have come within a frame that had just been saved. The next life checks that; it knows the
    /// tables.
    void Compare(const Diary& diary) {
        const auto lived = std::span(diary.entries).first(diary.count);
        const robot::Balance before =
            std::exchange(left, robot::Balance::OnDisk({.folder = folder + "/data"}));
        const double recent = diary.seconds - longestUnsaved;
        double until = diary.seconds;
        bool wasSo = false;
        for (auto entry = lived.rbegin(); entry != lived.rend() && until >= recent; ++entry) {
            wasSo |= entry->balance == left;
            until = entry->seconds;
        }
        wasSo |= until >= recent && before == left;
        unfinished = diary.unfinished;   // it may have died before it could look
        if (!wasSo) unfinished.emplace(lived.empty() ? before : lived.back().balance, left);
        steps += !wasSo;
        entries += diary.count;
    }

    /// On the disk lies what the books held when the ball had been seen in the net, or later.
    void CheckWin(const Diary& diary) const {
        const robot::Balance& before = diary.entries[diary.beforeGoal].balance;
        const auto since = std::span(diary.entries).first(diary.count).subspan(diary.beforeGoal + 1);
        std::printf("%s\n", before.ChangesTo(left).c_str());
        const bool mayPayNothing = since.empty() && !diary.isCareerMatch && left == before;   // no coin taken
        if (!mayPayNothing && std::ranges::count(since, left, &Diary::Entry::balance) == 0)
            throw rt::Error("a match that was won on the screen is not on the disk");
    }

    const std::string folder;
    rt::Random chance;
    robot::Balance left = robot::Balance::OnDisk({.folder = folder + "/data"});
    std::optional<std::pair<robot::Balance, robot::Balance>> unfinished;
    int day = 0, duringStart = 0, duringWrite = 0, steps = 0, entries = 0;
};

}   // namespace

/// In place of the system library's: every file of the game is flushed by it.
extern "C" int fsync(int file) {
    std::this_thread::sleep_for(flushTime);
    return static_cast<int>(syscall(SYS_fsync, file));
}

int main(int count, char** words) {
    strikesAtGoals = count > 1 && words[1] == std::string_view("goals");
    if (strikesAtGoals) --count, ++words;
    const int kills = count > 1 ? std::atoi(words[1]) : strikesAtGoals ? 50 : 100;
    const unsigned seed = count > 2 ? static_cast<unsigned>(std::atoi(words[2])) : 1;
    std::optional<rt::TemporaryFolder> own;
    Torture torture(count > 3 ? words[3] : own.emplace().path, seed);
    int done = 0;
    bool isWell = true;
    try {
        for (; done < kills; ++done) torture.KillOnce();
    } catch (const std::exception& error) {
        std::printf("gamekill: FAILED in life %d: %s\n", done + 1, error.what());
        isWell = false;
    }
    std::printf("gamekill: %d kills, %s\n", done, torture.Figures().c_str());
    return !isWell;
}
