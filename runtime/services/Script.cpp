#include "runtime/services/Script.h"

#include <algorithm>
#include <condition_variable>
#include <fstream>
#include <map>
#include <thread>

#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Delegate.h"
#include "runtime/core/Error.h"
#include "runtime/core/Locked.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Frame.h"
#include "runtime/services/PlayScript.h"

namespace rt {

namespace {

constexpr size_t mostCalls = 20000;   // some are made in every frame; the oldest are forgotten

struct TimedAnswer {
    ServiceAnswer answer;
    double delay = 0;
    bool isFromWorker = false;
};
/// What one call brings; empty = silence.
using Answers = std::vector<TimedAnswer>;

struct Operation {
    std::vector<Answers> calls;
    size_t next = 0;
};

/// Reads one line: `ads.show: opened; paid micros=1200 after 0.2 worker`.
class LineReader {
public:
    LineReader(std::string_view line, std::string_view file, size_t row) : rest(line), file(file), row(row) {}

    std::string Name() {
        const size_t colon = rest.find(':');
        if (colon == std::string_view::npos) Fail("expected NAME: ANSWER");
        const std::string name(Trim(rest.substr(0, colon)));
        rest.remove_prefix(colon + 1);
        return name;
    }

    Answers ReadAnswers() {
        Answers answers;
        do {
            TimedAnswer answer = ReadAnswer();
            if (answer.answer.result != "silence") answers.push_back(std::move(answer));
        } while (TakeSign(';'));
        return answers;
    }

private:
    TimedAnswer ReadAnswer() {
        TimedAnswer read;
        read.answer.result = Word();
        if (read.answer.result.empty()) Fail("expected an answer");
        for (std::string word = Word(); !word.empty(); word = Word()) {
            if (TakeSign('='))
                read.answer.values.emplace_back(word, Word());
            else if (word == "worker")
                read.isFromWorker = true;
            else if (word == "after")
                read.delay = Seconds();
            else
                Fail("what does \"" + word + "\" mean?");
        }
        return read;
    }

    double Seconds() {
        double seconds = 0;
        if (!TryParse(Word(), seconds)) Fail("expected seconds behind \"after\"");
        return seconds;
    }

    std::string Word() {
        SkipBlanks();
        if (TakeSign('"')) {
            const size_t end = rest.find('"');
            if (end == std::string_view::npos) Fail("a closing \" is missing");
            return Take(end, 1);
        }
        return Take(std::min(rest.find_first_of(" \t;="), rest.size()), 0);
    }

    std::string Take(size_t count, size_t skipped) {
        const std::string word(rest.substr(0, count));
        rest.remove_prefix(count + skipped);
        return word;
    }
    void SkipBlanks() { rest.remove_prefix(std::min(rest.find_first_not_of(" \t\r"), rest.size())); }
    bool TakeSign(char sign) {
        SkipBlanks();
        if (rest.empty() || rest.front() != sign) return false;
        rest.remove_prefix(1);
        return true;
    }
    [[noreturn]] void Fail(std::string_view why) { throw DataError(file, row, "", why); }

    std::string_view rest;
    std::string_view file;
    size_t row;
};

using Operations = std::map<std::string, Operation, std::less<>>;

Operations ReadScript(std::string_view text, std::string_view file) {
    Operations operations;
    size_t row = 0;
    for (const std::string& line : Split(text, '\n')) {
        ++row;
        const std::string_view trimmed = Trim(line);
        if (trimmed.empty() || trimmed.front() == '#') continue;
        LineReader reader(trimmed, file, row);
        const std::string name = reader.Name();
        operations[name].calls.push_back(reader.ReadAnswers());
    }
    return operations;
}

struct Due {
    double time;
    TimedAnswer answer;
    ServiceReply reply;

    void Give() const {
        try {
            reply(answer.answer);
        } catch (...) {
            detail::LogListenerError();
        }
    }
};

/// The thread on which some services answer. It starts with the first such answer.
class Worker {
public:
    ~Worker() {
        work.Lock()->isOver = true;
        changed.notify_all();
    }
    void Add(Due due) {
        if (!thread.joinable()) thread = std::jthread([this] { Run(); });
        work.Lock()->due.push_back(std::move(due));
        changed.notify_all();
    }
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

struct World {
    World();
    void Change(Operations changed) {
        for (auto& [name, operation] : changed) operations[name] = std::move(operation);
    }
    /// Records the call and takes its next answers.
    Answers Next(std::string_view operation, std::string_view details);
    void Deliver();

    Operations operations;
    std::vector<ServiceScript::Call> calls;
    std::ofstream record;
    std::vector<Due> waiting;
    Worker worker;
};
Static<World> world;

World::World() : operations(ReadScript(playScript, "play script")) {
    const std::string own = Folders::Config() + "/services.txt";
    try {
        if (const auto text = Files::Read(own)) Change(ReadScript(*text, own));
    } catch (const DataError& error) {
        Log::Error("{0}", error.what());
    }
    Frame::On(Step::FinishedWork, [this] { Deliver(); });
}

Answers World::Next(std::string_view operation, std::string_view details) {
    if (calls.size() >= mostCalls) calls.erase(calls.begin(), calls.begin() + mostCalls / 2);
    calls.push_back({std::string(operation), std::string(details)});
    const auto found = operations.find(operation);
    if (found == operations.end()) {
        Log::Warning("the service script has no answer to {0}", operation);
        return {};
    }
    Operation& answered = found->second;
    const size_t place = std::min(answered.next++, answered.calls.size() - 1);
    return answered.calls[place];
}

void World::Deliver() {
    const double now = Clock::RealTime();
    const auto later = std::stable_partition(waiting.begin(), waiting.end(),
                                             [now](const Due& due) { return due.time <= now; });
    std::vector<Due> due(std::make_move_iterator(waiting.begin()), std::make_move_iterator(later));
    waiting.erase(waiting.begin(), later);
    std::stable_sort(due.begin(), due.end(), [](const Due& a, const Due& b) { return a.time < b.time; });
    for (Due& each : due) {
        if (each.answer.isFromWorker)
            worker.Add(std::move(each));
        else
            each.Give();
    }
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

void ServiceScript::Read(std::string_view text, std::string_view file) {
    world->operations = ReadScript(text, file);
}
void ServiceScript::Change(std::string_view text) {
    world->Change(ReadScript(text, "script"));
}

void ServiceScript::Ask(std::string_view operation, std::string_view details, ServiceReply reply) {
    Answers answers = world->Next(operation, details);
    if (world->record.is_open()) world->record << operation << ' ' << details << '\n' << std::flush;
    if (!reply) return;
    for (TimedAnswer& answer : answers) {
        const double time = Clock::RealTime() + answer.delay;
        world->waiting.push_back({time, std::move(answer), reply});
    }
}

ServiceAnswer ServiceScript::AskNow(std::string_view operation, std::string_view details) {
    const Answers answers = world->Next(operation, details);
    return answers.empty() ? ServiceAnswer{} : answers.front().answer;
}

const std::vector<ServiceScript::Call>& ServiceScript::Calls() {
    return world->calls;
}

int ServiceScript::Count(std::string_view operation) {
    return int(std::count_if(world->calls.begin(), world->calls.end(),
                             [&](const Call& call) { return call.operation == operation; }));
}

void ServiceScript::RecordTo(const std::string& path) {
    world->record.open(path, std::ios::app);
}
void ServiceScript::Settle() {
    world->worker.Settle();
}

}   // namespace rt
