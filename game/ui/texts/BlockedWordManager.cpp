/*
 * Finds or masks blocked words by rules read from a CSV file at the first use. LoadRules turns a
 * row into a Rule holding either a lowercase literal, which is searched as plain text, or a
 * regular expression for patterns that need one. GetLiteralPattern makes that choice, and
 * BuildRegex must agree with it on what each mode means. MaskBlockedWords then applies the rules
 * in file order, each to the result of the last, while ContainsBlockedWord tests the unchanged
 * input and stops at the first hit.
 */
#include "game/ui/texts/BlockedWordManager.h"

#include <algorithm>

#include "game/foundation/data/Csv.h"
#include "game/foundation/data/Numbers.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"

namespace {

using Manager = BlockedWordManager;

bool IsAsciiWord(std::string_view text) {
    return !text.empty() && std::ranges::all_of(text, [](char letter) {
        return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z') ||
               (letter >= 'A' && letter <= 'Z') || letter == '_';
    });
}

std::string Escape(std::string_view text) {
    std::string escaped;
    for (const char letter : text) {
        // The percent sign is not escaped, because BuildRegex replaces it after this step.
        if (std::string_view("\\*+?|{}[]()^$.# \t-").find(letter) != std::string_view::npos) escaped += '\\';
        escaped += letter;
    }
    return escaped;
}

/// "abc" also finds "a.b_c" and "a - b c".
std::string BuildSeparatedPattern(std::string_view pattern) {
    std::string separated;
    for (const char letter : pattern) {
        // The separator goes between letters only, so "ab" becomes a[\W_]*b and a match neither
        // starts nor ends with stray signs.
        if (!separated.empty()) separated += "[\\W_]*";
        separated += Escape({&letter, 1});
    }
    return separated;
}

bool HasRegexPrefix(std::string_view pattern) {
    return rt::ToLower(pattern.substr(0, 3)) == "re:";
}

/// None: the rule needs a regular expression.
std::optional<std::string> GetLiteralPattern(std::string_view pattern, int mode) {
    // A re: prefix overrides the mode, here and in BuildRegex.
    if (HasRegexPrefix(pattern) || mode == Manager::ModeExact) return {};
    if (mode == Manager::ModeContains) return std::string(pattern);
    if (mode == Manager::ModeWord) {
        if (IsAsciiWord(pattern)) return {};
        return std::string(pattern);
    }
    // Any other mode is legacy. Written " abc " it needs word bounds and so a regex; "abc" without
    // blanks stays a literal found anywhere.
    const std::string_view trimmed = rt::Trim(pattern);
    const bool hadBlanks = trimmed.size() != pattern.size();
    if (trimmed.find('%') != std::string_view::npos || (hadBlanks && IsAsciiWord(trimmed))) return {};
    return std::string(trimmed);
}

rt::Regex BuildRegex(std::string_view pattern, int mode) {
    const auto asWord = [](const std::string& word) { return "\\b" + word + "\\b"; };
    if (HasRegexPrefix(pattern)) return rt::Regex(rt::Trim(pattern.substr(3)));
    if (mode == Manager::ModeExact) return rt::Regex("\\A" + Escape(pattern) + "\\z");
    if (mode == Manager::ModeWord)
        return rt::Regex(IsAsciiWord(pattern) ? asWord(BuildSeparatedPattern(pattern)) : Escape(pattern));
    if (mode == Manager::ModeContains) return rt::Regex(Escape(pattern));
    const std::string_view trimmed = rt::Trim(pattern);
    // ab%cd becomes ab.*cd. Such a pattern is not an ASCII word, so blanks around it add no word
    // bounds.
    const std::string escaped = rt::Replace(Escape(trimmed), "%", ".*");
    return rt::Regex(trimmed.size() != pattern.size() && IsAsciiWord(trimmed) ? asWord(escaped) : escaped);
}

std::string Stars(std::string_view hidden) {
    return std::string(static_cast<size_t>(rt::TextLength(hidden)), '*');
}

std::string MaskRegex(const std::string& input, const rt::Regex& regex) {
    std::string masked;
    size_t from = 0;
    // Matches must come in order and without overlap: 1 to 4 in "xabcx" copies the x, adds the
    // stars and goes on from 4.
    for (const rt::Regex::Match& match : regex.All(input)) {
        masked += input.substr(from, match.begin - from);
        masked += Stars(std::string_view(input).substr(match.begin, match.end - match.begin));
        from = match.end;
    }
    return masked + input.substr(from);
}

/// Searches letter by letter ignoring case, so that places in both texts match.
std::string MaskLiteral(std::string_view input, const std::string& literal) {
    const std::string lower = rt::ToLower(input);
    if (lower.size() != input.size())   // a letter changed its length: slower, but no way round the rule
        return MaskRegex(std::string(input), rt::Regex(Escape(literal)));
    std::string masked;
    size_t from = 0;
    // The literal must not be empty, or the search would never move on; LoadRules lets no blank
    // pattern through.
    for (size_t at; (at = lower.find(literal, from)) != std::string::npos; from = at + literal.size()) {
        masked += input.substr(from, at - from);
        masked += Stars(input.substr(at, literal.size()));
    }
    return masked + std::string(input.substr(from));
}

}   // namespace

