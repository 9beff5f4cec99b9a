/*
 * Plays the outside services from a script: each operation has a list of answers, taken in turn.
 * Ask queues its answers with a due time, and Deliver runs at the end of each frame's work to give
 * those that are due, on the spot, through the worker thread or by way of a sheet. AskNow skips
 * the queue and returns at once. Both draw on the state in `outside`, where the calls are also
 * remembered.
 */
#include "runtime/services/Script.h"

#include <algorithm>
#include <condition_variable>
#include <fstream>
#include <thread>

#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Delegate.h"
#include "runtime/core/Error.h"
#include "runtime/core/LockStep.h"
#include "runtime/core/Locked.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Frame.h"
#include "runtime/services/PlayScript.h"
#include "runtime/services/ScriptReader.h"

namespace rt {

namespace {

constexpr size_t mostCalls = 20000;   // some are made in every frame; the oldest are forgotten

// One answer on its way, with its own copy of the reply; `details` is filled for sheets only.
struct Due {
    double time;
    TimedAnswer answer;
    ServiceReply reply;
    std::string details;

    bool IsSheet() const { return answer.answer.result == "sheet" || answer.answer.result == "strip"; }
    // An error in a listener is logged here so that the remaining answers are still given. On the
    // worker thread an escaping exception would end the program.
    void Give() const {
        try {
            if (reply) reply(answer.answer);
        } catch (...) {
            detail::LogListenerError();
        }
    }
};

/// The thread on which some services answer. It starts with the first such answer.
class Worker {
public:
    // Tells the thread to finish; the jthread member then joins it. Answers that it has not yet
    // taken are dropped.
    ~Worker() {
        work.Lock()->isOver = true;
        changed.notify_all();
    }
    void Add(Due due) {
        if (!thread.joinable()) thread = std::jthread([this] { Run(); });
        work.Lock()->due.push_back(std::move(due));
        changed.notify_all();
    }
    // An empty queue is not enough, because the thread empties it before it gives the answers;
    // `isBusy` covers that time. A reply on the worker must not call this, as it would wait for
    // itself.
    void Settle() {
        auto access = work.Lock();
        access.Wait(changed, [&] { return access->due.empty() && !access->isBusy; });
    }

private:
    void Run() {
        for (;;) {
            std::vector<Due> taken;
            {
                auto access = work.Lock();
                access->isBusy = false;
                changed.notify_all();
                access.Wait(changed, [&] { return access->isOver || !access->due.empty(); });
                if (access->isOver) return;
                // The whole batch is taken and the lock released before the replies run, so Add is
                // not held up by a slow one.
                taken = std::exchange(access->due, {});
                access->isBusy = true;
            }
            for (const Due& due : taken) due.Give();
        }
    }

    struct Work {
        std::vector<Due> due;
        bool isBusy = false;
        bool isOver = false;
    };
    Locked<Work> work;
    std::condition_variable changed;
    std::jthread thread;   // last: ends before what it uses
};

struct OutsideWorld {
    OutsideWorld();
    void Change(Operations changed) {
        for (auto& [name, operation] : changed) operations[name] = std::move(operation);
    }
    /// Records the call and takes its next answers.
    Answers Next(std::string_view operation, std::string_view details);
    void Deliver();
    void ShowSheet(const Due& due) const;

