/*
 * Turns the text of a service script into a map from each operation to the answers of its
 * successive calls. ReadScript cuts the text into lines and gives each one that is neither blank
 * nor a comment to a LineReader of its own. That reader eats its view from the front, so the name
 * must be taken before the answers. Where it finds a mistake it throws, and no operations are
 * returned at all.
 */
#include "runtime/services/ScriptReader.h"

#include <algorithm>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"

namespace rt {

namespace {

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
            // Silence is left out, so a line that says nothing else still adds an empty list and
            // keeps its turn among the calls.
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
            // Tested before the keywords: "after=3" is a value called after, "after 3" is a delay.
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
        // Stops in front of the sign that ends the word: "micros=1200" gives micros and leaves
        // "=1200". Without such a sign the whole rest is the word.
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

}   // namespace

Operations ReadScript(std::string_view text, std::string_view file) {
    Operations operations;
    size_t row = 0;
    for (const std::string& line : Split(text, '\n')) {
        // Counted before lines are skipped, so that an error names the row in the file.
        ++row;
        const std::string_view trimmed = Trim(line);
        if (trimmed.empty() || trimmed.front() == '#') continue;
        LineReader reader(trimmed, file, row);
        const std::string name = reader.Name();
        operations[name].calls.push_back(reader.ReadAnswers());
    }
    return operations;
}

}   // namespace rt
