#pragma once

#include <string>
#include <vector>

namespace robot {

/// Looks each millisecond of its processor time where the thread is that made it. One at a time.
class CallSampler {
public:
    using Calls = std::vector<void*>;   // the innermost first

    CallSampler();
    ~CallSampler();
    CallSampler(const CallSampler&) = delete;

    void Begin();
    std::vector<Calls> Seen() const;   // since then

    /// "A > B > C": the way to the last call that took at least half of the time, and the largest parts of
    /// that.
    static std::string TellMost(const std::vector<Calls>& seen);

private:
    void* timer = nullptr;
};

}   // namespace robot
