/*
 * Runs the registered benchmarks, or hands over to RunAsGame when called with the game word and
 * one argument; unknown arguments return 2, an exception 1.
 */
#include <benchmark/benchmark.h>

#include <cstdio>
#include <exception>
#include <string_view>

#include "game/app/Heap.h"
#include "tools/measure/bench/InWindow.h"

int main(int count, char** words) {
    if (count == 3 && words[1] == std::string_view(asGameWord)) return RunAsGame(words[2]);
    WarmHeap();
    benchmark::Initialize(&count, words);
    // Initialize has removed the flags it knows, so whatever remains is a mistake.
    if (benchmark::ReportUnrecognizedArguments(count, words)) return 2;
    try {
        benchmark::RunSpecifiedBenchmarks();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    benchmark::Shutdown();
    return 0;
}
