#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "tools/contentc/frame/Code.h"
#include "tools/contentc/frame/Job.h"

namespace content {

struct BuildOptions {
    std::string source;   // repository root
    std::string output;   // the shipped tree
    std::string only;     // one kind; empty = all
    int threads = 4;
    bool isFresh = false;   // repeat everything
    bool isFinal = false;   // warnings are errors
};

class Build;

/// One kind of content: sounds, tables, levels. Its code lies in `tools/contentc/NAME`.
struct Kind {
    const char* name;
    void (*declare)(Build&);        // adds its steps; may read what the kinds before it have built
    const char* folder = nullptr;   // of its code, if that lies with another kind
};

/// All kinds, in the order in which they build. Add yours in `Kinds.cpp`.
const std::vector<Kind>& Kinds();

/// Turns the readable sources in `assets/` into the files that ship. Same sources, same bytes.
class Build {
public:
    explicit Build(BuildOptions options, const std::vector<Kind>& kinds = Kinds());
    ~Build();

    /// Declares one step of the current kind. `name` is unique within it; `recipe` holds what decides the
    /// result and stands in no file that the step reads: parameters, its line of a list.
    void Add(std::string name, std::string recipe, std::function<void(Job&)> run);

    /// For reading while steps are declared. Runs in every build, so keep it short.
    Job& Sources() { return sources; }

    /// Builds all kinds in order. False when anything failed.
    [[nodiscard]] bool Run();

private:
    struct Step {
        std::string name;   // with its kind: "sounds/tap"
        std::string key;    // recipe and code
        std::function<void(Job&)> run;
    };
    struct Memory;   // what the last build has noted

    void RunSteps();
    void RunStep(const Step& step);
    bool ReuseLast(const Step& step);
    void Keep(const Step& step, Job& job);
    void DeleteLeftOvers();
    void Fail(const std::string& text);

    BuildOptions options;
    const std::vector<Kind>& kinds;
    Code code;
    Job sources;
    std::string kindName;
    std::string kindCode;
    std::vector<Step> steps;       // of the current kind
    std::set<std::string> names;   // of all steps
    std::unique_ptr<Memory> memory;
};

}   // namespace content
