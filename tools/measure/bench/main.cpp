#include <benchmark/benchmark.h>

#include <string_view>

#include "game/app/Heap.h"
#include "tools/measure/bench/InWindow.h"

int main(int count, char** words) {
    if (count == 3 && words[1] == std::string_view(asGameWord)) return RunAsGame(words[2]);
    WarmHeap();
    benchmark::Initialize(&count, words);
    if (benchmark::ReportUnrecognizedArguments(count, words)) return 2;
    benchmark::RunSpecifiedBenchmarks();
    benchmark::Shutdown();
    return 0;
}
