#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace content {

struct Rule;

/// What a rule sees: the shipped tree, also by the game's own readers, and a place to complain.
class Check {
public:
    explicit Check(std::string tree) : tree(std::move(tree)) {}

    /// By path in the shipped tree. A missing file throws `rt::DataError`.
    std::string Read(const std::string& path) const;
    bool Exists(const std::string& path) const;
    std::vector<std::string> List(const std::string& folder, std::string_view ending = {}) const;

    /// `row` as an editor shows it, from 1 with the header; 0 when the fault has no row.
    void Fail(std::string_view file, size_t row, std::string_view column, std::string_view why);

    /// False when the rule sleeps. What it throws is a fault too.
    bool Test(const Rule& rule);
    const std::vector<std::string>& Faults() const { return faults; }

private:
    std::string tree;
    std::vector<std::string> faults;
};

/// Something that the shipped files must satisfy together, told as a sentence:
/// "every scene has a level".
struct Rule {
    const char* sentence;
    std::vector<std::string> needs;   // sleeps until all of these ship
    void (*test)(Check&);
};

/// All rules. Add yours in `Rules.cpp`.
const std::vector<Rule>& Rules();

/// Tests the tree against all rules. False on a breach.
[[nodiscard]] bool CheckTree(const std::string& tree, const std::vector<Rule>& rules = Rules());

}   // namespace content
