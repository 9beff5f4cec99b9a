// Evenings of two to five friends who duel, quick ones and slow ones: how often does one of them get the
// computer, and how long do they wait for an opponent?
//
//     evening [EVENINGS]     40 of each kind unless given

#include <cstdio>
#include <numeric>

#include "runtime/core/Text.h"
#include "tools/common/Timing.h"
#include "tools/common/wire/DuelEvening.h"

int main(int count, char** words) {
    int evenings = 40;
    if (count > 2 || (count == 2 && (!rt::TryParse(words[1], evenings) || evenings < 1))) return 2;
    std::puts("longest pause   friends   computer in a row: median, most   in all   wait: mean, longest");
    for (const float longestPause : {20, 40})
        for (const int friends : {2, 3, 4, 5}) {
            std::vector<double> rows, waits;
            int withComputer = 0;
            for (int seed = 0; seed < evenings; ++seed) {
                const DuelEvening evening(friends, longestPause, seed);
                rows.push_back(evening.mostInARow);
                waits.insert(waits.end(), evening.waits.begin(), evening.waits.end());
                withComputer += evening.withComputer;
            }
            const auto duels = double(waits.size());
            std::printf("%11.0f s %9d %26.0f %5.0f %6.0f %% %11.1f s %5.1f s\n", longestPause, friends,
                        Quantile(rows, 0.5), Quantile(rows, 1), 100 * withComputer / duels,
                        std::accumulate(waits.begin(), waits.end(), 0.0) / duels, Quantile(waits, 1));
        }
    return 0;
}
