// Evenings of two to five friends who duel, quick ones and slow ones: how often does each of them get the
// computer, how often do two of them meet, and how long do they wait for an opponent?
//
//     evening [EVENINGS]     40 of each kind unless given

#include <cstdio>
#include <numeric>

#include "runtime/core/Text.h"
#include "tools/common/Timing.h"
#include "tools/common/wire/DuelEvening.h"

namespace {

struct Pace {
    const char* name;
    DuelEvening::Pause first, others;
};

constexpr Pace paces[] = {
    {"all quick", {8, 20}, {8, 20}},
    {"all slow", {8, 40}, {8, 40}},
    {"1st quick", {8, 10}, {12, 20}},
    {"1st slow", {25, 40}, {8, 20}},
    // At any moment of a duel: up to twice as late.
    {"1st late", {8, 20, 130}, {8, 20}},
    {"all chat", {10, 90}, {10, 90}},
    {"1st chats", {40, 80}, {8, 20}},
    {"at times", {8, 20, 0, true}, {8, 20, 0, true}},
};

void PlayEvenings(int friends, const Pace& pace, int evenings) {
    std::vector pauses(friends, pace.others);
    pauses[0] = pace.first;
    std::vector<double> rows, waits, withComputer(friends);
    std::map<std::pair<int, int>, double> meetings;
    for (int one = 0; one < friends; ++one)
        for (int other = one + 1; other < friends; ++other) meetings[{one, other}] = 0;
    for (int seed = 0; seed < evenings; ++seed) {
        pauses[0].comesAt = pace.first.comesAt * (1 + float(seed) / float(evenings));
        const DuelEvening evening(pauses, seed);
        rows.push_back(evening.mostInARow);
        waits.insert(waits.end(), evening.waits.begin(), evening.waits.end());
        for (int each = 0; each < friends; ++each)
            withComputer[each] += double(evening.withComputer[each]) / evenings;
        for (const auto& [two, count] : evening.meetings) meetings[two] += double(count) / evenings;
    }
    const auto [rarest, most] =
        std::ranges::minmax_element(meetings, {}, [](const auto& two) { return two.second; });
    const auto sum = [](const std::vector<double>& all) {
        return std::accumulate(all.begin(), all.end(), 0.0);
    };
    const double duels = double(waits.size()) / evenings;   // of all friends
    std::printf("%7d   %-9s %4.0f %% %6.0f %4.0f %9.1f %4.1f %9.1f s %4.1f s  ", friends, pace.name,
                100 * sum(withComputer) / duels, Quantile(rows, 0.5), Quantile(rows, 1), rarest->second,
                most->second, sum(waits) / double(waits.size()), Quantile(waits, 1));
    for (const double each : withComputer) std::printf(" %4.1f", each);
    std::puts("");
}

}   // namespace

int main(int count, char** words) {
    int evenings = 40;
    if (count > 2 || (count == 2 && (!rt::TryParse(words[1], evenings) || evenings < 1))) return 2;
    std::puts(
        "                     computer   in a row   two meet           wait            duels with\n"
        "friends   pace       of all   median, most  rarest, most  mean, longest  the computer, of each");
    for (const Pace& pace : paces)
        for (const int friends : {2, 3, 4, 5}) PlayEvenings(friends, pace, evenings);
    return 0;
}
