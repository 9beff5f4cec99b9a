/*
 * Copies the saved keys of an event into one text and back, so that several rounds can be kept
 * side by side. PutAside and TakeBack read that text as a list of rounds, change the list and
 * write it whole. A round is one line: its name, then the numbers, then the texts, in the order of
 * the key lists.
 */
#include "game/remoteconfig/terms/EventKeys.h"

#include <algorithm>

#include "game/foundation/data/Numbers.h"
#include "game/net/save/EasySave.h"
#include "runtime/core/Text.h"

namespace PZ {

namespace {

using RoundAside = std::vector<std::string>;   // its name, its numbers, its texts
constexpr size_t mostRoundsAside = 24;

/// A line that does not fit the keys is dropped.
std::vector<RoundAside> ReadRounds(const EventKeys& keys) {
    // The number of fields is the sole check. After a key is added or removed, older lines no
    // longer fit and are lost at the next write; after a mere change of order they still fit, but
    // their values land under the wrong keys.
    std::vector<RoundAside> rounds;
    for (const std::string& line : rt::Split(EasySave::GetString(keys.asideKey, ""), '\n'))
        if (RoundAside round = rt::Split(line, ';');
            round.size() == 1 + keys.numbers.size() + keys.texts.size())
            rounds.push_back(std::move(round));
    return rounds;
}

void WriteRounds(const EventKeys& keys, const std::vector<RoundAside>& rounds) {
    std::string text;
    for (const RoundAside& round : rounds) {
        for (const std::string& field : round) text += field + ';';
        // The last ';' becomes the line's end. The fields "2026-6-1", "3" and "" are written as
        // "2026-6-1;3;", which keeps the empty one.
        text.back() = '\n';
    }
    EasySave::SetString(keys.asideKey, text);
}

}   // namespace

// A key that was never saved counts the same as 0 or an empty text.
bool EventKeys::AreBlank() const {
    return std::ranges::all_of(numbers, [](const char* key) { return EasySave::GetInt(key, 0) == 0; }) &&
           std::ranges::all_of(texts, [](const char* key) { return EasySave::GetString(key, "").empty(); });
}

void EventKeys::Clear() const {
    for (const char* key : numbers) EasySave::SetInt(key, 0);
    for (const char* key : texts) EasySave::SetString(key, "");
}

void EventKeys::PutAside(std::string_view round) const {
    RoundAside copy{std::string(round)};
    for (const char* key : numbers) copy.push_back(std::to_string(EasySave::GetInt(key, 0)));
    for (const char* key : texts) copy.push_back(EasySave::GetString(key, ""));

    // The new copy goes in front, and earlier ones follow until there are 24, so the oldest falls
    // off.
    std::vector<RoundAside> rounds{std::move(copy)};
    for (RoundAside& earlier : ReadRounds(*this))
        if (earlier.front() != round && rounds.size() < mostRoundsAside) rounds.push_back(std::move(earlier));
    WriteRounds(*this, rounds);
}

void EventKeys::TakeBack(std::string_view round) const {
    std::vector<RoundAside> rounds = ReadRounds(*this);
    const auto copy = std::ranges::find_if(rounds, [round](const auto& one) { return one.front() == round; });
    if (copy == rounds.end()) return;
    // Starts at the name, so the increment comes before each read. ReadRounds has checked the
    // length, which keeps it within the line.
    auto field = copy->begin();
    for (const char* key : numbers) EasySave::SetInt(key, Common::IntUS::Parse(*++field));
    for (const char* key : texts)
        (++field)->empty() ? EasySave::DeleteString(key) : EasySave::SetString(key, *field);
    // Comes after the reads, since field points into this round.
    rounds.erase(copy);
    WriteRounds(*this, rounds);
}

std::vector<std::string> EventKeys::RoundsAside() const {
    std::vector<std::string> names;
    for (const RoundAside& round : ReadRounds(*this)) names.push_back(round.front());
    return names;
}

}   // namespace PZ
