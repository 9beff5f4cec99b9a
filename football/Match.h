#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "football/link/Setup.h"
#include "football/world/State.h"

namespace football {

/// One level, without threads or messages. The C interface, the watch tool, the benchmark and the tests all
/// play through it; frames are made from `Now` and `Settings`. Between `Start` and the next `Start` nothing
/// allocates.
class Match {
public:
    Match();
    ~Match();
    Match(const Match&) = delete;
    Match& operator=(const Match&) = delete;

    void Start(Setup setup);
    void Stop();

    /// One frame, if the phase allows it: false when there is none (idle, or halted at a question).
    bool Step();

    /// What came of the last `Step` or command, to be sent after its frame.
    std::span<const Report> Events() const {
        return {state.play.reports.data(), static_cast<std::size_t>(state.play.reportCount)};
    }

    /// For the open question, or a keeper's dive. Ignored when it fits neither.
    void Answer(const Reply& reply);

    // The game's other commands. Their replies are in `Events`.
    void Replay();                 // back to the last answered question, same answer, same outcome
    void Retry(int answersBack);   // back to that question, which is asked again
    void EndNow(bool won);
    void AskSoon();      // as soon as a man of team 0 has the ball
    void StartTaker();   // penalty save
    void Celebrate(std::span<const float> numbers);
    void SkipCutscene();
    void PlaceBall(Vec3 position);   // at rest
    void SetProperty(int player, int property, float level);
    void SetKey(std::string_view key, std::string_view value);
    void SetShot(std::span<const float> numbers);

    const State& Now() const { return state; }   // phase, question and result are in `play`
    const Setup& Settings() const { return setup; }

    /// A snapshot is a copy of the state. Settings stay as they are.
    void Save(State& into) const { into = state; }
    void Restore(const State& from);

private:
    struct Answered {
        State before;   // halted at the question
        Reply reply;
    };

    void Tidy();   // forgets what the last step told
    void Remember(const Reply& reply);
    void CarryOut(const Reply& reply);

    Setup setup;
    State state;
    std::vector<Answered> answered;   // oldest first; reserved at start
    uint64_t retries = 0;
    State firstFrame;   // for levels lost before any question
};

}   // namespace football
