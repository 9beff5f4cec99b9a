#pragma once

#include <span>

#include "runtime/math/Vec.h"

namespace rt {

class RenderTarget;
struct BatchVertex;

/// What the interface will hide of the screen: large, solid triangles. Cameras spare the pixels behind them.
class ScreenCovers {
public:
    /// Forgets those of before. Batches that are filled for this screen while it lives tell theirs.
    class Search {
    public:
        explicit Search(const RenderTarget& screen);
        ~Search();
        Search(const Search&) = delete;
    };
    static void Add(std::span<const BatchVertex> corners, std::span<const uint32_t> indexes);
    static void Clear();
    static bool Any();
    /// From now on nothing is drawn behind what is marked.
    static void TestMarks();

    /// While it lives, nothing is drawn behind them in the target in use, which shows all of this screen;
    /// none: a picture aside, which nothing covers.
    class Hiding {
    public:
        explicit Hiding(const RenderTarget* screen);
        ~Hiding();
        Hiding(const Hiding&) = delete;

    private:
        const bool hasMarks;
    };
};

}   // namespace rt
