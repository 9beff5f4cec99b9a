/*
 * Turns the text of a source into numbered lines and reads each line as words from front to back.
 * LinesOf strips comments and blank lines, and a reader then builds one Words per line. Peek,
 * HasNumber and a failed Has leave the place unchanged; Word, Number and a successful Has move on
 * by one. A reader calls End when it expects nothing more, or surplus words go unnoticed.
 */
#pragma once

#include <algorithm>
#include <charconv>
#include <optional>
#include <sstream>
#include <string>
#include <vector>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"

namespace content {

/// One line of a source, taken word by word. What does not fit throws `rt::DataError` with file and line.
class Words {
public:
    Words(const std::string& text, std::string file, int line) : file(std::move(file)), line(line) {
        std::istringstream all(text);
        for (std::string word; all >> word;) words.push_back(word);
    }

    // The whole word must be a number: "2" and "-.5" pass, while "2m", "+2" and an empty word give
    // nothing.
    static std::optional<float> NumberOf(std::string_view word) {
        float number = 0;
        const auto [end, error] = std::from_chars(word.begin(), word.end(), number);
        return error == std::errc() && end == word.end() ? std::optional(number) : std::nullopt;
    }

    bool IsOver() const { return next == words.size(); }
    const std::string& Peek() const {
        if (IsOver()) Fail("the line ends too early");
        return words[next];
    }
    std::string Word() {
        Peek();
        return words[next++];
    }
    /// Takes the next word when it is this one.
    bool Has(std::string_view word) {
        // At the end of the line this is false and does not throw, so optional words can be asked
        // for there.
        const bool isNext = !IsOver() && words[next] == word;
        next += isNext;
        return isNext;
    }
    bool HasNumber() const { return !IsOver() && NumberOf(words[next]); }
    float Number() {
        if (!NumberOf(Peek())) Fail("a number expected, got \"{0}\"", Peek());
        return *NumberOf(Word());
    }
    void End() const {
        if (!IsOver()) Fail("unknown word \"{0}\"", Peek());
    }

    int Line() const { return line; }
    template <class... Values>
    [[noreturn]] void Fail(std::string_view why, const Values&... values) const {
        throw rt::DataError(file, line, "", rt::Format(why, values...));
    }

private:
    std::vector<std::string> words;
    size_t next = 0;
    std::string file;
    int line;
};

struct SourceLine {
    std::string text;
    int number = 0;
};

/// Those with anything on them, without their comments.
inline std::vector<SourceLine> LinesOf(std::string_view text) {
    std::vector<SourceLine> lines;
    std::istringstream all{std::string(text)};
    int number = 0;
    for (std::string line; std::getline(all, line);) {
        // Counted before blank lines are dropped, so that errors name the line of the file.
        ++number;
        // Without a '#', find gives the largest size_t, and min keeps the whole line.
        line.resize(std::min(line.size(), line.find('#')));
        if (line.find_first_not_of(" \t\r") != line.npos) lines.push_back({line, number});
    }
    return lines;
}

}   // namespace content
