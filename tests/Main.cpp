// What every test program runs. One that dies or runs out of time tells in which test, and what its game had
// logged.

#include <dlfcn.h>
#include <execinfo.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>

#include "tests/TestGame.h"

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
extern "C" void __sanitizer_set_death_callback(void (*callback)());
constexpr bool hasSanitizer = true;   // it reports wrong memory itself
#else
static void __sanitizer_set_death_callback(void (*)()) {}
constexpr bool hasSanitizer = false;
#endif

namespace {

char place[256] = "before the first test";

class Follower : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo& test) override { Note("in", test); }
    void OnTestEnd(const testing::TestInfo& test) override { Note("after", test); }
    static void Note(const char* when, const testing::TestInfo& test) {
        std::snprintf(place, sizeof place, "%s %s.%s", when, test.test_suite_name(), test.name());
    }
};

void TellPlace() {
    alarm(5);   // whoever died may hold a lock that this needs
    std::fprintf(stderr, "\nThe test program died %s.\n", place);
    TestGame::TellLog();
}

/// By file and line where binutils are installed, which come with the compiler.
void TellCalls() {
    alarm(30);   // a large program's tables take their time
    void* calls[50];
    const int count = backtrace(calls, std::size(calls));
    Dl_info program{}, found{};
    dladdr(&place, &program);
    char file[32], offsets[std::size(calls)][20];
    const char* words[std::size(calls) + 5] = {"addr2line", "-Cfps", "-e", file};
    std::snprintf(file, sizeof file, "/proc/%d/exe", getpid());
    for (int call = 2, word = 4; call < count; ++call) {   // behind this and `Die`
        if (!dladdr(calls[call], &found) || found.dli_fbase != program.dli_fbase) continue;
        // It returns to behind the call
        const auto offset = static_cast<char*>(calls[call]) - static_cast<char*>(found.dli_fbase) - 1;
        std::snprintf(offsets[call], sizeof offsets[call], "%tx", offset);
        words[word++] = offsets[call];
    }
    const pid_t reader = fork();
    if (reader == 0) {
        dup2(STDERR_FILENO, STDOUT_FILENO);
        execvp(words[0], const_cast<char**>(words));
        _exit(1);
    }
    int end = 1;
    if (reader < 0 || waitpid(reader, &end, 0) < 0 || end != 0)
        backtrace_symbols_fd(calls, count, STDERR_FILENO);
}

void Die(int signal) {
    std::signal(signal, SIG_DFL);
    TellPlace();
    TellCalls();
    std::raise(signal);
}

void HandleDeath() {
    static char stack[256 * 1024];   // the program's own may be full
    const stack_t other{.ss_sp = stack, .ss_flags = 0, .ss_size = sizeof stack};
    sigaltstack(&other, nullptr);
    void* call;
    backtrace(&call, 1);   // the first time loads a library, which no dying program should
    struct sigaction action {};
    action.sa_handler = Die;
    action.sa_flags = SA_ONSTACK;
    for (const int signal : {SIGABRT, SIGTERM}) sigaction(signal, &action, nullptr);
    if (hasSanitizer) return __sanitizer_set_death_callback(TellPlace);
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL}) sigaction(signal, &action, nullptr);
}

}   // namespace

int main(int count, char** words) {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);   // whoever dies loses no line
    testing::InitGoogleTest(&count, words);
    testing::UnitTest::GetInstance()->listeners().Append(new Follower);
    HandleDeath();
    return RUN_ALL_TESTS();
}
