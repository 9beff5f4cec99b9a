/*
 * Runs the steps of each kind of content on several threads and skips those whose result from the
 * last build still holds. Run lets a kind declare its steps, works through them, then deletes
 * files that its steps no longer write. ReuseLast compares a step with its old record; Keep stores
 * a new one after a step has run. Records are added to the unfinished file as steps end and reach
 * the state file when the build is over. The old records stay unchanged while threads read them
 * without the lock.
 */
#include "tools/contentc/frame/Build.h"

#include <atomic>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <nlohmann/json.hpp>
#include <set>
#include <thread>

#include "runtime/core/Error.h"
#include "tools/contentc/frame/Disk.h"

namespace fs = std::filesystem;

namespace content {

namespace {

/// What a step read and wrote last time.
struct Record {
    // Digest of the kind's code and the step's recipe. An empty one matches no step, so that step
    // runs again.
    std::string key;
    std::map<std::string, std::string> inputs;
    // Path to size in bytes.
    std::map<std::string, uint64_t> outputs;
    // Kept so that a reused step still reports them.
    std::vector<std::string> warnings;
};
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(Record, key, inputs, outputs, warnings)

}   // namespace

struct Build::Memory {
    explicit Memory(const std::string& output)
        : folder(output), path(output + ".state"), unfinished(path + ".unfinished") {}
    void Recall(const std::string& text);

    // Declared first, so it is constructed before the rest and destroyed after it.
    FolderLock folder;
    std::string path;
    /// Gets a line for each step until the build is over. After a kill the next one goes on from there.
    std::string unfinished;
    std::map<std::string, Record> last;

