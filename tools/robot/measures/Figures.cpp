/*
 * Gathers figures in one list, prints them and holds them against the table of limits. A spread is
 * sorted so that its worst value comes first, and the median and the worst tenth are read off by
 * their place. A limit finds its figure by name alone, so the wording in the table and where the
 * figure is added must change together. Printing and judging only read the list, so it has to be
 * filled before.
 */
#include "tools/robot/measures/Figures.h"

#include <cstdio>

#include "runtime/core/Text.h"

namespace robot {

void Figures::Spread(std::string name, std::vector<float> values, Worst worst) {
    if (values.empty()) return;
    std::ranges::sort(values);
    // With the worst in front, the place alone picks the value: of 25 values, index 12 is the
    // median, 2 the worst tenth and 0 the worst of all. Below ten values the worst tenth is the
    // worst itself.
    if (worst == Worst::Most) std::ranges::reverse(values);
    all.push_back({std::move(name),
                   {values[values.size() / 2], values[values.size() / 10], values.front()},
                   3,
                   values.size()});
}

void Figures::Print() const {
    std::printf("figures: median, worst tenth and worst of all; or a share, in percent; and of how many\n");
    for (const Figure& figure : all) {
        std::string values;
        for (int place = 0; place < figure.count; ++place)
            values += rt::Format("{0:F1} ", static_cast<float>(figure.values[place]));
        std::printf("figures: %28s %7zu  %s\n", values.c_str(), figure.of, figure.name.c_str());
    }
}

bool Figures::AreWithinLimits() const {
    // A figure that rests on fewer records, or that is missing, is not compared with its bound.
    // Its limit still counts as not held, so a run that has seen too little fails.
    constexpr size_t enough = 6;
    bool hold = true;
    for (const Limit& limit : limits) {
        const float bound = isWide ? limit.wide : limit.upright;
        // Left before the search, so that a figure without a bound for this window may be missing.
        if (bound == Limit::none) continue;
        const auto found = std::ranges::find(all, limit.figure, &Figure::name);
        const bool isKnown = found != all.end() && found->of >= enough;
        const double value = isKnown ? found->values[limit.value] : 0;
        if (isKnown && (limit.side == Limit::AtLeast ? value >= bound : value <= bound)) continue;
        hold = false;
        const char* name = limit.value == Limit::Middle  ? ""
                           : limit.value == Limit::Tenth ? "worst tenth of "
                                                         : "worst of ";
        if (isKnown)
            std::printf("figures: LIMIT BROKEN: %s%.*s: %.1f, %s %.1f\n", name, int(limit.figure.size()),
                        limit.figure.data(), value, limit.side == Limit::AtLeast ? "at least" : "at most",
                        double{bound});
        else
            std::printf("figures: TOO LITTLE SEEN to judge: %.*s\n", int(limit.figure.size()),
                        limit.figure.data());
    }
    return hold;
}

}   // namespace robot
