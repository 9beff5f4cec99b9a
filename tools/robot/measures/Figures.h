#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace robot {

/// What the notes of a run come to. docs/aiming.md tells what each should be, and `Limits.cpp` how far it may
/// go.
class Figures {
public:
    /// `pixels`: the height of the window.
    explicit Figures(float pixels, bool isWide) : pixels(pixels), isWide(isWide) {}

    void Add(std::string name, double value, size_t of) { all.push_back({std::move(name), {value}, 1, of}); }

    /// Of the records that count, how many hold, in percent.
    template <class Record>
    void Share(std::string name, const std::vector<Record>& records, auto&& counts, auto&& holds) {
        size_t of = 0, good = 0;
        for (const Record& record : records)
            if (std::invoke(counts, record)) ++of, good += bool(std::invoke(holds, record));
        if (of > 0) Add(std::move(name), 100. * static_cast<double>(good) / static_cast<double>(of), of);
    }
    template <class Record>
    void Share(std::string name, const std::vector<Record>& records, auto&& holds) {
        Share(
            std::move(name), records, [](const Record&) { return true; }, holds);
    }

    enum class Worst { Least, Most };
    /// Median, worst tenth and worst of all.
    void Spread(std::string name, std::vector<float> values, Worst worst);

    void Print() const;
    /// Tells which limits are broken, or can't be judged since too little was seen.
    bool AreWithinLimits() const;

    const float pixels;

private:
    struct Figure {
        std::string name;
        double values[3];
        int count;
        size_t of;
    };
    std::vector<Figure> all;
    bool isWide;
};

/// A figure that the game promises. It fails the walks of `robot figures`.
struct Limit {
    enum Value { Middle, Tenth, Worst };   // a share has a middle only
    enum Side { AtLeast, AtMost };
    static constexpr float none = -1;

    std::string_view figure;
    Value value;
    Side side;
    float upright, wide;   // in a window of 547 x 972, and of 1280 x 800
};
extern const std::vector<Limit> limits;

}   // namespace robot
