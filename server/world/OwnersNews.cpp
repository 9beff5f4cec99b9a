/*
 * Limits what is printed for the owner, by subject. Tell prints the first line of a new subject at
 * once and keeps the latest of those that follow; Tick has to be called regularly, for it prints
 * the kept line after a minute or forgets a subject that has none.
 */
#include "server/world/OwnersNews.h"

#include <utility>

namespace server {

namespace {
constexpr double between = 60;   // s
constexpr size_t mostSubjects =
    1000;   // a minute; the others have come in such numbers that nobody reads them
}   // namespace

void OwnersNews::Tell(const std::string& subject, const std::string& line, double now) {
    if (!print) return;
    if (const auto known = subjects.find(subject); known != subjects.end()) {
        // A line equal to the one told also clears what waits: after A, B, A within a minute
        // nothing more is printed.
        known->second.waiting = line == known->second.told ? "" : line;
    } else if (subjects.size() < mostSubjects) {
        subjects[subject] = {.told = line, .at = now};
        print(line);
    }
}

void OwnersNews::Tick(double now) {
    for (auto place = subjects.begin(); place != subjects.end();) {
        auto& [told, waiting, at] = place->second;
        if (now - at < between) {
            ++place;
        } else if (waiting.empty()) {
            place = subjects.erase(place);
        } else {
            told = std::exchange(waiting, {});
            at = now;
            print(told);
        }
    }
}

}   // namespace server