    std::mutex lock;   // guards what follows while steps run
    std::map<std::string, Record> now;
    std::map<std::string, std::string> writers;   // path to step
    int errors = 0;
    int repeated = 0;
};

void Build::Memory::Recall(const std::string& text) {
    // The text is parsed in full before the first record is stored, so broken text changes
    // nothing.
    try {
        for (auto& [step, record] : nlohmann::json::parse(text).get<std::map<std::string, Record>>())
            last[step] = record;
    } catch (const nlohmann::json::exception&) {
        // Cut short by a kill: its steps are repeated
    }
}

Build::Build(BuildOptions wanted, const std::vector<Kind>& kinds)
    : options(std::move(wanted)),
      kinds(kinds),
      code(options.source),
      sources(options.source, options.output),
      memory(std::make_unique<Memory>(options.output)) {
    // With no old records, no step can be reused and no left-over file is known.
    if (options.isFresh) return;
    std::string text;
    // The state file comes first, so that newer records from an unfinished build replace its own.
    if (ReadFile(memory->path, text)) memory->Recall(text);
    std::ifstream lines(memory->unfinished);
    while (std::getline(lines, text)) memory->Recall(text);
}

Build::~Build() = default;

void Build::Add(std::string name, std::string recipe, std::function<void(Job&)> run) {
    // Uses the kind that Run has just set, so steps can only be added from within a kind's
    // declare.
    const std::string whole = kindName + "/" + name;
    if (!names.insert(whole).second) throw rt::DataError(whole, "two steps of this name");
    steps.push_back({whole, Digest(kindCode + recipe), std::move(run)});
}

bool Build::Run() {
    for (const Kind& kind : kinds) {
        kindName = kind.name;
        if (!options.only.empty() && options.only != kindName) continue;
        kindCode = code.DigestOf(kind.folder ? kind.folder : kind.name);
        steps.clear();
        try {
            kind.declare(*this);
        } catch (const std::exception& error) {
            // Steps declared before the error still run, and the error count keeps DeleteLeftOvers
            // from removing the files of those that are missing.
            Fail(error.what());
        }
        RunSteps();
        DeleteLeftOvers();
    }
    // Carries over the records of kinds that did not run; without them the next full build would
    // repeat all their steps.
    for (const auto& [name, record] : memory->last)   // of kinds left out this time
        if (!options.only.empty() && !name.starts_with(options.only + "/"))
            memory->now.try_emplace(name, record);
    // Written before the unfinished file is removed, so a kill between the two loses no record.
    WriteFile(memory->path, nlohmann::json(memory->now).dump(1));
    fs::remove(memory->unfinished);

    size_t warnings = 0;
    for (const auto& [name, record] : memory->now) {
        for (const std::string& warning : record.warnings)
            std::fprintf(stderr, "warning: %s\n", warning.c_str());
        warnings += record.warnings.size();
    }
    std::printf("%zu steps, %d repeated, %zu warnings, %d errors\n", memory->now.size(), memory->repeated,
                warnings, memory->errors);
    return memory->errors == 0 && !(options.isFinal && warnings);
}

void Build::RunSteps() {
    std::atomic<size_t> next = 0;
    const auto work = [&] {
        // The atomic counter hands each step to exactly one thread.
        for (size_t place = next++; place < steps.size(); place = next++) RunStep(steps[place]);
    };
    std::vector<std::jthread> helpers;
    // Starts at 1 because the calling thread works too: 4 threads mean 3 helpers. They are joined
    // when this function returns, so DeleteLeftOvers needs no lock.
    for (int helper = 1; helper < options.threads; ++helper) helpers.emplace_back(work);
    work();
}

void Build::RunStep(const Step& step) {
    if (ReuseLast(step)) return;
    Job job(options.source, options.output);
    // Exceptions must stop here, since one that left a helper thread would end the program. The
    // other steps go on.
    try {
        step.run(job);
        Keep(step, job);
    } catch (const std::exception& error) {
        Fail(step.name + ": " + error.what());
    }
}

bool Build::ReuseLast(const Step& step) {
    const auto found = memory->last.find(step.name);
    if (found == memory->last.end() || found->second.key != step.key) return false;
    const Record& last = found->second;
    for (const auto& [input, digest] : last.inputs)
        if (!sources.IsInputUnchanged(input, digest)) return false;
    for (const auto& [path, size] : last.outputs) {
        std::error_code missing;
        // Only the size is compared, not the content. A missing file sets the error code.
        if (fs::file_size(options.output + "/" + path, missing) != size || missing) return false;
    }
    const std::lock_guard guard(memory->lock);
    // Claims the paths for this step. If another step holds one, this step runs after all, and
    // Keep reports the clash.
    for (const auto& [path, size] : last.outputs)
        if (memory->writers.emplace(path, step.name).first->second != step.name) return false;
    memory->now[step.name] = last;
    return true;
}

void Build::Keep(const Step& step, Job& job) {
    const std::lock_guard guard(memory->lock);
    ++memory->repeated;
    for (const auto& [path, size] : job.outputs) {
        const auto [writer, isFirst] = memory->writers.emplace(path, step.name);
        if (!isFirst && writer->second != step.name)
            throw rt::DataError(path, "already written by " + writer->second);
    }
    Record& record = memory->now[step.name];
    record = {step.key, std::move(job.inputs), std::move(job.outputs), std::move(job.warnings)};
    // The stream closes at the end of the statement, so the line is handed over at once. The lock
    // keeps lines of different threads apart.
    std::ofstream(memory->unfinished, std::ios::app) << nlohmann::json{{step.name, record}} << '\n';
}

/// What this kind wrote in the last build and not in this one: its source is gone.
void Build::DeleteLeftOvers() {
    for (const auto& [name, record] : memory->last) {
        // The slash keeps a kind from matching another whose name merely begins with its own.
        if (!name.starts_with(kindName + "/")) continue;
        if (memory->errors) {
            // Failed steps keep their old files, so that the game still has something to show
            if (memory->now.try_emplace(name, record).second) memory->now[name].key.clear();
            continue;
        }
        for (const auto& [path, size] : record.outputs)
            if (!memory->writers.contains(path)) fs::remove(options.output + "/" + path);
    }
}

void Build::Fail(const std::string& text) {
    const std::lock_guard guard(memory->lock);
    ++memory->errors;
    std::fprintf(stderr, "error: %s\n", text.c_str());
}

}   // namespace content