void BlockedWordManager::Init() {
    if (!isInitialized) ReloadWords();
}

void BlockedWordManager::ReloadWords() {
    // Set before the load, so a file that failed is not read again at each Init; ReloadWords tries
    // it anew.
    isInitialized = true;
    LoadRules();
}

void BlockedWordManager::LoadRules() {
    rules.clear();
    Common::Util::CsvRows rows;
    try {
        rows = Common::Util::ReadCsv(CsvFileName, false);
    } catch (const rt::Error& error) {
        rt::Log::Warning("blocked words csv load failed: blocked_words.csv, {0}", error.what());
        return;
    }
    for (size_t row = 0; row < rows.size(); ++row) {
        if (rows[row].empty()) continue;
        const std::string& pattern = rows[row][0];
        const std::string_view trimmed = rt::Trim(pattern);
        // The tests use the trimmed text but the rule keeps the blanks, which decide between word
        // and plain match in legacy mode.
        if (trimmed.empty() || trimmed.starts_with('#') || rt::ToLower(trimmed) == "blocked_words") continue;
        const int mode = rows[row].size() > 1 ? rt::ToInt(rows[row][1]) : 0;
        Rule rule{pattern, static_cast<int>(row) + 1, {}, {}};
        if (const auto literal = GetLiteralPattern(pattern, mode)) {
            rule.Literal = rt::ToLower(*literal);
        } else {
            try {
                rule.Regex = BuildRegex(pattern, mode);
            } catch (const rt::Error&) {
                rt::Log::Warning("invalid blocked word regex at row {0}: {1}", rule.Line, pattern);
                continue;
            }
            if (rule.Regex->Matches("")) continue;   // would hide everything
        }
        rules.push_back(std::move(rule));
    }
}

std::string BlockedWordManager::MaskBlockedWords(std::string_view input) {
    std::string masked(input);
    if (masked.empty()) return masked;
    Init();
    // With rules ab and abc in this order, "abc" becomes "**c" and the second rule finds nothing.
    for (const Rule& rule : rules)
        masked = rule.Literal ? MaskLiteral(masked, *rule.Literal) : MaskRegex(masked, *rule.Regex);
    return masked;
}

bool BlockedWordManager::ContainsBlockedWord(std::string_view input) {
    if (input.empty()) return false;
    Init();
    // Literals are stored in lower case, so the input is lowered to match; a regex gets it as
    // written.
    const std::string lower = rt::ToLower(input);
    for (const Rule& rule : rules) {
        if (rule.Literal ? lower.find(*rule.Literal) == std::string::npos : !rule.Regex->Matches(input))
            continue;
        rt::Log::Warning("blocked word hit. input: {0}, csv: {1}, line: {2}, rule: {3}", input, CsvFileName,
                         rule.Line, rule.Pattern);
        return true;
    }
    return false;
}

bool BlockedWordManager::ContainsBlockedWordAndAlert(std::string_view input, std::string_view, bool) {
    return ContainsBlockedWord(input);
}
