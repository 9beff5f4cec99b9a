#pragma once

#include <cmath>
#include <cstdio>
#include <map>
#include <mutex>
#include <string>
#include <vector>

/// Shares of cases, by name, with some of the cases to look at. Any thread.
class Tally {
public:
    struct Share {
        long cases = 0, hits = 0;
        std::vector<std::string> examples;   // of the hits
        double Percent() const { return cases ? 100.0 * hits / cases : 0; }
        /// More cases would hardly bring it to the other side of `percent`.
        bool IsClearOf(double percent) const {
            constexpr double Clear = 3;   // standard errors
            return std::fabs(Percent() - percent) > Clear * std::sqrt(percent * (100 - percent) / cases);
        }
    };

    void Add(const std::string& name, bool hit, const std::string& where = {}) {
        const std::lock_guard lock(mutex);
        Share& share = shares[name];
        ++share.cases;
        share.hits += hit;
        if (hit && !where.empty() && share.examples.size() < 300) share.examples.push_back(where);
    }

    // These two when all have finished counting.
    Share Of(const std::string& name) const { return shares.contains(name) ? shares.at(name) : Share{}; }
    const std::map<std::string, Share>& All() const { return shares; }

private:
    std::mutex mutex;
    std::map<std::string, Share> shares;
};
