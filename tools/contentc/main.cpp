/*
 * Reads the command line, builds the tree unless told only to check, and then tests it. The exit
 * code is 0 for success, 1 for a failed build or check or an error thrown on the way, and 2 for a
 * wrong command line.
 */
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>

#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/frame/Check.h"

namespace {

constexpr const char* help = R"(contentc builds what the game ships from the sources in assets/.

  contentc [check] [options]     check: only test the built files against the rules
    --out FOLDER     the shipped tree (the folder content beside this program)
    --source FOLDER  root of the repository (.)
    --only KIND      build one kind and test nothing
    --threads N      (4)
    --fresh          repeat every step
    --final          warnings are errors
)";

}   // namespace

int main(int count, char** arguments) {
    content::BuildOptions options{.source = ".", .output = rt::Folders::Data()};
    bool isCheckOnly = false;
    // Options are taken from left to right, so when one is repeated the last wins; the same goes
    // for check and build.
    for (int place = 1; place < count; ++place) {
        const std::string argument = arguments[place];
        // Steps `place` on to the value, so that the loop does not take it for an option of its
        // own. It may be called once for each option.
        const auto value = [&]() -> std::string {
            if (place + 1 < count) return arguments[++place];
            std::fprintf(stderr, "%s needs a value\n", argument.c_str());
            std::exit(2);
        };
        if (argument == "check")
            isCheckOnly = true;
        else if (argument == "build")
            isCheckOnly = false;
        else if (argument == "--out")
            options.output = value();
        else if (argument == "--source")
            options.source = value();
        else if (argument == "--only")
            options.only = value();
        else if (argument == "--threads")
            options.threads = std::max(1, std::atoi(value().c_str()));
        else if (argument == "--fresh")
            options.isFresh = true;
        else if (argument == "--final")
            options.isFinal = true;
        else {
            // Help that was asked for is a success and goes to stdout; an unknown word gets the
            // same text as an error.
            std::fputs(help, argument == "--help" ? stdout : stderr);
            return argument == "--help" ? 0 : 2;
        }
    }
    while (options.output.ends_with('/')) options.output.pop_back();

    try {
        // Only a build may create the folder. A check of a missing one ends with an error instead
        // of testing an empty tree.
        if (!isCheckOnly) std::filesystem::create_directories(options.output);
        if (!std::filesystem::exists(options.output)) throw rt::Error(options.output + " is not built");
        if (!isCheckOnly && !content::Build(options).Run()) return 1;
        // With --only the tree is not tested, since the other kinds may not be built; the test
        // runs only when `only` is empty.
        return !options.only.empty() || content::CheckTree(options.output) ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "error: %s\n", error.what());
        return 1;
    }
}