    std::function<void(ServiceSheet)> showSheet;
    Operations operations;
    std::vector<ServiceScript::Call> calls;
    std::ofstream record;
    std::vector<Due> waiting;
    Worker worker;
};
Static<OutsideWorld> outside;

// Three layers, the later replacing the earlier one operation at a time: plain answers, sheets,
// then the player's own "services.txt". If that file does not parse, Change is never reached and
// the first two layers stay whole.
OutsideWorld::OutsideWorld() : operations(ReadScript(playScript, "play script")) {
    Change(ReadScript(playSheets, "play sheets"));
    const std::string own = Folders::Config() + "/services.txt";
    try {
        if (const auto text = Files::Read(own)) Change(ReadScript(*text, own));
    } catch (const DataError& error) {
        Log::Error("{0}", error.what());
    }
    Frame::On(Step::FinishedWork, [this] { Deliver(); });
    LockStep::AddWorker([this] { worker.Settle(); });
}

Answers OutsideWorld::Next(std::string_view operation, std::string_view details) {
    // Half are dropped in one go, from 20000 down to 10000, so the costly shift does not happen on
    // every call.
    if (calls.size() >= mostCalls) calls.erase(calls.begin(), calls.begin() + mostCalls / 2);
    calls.push_back({std::string(operation), std::string(details)});
    const auto found = operations.find(operation);
    if (found == operations.end()) {
        Log::Warning("the service script has no answer to {0}", operation);
        return {};
    }
    Operation& answered = found->second;
    // The last entry repeats for ever: with two entries the calls take 0, 1, 1, 1. An operation
    // needs at least one, since size() - 1 would wrap around on none.
    const size_t place = std::min(answered.next++, answered.calls.size() - 1);
    return answered.calls[place];
}

void OutsideWorld::Deliver() {
    const double now = Clock::RealTime();
    const auto later = std::stable_partition(waiting.begin(), waiting.end(),
                                             [now](const Due& due) { return due.time <= now; });
    // The due answers leave `waiting` before any is given, because a reply may call Ask and push
    // to that list. What it asks comes in a later delivery at the earliest, even without a delay.
    std::vector<Due> due(std::make_move_iterator(waiting.begin()), std::make_move_iterator(later));
    waiting.erase(waiting.begin(), later);
    // Answers due in the same frame go by time, not by order of asking: one for 0.2 precedes one
    // for 0.5. Equal times keep their order.
    std::stable_sort(due.begin(), due.end(), [](const Due& a, const Due& b) { return a.time < b.time; });
    for (Due& each : due) {
        // Sheets are tested first, so one marked for the worker is still shown from here.
        if (each.IsSheet())
            ShowSheet(each);
        else if (each.answer.isFromWorker)
            worker.Add(std::move(each));
        else
            each.Give();
    }
}

void OutsideWorld::ShowSheet(const Due& due) const {
    const ServiceAnswer& line = due.answer.answer;
    ServiceSheet sheet{.title = line.Text("title"),
                       .words = line.Text("words"),
                       .value = due.details,
                       .seconds = line.Number("seconds"),
                       .isQuestion = !line.Text("no").empty(),
                       .isStrip = line.result == "strip"};
    // The choice picks the result from the line: "yes=paid no=cancelled" replies "paid" or
    // "cancelled". Without a matching word nothing is sent. The values are gone after the first
    // call, so a second one on the same object sends nothing.
    sheet.answer = [chosen = due](bool isYes) mutable {
        chosen.answer.answer = {chosen.answer.answer.Text(isYes ? "yes" : "no")};
        if (!chosen.answer.answer.result.empty()) chosen.Give();
    };
    // With nobody to show it, the sheet is answered immediately: a question with "no", any other
    // with "yes".
    showSheet ? showSheet(std::move(sheet)) : sheet.answer(!sheet.isQuestion);
}

}   // namespace

std::string ServiceAnswer::Text(std::string_view name, std::string_view missing) const {
    for (const auto& [key, value] : values)
        if (key == name) return value;
    return std::string(missing);
}

int ServiceAnswer::Int(std::string_view name, int missing) const {
    int value = 0;
    return TryParse(Text(name), value) ? value : missing;
}

double ServiceAnswer::Number(std::string_view name, double missing) const {
    double value = 0;
    return TryParse(Text(name), value) ? value : missing;
}

// Replaces the whole script, while Change leaves the operations it does not name. Answers already
// queued by either script are still delivered.
void ServiceScript::Read(std::string_view text, std::string_view file) {
    outside->operations = ReadScript(text, file);
}
void ServiceScript::Change(std::string_view text) {
    outside->Change(ReadScript(text, "script"));
}

// Every answer is queued, so no reply runs before this returns. One call can reply several times,
// and each delay counts from here: delays of 1 and 1.2 arrive about 0.2 seconds apart.
void ServiceScript::Ask(std::string_view operation, std::string_view details, ServiceReply reply) {
    Answers answers = outside->Next(operation, details);
    if (outside->record.is_open()) outside->record << operation << ' ' << details << '\n' << std::flush;
    for (TimedAnswer& answer : answers) {
        const double time = Clock::RealTime() + answer.delay;
        Due due{time, std::move(answer), reply};
        if (due.IsSheet()) due.details = details;
        // Without a reply there is nobody to tell, but a sheet must still reach the screen.
        if (reply || due.IsSheet()) outside->waiting.push_back(std::move(due));
    }
}

void ServiceScript::UseSheets(std::function<void(ServiceSheet)> show) {
    outside->showSheet = std::move(show);
}

// Takes the first answer only and ignores its delay and thread. It moves the script on just as Ask
// does, but writes nothing to the record file.
ServiceAnswer ServiceScript::AskNow(std::string_view operation, std::string_view details) {
    const Answers answers = outside->Next(operation, details);
    return answers.empty() ? ServiceAnswer{} : answers.front().answer;
}

// The list grows and is trimmed with later calls, so iterators into it should not be kept.
const std::vector<ServiceScript::Call>& ServiceScript::Calls() {
    return outside->calls;
}

// Counts the remembered calls only; those already trimmed are missing from the number.
int ServiceScript::Count(std::string_view operation) {
    return int(std::count_if(outside->calls.begin(), outside->calls.end(),
                             [&](const Call& call) { return call.operation == operation; }));
}

void ServiceScript::RecordTo(const std::string& path) {
    outside->record.open(path);
}
void ServiceScript::Settle() {
    outside->worker.Settle();
}

}   // namespace rt
