/*
 * Samples the call stack of one thread through a signal that its processor time raises, and
 * condenses the stacks into one line of text. The handler may interrupt the thread anywhere, so it
 * stores raw addresses in a fixed buffer; names are looked up later, in `TellMost`. The buffer and
 * its count are shared by the whole program, so two live samplers would mix their samples.
 */
#include "tools/robot/CallSampler.h"

#include <dlfcn.h>
#include <execinfo.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <csignal>
#include <ctime>
#include <map>

#include "runtime/core/Delegate.h"
#include "runtime/core/Format.h"

/// A driver announces the shaders that it builds, and to walk the calls of one takes memory, which no signal
/// may: this program doesn't hear of them.
extern "C" {
void __register_frame(void*) {}
void __deregister_frame(void*) {}
}

namespace robot {

namespace {

struct Sample {
    std::array<void*, 96> calls;
    int depth;
};
// At one sample a millisecond this holds a second of processor time since `Begin`; later samples
// are dropped.
std::array<Sample, 1000> samples;
volatile sig_atomic_t sampleCount = 0;

void TakeSample(int) {
    if (sampleCount == std::ssize(samples)) return;
    // The interrupted code may be about to read `errno`, which `backtrace` can change.
    const int error = errno;
    Sample& sample = samples[sampleCount];
    sample.depth = backtrace(sample.calls.data(), std::ssize(sample.calls));
    // Raised last, so that the count covers finished samples when `Seen` is interrupted in its
    // loop.
    sampleCount = sampleCount + 1;
    errno = error;
}

/// A function of the program, or the library that it has called.
std::string NameOf(void* call) {
    static const int ours = 0;
    Dl_info program{}, found{};
    if (!dladdr(&ours, &program) || !dladdr(call, &found)) return "";
    if (found.dli_fbase != program.dli_fbase)
        return std::string(found.dli_fname).substr(std::string_view(found.dli_fname).rfind('/') + 1);
    const std::string inside = rt::detail::ClassNameOf(call), name = rt::detail::MethodNameOf(call);
    return inside.empty() ? name : inside + "::" + name;
}

/// From the frame's first call on.
std::vector<std::string> WayOf(const CallSampler::Calls& calls) {
    static std::map<void*, std::string> known;
    std::vector<std::string> way;
    for (size_t call = calls.size(); call-- > 0;) {
        const auto [place, isNew] = known.try_emplace(calls[call]);
        if (isNew) place->second = NameOf(calls[call]);
        const std::string& name = place->second;
        // Drops what lies outside the frame, so that the ways of different samples line up by
        // depth.
        if (name == "rt::Frame::Run") way.clear();
        if (!name.empty() && (way.empty() || way.back() != name)) way.push_back(name);
    }
    return way;
}

}   // namespace

CallSampler::CallSampler() {
    void* call;
    backtrace(&call, 1);   // the first time loads a library, which no signal may
    struct sigaction action {};
    action.sa_handler = TakeSample;
    action.sa_flags = SA_RESTART;
    sigaction(SIGPROF, &action, nullptr);
    sigevent event{};
    event.sigev_notify = SIGEV_THREAD_ID;
    event.sigev_signo = SIGPROF;
    event._sigev_un._tid = gettid();
    timer_create(CLOCK_THREAD_CPUTIME_ID, &event, &timer);
    const itimerspec everyMillisecond{{0, 1'000'000}, {0, 1'000'000}};
    timer_settime(timer, 0, &everyMillisecond, nullptr);
}

CallSampler::~CallSampler() {
    // The handler stays installed: a signal still pending would otherwise end the process, as is
    // the default for SIGPROF.
    timer_delete(timer);
}

void CallSampler::Begin() {
    sampleCount = 0;
}

std::vector<CallSampler::Calls> CallSampler::Seen() const {
    std::vector<Calls> seen;
    for (int index = 0; index < sampleCount; ++index)
        seen.emplace_back(samples[index].calls.begin(), samples[index].calls.begin() + samples[index].depth);
    return seen;
}

std::string CallSampler::TellMost(const std::vector<Calls>& seen) {
    std::vector<std::vector<std::string>> ways;
    for (const Calls& calls : seen) ways.push_back(WayOf(calls));
    std::string told;
    for (size_t depth = 0;; ++depth) {
        std::map<std::string, size_t> next;
        for (const auto& way : ways)
            if (way.size() > depth) ++next[way[depth]];
        const auto most = std::ranges::max_element(next, {}, [](const auto& call) { return call.second; });
        if (most == next.end()) return told;
        // Shares are of all samples, not of those still on the way. Of 10 samples, 10 in A, 6 of
        // them in B, then 3 in C, 2 in D and 1 in E give "A > B, 30 % C, 20 % D": C has less than
        // half, and E no more than an eighth.
        if (most->second * 2 < seen.size()) {
            for (const auto& [name, count] : next)
                if (count * 8 > seen.size())
                    told += rt::Format(", {0} % {1}", 100 * count / seen.size(), name);
            return told;
        }
        told += (told.empty() ? "" : " > ") + most->first;
        std::erase_if(ways,
                      [&](const auto& way) { return way.size() <= depth || way[depth] != most->first; });
    }
}

}   // namespace robot
