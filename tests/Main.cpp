// What every test program runs. One that dies or runs out of time tells in which test, and what its game had
// logged.

#include <execinfo.h>
#include <gtest/gtest.h>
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

void Die(int signal) {
    TellPlace();
    void* calls[50];
    backtrace_symbols_fd(calls, backtrace(calls, std::size(calls)), STDERR_FILENO);
    std::raise(signal);   // now it ends the program
}

void HandleDeath() {
    static char stack[256 * 1024];   // the program's own may be full
    const stack_t other{.ss_sp = stack, .ss_flags = 0, .ss_size = sizeof stack};
    sigaltstack(&other, nullptr);
    void* call;
    backtrace(&call, 1);   // the first time loads a library, which no dying program should
    struct sigaction action {};
    action.sa_handler = Die;
    action.sa_flags = SA_ONSTACK | static_cast<int>(SA_RESETHAND);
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
