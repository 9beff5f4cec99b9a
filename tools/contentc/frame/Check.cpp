/*
 * Tests the rules one after another, each with a Check of its own, so that the faults of one rule
 * stay apart from the next. A rule whose files are not all there sleeps: it is named in the report
 * but does not fail the tree. Breaches go to stderr and the summary to stdout.
 */
#include "tools/contentc/frame/Check.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "tools/contentc/frame/Disk.h"

namespace content {

std::string Check::Read(const std::string& path) const {
    std::string content;
    if (!ReadFile(tree + "/" + path, content)) throw rt::DataError(path, "does not ship");
    return content;
}

bool Check::Exists(const std::string& path) const {
    return std::filesystem::exists(tree + "/" + path);
}

std::vector<std::string> Check::List(const std::string& folder, std::string_view ending) const {
    return ListFiles(tree, folder, ending);
}

void Check::Fail(std::string_view file, size_t row, std::string_view column, std::string_view why) {
    // Row 0 picks the error without a place, and `column` is dropped then. The error is built for
    // its text and not thrown, so a rule can go on and note more faults.
    faults.push_back(row ? rt::DataError(file, row, column, why).what() : rt::DataError(file, why).what());
}

bool Check::Test(const Rule& rule) {
    for (const std::string& path : rule.needs)
        if (!Exists(path)) return false;
    // Must come before the test, which may read through the game's own readers.
    rt::Folders::SetData(tree);   // for the game's own readers
    try {
        rule.test(*this);
    } catch (const std::exception& error) {
        // Faults noted before the throw stay in the list.
        Fail(rule.sentence, 0, {}, error.what());
    }
    return true;
}

bool CheckTree(const std::string& tree, const std::vector<Rule>& rules) {
    size_t faults = 0;
    std::vector<const char*> sleeping;
    for (const Rule& rule : rules) {
        Check check(tree);
        if (!check.Test(rule)) {
            sleeping.push_back(rule.sentence);
            continue;
        }
        for (const std::string& fault : check.Faults())
            std::fprintf(stderr, "error: %s (%s)\n", fault.c_str(), rule.sentence);
        faults += check.Faults().size();
    }
    for (const char* sentence : sleeping) std::printf("sleeping: %s\n", sentence);
    std::printf("%zu rules tested, %zu sleeping, %zu breaches\n", rules.size() - sleeping.size(),
                sleeping.size(), faults);
    return faults == 0;
}

}   // namespace content
